import type { PhotoSlot } from '@app/town/record-form/record-form';
import type { Field } from '@app/ui/fields/fields';
import type { AssetField, AssetKind, CapitalWorkForm, AssetLocation, RequestKeys } from './asset-kind';

/** The start of a long asset, such as a drain. */
export const START_LOCATION: AssetLocation = {
  name: 'Start',
  photoHeading: 'Initial image(Long view)',
  uploadTimeKey: 'intl_img_upld_ts',
  photo: 'img_url_txt_intl',
  lat: 'strtlat',
  lng: 'strtlng',
  requestKeys: {
    photo: { add: 'img_url_strt', change: 'img_url_txt_intl' },
    lat: { add: 'strtlat', change: 'estrtlat' },
    lng: { add: 'strtlng', change: 'estrtlng' },
  },
};
export const END_LOCATION: AssetLocation = {
  name: 'End',
  photoHeading: 'Final image',
  uploadTimeKey: 'fnl_img_upld_ts',
  photo: 'img_url_txt_fnl',
  lat: 'endlat',
  lng: 'endlng',
  requestKeys: {
    photo: { add: 'img_url_end', change: 'img_url_txt_fnl' },
    lat: { add: 'endlat', change: 'eendlat' },
    lng: { add: 'endlng', change: 'eendlng' },
  },
};

export const START_AND_END_LOCATIONS: readonly AssetLocation[] = [START_LOCATION, END_LOCATION];

/** The location of a small asset, such as a street light. */
export const SINGLE_LOCATION: AssetLocation = {
  name: '',
  photoHeading: 'Initial image(Long view)',
  uploadTimeKey: 'intl_img_upld_ts',
  photo: 'img_url_txt',
  lat: 'lat',
  lng: 'lng',
  requestKeys: {
    photo: { add: 'img_url', change: 'img_url_txt' },
    lat: { add: 'lat', change: 'lat' },
    lng: { add: 'lng', change: 'lng' },
  },
};

const createLandmarkSettings = ({ start, end }: SizedAssetKeys['landmarks']) => ({
  fields: [
    { key: start, label: 'Start Land Mark' },
    { key: end, label: 'End Landmark', placeholder: 'Dr.no/ landmark' },
  ] as const,
  newAssetFields: [
    { key: start, label: 'Dr.no / Start landmark', placeholder: 'Dr.no/ Start landmark' },
    { key: end, label: 'Dr.no / End landmark', placeholder: 'Dr.no/ End landmark' },
  ] as const,
  requestKeys: {
    [start]: { add: 'strtlnd_mrk_txt', change: 'strtlnd_mrk_txt' },
    [end]: { add: 'endlnd_mrk_txt', change: 'endlnd_mrk_txt' },
  } satisfies Record<string, RequestKeys>,
});

/** What requests call the ids of the road, the secretariat and the kind of asset. */
export const ID_REQUEST_KEYS = {
  rd_id: { add: 'rd_id', repair: 'rd_id' },
  svm_id: { add: 'svm_id' },
  infra_ctgry_id: { add: 'infra_ctgry_id', repair: 'infra_ctgry_id' },
} satisfies Record<string, RequestKeys>;

/** Photos of an asset before its repair. */
export const PHOTOS_BEFORE_REPAIR: readonly PhotoSlot[] = [
  { caption: 'Long View', photo: 'intl_lng_img_url_tx' },
  { caption: 'Short View', photo: 'intl_shrt_img_url_tx' },
];
/** Sent if the user has taken no photo from a distance. */
export const NO_LONG_VIEW_PHOTO = { intl_lng_img_url_tx: '' };
export const PHOTOS_AFTER_REPAIR: readonly PhotoSlot[] = [
  { caption: 'Final Long View', photo: 'fnl_lng_img_url_tx' },
  { caption: 'Final Short View', photo: 'fnl_shrt_img_url_tx' },
];

export const DESCRIPTION_FIELD: Field = { key: 'cmnt_txt', label: 'Description', kind: 'lines' };

/** Landmarks where a capital work begins and ends. */
export const LANDMARK_FIELDS: readonly Field[] = [
  { key: 'strt_lnd', label: 'start land mark' },
  { key: 'end_lnd', label: 'end land mark' },
];

