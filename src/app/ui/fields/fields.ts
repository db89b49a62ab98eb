import { isSet, sameId } from '@app/providers/same';
import type { Values } from '@app/providers/records/changes';
import { DayForm, writtenDay } from '@app/providers/days';
import { LabelRow } from '../label-rows/label-rows.component';
import { AMBIGUOUS, EMAIL, PHONE } from '../text-field/typed';

export type { Values };

export interface Option {
  id: number | string;
  name: string;
}

/** Options that the server lists, by the keys of their fields. */
export type Choices = Readonly<Record<string, readonly Option[]>>;

/** The same with what a record itself calls its choices, where their lists lack them or haven't come. */
export function withOwn(choices: Choices, own: Readonly<Record<string, Option>>): Choices {
  const lacking = Object.entries(own).filter(
    ([key, { id }]) => id && !choices[key]?.some((it) => sameId(it.id, id)),
  );
  return {
    ...choices,
    ...Object.fromEntries(lacking.map(([key, option]) => [key, [...(choices[key] ?? []), option]])),
  };
}

/** One thing that is known of a record, or asked for. */
export interface Field {
  /** Where it stands in the record. */
  key: string;
  label: string;
  /**
   * What is entered, a line of text if nothing else: a `number` may have a point, a `count` is a whole one, a `phone` has
   * ten digits (all stay texts), 'yes/no' is 1 or 2, a `box` true or false.
   */
  kind?: 'lines' | 'number' | 'count' | 'choice' | 'yes/no' | 'box' | 'date' | 'password' | 'email' | 'phone';
  placeholder?: string;
  /** A heading above it, for all that follows. */
  heading?: string;
  /** A line above it, which may say what follows from the fields before. */
  above?: (record: Values) => string;
  /** How many 'lines' show before there is any text. */
  lines?: number;
  /** What is said while it is missing; without this text it may stay empty. */
  required?: string;
  /** What is said of a text though it may be sent like that, also before the user has been there and left it. */
  hint?: (text: string, isLeft: boolean) => string | undefined;
  /** The most characters of a text. */
  longest?: number;
  /** Bounds of a number: from 0 to `MOST.any` if nothing else is said. */
  min?: number;
  max?: number;
  /** What is said of a number beyond them. */
  outside?: string;
  /** How a date is written. */
  format?: DayForm;
  /** The first and the last day that can be chosen. */
  earliest?: string;
  latest?: string;
  /** The day that "Reset" goes back to, if it leaves one; then a tap counts only after "OK", unless it does `atOnce`. */
  usual?: string;
  atOnce?: true;
  /** The few options of a choice, all in view. Those that the server lists are searched by their names. */
  options?: readonly Option[];
  /** Whether those that the server lists are so few that they are all in view too. */
  few?: true;
  /** Whether the field belongs to a record, if not to every one. */
  when?: (record: Values) => boolean;
}

const YES_NO: readonly Option[] = [
  { id: 1, name: 'Yes' },
  { id: 2, name: 'No' },
];

export function optionsOf({ kind, options }: Field): readonly Option[] | undefined {
  return kind === 'yes/no' ? YES_NO : options;
}

export function fieldsOf(fields: readonly Field[], record: Values): readonly Field[] {
  return fields.filter(({ when }) => !when || when(record));
}

/** The keys of those that hold a number, though it is entered as a text. */
export const numbersIn = (fields: readonly Field[]) =>
  fields.filter(({ kind }) => kind === 'number' || kind === 'count').map(({ key }) => key);

/** The most that can be meant. What is longer slipped into the wrong field: a phone number, for example. */
export const MOST = { any: 999_999_999, floors: 200, flats: 9_999, km: 1_000, trips: 1_000 };

/** How it is written, and what is said of anything else. */
const WRITTEN: Partial<Record<string, readonly [RegExp, { message: string }]>> = {
  number: [/^-?(\d+\.?\d*|\.\d+)$/, { message: 'Enter a number.' }],
  count: [/^-?\d+$/, { message: 'Enter a whole number.' }],
  phone: PHONE,
  email: EMAIL,
};

/** A choice that is no longer among the `options`, as far as they are known. Without any, only a needed one can lack. */
function faultOfChoice({ options, required }: Field, chosen: string): string | undefined {
  const isOffered = !options || options.some(({ id }) => sameId(id, chosen));
  if (isOffered || !(options.length || required)) return undefined;
  return required || 'This is no longer in the list. Choose again.';
}

function faultOfDay({ earliest, latest, format }: Field, day: string): string | undefined {
  if (!earliest || !latest || (day >= earliest && day <= latest)) return undefined;
  return `Choose a day from ${writtenDay(earliest, format)} to ${writtenDay(latest, format)}.`;
}

/** What is wrong with what was entered: it is never changed into something else. */
export function faultOf(field: Field, entered: unknown): string | undefined {
  const { kind = '', min = 0, max, outside } = field;
  const text = String(entered ?? '').trim();
  if (text && kind === 'choice') return faultOfChoice(field, text);
  if (text && kind === 'date') return faultOfDay(field, text);
  const written = WRITTEN[kind];
  if (!text || !written) return undefined;
  if (kind === 'number' && AMBIGUOUS.test(text))
    return `${text.replace(',', '')} or ${Number(text.replace(',', '.'))}? Type it without a comma.`;
  if (!written[0].test(text)) return written[1].message;
  if (kind !== 'number' && kind !== 'count') return undefined;
  if (Number(text) < min) return outside ?? `Enter ${min} or more.`;
  if (Number(text) <= (max ?? MOST.any)) return undefined;
  return (max && outside) || `Enter ${max ?? MOST.any} or less.`;
}

/** Whether a box is ticked; the server writes 0 or 1, or their digits. */
export function isTicked(value: unknown): boolean {
  return value === true || isSet(value);
}

/** Whether nothing stands there: blanks and an empty box are none. */
export function isNothing(value: unknown): boolean {
  return value == null || value === false || !String(value).trim();
}

/** A record for `app-label-rows`. */
export function rowsOf(fields: readonly Field[], record: Values, choices: Choices = {}): LabelRow[] {
  return fieldsOf(fields, record).map((field) => {
    const value = record[field.key] as string | number | null | undefined;
    const options = [...(optionsOf(field) ?? []), ...(choices[field.key] ?? [])];
    const option = options.find(({ id }) => sameId(id, value));
    if (field.kind === 'box') return [field.label, isTicked(value) ? 'Yes' : 'No'];
    if (field.kind === 'date') return [field.label, writtenDay(value as string, field.format)];
    // Where something is chosen, 0 is nothing.
    const isNone = (field.kind === 'choice' || field.kind === 'yes/no') && sameId(value, 0);
    return [field.label, option?.name ?? (isNone ? undefined : value)];
  });
}
