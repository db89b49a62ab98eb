import { sameValue } from '@app/providers/compare';
import type { Values } from '@app/ui/fields/fields';
import type { AssetField, AssetKind } from './shown/asset-kind';
import {
  PHOTOS_BEFORE_REPAIR,
  DESCRIPTION_FIELD,
  NO_LONG_VIEW_PHOTO,
  SINGLE_LOCATION,
  ID_REQUEST_KEYS,
} from './shown/asset-settings';

const NUMBER_FIELD: AssetField = { key: 'strt_lght_nu', label: 'Street light number' };
const LANDMARK_FIELD: AssetField = { key: 'lnd_mrk_txt', label: 'Dr.No/Landmark' };
const TYPE_FIELD: AssetField = {
  key: 'strt_lght_typ',
  label: 'Type',
  kind: 'choice',
  options: [
    { id: 1, name: 'Led' },
    { id: 2, name: 'Conventional' },
  ],
};
const WATTAGE_FIELD: AssetField = { key: 'wtg', label: 'Wattage', kind: 'number' };
const POSITION_FIELD: AssetField = { key: 'pstn_id', label: 'Position', kind: 'choice' };
const CCMS_FIELD: AssetField = { key: 'cnctd_ccms', label: 'CCMS', kind: 'yes/no' };
const JUNCTION_FIELD: AssetField = { key: 'jnctn', label: 'Junction', kind: 'yes/no' };
const WORKING_FIELD: AssetField = { key: 'wrkng', label: 'Working', kind: 'yes/no' };
const POLE_FIELD: AssetField = { key: 'strt_lght_pole', label: 'Pole' };
const NEW_OR_EXISTING_FIELD: AssetField = {
  key: 'is_nw_lght_rqrd',
  label: 'New or Existing',
  kind: 'choice',
  options: [
    { id: 1, name: 'New' },
    { id: 2, name: 'Existing' },
  ],
};

/** Sent if a light's location is unknown: the server requires one. */
const PLACEHOLDER_LOCATION = { lat: 16, lng: 80 };
const hasUnknownLocation = ({ lat, lng }: Values) =>
  sameValue(lat, PLACEHOLDER_LOCATION.lat) && sameValue(lng, PLACEHOLDER_LOCATION.lng);

export const STREET_LIGHTS: AssetKind = {
  title: 'Street Lights',
  singularName: 'street light',
  rte: 'streetlights',
  infra_ctgry_id: 6,
  totalCard: { totalKey: 'lght_ct', unit: 'pieces', heading: 'Street Lighting' },
  routes: { roads: 'streetlights', add: 'streetlight', change: 'streetlight' },
  figureLabels: {
    rd_ct: 'Total number of roads',
    st_ct: 'Total number of Street Lights',
    p_wr_ct: 'No.of street lights in works',
    c_wr_ct: 'No.of repaired street lights',
  },
  roadFigureLabels: {
    st_ct: 'Total Street lights',
    wrkng: 'working streetlights',
    nt_wrkng: 'Not working streetlights',
  },
  roadTypeSuffix: 'Road..',
  filterLabel: 'Roads having Streetlights',
  assetCountLabel: 'No.of streetlights',
  worksVisibilityKey: 'vsbl_in',
  idKey: 'rd_strt_lght_id',
  listFields: [{ key: 'strt_lght_nu', label: '#' }],
  locations: [SINGLE_LOCATION],
  optionNameKeys: {
    strt_lght_typ: 'strt_lght_typ_nm',
    cnctd_ccms: 'cnctd_ccms_nm',
    jnctn: 'jnctn_nm',
    wrkng: 'wrkng_nm',
  },
  optionList: {
    fieldKey: 'pstn_id',
    rte: 'wrkMnt/streetlight/get/streetlight/position',
    idKey: 'pstn_id',
    nameKey: 'pstn_nm',
    reloadsOnEdit: true,
  },
  fields: [
    { ...NUMBER_FIELD, formLabel: 'street light number' },
    { ...LANDMARK_FIELD, formLabel: 'Dr.no / landmark' },
    ...[TYPE_FIELD, WATTAGE_FIELD, POSITION_FIELD, CCMS_FIELD, JUNCTION_FIELD, WORKING_FIELD],
  ],
  newAssetFields: [
    POSITION_FIELD,
    TYPE_FIELD,
    WORKING_FIELD,
    CCMS_FIELD,
    JUNCTION_FIELD,
    NUMBER_FIELD,
    LANDMARK_FIELD,
    NEW_OR_EXISTING_FIELD,
    WATTAGE_FIELD,
    POLE_FIELD,
  ],
  defaultValues: { is_nw_lght_rqrd: 1 },
  keysKeptForNextAsset: ['is_nw_lght_rqrd'],
  requiredTexts: {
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
  requestKeys: {
    ...ID_REQUEST_KEYS,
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
  removeServerPlaceholders: (light) =>
    hasUnknownLocation(light) ? { ...light, lat: null, lng: null } : light,
  addServerPlaceholders: (light) => ({
    ...light,
    lat: light['lat'] || PLACEHOLDER_LOCATION.lat,
    lng: light['lng'] || PLACEHOLDER_LOCATION.lng,
    wtg: sameValue(light['wtg'], 0) ? null : light['wtg'] || null,
    strt_lght_pole: light['strt_lght_pole'] || null,
  }),
  hasWorkPhotos: true,
  showsAreaInWorks: true,
  repairPhotos: PHOTOS_BEFORE_REPAIR,
  repairDefaults: NO_LONG_VIEW_PHOTO,
  capitalWorkForm: {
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
      DESCRIPTION_FIELD,
    ],
    photos: PHOTOS_BEFORE_REPAIR,
  },
  texts: {
    addLabel: 'Add street light',
    addedMessage: 'Street light added successful',
    changedMessage: 'streetlight Updated successfully',
    deletedMessage: 'streetlight deleted successfully',
    repairOrderedMessage: 'streetlight sent for work',
  },
};
