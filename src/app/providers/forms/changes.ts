import { sameValue, textOf } from '../same';

/** A record as it is shown, typed and sent. */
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
