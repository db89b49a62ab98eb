import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { route } from '../../../providers/api-service/route';
import { LabelRow, LabelRowsComponent } from '../../../ui/label-rows/label-rows.component';
import { ConstructionDetails } from '../grievances.records';

/** The construction that a deviation ticket is about. */
@Component({
  selector: 'app-construction-details',
  imports: [LabelRowsComponent],
  template: `
    @if (rows(); as rows) {
      <app-label-rows [rows]="rows" />
    }
  `,
})
export class ConstructionDetailsComponent implements OnInit {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);

  readonly tckt_id = input.required<number>();

  private readonly construction = signal<ConstructionDetails | undefined>(undefined);
  protected readonly rows = computed((): LabelRow[] | undefined => {
    const it = this.construction();
    return (
      it && [
        ['Construction Type', it.cnstrctn_typ],
        ['Construction Stage', it.cnstrctn_stg],
        ['Owner name', it.ownr_nm],
        ['phone number', it.ownr_ph],
        ['Age', it.ownr_age],
        ['Father / Husband Name', it.hsbnd_nm],
        ['Street Name', ''], // its field isn't known yet
        ['Locality / Colony', it.clny_nm],
        ['Site area', it.ste_ar],
        ['Survey Number', it.srvy_nm],
        ['ULB', it.ulb],
        ['District', it.district],
      ]
    );
  });

  async ngOnInit() {
    const request = this.api.get<ConstructionDetails[]>(
      route`support/construction/details/${this.tckt_id()}`,
    );
    this.construction.set((await this.ask.data(request, { refused: '', overlay: false }))?.[0]);
  }
}