const START_AND_END_PHOTOS: readonly PhotoSlot[] = [
  { caption: 'Long View Start', photo: 'intl_lng_img_url_tx' },
  { caption: 'Short View Start', photo: 'intl_shrt_img_url_tx' },
  { caption: 'Long View End', photo: 'lng_img_txt_end' },
  { caption: 'Short View End', photo: 'shrt_img_txt_end' },
];

export const createFieldsAndPhotos = (...fields: Field[]): Pick<CapitalWorkForm, 'fields' | 'photos'> => ({
  fields: [...fields, DESCRIPTION_FIELD],
  photos: START_AND_END_PHOTOS,
});

interface SizedAssetKeys {
  id: string;
  landmarks: { start: string; end: string };
  size: { length: string; width: string; height: string };
}

/** Returns the settings shared by all kinds of assets that have a length, width and height. */
export function createAssetSettingsWithSize(
  name: string,
  heading: string,
  { id, landmarks, size: { length, width, height } }: SizedAssetKeys,
) {
  const landmarkSettings = createLandmarkSettings(landmarks);
  return {
    singularName: name.toLowerCase(),
    idKey: id,
    listFields: [{ key: id, label: '#' }],
    figureLabels: {
      rd_ct: 'Total number of roads',
      st_ct: `Total number of ${name}s`,
      p_wr_ct: `No.of ${name}s in works`,
      c_wr_ct: `No.of repaired ${name}s`,
    },
    assetCountLabel: 'No.of streetlights',
    fields: [
      ...landmarkSettings.fields,
      { key: length, label: `${name} Length`, placeholder: 'Length', kind: 'number' },
      { key: width, label: `${name} Width`, placeholder: 'Width', kind: 'number' },
      { key: height, label: `${name} Height`, placeholder: 'Height', kind: 'number' },
    ],
    newAssetFields: [
      ...landmarkSettings.newAssetFields,
      { key: length, label: 'Length', kind: 'number', textAbove: () => heading },
      { key: width, label: 'Width', kind: 'number' },
      { key: height, label: 'Height', kind: 'number' },
    ],
    requestKeys: {
      ...ID_REQUEST_KEYS,
      [id]: { change: id, repair: 'infra_id' },
      ...landmarkSettings.requestKeys,
      [length]: { add: 'lngth', change: 'e_lngth_ct' },
      [width]: { add: 'wdth', change: 'e_wdth_ct' },
      [height]: { add: 'hgt', change: 'e_hght_ct' },
    },
    hasWorkPhotos: true,
    repairPhotos: [...PHOTOS_BEFORE_REPAIR, ...PHOTOS_AFTER_REPAIR],
  } satisfies Partial<AssetKind>;
}

/** Returns the form to plan a capital work with a length, width and height. */
export const createSizedWorkForm = (path: string, placeholder: string): CapitalWorkForm => ({
  path,
  ...createFieldsAndPhotos(
    ...LANDMARK_FIELDS,
    { key: 'lngth', label: 'Length(m)', kind: 'number' },
    { key: 'wdth', label: 'Width(m)', kind: 'number' },
    { key: 'hgt', label: 'Height(m)', placeholder, kind: 'number' },
  ),
});

export const DRAIN_LANDMARK_SETTINGS = createLandmarkSettings({ start: 'strt_lctn_nm', end: 'end_lctn_nm' });
export const STARTS_ON_THIS_ROAD_FIELD: AssetField = {
  key: 'drn_strtng_frm_ths_rd',
  label: 'Drain starting from this road',
  kind: 'box',
};
export const LONG_SLOPE_FIELD: AssetField = { key: 'lng_slp_in', label: 'Long Slope', kind: 'box' };
export const DRAIN_ID_FIELD: Field = { key: 'rd_drn_id', label: 'Drain ID' };
export const DRAIN_HOUSE_COUNT_FIELD: Field = { key: 'count', label: 'Number of houses connected' };
export const DRAIN_REQUEST_KEYS = {
  ...ID_REQUEST_KEYS,
  rd_drn_id: { change: 'drn_id', repair: 'infra_id' },
  count: { add: 'hs_ct', change: 'e_hsct', repair: 'drn_hse_ct' },
  ...DRAIN_LANDMARK_SETTINGS.requestKeys,
  drn_strtng_frm_ths_rd: { add: 'drnstrtin', change: 'e_drnstrtin', repair: 'drnstrtin' },
  lng_slp_in: { add: 'isinitOnr', change: 'e_isinitOnr', repair: 'isinitOnr' },
} satisfies Record<string, RequestKeys>;
