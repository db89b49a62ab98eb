import type { Listed } from '@app/providers/api-service/looks';
import { route } from '@app/providers/api-service/route';
import type { Point } from '@app/providers/position/point';
import { sameValue } from '@app/providers/same';
import type { OpenForm, OptionList } from '@app/town/record-form/record-form';
import { inline } from '@app/town/photos/photos';
import { type Field, MOST, isTicked } from '@app/ui/fields/fields';
import type { PlantDetails } from './plants.records';

const TYPE: Field = {
  key: 'plnt_type_id',
  label: 'Select Plant Type',
  kind: 'choice',
  required: 'Select the type',
};

/** Asked for once, when a plant is added. */
const ONCE: Field[] = [
  { key: 'ulb_id', label: 'Select ULB', kind: 'choice', required: 'Please select ulb' },
  {
    key: 'svm_id',
    label: 'Select Sachivalayam',
    kind: 'choice',
    required: 'Please select sachivalayam',
    when: ({ ulb_id }) => !!ulb_id,
  },
  { key: 'dry_wste_in', label: 'Dry Waste', kind: 'box' },
  { key: 'wt_wste_in', label: 'Wet Waste', kind: 'box' },
];

const FIELDS: Field[] = [
  { key: 'cpcty_ct', label: 'Capacity', kind: 'number', required: 'Enter the capacity' },
  { key: 'lnd_lse_in', label: 'Is Land Issued ?', kind: 'box' },
  { key: 'adrs_tx', label: 'Address', kind: 'lines', required: 'Enter the address' },
  {
    key: 'dstnce_fm_ulm_ct',
    label: 'Distance From ULB',
    kind: 'number',
    max: MOST.km,
    required: 'Enter the distance',
  },
  { key: 'tchn_cntct_nm', label: 'Technician Name', required: 'Enter the name' },
  { key: 'tchn_mble_ph', label: 'Technician Mobile', kind: 'phone', required: 'Enter the number' },
  { key: 'cntct_nm', label: 'Incharge Name', required: 'Enter the name' },
  { key: 'cntct_ph', label: 'Incharge Mobile', kind: 'phone', required: 'Enter the number' },
  { key: 'eml_tx', label: 'Email', kind: 'email' },
  { key: 'dscn_tx', label: 'Description', kind: 'lines' },
];

/** These go out as numbers, also when they were typed. */
const NUMBERS = ['cpcty_ct', 'dstnce_fm_ulm_ct', 'tchn_mble_ph', 'cntct_ph'];
/** A phone number that begins with 0 or + is none. */
const asSent = (key: string, value: unknown) =>
  NUMBERS.includes(key) && /^(?!0\d)[\d.]+$/.test(String(value)) ? Number(value) : value;

const TYPES: OptionList = {
  field: 'plnt_type_id',
  rte: 'admin/app/wasteprocessings/plantTypLst',
  id: 'plnt_type_id',
  name: 'plnt_type_nm',
  choosesOnly: true,
  ms: 4000,
};
const PLACES: OptionList[] = [
  { field: 'ulb_id', rte: 'admin/ulbLst', id: 'ulb_id', name: 'ulb_nm' },
  {
    field: 'svm_id',
    rte: ({ ulb_id }) => (ulb_id ? route`admin/ulb/sachivalayam/${String(ulb_id)}` : undefined),
    in: 'results',
    id: 'svm_id',
    name: 'svm_nm',
  },
];

/** The plant's photo: the stored ones, or a new one, which brings its place. */
type Placed = Point & { attachments: object };

/** As a row of the lists of plants tells it. */
const inPlants: Listed = {
  rte: 'admin/app/wasteprocessing/plants/list',
  idOf: ({ plnt_id }) => plnt_id,
  nameOf: ({ plnt_nm, ulb_nm }) => [plnt_nm, ulb_nm].filter(Boolean).join(', '),
  isLike: ({ plnt_nm, plnt_type_id }, { body }) =>
    sameValue(plnt_nm, body.plnt_nm) && sameValue(plnt_type_id, body.plnt_type_id),
};

/**
 * Adds a plant, or changes the one that is given; a place that wasn't read leaves the stored one alone. `read`
 * brings the plant as it is now.
 */
export function plantForm(
  plant?: PlantDetails,
  read?: (plant: PlantDetails) => Promise<PlantDetails | null | undefined>,
): OpenForm {
  const isNew = !plant?.plnt_id;
  const hasType = Number(plant?.plnt_type_id) > 0;
  const anew = async () => {
    const now = await read?.(plant!);
    return now && plantForm(now);
  };
  return {
    name: `plant ${plant?.plnt_id ?? 'new'}`,
    heading: isNew ? 'Add New' : 'Update',
    button: isNew ? 'Submit' : 'Update',
    record: { ...plant, dscn_tx: plant?.plnt_dscn_tx },
    among: hasType
      ? { below: 'plnt_nm', rows: () => [['Select Plant Type', plant!.plnt_type_nm]] }
      : undefined,
    fields: [
      { key: 'plnt_nm', label: 'Plant Name', required: 'Enter the name' },
      ...(isNew ? ONCE : []),
      ...(hasType ? [] : [TYPE]),
      ...FIELDS,
    ],
    lists: [...(isNew ? PLACES : []), ...(hasType ? [] : [TYPES])],
    shown: photosOf(plant),
    photos: [{ caption: 'Photo', photo: 'attachments', lat: 'lat', lng: 'lng' }],
    inline: true,
    photoAs: inline,
    // A plant that is known stays where it was photographed last.
    here: isNew ? { as: 'once' } : undefined,
    ...(isNew ? { listed: () => inPlants } : { anew }),
    request: (entered, { at }) => {
      const keys = ['plnt_nm', ...(hasType ? [] : ['plnt_type_id']), ...FIELDS.map(({ key }) => key)];
      const values = Object.fromEntries(keys.map((key) => [key, asSent(key, entered[key])]));
      const touched = 'lnd_lse_in' in entered && { lnd_lse_in: Number(isTicked(values['lnd_lse_in'])) };
      const { attachments: photo, lat = at.lat, lng = at.lng } = entered as Partial<Placed>;
      const place = lat && lng ? { lat, lng } : {};
      // A plant keeps its photo until there is a new one.
      const attachments = photo && !Array.isArray(photo) ? [photo] : [];
      const renewed = { ...(attachments.length && place), attachments };
      return isNew
        ? [
            'admin/app/wasteprocessing/add-plant',
            {
              ...values,
              lnd_lse_in: Number(isTicked(entered['lnd_lse_in'])),
              svm_id: entered['svm_id'],
              ulb_id: entered['ulb_id'],
              dry_wste_in: Number(isTicked(entered['dry_wste_in'])),
              wt_wste_in: Number(isTicked(entered['wt_wste_in'])),
              ...place,
              attachments,
            },
          ]
        : [
            'admin/app/wasteprocessing/update-plant',
            { plnt_id: plant.plnt_id, ...values, ...touched, ...renewed },
          ];
    },
    texts: {
      done: isNew ? 'Plant Details Added successfully' : 'Plant Details Updated successfully',
      dismiss: true,
    },
  };
}

export const photosOf = (plant: PlantDetails | undefined) =>
  plant?.attachments?.length ? plant.attachments.map(({ base64 }) => ({ url: base64 })) : undefined;
