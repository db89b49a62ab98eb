import type { AssetKind } from './shown/asset-kind';
import { ENDS, sized, sizedWork } from './shown/shapes';

export const MEDIANS: AssetKind = {
  title: 'Medians',
  rte: 'medians',
  infra_ctgry_id: 5,
  counted: { sum: 'cen_med', unit: 'km' },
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
  texts: {
    add: 'Add Median',
    added: 'Median added successful',
    changed: 'Median Updated successfully',
    deleted: 'medians deleted successfully',
    repaired: 'Median sent for work',
  },
};
