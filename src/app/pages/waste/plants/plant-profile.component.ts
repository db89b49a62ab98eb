import { Component, computed, input } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { photosOf } from './plant-forms';
import { PlantDetails } from './plants.records';

/** What is known of a plant. */
@Component({
  selector: 'app-plant-profile',
  imports: [BLOCKS],
  template: `
    <app-page heading="Plant Profile">
      <app-label-rows [rows]="rows()" />
      @if (photosOf(plant()); as photos) {
        <app-photo-strip [photos]="photos" />
      }
    </app-page>
  `,
})
export class PlantProfileComponent {
  readonly plant = input.required<PlantDetails>();
  protected readonly photosOf = photosOf;
  protected readonly rows = computed((): LabelRow[] => {
    const its = this.plant();
    return [
      ['Plant', its.plnt_nm],
      ['Type', its.plnt_type_nm],
      ['Capacity', its.cpcty_ct],
      ['Address', its.adrs_tx],
      ['Technician', `${its.tchn_cntct_nm ?? ''} ${its.tchn_mble_ph ?? ''}`],
      ['Incharge', `${its.cntct_nm ?? ''} ${its.cntct_ph ?? ''}`],
      ['Email', its.eml_tx],
      ['Description', its.plnt_dscn_tx],
    ];
  });
}
