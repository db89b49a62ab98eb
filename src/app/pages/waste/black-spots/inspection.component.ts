import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Drafts } from '@app/providers/forms/drafts';
import { Point, distance, pointOf } from '@app/providers/position/point';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import BsmsMapComponent from './bsms-map.component';
import { Spot } from './black-spots.records';
import { addDraftValues, createInspectionForm, isExpiredInspection } from './inspection';
import { formatDistance } from './spots';
import { StoredSpots } from './stored-spots';

/** A modal for today's inspection of a black spot. An unsent draft expires at midnight. */
@Component({
  selector: 'app-inspection',
  imports: [UI_COMPONENTS, RecordFormComponent],
  template: `
    <app-record-form keepsDraft [form]="form()" (photoLocated)="measureDistance($event)">
      @if (distanceToSpot() !== undefined) {
        <p>Distance to the black spot: {{ formatDistance(distanceToSpot()!) }}</p>
      }
      <ion-button class="app-next" fill="outline" expand="block" (click)="openMap()">
        Click to check if you're in a blackspot area.
      </ion-button>
    </app-record-form>
  `,
  styles: `
    p {
      margin: 8px 16px;
    }
  `,
})
export class InspectionComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly storedSpots = inject(StoredSpots);

  readonly spot = input.required<Spot>();
  private readonly formComponent = viewChild.required(RecordFormComponent);
  protected readonly form = computed((): SavableForm => ({
    ...createInspectionForm(this.spot()),
    ...this.storedSpots.createInspectionOptions(this.spot()),
  }));
  private readonly photoLocation = signal<Point | undefined>(undefined);
  protected readonly distanceToSpot = computed(() => {
    const [spot, photo] = [pointOf(this.spot()), this.photoLocation()];
    return spot && photo && distance(spot, photo);
  });
  protected readonly formatDistance = formatDistance;

  constructor() {
    inject(Drafts).delete(isExpiredInspection);
  }

  /** Shows how far the photo is from the spot. The server's own figure has no unit, so it isn't shown. */
  protected measureDistance(point?: Point) {
    this.photoLocation.set(point);
    if (!point) return this.api.abortRequest(this);
    const { lat, lng } = point;
    const { record, formPhotos } = this.formComponent();
    const spotWithDraft = addDraftValues(
      this.spot(),
      record(),
      formPhotos.photos.all().map((photo) => photo.data()),
    );
    const post = { data: { ...spotWithDraft, img_lat: lat, img_lng: lng }, lat, lng };
    const options = { post, requester: this, failed: 'Failed to get distance.', messageMs: 4000 };
    return this.api.list('blckspt/get/dstnce', options);
  }

  protected openMap() {
    return this.modals.open(BsmsMapComponent, { spot: this.spot() });
  }
}
