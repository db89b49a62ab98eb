import { Component, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cameraOutline } from 'ionicons/icons';
import { PhotoService } from '../../providers/photo.service';
import { SheetComponent } from '../../ui/sheet/sheet.component';
import { PhotoPreviewsComponent } from './photo-previews.component';
import { PhotoSourcesComponent } from './photo-sources.component';
import { PhotoSource, Photos } from './photos';

addIcons({ cameraOutline });

/** The photos of a form and a way to add one, until there are as many as there may be. */
@Component({
  selector: 'app-photo-field',
  imports: [IonIcon, PhotoPreviewsComponent, PhotoSourcesComponent, SheetComponent],
  template: `
    <app-photo-previews [of]="of()">
      @if (!of().full()) {
        <button type="button" class="add" (click)="add()">
          <ion-icon name="camera-outline" aria-hidden="true" />
          Add photo
        </button>
      }
    </app-photo-previews>
    <app-sheet heading="Add photo" [(open)]="choosing">
      <app-photo-sources [into]="of()" [gallery]="gallery()" (added)="choosing.set(false)" />
    </app-sheet>
  `,
  styles: `
    :host {
      display: block;
      padding: 8px 16px;
    }
    .add {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 4px;
      aspect-ratio: 1;
      border: 2px dashed var(--ion-color-medium);
      border-radius: var(--app-radius);
      font: inherit;
      font-size: 0.875rem;
      font-weight: 600;
      color: var(--ion-color-primary);
      background: var(--app-paper);
    }
    ion-icon {
      font-size: 32px;
    }
  `,
})
export class PhotoFieldComponent {
  private readonly service = inject(PhotoService);

  readonly of = input.required<Photos>();
  /** Where photos come from. Of a sheet or the phone's menu the user chooses between the two sources. */
  readonly from = input<PhotoSource | 'sheet' | 'menu'>('sheet');
  /** The text of the sheet's gallery button. */
  readonly gallery = input('Attachments');

  protected readonly choosing = signal(false);

  protected add() {
    const from = this.from();
    if (from === 'sheet') this.choosing.set(true);
    else if (from === 'menu') this.service.openImgOptns('', (image) => this.of().add(image));
    else this.of().take(from);
  }
}
