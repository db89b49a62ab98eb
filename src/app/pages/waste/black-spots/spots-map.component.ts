import { Component, computed, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import filter from '@icons/filter.svg';
import { isFlagSet } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { pointOf } from '@app/providers/position/point';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Spot } from './black-spots.records';

addIcons({ filter });

/** A map of the listed black spots. Markers show which were inspected today. */
@Component({
  selector: 'app-spots-map',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Map View">
      <ion-button end fill="clear" aria-label="Filter" (click)="openFilter()()">
        <ion-icon slot="icon-only" name="filter" aria-hidden="true" />
      </ion-button>
      <app-area-map [centre]="pins()[0]?.point" [subject]="spots().value()">
        @for (pin of pins(); track pin.id) {
          <app-pin [size]="30" [point]="pin.point" [text]="pin.text" [picture]="pin.picture" />
        }
      </app-area-map>
    </app-page>
  `,
})
export class SpotsMapComponent {
  /** The spots in the list. Filtering the list also filters the map. */
  readonly spots = input.required<Loadable<Spot[]>>();
  /** Opens the filter. */
  readonly openFilter = input.required<() => unknown>();

  protected readonly pins = computed(() =>
    this.spots()
      .value()
      .flatMap((spot) => {
        const point = pointOf(spot);
        const state = isFlagSet(spot.sbmt_in) ? 'attended' : 'pending';
        const text = `${spot.blck_spt_cd ?? '–'}, ${state}\n${spot.blck_spt_ctgry_nm ?? ''}`;
        return point ? [{ id: spot.blck_spt_id, point, text, picture: `assets/img/${state}.png` }] : [];
      }),
  );
}
