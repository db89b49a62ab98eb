import { Component, OnInit, computed, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { BLOCKS } from '@app/ui/blocks';
import { VisitPosition } from '../field-visits.records';

/** Modal with a map of where a visit was made. */
@Component({
  selector: 'app-location-sheet',
  imports: [BLOCKS],
  template: `
    <app-page heading="Location Details">
      <div><app-point-map [size]="30" [text]="pin()" [at]="at()" [zoom]="16" /></div>
      <p>Latitude: {{ position().latitude }}, Longitude: {{ position().longitude }}</p>
      @let place = names.value()[0];
      @let missing = names.state() === 'loading' ? '' : 'Not Available';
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

  readonly position = input.required<VisitPosition>();
  /** text on the map's pin */
  readonly pin = input.required<string>();

  protected readonly at = computed(() => ({ lat: this.position().latitude, lng: this.position().longitude }));
  protected readonly names = new Loadable<{ ulb_nm?: string; svm_nm?: string }[]>([]);

  ngOnInit() {
    const { latitude, longitude } = this.position();
    this.api.load(this.names, 'CmsnrVst/getlatlong', { post: { latitude, longitude } });
  }
}
