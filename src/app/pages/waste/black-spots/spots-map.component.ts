import { Component, computed, input } from '@angular/core';
import { isSet } from '@app/providers/api-service/same-id';
import { pointOf } from '@app/providers/point';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { PageComponent } from '@app/ui/page/page.component';
import { Spot } from './black-spots.records';

/** All spots of the list, and which were inspected today. */
@Component({
  selector: 'app-spots-map',
  imports: [AreaMapComponent, PageComponent, PinComponent],
  template: `
    <app-page heading="Map View">
      <app-area-map>
        @for (pin of pins(); track pin.id) {
          <app-pin [size]="30" [at]="pin.at" [text]="pin.text" [picture]="pin.picture" />
        }
      </app-area-map>
    </app-page>
  `,
})
export class SpotsMapComponent {
  readonly spots = input<readonly Spot[]>([]);

  protected readonly pins = computed(() =>
    this.spots().flatMap((spot) => {
      const at = pointOf(spot);
      const picture = `assets/img/${isSet(spot.sbmt_in) ? 'attended' : 'pending'}.png`;
      return at ? [{ id: spot.blck_spt_id, at, text: spot.blck_spt_ctgry_nm, picture }] : [];
    }),
  );
}
