/** What went out without a reply. It is kept with its form, also when the app is closed. */
export interface Sent {
  rte: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever a form sends
  body: any;
  /** addresses that the server gave its photos: no other record has them */
  photos: readonly string[];
  /** the ids of those that were there before, if that is known, and of those that the user knows to be others */
  before?: readonly unknown[];
  /** what the form held, to tell whether it has changed since */
  entered?: string;
  /** what the user had changed of its values, by the form's parts */
  typed?: Readonly<Record<string, unknown>>;
  /** more of the form goes out after it */
  more?: boolean;
  /** what was sent first is saved, with the same photos, and the user wants this one as well */
  another?: boolean;
  /** the session had ended: it was refused, and nobody has to be asked */
  refused?: boolean;
}

/** What the reply would have given; false when it hasn't arrived, undefined when that can't be told. */
export type Found<T = unknown> = { data: T } | false | undefined;

/** How the app finds out for itself whether something has arrived. */
export interface Look<T = unknown> {
  find(sent: Sent): Promise<Found<T>>;
  /** For what adds a record: the ids that are there already. Sent twice, there would be two. */
  before?(): Promise<readonly unknown[] | undefined>;
  /** How its list is asked for: there it must not stand twice. */
  list?(): readonly [rte: string, post?: unknown];
}

/** A place is kept with six decimals, whatever a phone knows of it. */
const DECIMALS = 1e-6;

/** A value as people read it: without blanks around it, nothing as an empty text. */
const textOf = (value: unknown) =>
  typeof value === 'object' && value ? JSON.stringify(value) : `${value ?? ''}`.trim();

/** Whether two values are the same to people, numbers by what they count. */
export function sameValue(a: unknown, b: unknown): boolean {
  const [one, other] = [textOf(a), textOf(b)];
  const mayCount = one && other && typeof a !== 'object' && typeof b !== 'object';
  return one === other || (!!mayCount && Math.abs(Number(a) - Number(b)) < DECIMALS);
}

/** Whether a record names one of these addresses, wherever it keeps it. */
export const namesAny = (record: unknown, addresses: readonly string[]) => {
  const text = JSON.stringify(record) ?? '';
  return addresses.some((address) => text.includes(address));
};

export type Values = Readonly<Record<string, unknown>>;

/**
 * What the user has changed of a record, letter by letter: house 4.10 isn't house 4.1. What was sent and then set back
 * is meant all the same.
 */
export function changesIn(mine: Values, before: Values, sent: Values = {}): Values {
  const isChanged = (value: unknown, key: string) => textOf(value) !== textOf(before[key]);
  const isMeant = ([key, value]: [string, unknown]) =>
    isChanged(value, key) || (key in sent && isChanged(sent[key], key));
  return Object.fromEntries(Object.entries(mine).filter(isMeant));
}

/** What the user has changed over the record as it is now, and what a colleague has changed as well. */
export function merged(before: Values, changes: Values, now: Values) {
  const clashes = Object.keys(changes).filter(
    (key) => !sameValue(now[key], before[key]) && !sameValue(now[key], changes[key]),
  );
  return { record: { ...now, ...changes }, clashes };
}
