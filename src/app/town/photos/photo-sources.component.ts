import { Component, booleanAttribute, input, output } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import cameraOutline from '@icons/camera-outline.svg';
import imagesOutline from '@icons/images-outline.svg';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { selectFile } from './files';
import { PhotoSource, Photos } from './photos';

addIcons({ cameraOutline, imagesOutline });

/** Buttons that add a photo from the gallery or the camera. Projected buttons need the class `app-choice`. */
@Component({
  selector: 'app-photo-sources',
  imports: [UI_COMPONENTS],
  template: `
    <button type="button" class="app-choice" (click)="add('gallery')">
      <ion-icon name="images-outline" aria-hidden="true" />
      {{ galleryLabel() }}
    </button>
    <button type="button" class="app-choice" (click)="add('camera')">
      <ion-icon name="camera-outline" aria-hidden="true" />
      {{ 'Open Camera' | translate }}
    </button>
    <ng-content />
  `,
  styles: `
    :host {
      display: grid;
      grid-auto-columns: 1fr;
      grid-auto-flow: column;
      gap: 12px;
    }
  `,
})
export class PhotoSourcesComponent {
  readonly photos = input.required<Photos>();
  /** The name of the photo to add, such as "Before". */
  readonly slot = input<string>();
  /** Text of the gallery button. */
  readonly galleryLabel = input('Attachments');
  /** Whether the gallery button also accepts documents. */
  readonly acceptsDocuments = input(false, { transform: booleanAttribute });
  readonly added = output<PhotoSource>();

  protected async add(source: PhotoSource) {
    const file = source === 'gallery' && this.acceptsDocuments() ? await selectFile() : source;
    if (file && (await this.photos().addPhoto(file, this.slot()))) this.added.emit(source);
  }
}
