import { Component, OnInit, computed, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { ConstructionDetails } from '../grievances.records';

/** Shows the construction site of a ticket about building works. */
@Component({
  selector: 'app-construction-details',
  imports: [UI_COMPONENTS],
  template: `<app-label-rows [rows]="rows()" />`,
})
export class ConstructionDetailsComponent implements OnInit {
  private readonly api = inject(Api);

  readonly tckt_id = input.required<number>();

  private readonly details = new Loadable<ConstructionDetails[]>([]);
  protected readonly rows = computed(() =>
    this.details
      .value()
      .slice(0, 1)
      .flatMap((it): LabelRow[] => [
        ['Construction Type', it.cnstrctn_typ],
        ['Construction Stage', it.cnstrctn_stg],
        ['Owner name', it.ownr_nm],
        ['phone number', it.ownr_ph],
        ['Age', it.ownr_age],
        ['Father / Husband Name', it.hsbnd_nm],
        ['Street Name', ''], // always empty: the server's key for the street isn't known
        ['Locality / Colony', it.clny_nm],
        ['Site area', it.ste_ar],
        ['Survey Number', it.srvy_nm],
        ['ULB', it.ulb],
        ['District', it.district],
      ]),
  );

  ngOnInit() {
    this.api.load(this.details, route`support/construction/details/${this.tckt_id()}`, { quiet: true });
  }
}
