import { isSet } from '@app/providers/same';
import type { Values } from '@app/ui/fields/fields';
import type { AssetKind } from './shown/asset-kind';
import { BEFORE, DESCRIPTION, NO_LONG_VIEW, PLACE } from './shown/shapes';

/** The server's list of plantations also contains larger projects, the capital works. */
const isWork = ({ cptl_wrk_in }: Values) => isSet(cptl_wrk_in);

export const PLANTATIONS: AssetKind = {
  title: 'Plantations',
  one: 'plantation',
  rte: 'plantation',
  infra_ctgry_id: 7,
  routes: { roads: 'plantation', add: 'plantation', change: 'plantation' },
  figures: {
    rd_ct: 'Total number of roads',
    st_ct: 'Total number of Plantations',
    p_wr_ct: 'No.of Plantations in works',
    c_wr_ct: 'No.of repaired Plantations',
  },
  roadFigures: { st_ct: 'Total Plantations', p_wr_ct: 'Repair inprogress', c_wr_ct: 'Repair completed' },
  having: 'Roads having Plants',
  workCount: 'No.of Plantations',
  id: 'plnt_id',
  card: [
    { key: 'plnt_nu', label: '#', isVisible: (asset) => !isWork(asset) },
    { key: 'rd_nm', label: '#', isVisible: isWork },
    { key: 'plnt_ct', label: 'No.of Plants :', isVisible: isWork },
  ],
  ends: [PLACE],
  fields: [
    { key: 'plnt_nu', label: 'Plantation number' },
    {
      key: 'lnd_mrk_txt',
      label: 'Dr.No/Landmark',
      inForm: 'Dr.no / landmark',
      placeholder: 'Dr.no/ landmark',
    },
  ],
  sent: {
    rd_id: { add: 'rd_id', repair: 'rd_id' },
    svm_id: { add: 'svm_id', repair: 'svm_id' },
    infra_ctgry_id: { repair: 'infra_ctgry_id' },
    plnt_id: { change: 'plnt_id', repair: 'infra_id' },
    plnt_nu: { add: 'plnt_nu', change: 'plnt_nu' },
    lnd_mrk_txt: { add: 'lnd_mrk_txt', change: 'lnd_mrk_txt' },
  },
  hasCapitalWorks: true,
  hasWorkPhotos: true,
  repairPhotos: BEFORE,
  repairBegins: NO_LONG_VIEW,
  work: {
    path: 'addplantation',
    fields: [
      { key: 'plnt_ct', label: 'No.of Plants', placeholder: 'Enter No.of Plants', kind: 'count' },
      { key: 'vrty_ct', label: 'No.of Varieties', placeholder: 'Enter No.of Varieties', kind: 'count' },
      { key: 'crpt_ct', label: 'Green Carpet area' },
      { ...DESCRIPTION, label: 'Description / comment', placeholder: 'Enter Description / comment' },
    ],
    photos: BEFORE,
    begins: { cpcty: '' },
  },
  texts: {
    add: 'Add Plantation',
    added: 'Plantation added successful',
    changed: 'Plantation Updated successfully',
    deleted: 'Plantation deleted successfully',
    repaired: 'Plantation sent for work',
  },
};
