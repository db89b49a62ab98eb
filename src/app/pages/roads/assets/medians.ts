import { Component } from '@angular/core';
import { CapitalWorkComponent } from './register/capital-work.component';
import type { AssetKind } from './register/register';
import { RegisterComponent } from './register/register.component';
import { ENDS, sized, sizedWork } from './register/shapes';

export const MEDIANS: AssetKind = {
  title: 'Medians',
  rte: 'medians',
  infra_ctgry_id: 5,
  routes: { roads: 'medians', add: 'Medians', change: 'medians' },
  ...sized('Median', {
    id: 'mdn_id',
    marks: ['strt_lndmrk_nm', 'end_lnd_mrk_nm'],
    size: ['lngth_ct', 'wdth_ct', 'hght_ct'],
  }),
  roadFigures: { st_ct: 'Total Medianss', p_wr_ct: 'Repair inprogress', c_wr_ct: 'Repair completed' },
  having: 'Roads having medians',
  ends: ENDS,
  work: sizedWork('addmedians', 'Median(m)'),
  says: {
    add: 'Add Median',
    added: 'Median added successful',
    changed: 'Median Updated successfully',
    deleted: 'medians deleted successfully',
    repaired: 'Median sent for work',
  },
};

@Component({
  selector: 'app-medians',
  imports: [RegisterComponent],
  template: '<app-register [assets]="its" />',
})
export class MediansComponent {
  protected readonly its = MEDIANS;
}

@Component({
  selector: 'app-add-medians',
  imports: [CapitalWorkComponent],
  template: '<app-capital-work [assets]="its" />',
})
export class AddMediansComponent {
  protected readonly its = MEDIANS;
}
