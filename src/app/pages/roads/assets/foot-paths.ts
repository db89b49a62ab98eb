import type { AssetKind } from './shown/asset-kind';
import {
  END_LOCATION,
  START_LOCATION,
  createAssetSettingsWithSize,
  createSizedWorkForm,
} from './shown/asset-settings';

export const FOOTPATHS: AssetKind = {
  title: 'Footpaths',
  rte: 'footpath',
  infra_ctgry_id: 4,
  totalCard: { totalKey: 'ft_pth_lnth', unit: 'km' },
  routes: { roads: 'footpath', add: 'footpaths', change: 'footpaths' },
  ...createAssetSettingsWithSize('Footpath', 'footpath dimensions', {
    id: 'ftpth_id',
    landmarks: { start: 'strt_lctn_nm', end: 'end_lctn_nm' },
    size: { length: 'ftpht_lngth_ct', width: 'ftpht_wdth_ct', height: 'ftpht_hght_ct' },
  }),
  roadFigureLabels: { st_ct: 'Total Footpaths', p_wr_ct: 'Repair inprogress', c_wr_ct: 'Repair completed' },
  filterLabel: 'Roads having footpaths',
  locations: [
    { ...START_LOCATION, photo: 'intl_img_url_tx', lat: 'strt_lat', lng: 'strt_lng' },
    { ...END_LOCATION, photo: 'fnl_img_url_tx', lat: 'end_lat', lng: 'end_lng' },
  ],
  capitalWorkForm: createSizedWorkForm('addfootpath', 'footpath(m)'),
  texts: {
    addLabel: 'Add footpath',
    addedMessage: 'Footpath added successful',
    changedMessage: 'Footpath Updated successfully',
    deletedMessage: 'footpath deleted successfully',
    repairOrderedMessage: 'foothpath sent for work',
  },
};
