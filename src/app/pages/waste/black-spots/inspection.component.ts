import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Drafts } from '@app/providers/forms/drafts';
import { Point, distance, pointOf } from '@app/providers/position/point';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { BLOCKS } from '@app/ui/blocks';
import { Modals } from '@app/ui/page/modals';
import BsmsMapComponent from './bsms-map.component';
import { Spot } from './black-spots.records';
import { begunOf, inspectionOf, isTooLate } from './inspection';
import { writtenDistance } from './spots';
import { StoredSpots } from './stored-spots';

/** A modal for today's inspection of a black spot. An unsent draft expires at midnight. */
@Component({
  selector: 'app-inspection',
  imports: [BLOCKS, RecordFormComponent],
  template: `
    <app-record-form stays [form]="form()" (located)="measure($event)">
      @if (away() !== undefined) {
        <p>Distance to the black spot: {{ writtenDistance(away()!) }}</p>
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
  private readonly stored = inject(StoredSpots);

  readonly spot = input.required<Spot>();
  private readonly inspection = viewChild.required(RecordFormComponent);
  protected readonly form = computed((): SavableForm => ({
    ...inspectionOf(this.spot()),
    ...this.stored.inspected(this.spot()),
  }));
  private readonly photoLocation = signal<Point | undefined>(undefined);
  protected readonly away = computed(() => {
    const [spot, photo] = [pointOf(this.spot()), this.photoLocation()];
    return spot && photo && distance(spot, photo);
  });
  protected readonly writtenDistance = writtenDistance;

  constructor() {
    inject(Drafts).delete(isTooLate);
  }

  /** Shows how far the photo is from the spot. The server's own figure has no unit, so it isn't shown. */
  protected measure(at?: Point) {
    this.photoLocation.set(at);
    if (!at) return this.api.drop(this);
    const { lat, lng } = at;
    const { record, photos } = this.inspection();
    const unfinished = begunOf(
      this.spot(),
      record(),
      photos.taken.all().map((photo) => photo.data()),
    );
    const post = { data: { ...unfinished, img_lat: lat, img_lng: lng }, lat, lng };
    const options = { post, requester: this, failed: 'Failed to get distance.', ms: 4000 };
    return this.api.list('blckspt/get/dstnce', options);
  }

  protected openMap() {
    return this.modals.open(BsmsMapComponent, { spot: this.spot() });
  }
}
