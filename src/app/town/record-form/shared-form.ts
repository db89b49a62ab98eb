import type { SharedRecord } from '@app/providers/records/shared-record';
import type { ValueGroups } from '@app/providers/records/changes';
import { Point, distance, pointOf } from '@app/providers/position/point';
import { Choices, Values, isNothing, numbersIn, rowsOf } from '@app/ui/fields/fields';
import { SavableForm, RecordForm, RereadForm, slotsOf } from './record-form';

/** Returns the record's values, to notice a colleague's changes. Fields that the server leaves out are null. */
function valuesOf({ fields = [], record, storedValues, action, ...form }: RecordForm): Values {
  if (action) return storedValues ?? {};
  // Photos that were sent inside the request can't be compared: the server returns only their addresses.
  const photos = form.sendsPhotosInline ? [] : slotsOf(form).map(({ photo }) => photo);
  const keys = [...fields.map(({ key }) => key), ...photos];
  return { ...Object.fromEntries(keys.map((key) => [key, null])), ...record, ...storedValues };
}

/** Removes the nulls that `valuesOf()` has added: they must not be sent. */
export const withoutLacking = (values: Values, { record, storedValues }: RecordForm): Values => {
  const known: Values = { ...record, ...storedValues };
  return Object.fromEntries(
    Object.entries(values).filter(([key, value]) => value !== null || known[key] !== undefined),
  );
};

type Named = Pick<RecordForm, 'fields' | 'photos' | 'movablePins' | 'record'>;

const DIRECTIONS = ['north', 'north-east', 'east', 'south-east', 'south', 'south-west', 'west', 'north-west'];

function describeLocation(at?: Point, was?: Point) {
  if (!at) return '–';
  if (!was) return `${at.lat.toFixed(5)}, ${at.lng.toFixed(5)}`;
  const metres = Math.round(distance(was, at));
  const east = (at.lng - was.lng) * Math.cos((at.lat * Math.PI) / 180);
  const direction = Math.round(Math.atan2(east, at.lat - was.lat) / (Math.PI / 4));
  return metres ? `${metres} m ${DIRECTIONS[(direction + 8) % 8]} of where it was` : 'where it was';
}

function locationsOnMap(form: Named) {
  const { movablePins = [] } = form;
  const hasOwnMap = ![...movablePins, ...slotsOf(form)].some(({ lat }) => lat === 'lat');
  return hasOwnMap ? [...movablePins, { name: '', lat: 'lat', lng: 'lng' }] : movablePins;
}

/** Returns groups of keys that count as one value, such as `['photo', 'lat', 'lng']`. */
function togetherIn(form: RecordForm): ValueGroups {
  const photos = slotsOf(form).map(({ photo, lat, lng }) =>
    [photo, lat, lng].filter((key) => key !== undefined),
  );
  const places = locationsOnMap(form).map(({ lat, lng }) => [lat, lng]);
  return [...(form.valueGroups ?? []), ...photos, ...places].reduce<string[][]>((all, group) => {
    const overlapping = all.filter((other) => other.some((key) => group.includes(key)));
    return [
      ...all.filter((other) => !overlapping.includes(other)),
      [...new Set([...overlapping.flat(), ...group])],
    ];
  }, []);
}

const numbersOf = (form: RecordForm) => [
  ...numbersIn(form.fields ?? []),
  ...[...locationsOnMap(form), ...slotsOf(form)]
    .flatMap(({ lat, lng }) => [lat, lng])
    .filter((key) => key !== undefined),
];

/** Describes values in words, such as "Name: Hill Tank, Location: 111 m north of where it was". */
export function describeValues(
  form: Named,
  choices: Choices,
  keys: readonly string[],
  record: Values,
): string {
  const { fields = [], photos } = form;
  const isWanted = (key?: string) => key !== undefined && keys.includes(key);
  const locationOf = (lat: string, lng: string) => {
    const [at, was] = [record, form.record].map((it) => pointOf({ lat: it?.[lat], lng: it?.[lng] }));
    return describeLocation(at, was);
  };
  const rows = rowsOf(
    fields.filter(({ key }) => isWanted(key)),
    record,
    choices,
  );
  const lines = [
    ...rows.map(([label, value]) => `${label}: ${value ?? '–'}`),
    ...slotsOf(form).flatMap(({ photo, caption }) =>
      isWanted(photo) ? (isNothing(record[photo]) ? `${caption}: –` : caption) : [],
    ),
    ...(photos && 'limit' in photos && isWanted(photos.photos) ? [photos.label] : []),
    ...locationsOnMap(form).flatMap(({ name, lat, lng }) =>
      isWanted(lat) ? `${name || 'Location'}: ${locationOf(lat, lng)}` : [],
    ),
  ];
  return [...new Set(lines)].join(', ');
}

/** Lets `Records` notice what a colleague has changed in the form's record. */
export const sharedRecordOf = (
  form: SavableForm & { reread: object },
  choices: () => Choices,
): SharedRecord<RereadForm> => ({
  seenVersion: () => ({ ...form, whyReadOnly: undefined }),
  read: form.reread,
  whyReadOnly: ({ whyReadOnly }) => whyReadOnly,
  values: valuesOf,
  valueGroups: togetherIn(form),
  numericKeys: () => numbersOf(form),
  describe: (keys, values) =>
    form.action ? keys.map((key) => values[key]).join(', ') : describeValues(form, choices(), keys, values),
});
