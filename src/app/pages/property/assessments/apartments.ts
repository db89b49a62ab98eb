import { route } from '@app/providers/api-service/route';
import { sameId, sameValue } from '@app/providers/same';
import { Loadable } from '@app/providers/loadable';
import { SavableForm } from '@app/town/record-form/record-form';
import { Choices, Field, MAX, Option, Values, isNothing } from '@app/ui/fields/fields';
import { Apartment, Assessment, Id, Road } from './assessments.records';

export const APARTMENTS = 'assessments/apartments/list';
export const apartmentAt = (aprtmnt_id: Id) => route`assessments/apartments/${aprtmnt_id}`;
export const flatsOf = (aprtmnt_id: Id) => route`assessments/apartments/${aprtmnt_id}/assessments`;

interface RoadOption extends Option {
  road: Road;
}

export const roadChoices = (roads: readonly Road[] | null): Choices => ({
  rd_id: (roads ?? []).map((road): RoadOption => ({ id: road.rd_id, name: road.rd_nm, road })),
});

export const isGroupHouse = ({ prprty_typ, prprty_typ_nm }: Apartment) =>
  prprty_typ === 'group_house' || /group house/i.test(prprty_typ_nm ?? '');

const counted = (count: unknown, name: string) =>
  Number(count) ? `${count} ${name}${Number(count) > 1 ? 's' : ''}` : '';

/** Describes a building, such as "Apartment Building · 4 floors · 12 flats". */
export function summaryOf(building: Apartment): string {
  const isGroup = isGroupHouse(building);
  return [
    isGroup ? 'Group House' : 'Apartment Building',
    counted(building.flrs_ct, 'floor'),
    isGroup ? '' : counted(building.flts_ct, 'flat'),
  ]
    .filter(Boolean)
    .join(' · ');
}

const NEEDED = { name: 'Property Name', address: 'Address', floors: 'Number of Floors' };
const NO_FLATS = 'Number of flats is required for apartment buildings';

function missing(property: Values): string | undefined {
  const names = Object.entries(NEEDED).flatMap(([key, name]) => (isNothing(property[key]) ? name : []));
  if (names.length) return `Please fill in the following required fields: ${names.join(', ')}`;
  return property['type'] === 'apartment' && isNothing(property['flats']) ? NO_FLATS : undefined;
}

/** Makes a field required, with an error text as soon as the user leaves it empty. */
const needed = (required: string): Partial<Field> => ({
  required,
  hint: (text, isLeft) => (isLeft && !text.trim() ? required : undefined),
});

export const newProperty = (roads: Loadable<Choices>): SavableForm => {
  const roadOf = ({ rd_id }: Values) =>
    (roads.value()['rd_id'] as RoadOption[] | undefined)?.find(({ id }) => sameId(id, rd_id))?.road;
  return {
    name: 'new apartment',
    heading: 'Add New Property',
    submitLabel: 'Save Property',
    note: 'Fields marked with * are required',
    record: { type: 'apartment' },
    fields: [
      {
        key: 'name',
        label: 'Property Name',
        placeholder: 'Enter property name',
        ...needed('Enter property name'),
      },
      { key: 'address', label: 'Address', placeholder: 'Enter address', ...needed('Enter address') },
      { key: 'rd_id', label: 'Road', kind: 'choice' },
      {
        key: 'type',
        label: 'Property Type',
        kind: 'choice',
        required: 'Choose the property type',
        options: [
          { id: 'apartment', name: 'Apartment Building' },
          { id: 'group_house', name: 'Group House' },
        ],
      },
      {
        key: 'floors',
        label: 'Number of Floors',
        placeholder: 'Enter number of floors',
        kind: 'count',
        min: 1,
        max: MAX.floors,
        ...needed('Enter number of floors'),
      },
      {
        key: 'flats',
        label: 'Number of Flats',
        placeholder: 'Enter number of flats',
        kind: 'count',
        min: 1,
        max: MAX.flats,
        ...needed(NO_FLATS),
        isVisible: ({ type }) => type === 'apartment',
      },
    ],
    optionLists: roads,
    photos: [{ caption: 'Property Image', photo: 'image' }],
    photosAboveField: 'type',
    attachesFailedPhoto: true,
    convertPhoto: ({ image }) => image,
    photoTexts: {
      heading: 'Property Image (Optional)',
      take: 'Take Photo',
      change: 'Change Image',
      send: 'Save with Image',
      storedValues: 'Image uploaded successfully',
      lost: {
        failed: 'Failed to upload image: Unknown error',
        failedWithoutReason: 'Failed to upload image',
        ms: 3000,
      },
    },
    whyIncomplete: missing,
    requiredList: (property) =>
      isNothing(property['rd_id'])
        ? undefined
        : { name: 'The road', list: roads, its: () => roadOf(property), isChosen: true },
    request: (property) => {
      const { name, address, type, floors, flats, image } = property;
      return [
        'assessments/apartments/add',
        {
          aprtmnt_nm: name,
          adrs_txt: address,
          dscrptn_txt: '',
          prprty_typ: type,
          flrs_ct: Number(floors),
          flts_ct: Number(flats ?? 0),
          image: image ?? null,
          rd_id: roadOf(property) ?? null,
        },
      ];
    },
    recordList: () => ({
      rte: APARTMENTS,
      idOf: ({ aprtmnt_id }) => aprtmnt_id,
      nameOf: ({ aprtmnt_nm, adrs_txt }) => [aprtmnt_nm, adrs_txt].filter(Boolean).join(', '),
      isSimilar: (row, { body }) =>
        sameValue(row['aprtmnt_nm'], body.aprtmnt_nm) && sameValue(row['adrs_txt'], body.adrs_txt),
    }),
    parent: 'none',
    texts: {
      done: 'Property added successfully',
      failed: 'An error occurred while adding property',
      showsReason: true,
      failedWithoutReason: 'Failed to add property',
      ms: 3000,
      missingMs: 3000,
    },
  };
};

/** A property to link to a building, as one of its flats. */
export interface Unit {
  assessment: Assessment;
  /** the search text that found the property */
  found?: string;
  flatNo: string;
  floorNo: number;
}
