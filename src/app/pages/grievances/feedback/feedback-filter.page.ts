import { Component, inject, input, linkedSignal } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';

/** A modal to hide categories of feedback. Returns the names of the hidden ones. */
@Component({
  selector: 'app-feedback-filter',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Filter Sessions" closeLabel="Cancel">
      @for (name of tracks(); track name) {
        <ion-item>
          <ion-checkbox [checked]="!hiddenCategories().includes(name)" (ionChange)="toggleCategory(name)">{{
            name || 'Category (NA)'
          }}</ion-checkbox>
        </ion-item>
      }
      <ion-footer>
        <ion-button fill="outline" (click)="hiddenCategories.set([])">Reset</ion-button>
        <ion-button (click)="applyFilters()">Done</ion-button>
      </ion-footer>
    </app-page>
  `,
})
export class FeedbackFilterPage {
  private readonly modals = inject(Modals);

  readonly tracks = input.required<readonly string[]>();
  readonly excludedTracks = input<readonly string[]>([]);

  protected readonly hiddenCategories = linkedSignal(() => this.excludedTracks());

  protected toggleCategory(name: string) {
    this.hiddenCategories.update((names) =>
      names.includes(name) ? names.filter((it) => it !== name) : [...names, name],
    );
  }

  protected applyFilters() {
    return this.modals.close(this.hiddenCategories());
  }
}
