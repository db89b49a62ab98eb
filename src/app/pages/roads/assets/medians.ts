import type { AssetKind } from './shown/asset-kind';
import {
  START_AND_END_LOCATIONS,
  createAssetSettingsWithSize,
  createSizedWorkForm,
} from './shown/asset-settings';

export const MEDIANS: AssetKind = {
  title: 'Medians',
  rte: 'medians',
  infra_ctgry_id: 5,
  totalCard: { totalKey: 'cen_med', unit: 'km' },
  routes: { roads: 'medians', add: 'Medians', change: 'medians' },
  ...createAssetSettingsWithSize('Median', 'Median dimensions', {
    id: 'mdn_id',
    landmarks: { start: 'strt_lndmrk_nm', end: 'end_lnd_mrk_nm' },
    size: { length: 'lngth_ct', width: 'wdth_ct', height: 'hght_ct' },
  }),
  roadFigureLabels: { st_ct: 'Total Medianss', p_wr_ct: 'Repair inprogress', c_wr_ct: 'Repair completed' },
  filterLabel: 'Roads having medians',
  locations: START_AND_END_LOCATIONS,
  capitalWorkForm: createSizedWorkForm('addmedians', 'Median(m)'),
  texts: {
    addLabel: 'Add Median',
    addedMessage: 'Median added successful',
    changedMessage: 'Median Updated successfully',
    deletedMessage: 'medians deleted successfully',
    repairOrderedMessage: 'Median sent for work',
  },
};
