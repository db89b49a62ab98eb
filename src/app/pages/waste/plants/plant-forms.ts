import type { RecordList } from '@app/providers/records/arrival-checks';
import { route } from '@app/providers/api-service/route';
import { sameValue } from '@app/providers/compare';
import type { SavableForm, OptionList, RecordForm } from '@app/town/record-form/record-form';
import { toInlineFile } from '@app/town/photos/photo';
import { type Field, MAX, type Values, isBlank, isTicked } from '@app/ui/fields/fields';
import type { PlantDetails } from './plants.records';

const TYPE_FIELD: Field = {
  key: 'plnt_type_id',
  label: 'Select Plant Type',
  kind: 'choice',
  required: 'Select the type',
};

const NEW_PLANT_FIELDS: Field[] = [
  { key: 'ulb_id', label: 'Select ULB', kind: 'choice', required: 'Please select ulb' },
  {
    key: 'svm_id',
    label: 'Select Sachivalayam',
    kind: 'choice',
    required: 'Please select sachivalayam',
    isVisible: ({ ulb_id }) => !!ulb_id,
  },
  { key: 'dry_wste_in', label: 'Dry Waste', kind: 'box' },
  { key: 'wt_wste_in', label: 'Wet Waste', kind: 'box' },
];

const COMMON_FIELDS: Field[] = [
  { key: 'cpcty_ct', label: 'Capacity', kind: 'number', required: 'Enter the capacity' },
  { key: 'lnd_lse_in', label: 'Is Land Issued ?', kind: 'box' },
  { key: 'adrs_tx', label: 'Address', kind: 'lines', required: 'Enter the address' },
  {
    key: 'dstnce_fm_ulm_ct',
    label: 'Distance From ULB',
    kind: 'number',
    max: MAX.km,
    required: 'Enter the distance',
  },
  { key: 'tchn_cntct_nm', label: 'Technician Name', required: 'Enter the name' },
  { key: 'tchn_mble_ph', label: 'Technician Mobile', kind: 'phone', required: 'Enter the number' },
  { key: 'cntct_nm', label: 'Incharge Name', required: 'Enter the name' },
  { key: 'cntct_ph', label: 'Incharge Mobile', kind: 'phone', required: 'Enter the number' },
  { key: 'eml_tx', label: 'Email', kind: 'email' },
  { key: 'dscn_tx', label: 'Description', kind: 'lines' },
];

const NUMBER_KEYS = ['cpcty_ct', 'dstnce_fm_ulm_ct', 'tchn_mble_ph', 'cntct_ph'];
const convertForServer = ({ key, kind }: Field, value: unknown) => {
  if (value == null) return value;
  if (kind === 'box') return Number(isTicked(value));
  // A phone number with a leading 0 or + must stay a text.
  return NUMBER_KEYS.includes(key) && /^(?!0\d)[\d.]+$/.test(String(value)) ? Number(value) : value;
};
/** Returns the values to send. */
const valuesToSend = (fields: readonly Field[], entered: Values, stored: Values = {}) =>
  Object.fromEntries(
    fields.flatMap((field) => {
      const value = entered[field.key];
      if (value !== stored[field.key]) return [[field.key, convertForServer(field, value)]];
      return field.kind === 'box' ? [] : [[field.key, value]];
    }),
  );

const TYPE_OPTIONS: OptionList = {
  field: 'plnt_type_id',
  rte: 'admin/app/wasteprocessings/plantTypLst',
  id: 'plnt_type_id',
  name: 'plnt_type_nm',
  selectsSingleOption: true,
  ms: 4000,
};
const TOWN_AND_SECRETARIAT_OPTIONS: OptionList[] = [
  { field: 'ulb_id', rte: 'admin/ulbLst', id: 'ulb_id', name: 'ulb_nm' },
  {
    field: 'svm_id',
    rte: ({ ulb_id }) => (ulb_id ? route`admin/ulb/sachivalayam/${String(ulb_id)}` : undefined),
    optionsKey: 'results',
    id: 'svm_id',
    name: 'svm_nm',
  },
];

