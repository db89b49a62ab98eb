import { sameValue } from '@app/providers/compare';
import { SavableForm, RecordForm } from '@app/town/record-form/record-form';
import { Field, Values, isBlank } from '@app/ui/fields/fields';
import { PotholeDeclaration, PotholeRecord, RoadOrWork } from './potholes.records';

const UNITS_NOTE = 'All inputs in meters';
/** A size in metres. 0 isn't accepted: it means "not measured". */
const SIZE_IN_METRES = { kind: 'number', min: 0.01 } as const;
const SIZE_FIELDS: Field[] = [
  { key: 'pthle_lngth_ct', label: 'Length', ...SIZE_IN_METRES, required: 'Enter Length' },
  { key: 'pthle_wdth_ct', label: 'Width', ...SIZE_IN_METRES, required: 'Enter Width' },
  { key: 'pthle_dpth_ct', label: 'Depth', ...SIZE_IN_METRES, required: 'Enter Depth' },
];

/** Returns the request that lists the potholes of a road or a work. */
export const createPotholeListRequest = ({ rd_id, wrk_id, svm_id }: RoadOrWork) =>
  ['wrkMnt/roads/potholes/list', { rd_id, wrk_id, svm_id }] as const;

/** The form to declare a pothole. The latest photo sets the location. */
export const createNewPotholeForm = ({ rd_id, wrk_id, ulb_id, svm_id, rd_nm }: RoadOrWork): SavableForm => ({
  name: `pothole on road ${rd_id}`,
  heading: rd_nm ?? 'Road Repair Works',
  submitLabel: 'Add Road Repair Work',
  note: UNITS_NOTE,
  fields: SIZE_FIELDS,
  photos: [
    { caption: 'Long View', photo: 'lng_vw_img_txt', lat: 'lat', lng: 'lng' },
    { caption: 'Short View', photo: 'shrt_vw_img_txt', lat: 'lat', lng: 'lng' },
  ],
  request: (record) => {
    const body: PotholeDeclaration = {
      ...{ rd_id, ulb_id, svm_id, lng_vw_img_txt: '', shrt_vw_img_txt: '' },
      ...record,
    };
    return ['admin/app/addpothole', body];
  },
  texts: { done: 'Pothole Created' },
  keysKeptForNextRecord: [],
  listWithNewRecord() {
    const [rte, post] = createPotholeListRequest({ rd_id, wrk_id, svm_id });
    return {
      rte,
      post,
      idOf: ({ pthle_id }) => pthle_id,
      nameOf: ({ pthle_id, fst_nm, pthle_lngth_ct, pthle_wdth_ct, pthle_dpth_ct }) =>
        [
          `Road Repair Works ID : ${pthle_id}, ${pthle_lngth_ct} x ${pthle_wdth_ct} x ${pthle_dpth_ct} m`,
          fst_nm,
        ]
          .filter(Boolean)
          .join(', '),
      isSimilar: (pothole, { body }) => SIZE_FIELDS.every(({ key }) => sameValue(pothole[key], body[key])),
    };
  },
  parent: 'none',
});

export const CHANGED_MESSAGE = 'This has changed. Check it before you go on.';

/** The form to correct the size and location of a pothole that isn't approved yet. */
export function createEditPotholeForm(pothole: PotholeRecord): RecordForm {
  const { pthle_id, pthle_lngth_ct, pthle_wdth_ct, pthle_dpth_ct, lat, lng } = pothole;
  return {
    name: `pothole ${pthle_id}`,
    heading: `Road Repair Works ID : ${pthle_id}`,
    submitLabel: 'Save',
    note: UNITS_NOTE,
    record: { pthle_lngth_ct, pthle_wdth_ct, pthle_dpth_ct, lat, lng },
    fields: SIZE_FIELDS.map((field) => ({
      ...field,
      label: field.label.toLowerCase(),
      // A length, width or depth that isn't stored yet can stay empty.
      required: isBlank(pothole[field.key as keyof PotholeRecord]) ? undefined : field.required,
    })),
    movablePins: [{ name: 'Location', lat: 'lat', lng: 'lng' }],
    valueGroups: [SIZE_FIELDS.map(({ key }) => key)],
    request: (record: Values) => ['admin/app/Updatepothole', { pthle_id, ...record }],
    texts: { done: 'Pothole Updated successfully' },
  };
}
