import { isFlagSet, sameId } from '@app/providers/compare';
import type { Values } from '@app/providers/records/changes';
import { DateFormat, formatDate } from '@app/providers/days';
import { LabelRow } from '../label-rows/label-rows.component';
import { AMBIGUOUS_NUMBER, EMAIL_PATTERN, PHONE_PATTERN } from '../text-field/normalise-input';

export type { Values };

export interface Option {
  id: number | string;
  name: string;
}

/** The options from the server, by the key of their field. */
export type OptionsByKey = Readonly<Record<string, readonly Option[]>>;

/**
 * Adds a record's `currentOptions`, such as its road, to the server's lists. A list might lack them or still be loading.
 */
export function withCurrentOptions(
  optionsByKey: OptionsByKey,
  currentOptions: Readonly<Record<string, Option>>,
): OptionsByKey {
  const missing = Object.entries(currentOptions).filter(
    ([key, { id }]) => id && !optionsByKey[key]?.some((it) => sameId(it.id, id)),
  );
  return {
    ...optionsByKey,
    ...Object.fromEntries(missing.map(([key, option]) => [key, [...(optionsByKey[key] ?? []), option]])),
  };
}

/** How one value of a record is entered and displayed. */
export interface Field {
  key: string;
  label: string;
  /**
   * The kind of field. Default: one line of text.
   * - `number` (with decimals), `count` (without) and `phone` have texts as values.
   * - `yes/no` is 1 or 2, and `box`, a checkbox, true or false.
   */
  kind?: 'lines' | 'number' | 'count' | 'choice' | 'yes/no' | 'box' | 'date' | 'password' | 'email' | 'phone';
  placeholder?: string;
  /** A heading above this field and the following ones. */
  heading?: string;
  textAbove?: (record: Values) => string;
  /** For the kind `lines`: the height of the empty field, in lines. */
  lines?: number;
  /** The error message if the field is empty. Default: the field is optional. */
  required?: string;
  /** Returns a warning to show below the field. */
  hint?: (text: string, hasLostFocus: boolean) => string | undefined;
  /** Maximum number of characters. */
  maxLength?: number;
  /** The smallest accepted number. Default: 0. */
  min?: number;
  max?: number;
  /** The error message for a number below `min` or above `max`. */
  outOfRangeMessage?: string;
  format?: DateFormat;
  earliest?: string;
  latest?: string;
  /** For dates: the day that "Reset" selects. Default: an empty field. */
  defaultDay?: string;
  /** With a `defaultDay`: the calendar needs no "OK" after a tap on a day. */
  confirmsAtOnce?: true;
  /** Fixed options of a choice. Those from the server are the `optionsByKey` of `<app-fields>`. */
  options?: readonly Option[];
  /** Shows options from the server as radio buttons, not in a searchable list. */
  asRadioButtons?: true;
  /** Whether to show the field, for example only for a broken lamp. */
  isVisible?: (record: Values) => boolean;
}

const YES_NO_OPTIONS: readonly Option[] = [
  { id: 1, name: 'Yes' },
  { id: 2, name: 'No' },
];

export function fixedOptionsOf({ kind, options }: Field): readonly Option[] | undefined {
  return kind === 'yes/no' ? YES_NO_OPTIONS : options;
}

export function visibleFields(fields: readonly Field[], record: Values): readonly Field[] {
  return fields.filter(({ isVisible }) => !isVisible || isVisible(record));
}

/** Returns the keys of values to compare as numbers: "4.5" equals "4.50". */
export const numericFieldKeys = (fields: readonly Field[]) =>
  fields.filter(({ kind }) => kind === 'number' || kind === 'count').map(({ key }) => key);

/** The largest plausible numbers. Anything larger is probably a mistake, such as a phone number. */
export const MAX = { any: 999_999_999, floors: 200, flats: 9_999, km: 1_000, trips: 1_000 };

const PATTERNS: Partial<Record<string, readonly [RegExp, { message: string }]>> = {
  number: [/^-?(\d+\.?\d*|\.\d+)$/, { message: 'Enter a number.' }],
  count: [/^-?\d+$/, { message: 'Enter a whole number.' }],
  phone: PHONE_PATTERN,
  email: EMAIL_PATTERN,
};

function errorOfChoice({ options, required }: Field, chosen: string): string | undefined {
  const isOffered = !options || options.some(({ id }) => sameId(id, chosen));
  if (isOffered || !(options.length || required)) return undefined;
  return required || 'This is no longer in the list. Choose again.';
}

function errorOfDay({ earliest, latest, format }: Field, day: string): string | undefined {
  if (!earliest || !latest || (day >= earliest && day <= latest)) return undefined;
  return `Choose a day from ${formatDate(earliest, format)} to ${formatDate(latest, format)}.`;
}

/** Returns an error message if a value is invalid or ambiguous, such as "1,250". */
export function errorOf(field: Field, entered: unknown): string | undefined {
  const { kind = '', min = 0, max, outOfRangeMessage } = field;
  const text = String(entered ?? '').trim();
  if (text && kind === 'choice') return errorOfChoice(field, text);
  if (text && kind === 'date') return errorOfDay(field, text);
  const pattern = PATTERNS[kind];
  if (!text || !pattern) return undefined;
  if (kind === 'number' && AMBIGUOUS_NUMBER.test(text))
    return `${text.replace(',', '')} or ${Number(text.replace(',', '.'))}? Type it without a comma.`;
  if (!pattern[0].test(text)) return pattern[1].message;
  if (kind !== 'number' && kind !== 'count') return undefined;
  if (Number(text) < min) return outOfRangeMessage ?? `Enter ${min} or more.`;
  if (Number(text) <= (max ?? MAX.any)) return undefined;
  return (max && outOfRangeMessage) || `Enter ${max ?? MAX.any} or less.`;
}

/** The server sends 0 or 1 for a checkbox. */
export function isTicked(value: unknown): boolean {
  return value === true || isFlagSet(value);
}

/** Whether a value counts as empty, such as spaces or an unticked checkbox. */
export function isBlank(value: unknown): boolean {
  return value == null || value === false || !String(value).trim();
}

/** Turns a record into labels and values for `<app-label-rows>`. */
export function toLabelRows(
  fields: readonly Field[],
  record: Values,
  optionsByKey: OptionsByKey = {},
): LabelRow[] {
  return visibleFields(fields, record).map((field) => {
    const value = record[field.key] as string | number | null | undefined;
    const options = [...(fixedOptionsOf(field) ?? []), ...(optionsByKey[field.key] ?? [])];
    const option = options.find(({ id }) => sameId(id, value));
    if (field.kind === 'box') return [field.label, isTicked(value) ? 'Yes' : 'No'];
    if (field.kind === 'date') return [field.label, formatDate(value as string, field.format)];
    // The server sends 0 if nothing was chosen.
    const isNotSelected = (field.kind === 'choice' || field.kind === 'yes/no') && sameId(value, 0);
    return [field.label, option?.name ?? (isNotSelected ? undefined : value)];
  });
}
