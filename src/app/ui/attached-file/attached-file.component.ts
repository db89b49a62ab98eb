import { Component, computed, input } from '@angular/core';
import { PhotoDirective } from '../image-preview/photo.directive';

/** Whether a file of this type is heard, not seen. */
export const isSound = (type: string | null | undefined) => type === 'audio/aac' || type === 'audio/wav';

/** A picture or a sound recording that the server keeps. */
@Component({
  selector: 'app-attached-file',
  imports: [PhotoDirective],
  template: `
    @if (isSound()) {
      <audio controls preload="none">
        <source [src]="url() ?? ''" [type]="type()" />
        Your browser does not support the audio element.
      </audio>
    } @else if (url()) {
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

  protected readonly isSound = computed(() => isSound(this.type()));
}
