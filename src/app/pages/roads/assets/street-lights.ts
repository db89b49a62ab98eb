import { sameValue } from '@app/providers/same';
import type { Values } from '@app/ui/fields/fields';
import type { AssetField, AssetKind } from './shown/asset-kind';
import { BEFORE, DESCRIPTION, NO_LONG_VIEW, PLACE, WHERE } from './shown/shapes';

const NUMBER: AssetField = { key: 'strt_lght_nu', label: 'Street light number' };
const LANDMARK: AssetField = { key: 'lnd_mrk_txt', label: 'Dr.No/Landmark' };
const TYPE: AssetField = {
  key: 'strt_lght_typ',
  label: 'Type',
  kind: 'choice',
  options: [
    { id: 1, name: 'Led' },
    { id: 2, name: 'Conventional' },
  ],
};
const WATTAGE: AssetField = { key: 'wtg', label: 'Wattage', kind: 'number' };
const POSITION: AssetField = { key: 'pstn_id', label: 'Position', kind: 'choice' };
const CCMS: AssetField = { key: 'cnctd_ccms', label: 'CCMS', kind: 'yes/no' };
const JUNCTION: AssetField = { key: 'jnctn', label: 'Junction', kind: 'yes/no' };
const WORKING: AssetField = { key: 'wrkng', label: 'Working', kind: 'yes/no' };
const POLE: AssetField = { key: 'strt_lght_pole', label: 'Pole' };
const NEW: AssetField = {
  key: 'is_nw_lght_rqrd',
  label: 'New or Existing',
  kind: 'choice',
  options: [
    { id: 1, name: 'New' },
    { id: 2, name: 'Existing' },
  ],
};

/** Sent if a light's location is unknown: the server requires one. */
const UNKNOWN = { lat: 16, lng: 80 };
const isUnknown = ({ lat, lng }: Values) => sameValue(lat, UNKNOWN.lat) && sameValue(lng, UNKNOWN.lng);

export const STREET_LIGHTS: AssetKind = {
  title: 'Street Lights',
  one: 'street light',
  rte: 'streetlights',
  infra_ctgry_id: 6,
  counted: { sum: 'lght_ct', unit: 'pieces', heading: 'Street Lighting' },
  routes: { roads: 'streetlights', add: 'streetlight', change: 'streetlight' },
  figures: {
    rd_ct: 'Total number of roads',
    st_ct: 'Total number of Street Lights',
    p_wr_ct: 'No.of street lights in works',
    c_wr_ct: 'No.of repaired street lights',
  },
  roadFigures: {
    st_ct: 'Total Street lights',
    wrkng: 'working streetlights',
    nt_wrkng: 'Not working streetlights',
  },
  road: 'Road..',
  having: 'Roads having Streetlights',
  workCount: 'No.of streetlights',
  worksIf: 'vsbl_in',
  id: 'rd_strt_lght_id',
  card: [{ key: 'strt_lght_nu', label: '#' }],
  ends: [PLACE],
  named: {
    strt_lght_typ: 'strt_lght_typ_nm',
    cnctd_ccms: 'cnctd_ccms_nm',
    jnctn: 'jnctn_nm',
    wrkng: 'wrkng_nm',
  },
  list: {
    key: 'pstn_id',
    rte: 'wrkMnt/streetlight/get/streetlight/position',
    id: 'pstn_id',
    name: 'pstn_nm',
    isRenewed: true,
  },
  fields: [
    { ...NUMBER, inForm: 'street light number' },
    { ...LANDMARK, inForm: 'Dr.no / landmark' },
    ...[TYPE, WATTAGE, POSITION, CCMS, JUNCTION, WORKING],
  ],
  newFields: [POSITION, TYPE, WORKING, CCMS, JUNCTION, NUMBER, LANDMARK, NEW, WATTAGE, POLE],
  begins: { is_nw_lght_rqrd: 1 },
  keeps: ['is_nw_lght_rqrd'],
  required: {
    pstn_id: 'Select Position',
    strt_lght_typ: 'Select Type',
    wrkng: 'Select Working',
    cnctd_ccms: 'Select CCMS',
    jnctn: 'Select Junction',
    img_url_txt: 'Upload Image',
    strt_lght_nu: 'Enter Street Light Number',
    lnd_mrk_txt: 'Enter Landmark',
    is_nw_lght_rqrd: ' New or Existing',
  },
  sent: {
    ...WHERE,
    rd_strt_lght_id: { change: 'rd_strt_lght_id', repair: 'infra_id' },
    strt_lght_nu: { add: 'strt_lght_nu', change: 'strt_lght_nu' },
    lnd_mrk_txt: { add: 'lnd_mrk_txt', change: 'lnd_mrk_txt' },
    strt_lght_typ: { add: 'strt_lght_typ', change: 'strt_lght_typ' },
    wtg: { add: 'strt_lght_watt', change: 'strt_lght_watt' },
    pstn_id: { add: 'pstntype_id', change: 'pstntype_id' },
    cnctd_ccms: { add: 'ccms_id', change: 'ccms_id' },
    jnctn: { add: 'jctn_id', change: 'jctn_id' },
    wrkng: { add: 'wrkng_typ', change: 'wrkng_typ' },
    strt_lght_pole: { add: 'strt_lght_pole' },
    is_nw_lght_rqrd: { add: 'is_nw_lght_rqrd' },
  },
  read: (light) => (isUnknown(light) ? { ...light, lat: null, lng: null } : light),
  completed: (light) => ({
    ...light,
    lat: light['lat'] || UNKNOWN.lat,
    lng: light['lng'] || UNKNOWN.lng,
    wtg: sameValue(light['wtg'], 0) ? null : light['wtg'] || null,
    strt_lght_pole: light['strt_lght_pole'] || null,
  }),
  hasWorkPhotos: true,
  placesWorks: true,
  repairPhotos: BEFORE,
  repairBegins: NO_LONG_VIEW,
  work: {
    path: 'addstreetlights',
    fields: [
      {
        key: 'strt_lght_nu',
        label: 'No.of Streetlights',
        placeholder: 'Enter No.of Streetlights',
        kind: 'count',
      },
      { key: 'pl_ct', label: 'No.of Ploes', placeholder: 'Enter No.of Ploes', kind: 'count' },
      { key: 'lt_typ', label: 'Type of Light' },
      { key: 'cpcty', label: 'Capacity of Lights' },
      DESCRIPTION,
    ],
    photos: BEFORE,
  },
  texts: {
    add: 'Add street light',
    added: 'Street light added successful',
    changed: 'streetlight Updated successfully',
    deleted: 'streetlight deleted successfully',
    repaired: 'streetlight sent for work',
  },
};
