import { Component, booleanAttribute, inject, input } from '@angular/core';
import { ImagePreviewComponent, PreviewPhoto } from '../image-preview/image-preview.component';
import { PhotoDirective } from '../image-preview/photo.directive';
import { Modals } from '../page/modals';

/** A photo of a record. Without a `url`, it isn't shown. */
export type RecordPhoto = Omit<PreviewPhoto, 'url'> & { url: string | null | undefined };

/** The photos of a record, side by side. A tap enlarges a photo. */
@Component({
  selector: 'app-photo-strip',
  imports: [PhotoDirective],
  template: `
    @for (photo of photos(); track $index) {
      <figure>
        <button type="button" (click)="enlarge($index)">
          <img appPhoto loading="lazy" [src]="photo.url" [alt]="photo.caption || 'Photo ' + ($index + 1)" />
        </button>
        @if (photo.caption) {
          <figcaption>{{ photo.caption }}</figcaption>
        }
      </figure>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(max(100px, 5rem * var(--app-zoom)), 1fr));
      gap: 8px;
      padding: 8px 16px;
    }
    :host(.twos) {
      grid-template-columns: repeat(2, minmax(0, 1fr));
      --app-photo-ratio: 4 / 3;
    }
    :host:empty {
      display: none;
    }
    figure {
      margin: 0;
    }
    button {
      display: block;
      width: 100%;
    }
    img {
      display: block;
      width: 100%;
      aspect-ratio: var(--app-photo-ratio, 1);
      border-radius: var(--app-radius);
      object-fit: cover;
    }
    figcaption {
      white-space: pre-line;
      margin-top: 4px;
      font-size: 0.9375rem;
      color: var(--app-ink-soft);
      overflow-wrap: anywhere;
    }
  `,
  host: { '[class.twos]': 'hasTwoColumns() || [2, 4].includes(photos().length)' },
})
export class PhotoStripComponent {
  private readonly modals = inject(Modals);

  readonly photos = input.required({
    transform: (photos: readonly RecordPhoto[]) => photos.filter((it): it is PreviewPhoto => !!it.url),
  });
  readonly hasTwoColumns = input(false, { transform: booleanAttribute });

  protected enlarge(startIndex: number) {
    return this.modals.open(ImagePreviewComponent, { photos: this.photos(), startIndex });
  }
}
