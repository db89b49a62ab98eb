import { Component, input } from '@angular/core';
import { PhotoPreviewComponent } from './photo-preview.component';
import { Photos } from './photos';

/** Shows photos without a button to add one. Most forms use `<app-photo-field>` instead. */
@Component({
  selector: 'app-photo-previews',
  imports: [PhotoPreviewComponent],
  template: `
    @for (photo of photos().all(); track photo) {
      <app-photo-preview [photos]="photos()" [photo]="photo" />
    }
  `,
  styleUrl: './photo-grid.css',
})
export class PhotoPreviewsComponent {
  readonly photos = input.required<Photos>();
}
