import { Component, computed, input } from '@angular/core';
import { atServer, pageAt } from '@app/providers/at-server';
import { PhotoDirective } from '../image-preview/photo.directive';

/** Whether a file of this type is heard, not seen. */
const isSound = (type: string | null | undefined) => type === 'audio/aac' || type === 'audio/wav';

/** Files that other apps open, by the end of their type. */
const DOCUMENTS: readonly [RegExp, string][] = [
  [/\/pdf$/, 'PDF document'],
  [/msword$|wordprocessingml\.document$/, 'Word document'],
  [/ms-excel$|spreadsheetml\.sheet$/, 'Excel sheet'],
  [/\/csv$/, 'CSV file'],
];

const documentOf = (type: string | null | undefined) => DOCUMENTS.find(([end]) => end.test(type ?? ''))?.[1];

/** Whether a file of this type can be looked at here. Photos may come without one. */
export const isPicture = (type: string | null | undefined) =>
  !type?.includes('/') || type.startsWith('image/');

/** A picture, a document or a sound recording that the server keeps. */
@Component({
  selector: 'app-attached-file',
  imports: [PhotoDirective],
  template: `
    @if (isSound()) {
      <audio controls preload="none">
        <source [src]="address()" [type]="type()" />
        Your browser does not support the audio element.
      </audio>
    } @else if (url() && document(); as name) {
      <a target="_blank" rel="noopener" [attr.href]="pageAt(url())">{{ name }}</a>
    } @else if (url() && isPicture(type())) {
      <img appPhoto [src]="url()" alt="Attached photo" loading="lazy" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
    audio {
      position: relative;
      display: block;
      width: 100%;
      min-width: 240px;
    }
    a {
      position: relative;
      display: block;
      padding: 12px 0;
      font-size: 1rem;
    }
    img {
      display: block;
      width: 100%;
      max-height: inherit;
      min-height: 48px;
      object-fit: cover;
      border-radius: inherit;
      background: var(--app-line);
    }
  `,
})
export class AttachedFileComponent {
  readonly url = input<string | null>();
  readonly type = input<string | null>();

  protected readonly address = computed(() => atServer(this.url()));
  protected readonly pageAt = pageAt;
  protected readonly isPicture = isPicture;
  protected readonly isSound = computed(() => isSound(this.type()));
  protected readonly document = computed(() => documentOf(this.type()));
}
