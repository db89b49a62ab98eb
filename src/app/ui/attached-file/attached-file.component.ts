import { Component, computed, input } from '@angular/core';
import { fullUrl, safePageUrl } from '@app/providers/file-urls';
import { PhotoDirective } from '../image-preview/photo.directive';

const isAudio = (type: string | null | undefined) => type === 'audio/aac' || type === 'audio/wav';

const DOCUMENT_TYPES: readonly [RegExp, string][] = [
  [/\/pdf$/, 'PDF document'],
  [/msword$|wordprocessingml\.document$/, 'Word document'],
  [/ms-excel$|spreadsheetml\.sheet$/, 'Excel sheet'],
  [/\/csv$/, 'CSV file'],
];

const documentTypeOf = (type: string | null | undefined) =>
  DOCUMENT_TYPES.find(([typeEnd]) => typeEnd.test(type ?? ''))?.[1];

/** The server sends some photos without a MIME type. */
export const isPicture = (type: string | null | undefined) =>
  !type?.includes('/') || type.startsWith('image/');

/** A file from the server: a picture, an audio player or a link to a document. */
@Component({
  selector: 'app-attached-file',
  imports: [PhotoDirective],
  template: `
    @if (isAudio()) {
      <audio controls preload="none">
        <source [src]="fullUrl()" [type]="type()" />
        Your browser does not support the audio element.
      </audio>
    } @else if (url() && documentType(); as name) {
      <a target="_blank" rel="noopener" [attr.href]="safePageUrl(url())">{{ name }}</a>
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

  protected readonly fullUrl = computed(() => fullUrl(this.url()));
  protected readonly safePageUrl = safePageUrl;
  protected readonly isPicture = isPicture;
  protected readonly isAudio = computed(() => isAudio(this.type()));
  protected readonly documentType = computed(() => documentTypeOf(this.type()));
}
