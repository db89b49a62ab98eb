import type { Shared } from '@app/providers/records/shared';
import type { Together } from '@app/providers/records/changes';
import { Point, distance, pointOf } from '@app/providers/position/point';
import { Choices, Values, isNothing, numbersIn, rowsOf } from '@app/ui/fields/fields';
import { OpenForm, RecordForm, Renewed, slotsOf } from './record-form';

/**
 * What a form asks for, and what its record has of that: a value that the server leaves out is none. A photo that goes
 * out whole isn't known by what comes back.
 */
function valuesOf({ fields = [], record, stored, step, ...form }: RecordForm): Values {
  if (step) return stored ?? {};
  const photos = form.inline ? [] : slotsOf(form).map(({ photo }) => photo);
  const keys = [...fields.map(({ key }) => key), ...photos];
  return { ...Object.fromEntries(keys.map((key) => [key, null])), ...record, ...stored };
}

/** What of it goes out: none stands for what the record doesn't even have. */
export const withoutLacking = (values: Values, { record, stored }: RecordForm): Values => {
  const has: Values = { ...record, ...stored };
  return Object.fromEntries(
    Object.entries(values).filter(([key, value]) => value !== null || has[key] !== undefined),
  );
};

/** What the values of a record are called, and what they were. */
type Named = Pick<RecordForm, 'fields' | 'photos' | 'places' | 'record'>;

const WINDS = ['north', 'north-east', 'east', 'south-east', 'south', 'south-west', 'west', 'north-west'];

/** Nobody can read degrees: a place that has moved is told from where it was. */
function placeIn(at?: Point, was?: Point) {
  if (!at) return '–';
  if (!was) return `${at.lat.toFixed(5)}, ${at.lng.toFixed(5)}`;
  const metres = Math.round(distance(was, at));
  const east = (at.lng - was.lng) * Math.cos((at.lat * Math.PI) / 180);
  const wind = Math.round(Math.atan2(east, at.lat - was.lat) / (Math.PI / 4));
  return metres ? `${metres} m ${WINDS[(wind + 8) % 8]} of where it was` : 'where it was';
}

/** The places on the form's maps. Some have a map of their own for where the record lies. */
function mapped(form: Named) {
  const { places = [] } = form;
  const hasOwnMap = ![...places, ...slotsOf(form)].some(({ lat }) => lat === 'lat');
  return hasOwnMap ? [...places, { name: '', lat: 'lat', lng: 'lng' }] : places;
}

/** A photo belongs to where it was taken, and one half of a place to the other; what overlaps is one. */
function togetherIn(form: RecordForm): Together {
  const photos = slotsOf(form).map(({ photo, lat, lng }) =>
    [photo, lat, lng].filter((key) => key !== undefined),
  );
  const places = mapped(form).map(({ lat, lng }) => [lat, lng]);
  return [...(form.together ?? []), ...photos, ...places].reduce<string[][]>((all, group) => {
    const its = all.filter((other) => other.some((key) => group.includes(key)));
    return [...all.filter((other) => !its.includes(other)), [...new Set([...its.flat(), ...group])]];
  }, []);
}

/** Also what the form's photos and maps bring. */
const numbersOf = (form: RecordForm) => [
  ...numbersIn(form.fields ?? []),
  ...[...mapped(form), ...slotsOf(form)]
    .flatMap(({ lat, lng }) => [lat, lng])
    .filter((key) => key !== undefined),
];

/** Values of a record by their names. */
export function said(form: Named, choices: Choices, keys: readonly string[], record: Values): string {
  const { fields = [], photos } = form;
  const its = (key?: string) => key !== undefined && keys.includes(key);
  const placeOf = (lat: string, lng: string) => {
    const [at, was] = [record, form.record].map((it) => pointOf({ lat: it?.[lat], lng: it?.[lng] }));
    return placeIn(at, was);
  };
  const rows = rowsOf(
    fields.filter(({ key }) => its(key)),
    record,
    choices,
  );
  const lines = [
    ...rows.map(([label, value]) => `${label}: ${value ?? '–'}`),
    ...slotsOf(form).flatMap(({ photo, caption }) =>
      its(photo) ? (isNothing(record[photo]) ? `${caption}: –` : caption) : [],
    ),
    ...(photos && 'limit' in photos && its(photos.photos) ? [photos.label] : []),
    ...mapped(form).flatMap(({ name, lat, lng }) =>
      its(lat) ? `${name || 'Location'}: ${placeOf(lat, lng)}` : [],
    ),
  ];
  return [...new Set(lines)].join(', ');
}

/** The record that the form changes. What is read of it, a `Shared`'s row, is the whole form, made for the record. */
export const sharedBy = (form: OpenForm & { anew: object }, choices: () => Choices): Shared<Renewed> => ({
  seen: () => ({ ...form, whyNot: undefined }),
  read: form.anew,
  whyNot: ({ whyNot }) => whyNot,
  values: valuesOf,
  together: togetherIn(form),
  numbers: () => numbersOf(form),
  // How far a record is has no field.
  words: (keys, values) =>
    form.step ? keys.map((key) => values[key]).join(', ') : said(form, choices(), keys, values),
});
