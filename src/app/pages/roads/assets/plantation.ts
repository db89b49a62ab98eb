import { isFlagSet } from '@app/providers/compare';
import type { Values } from '@app/ui/fields/fields';
import type { AssetKind } from './shown/asset-kind';
import {
  PHOTOS_BEFORE_REPAIR,
  DESCRIPTION_FIELD,
  NO_LONG_VIEW_PHOTO,
  SINGLE_LOCATION,
} from './shown/asset-settings';

/** The server's list of plantations also contains larger projects, the capital works. */
const isCapitalWork = ({ cptl_wrk_in }: Values) => isFlagSet(cptl_wrk_in);

export const PLANTATIONS: AssetKind = {
  title: 'Plantations',
  singularName: 'plantation',
  rte: 'plantation',
  infra_ctgry_id: 7,
  routes: { roads: 'plantation', add: 'plantation', change: 'plantation' },
  figureLabels: {
    rd_ct: 'Total number of roads',
    st_ct: 'Total number of Plantations',
    p_wr_ct: 'No.of Plantations in works',
    c_wr_ct: 'No.of repaired Plantations',
  },
  roadFigureLabels: { st_ct: 'Total Plantations', p_wr_ct: 'Repair inprogress', c_wr_ct: 'Repair completed' },
  filterLabel: 'Roads having Plants',
  assetCountLabel: 'No.of Plantations',
  idKey: 'plnt_id',
  listFields: [
    { key: 'plnt_nu', label: '#', isVisible: (asset) => !isCapitalWork(asset) },
    { key: 'rd_nm', label: '#', isVisible: isCapitalWork },
    { key: 'plnt_ct', label: 'No.of Plants :', isVisible: isCapitalWork },
  ],
  locations: [SINGLE_LOCATION],
  fields: [
    { key: 'plnt_nu', label: 'Plantation number' },
    {
      key: 'lnd_mrk_txt',
      label: 'Dr.No/Landmark',
      formLabel: 'Dr.no / landmark',
      placeholder: 'Dr.no/ landmark',
    },
  ],
  requestKeys: {
    rd_id: { add: 'rd_id', repair: 'rd_id' },
    svm_id: { add: 'svm_id', repair: 'svm_id' },
    infra_ctgry_id: { repair: 'infra_ctgry_id' },
    plnt_id: { change: 'plnt_id', repair: 'infra_id' },
    plnt_nu: { add: 'plnt_nu', change: 'plnt_nu' },
    lnd_mrk_txt: { add: 'lnd_mrk_txt', change: 'lnd_mrk_txt' },
  },
  hasCapitalWorks: true,
  hasWorkPhotos: true,
  repairPhotos: PHOTOS_BEFORE_REPAIR,
  repairDefaults: NO_LONG_VIEW_PHOTO,
  capitalWorkForm: {
    path: 'addplantation',
    fields: [
      { key: 'plnt_ct', label: 'No.of Plants', placeholder: 'Enter No.of Plants', kind: 'count' },
      { key: 'vrty_ct', label: 'No.of Varieties', placeholder: 'Enter No.of Varieties', kind: 'count' },
      { key: 'crpt_ct', label: 'Green Carpet area' },
      { ...DESCRIPTION_FIELD, label: 'Description / comment', placeholder: 'Enter Description / comment' },
    ],
    photos: PHOTOS_BEFORE_REPAIR,
    extraValues: { cpcty: '' },
  },
  texts: {
    addLabel: 'Add Plantation',
    addedMessage: 'Plantation added successful',
    changedMessage: 'Plantation Updated successfully',
    deletedMessage: 'Plantation deleted successfully',
    repairOrderedMessage: 'Plantation sent for work',
  },
};
