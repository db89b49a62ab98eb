import { Component, OnInit, computed, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { VisitLocation } from '../field-visits.records';

/** Modal with a map of where a visit was made. */
@Component({
  selector: 'app-location-sheet',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Location Details">
      <div><app-point-map [size]="30" [text]="pinText()" [point]="point()" [zoom]="16" /></div>
      <p>Latitude: {{ location().latitude }}, Longitude: {{ location().longitude }}</p>
      @let place = areaNames.value()[0];
      @let missing = areaNames.state() === 'loading' ? '' : 'Not Available';
      <p>
        Sachivalayam: <strong>{{ place?.svm_nm || missing }}</strong>
      </p>
      <p>
        ULB: <strong>{{ place?.ulb_nm || missing }}</strong>
      </p>
    </app-page>
  `,
  styles: `
    div {
      height: 50vh;
    }
    p {
      margin: 12px 16px;
    }
  `,
})
export class LocationSheetComponent implements OnInit {
  private readonly api = inject(Api);

  readonly location = input.required<VisitLocation>();
  /** text on the map's pin */
  readonly pinText = input.required<string>();

  protected readonly point = computed(() => ({
    lat: this.location().latitude,
    lng: this.location().longitude,
  }));
  protected readonly areaNames = new Loadable<{ ulb_nm?: string; svm_nm?: string }[]>([]);

  ngOnInit() {
    const { latitude, longitude } = this.location();
    this.api.load(this.areaNames, 'CmsnrVst/getlatlong', { post: { latitude, longitude } });
  }
}
