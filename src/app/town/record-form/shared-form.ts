import type { SharedRecord } from '@app/providers/records/shared-record';
import type { ValueGroups } from '@app/providers/records/changes';
import { Point, distance, pointOf } from '@app/providers/position/point';
import { OptionsByKey, Values, isBlank, toLabelRows, numericFieldKeys } from '@app/ui/fields/fields';
import { SavableForm, RecordForm, RereadForm, photoSlotsOf } from './record-form';

/** Returns the record's values, to notice a colleague's changes. Fields that the server leaves out are null. */
function valuesOf({ fields = [], record, storedValues, action, ...form }: RecordForm): Values {
  if (action) return storedValues ?? {};
  // Photos that were sent inside the request can't be compared: the server returns only their addresses.
  const photos = form.sendsPhotosInline ? [] : photoSlotsOf(form).map(({ photo }) => photo);
  const keys = [...fields.map(({ key }) => key), ...photos];
  return { ...Object.fromEntries(keys.map((key) => [key, null])), ...record, ...storedValues };
}

/** Removes the nulls that `valuesOf()` has added: they must not be sent. */
export const omitAddedNulls = (values: Values, { record, storedValues }: RecordForm): Values => {
  const serverValues: Values = { ...record, ...storedValues };
  return Object.fromEntries(
    Object.entries(values).filter(([key, value]) => value !== null || serverValues[key] !== undefined),
  );
};

type DescribedForm = Pick<RecordForm, 'fields' | 'photos' | 'movablePins' | 'record'>;

const DIRECTIONS = ['north', 'north-east', 'east', 'south-east', 'south', 'south-west', 'west', 'north-west'];

function describeLocation(point?: Point, previousPoint?: Point) {
  if (!point) return '–';
  if (!previousPoint) return `${point.lat.toFixed(5)}, ${point.lng.toFixed(5)}`;
  const metres = Math.round(distance(previousPoint, point));
  const east = (point.lng - previousPoint.lng) * Math.cos((point.lat * Math.PI) / 180);
  const direction = Math.round(Math.atan2(east, point.lat - previousPoint.lat) / (Math.PI / 4));
  return metres ? `${metres} m ${DIRECTIONS[(direction + 8) % 8]} of where it was` : 'where it was';
}

function locationKeysOf(form: DescribedForm) {
  const { movablePins = [] } = form;
  const hasOwnMap = ![...movablePins, ...photoSlotsOf(form)].some(({ lat }) => lat === 'lat');
  return hasOwnMap ? [...movablePins, { name: '', lat: 'lat', lng: 'lng' }] : movablePins;
}

/** Returns groups of keys that count as one value, such as `['photo', 'lat', 'lng']`. */
function valueGroupsOf(form: RecordForm): ValueGroups {
  const photos = photoSlotsOf(form).map(({ photo, lat, lng }) =>
    [photo, lat, lng].filter((key) => key !== undefined),
  );
  const locations = locationKeysOf(form).map(({ lat, lng }) => [lat, lng]);
  return [...(form.valueGroups ?? []), ...photos, ...locations].reduce<string[][]>((all, group) => {
    const overlapping = all.filter((other) => other.some((key) => group.includes(key)));
    return [
      ...all.filter((other) => !overlapping.includes(other)),
      [...new Set([...overlapping.flat(), ...group])],
    ];
  }, []);
}

const numericKeysOf = (form: RecordForm) => [
  ...numericFieldKeys(form.fields ?? []),
  ...[...locationKeysOf(form), ...photoSlotsOf(form)]
    .flatMap(({ lat, lng }) => [lat, lng])
    .filter((key) => key !== undefined),
];

/** Describes values in words, such as "Name: Hill Tank, Location: 111 m north of where it was". */
export function describeValues(
  form: DescribedForm,
  optionsByKey: OptionsByKey,
  keys: readonly string[],
  record: Values,
): string {
  const { fields = [], photos } = form;
  const isIncluded = (key?: string) => key !== undefined && keys.includes(key);
  const locationOf = (lat: string, lng: string) => {
    const [point, previousPoint] = [record, form.record].map((it) =>
      pointOf({ lat: it?.[lat], lng: it?.[lng] }),
    );
    return describeLocation(point, previousPoint);
  };
  const rows = toLabelRows(
    fields.filter(({ key }) => isIncluded(key)),
    record,
    optionsByKey,
  );
  const lines = [
    ...rows.map(([label, value]) => `${label}: ${value ?? '–'}`),
    ...photoSlotsOf(form).flatMap(({ photo, caption }) =>
      isIncluded(photo) ? (isBlank(record[photo]) ? `${caption}: –` : caption) : [],
    ),
    ...(photos && 'limit' in photos && isIncluded(photos.key) ? [photos.label] : []),
    ...locationKeysOf(form).flatMap(({ name, lat, lng }) =>
      isIncluded(lat) ? `${name || 'Location'}: ${locationOf(lat, lng)}` : [],
    ),
  ];
  return [...new Set(lines)].join(', ');
}

/** Lets `Records` notice what a colleague has changed in the form's record. */
export const sharedRecordOf = (
  form: SavableForm & { reread: object },
  optionsByKey: () => OptionsByKey,
): SharedRecord<RereadForm> => ({
  seenVersion: () => ({ ...form, whyReadOnly: undefined }),
  reread: form.reread,
  whyReadOnly: ({ whyReadOnly }) => whyReadOnly,
  values: valuesOf,
  valueGroups: valueGroupsOf(form),
  numericKeys: () => numericKeysOf(form),
  describe: (keys, values) =>
    form.action
      ? keys.map((key) => values[key]).join(', ')
      : describeValues(form, optionsByKey(), keys, values),
});
