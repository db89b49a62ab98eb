import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { close, refresh } from 'ionicons/icons';
import { Photos } from './photos';

addIcons({ close, refresh });

/** The photos of a form, each with a way to remove it, and to upload it again when that failed. */
@Component({
  selector: 'app-photo-previews',
  imports: [IonIcon, IonSpinner],
  templateUrl: './photo-previews.component.html',
  styleUrl: './photo-previews.component.css',
})
export class PhotoPreviewsComponent {
  readonly of = input.required<Photos>();
}