/** Where to look for a new plant if its request gets no reply. */
const PLANT_LIST: RecordList = {
  rte: 'admin/app/wasteprocessing/plants/list',
  idOf: ({ plnt_id }) => plnt_id,
  nameOf: ({ plnt_nm, ulb_nm }) => [plnt_nm, ulb_nm].filter(Boolean).join(', '),
  isSimilar: ({ plnt_nm, plnt_type_id }, { body }) =>
    sameValue(plnt_nm, body.plnt_nm) && sameValue(plnt_type_id, body.plnt_type_id),
};

const NAME_FIELD: Field = { key: 'plnt_nm', label: 'Plant Name', required: 'Enter the name' };

/** The photo also sets the plant's location. */
const PHOTO_SETTINGS = {
  photos: [{ caption: 'Photo', photo: 'photo', lat: 'lat', lng: 'lng' }],
  sendsPhotosInline: true,
  convertPhoto: toInlineFile,
} as const;

export const NEW_PLANT_FORM: SavableForm = {
  name: 'plant new',
  heading: 'Add New',
  submitLabel: 'Submit',
  fields: [NAME_FIELD, ...NEW_PLANT_FIELDS, TYPE_FIELD, ...COMMON_FIELDS],
  optionLists: [...TOWN_AND_SECRETARIAT_OPTIONS, TYPE_OPTIONS],
  ...PHOTO_SETTINGS,
  userLocation: { mode: 'once' },
  listWithNewRecord: () => PLANT_LIST,
  parent: 'none',
  request: (entered, { location }) => {
    const { photo, lat = location.lat, lng = location.lng } = entered;
    const untickedBoxes = { lnd_lse_in: 0, dry_wste_in: 0, wt_wste_in: 0 };
    return [
      'admin/app/wasteprocessing/add-plant',
      {
        ...valuesToSend([NAME_FIELD, ...NEW_PLANT_FIELDS, TYPE_FIELD, ...COMMON_FIELDS], {
          ...untickedBoxes,
          ...entered,
        }),
        ...(!!lat && !!lng && { lat, lng }),
        attachments: photo ? [photo] : [],
      },
    ];
  },
  texts: { done: 'Plant Details Added successfully', hasDismissButton: true },
};

/** Returns the form to change a plant. Without a new photo, the plant keeps the old one. */
export function createPlantEditForm(plant: PlantDetails): RecordForm {
  const hasType = Number(plant.plnt_type_id) > 0;
  const record: Values = {
    ...plant,
    dscn_tx: plant.plnt_dscn_tx,
    plnt_type_id: hasType ? plant.plnt_type_id : undefined,
  };
  // Users can correct an old plant without filling in what it never had.
  const fields = [NAME_FIELD, ...(hasType ? [] : [TYPE_FIELD]), ...COMMON_FIELDS].map((field) =>
    isBlank(record[field.key]) ? { ...field, required: undefined } : field,
  );
  return {
    name: `plant ${plant.plnt_id}`,
    heading: 'Update',
    submitLabel: 'Update',
    record,
    rowsBetweenFields: hasType
      ? { belowFieldKey: 'plnt_nm', rows: () => [['Select Plant Type', plant.plnt_type_nm]] }
      : undefined,
    fields,
    optionLists: hasType ? [] : [TYPE_OPTIONS],
    existingPhotos: photosOf(plant),
    ...PHOTO_SETTINGS,
    // Never mix one person's name with another's number when merging changes.
    valueGroups: [
      ['tchn_cntct_nm', 'tchn_mble_ph'],
      ['cntct_nm', 'cntct_ph'],
    ],
    request: (entered) => {
      const { photo, lat, lng } = entered;
      return [
        'admin/app/wasteprocessing/update-plant',
        {
          plnt_id: plant.plnt_id,
          ...valuesToSend(fields, entered, record),
          ...(!!photo && !!lat && !!lng && { lat, lng }),
          attachments: photo ? [photo] : [],
        },
      ];
    },
    texts: { done: 'Plant Details Updated successfully', hasDismissButton: true },
  };
}

export const photosOf = (plant: PlantDetails | undefined) =>
  plant?.attachments?.length ? plant.attachments.map(({ base64 }) => ({ url: base64 })) : undefined;
