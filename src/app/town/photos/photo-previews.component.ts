import { Component, input } from '@angular/core';
import { PhotoPreviewComponent } from './photo-preview.component';
import { Photos } from './photos';

/** The photos of a form, where they are added in another way than by `<app-photo-field>`. */
@Component({
  selector: 'app-photo-previews',
  imports: [PhotoPreviewComponent],
  template: `
    @for (photo of of().all(); track photo) {
      <app-photo-preview [of]="of()" [photo]="photo" />
    }
  `,
  styleUrl: './photo-grid.css',
})
export class PhotoPreviewsComponent {
  readonly of = input.required<Photos>();
}
