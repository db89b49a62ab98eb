import { Component } from '@angular/core';
import { CapitalWorkComponent } from './shown/capital-work.component';
import type { AssetKind } from './shown/asset-kind';
import { AssetRoadsComponent } from './shown/asset-roads.component';
import { ENDS, sized, sizedWork } from './shown/shapes';

export const MEDIANS: AssetKind = {
  title: 'Medians',
  rte: 'medians',
  infra_ctgry_id: 5,
  routes: { roads: 'medians', add: 'Medians', change: 'medians' },
  ...sized('Median', 'Median dimensions', {
    id: 'mdn_id',
    marks: { start: 'strt_lndmrk_nm', end: 'end_lnd_mrk_nm' },
    size: { length: 'lngth_ct', width: 'wdth_ct', height: 'hght_ct' },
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
  imports: [AssetRoadsComponent],
  template: '<app-asset-roads [assets]="its" />',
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
