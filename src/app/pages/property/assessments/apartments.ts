import { route } from '@app/providers/api-service/route';
import { sameId, sameValue } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { SavableForm } from '@app/town/record-form/record-form';
import { OptionsByKey, Field, MAX, Option, Values, isBlank } from '@app/ui/fields/fields';
import { Apartment, Assessment, Id, Road } from './assessments.records';

export const APARTMENTS_ROUTE = 'assessments/apartments/list';
export const apartmentRoute = (aprtmnt_id: Id) => route`assessments/apartments/${aprtmnt_id}`;
export const linkedAssessmentsRoute = (aprtmnt_id: Id) =>
  route`assessments/apartments/${aprtmnt_id}/assessments`;

interface RoadOption extends Option {
  road: Road;
}

export const toRoadOptions = (roads: readonly Road[] | null): OptionsByKey => ({
  rd_id: (roads ?? []).map((road): RoadOption => ({ id: road.rd_id, name: road.rd_nm, road })),
});

export const isGroupHouse = ({ prprty_typ, prprty_typ_nm }: Apartment) =>
  prprty_typ === 'group_house' || /group house/i.test(prprty_typ_nm ?? '');

const formatCount = (count: unknown, name: string) =>
  Number(count) ? `${count} ${name}${Number(count) > 1 ? 's' : ''}` : '';

/** Describes a building, such as "Apartment Building · 4 floors · 12 flats". */
export function describeBuilding(building: Apartment): string {
  const isGroup = isGroupHouse(building);
  return [
    isGroup ? 'Group House' : 'Apartment Building',
    formatCount(building.flrs_ct, 'floor'),
    isGroup ? '' : formatCount(building.flts_ct, 'flat'),
  ]
    .filter(Boolean)
    .join(' · ');
}

const REQUIRED_LABELS = { name: 'Property Name', address: 'Address', floors: 'Number of Floors' };
const FLATS_REQUIRED_MESSAGE = 'Number of flats is required for apartment buildings';

function describeMissingValues(property: Values): string | undefined {
  const names = Object.entries(REQUIRED_LABELS).flatMap(([key, name]) =>
    isBlank(property[key]) ? name : [],
  );
  if (names.length) return `Please fill in the following required fields: ${names.join(', ')}`;
  return property['type'] === 'apartment' && isBlank(property['flats']) ? FLATS_REQUIRED_MESSAGE : undefined;
}

/** Makes a field required, with an error text as soon as the user leaves it empty. */
const createRequiredSettings = (required: string): Partial<Field> => ({
  required,
  hint: (text, hasLostFocus) => (hasLostFocus && !text.trim() ? required : undefined),
});

export const createNewApartmentForm = (roads: Loadable<OptionsByKey>): SavableForm => {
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
        ...createRequiredSettings('Enter property name'),
      },
      {
        key: 'address',
        label: 'Address',
        placeholder: 'Enter address',
        ...createRequiredSettings('Enter address'),
      },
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
        ...createRequiredSettings('Enter number of floors'),
      },
      {
        key: 'flats',
        label: 'Number of Flats',
        placeholder: 'Enter number of flats',
        kind: 'count',
        min: 1,
        max: MAX.flats,
        ...createRequiredSettings(FLATS_REQUIRED_MESSAGE),
        isVisible: ({ type }) => type === 'apartment',
      },
    ],
    optionLists: roads,
    photos: [{ caption: 'Property Image', photo: 'image' }],
    photosAboveFieldKey: 'type',
    attachesFailedPhoto: true,
    convertPhoto: ({ image }) => image,
    photoTexts: {
      heading: 'Property Image (Optional)',
      take: 'Take Photo',
      change: 'Change Image',
      send: 'Save with Image',
      uploadedMessage: 'Image uploaded successfully',
      uploadFailedTexts: {
        failed: 'Failed to upload image: Unknown error',
        failedWithoutReason: 'Failed to upload image',
        messageMs: 3000,
      },
    },
    findIncompleteReason: describeMissingValues,
    requiredList: (property) =>
      isBlank(property['rd_id'])
        ? undefined
        : { name: 'The road', list: roads, findValue: () => roadOf(property), mustBeFound: true },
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
    listWithNewRecord: () => ({
      rte: APARTMENTS_ROUTE,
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
      messageMs: 3000,
      missingMessageMs: 3000,
    },
  };
};

/** A property to link to a building, as one of its flats. */
export interface UnitToLink {
  assessment: Assessment;
  /** the search text that found the property */
  found?: string;
  flatNo: string;
  floorNo: number;
}
