import { Component, computed, input } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { photosOf } from './plant-forms';
import { PlantDetails } from './plants.records';

@Component({
  selector: 'app-plant-profile',
  imports: [UI_COMPONENTS],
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
    const plant = this.plant();
    return [
      ['Plant', plant.plnt_nm],
      ['Type', plant.plnt_type_nm],
      ['Capacity', plant.cpcty_ct],
      ['Address', plant.adrs_tx],
      ['Technician', `${plant.tchn_cntct_nm ?? ''} ${plant.tchn_mble_ph ?? ''}`],
      ['Incharge', `${plant.cntct_nm ?? ''} ${plant.cntct_ph ?? ''}`],
      ['Email', plant.eml_tx],
      ['Description', plant.plnt_dscn_tx],
    ];
  });
}
