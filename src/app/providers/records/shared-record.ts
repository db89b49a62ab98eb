import type { FreshReader } from '../api-service/fresh-reader';
import type { ValueGroups, Values } from './changes';
import type { SentRequest } from './sent-request';

/**
 * A record that colleagues also change: how to read it again before a save, and how to compare and describe its values.
 * See docs/sending.md.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a form needs to know only its values
export interface SharedRecord<Row = any> {
  /** The record as the screen shows it; undefined until it is loaded. */
  seenVersion: () => Row | undefined;
  /**
   * Reads the record again before a save. Example: `(reader) => reader.row('benches', ({ id }) => id === 7)`. Returns
   * null if it was deleted, undefined if no reply came. `sent`: the last save, if that got no reply.
   */
  reread: (reader: FreshReader, sent?: SentRequest) => Promise<Row | null | undefined>;
  /** Returns why the record can't be changed any more, such as "It is already closed." */
  whyReadOnly?: (latestRow: Row) => string | undefined;
  /** The values to compare with a colleague's version. Leave out those that the server never returns. */
  values: (row: Row) => Values;
  valueGroups?: ValueGroups;
  /** Keys of the values to compare as numbers: "4.50" equals "4.5". Leave out house numbers: 4.10 isn't 4.1. */
  numericKeys?: () => readonly string[];
  /** Returns a text for the user with the values of these keys, such as "Price 7". */
  describe: (keys: readonly string[], values: Values) => string;
}

/** The existing record that a new record belongs to, such as the black spot of a report. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- only it knows its rows
export type ParentRecord<Row = any> = Pick<SharedRecord<Row>, 'seenVersion' | 'reread' | 'whyReadOnly'>;
