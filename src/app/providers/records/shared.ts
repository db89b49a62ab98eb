import type { Look } from '../api-service/look';
import type { Together, Values } from './changes';
import type { Sent } from './sent';

/**
 * A record that colleagues also change. It tells `Records` how to re-read the record right before a save, and how to
 * compare and describe its values. `Row` is whatever `read` returns. See docs/sending.md.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a form needs to know only its values
export interface Shared<Row = any> {
  /** The record as the screen shows it; undefined until it is loaded. */
  seen: () => Row | undefined;
  /**
   * Re-reads the record through `look`. Returns null if it was deleted, undefined if no reply came.
   *
   * If the server refuses, `look` returns its last reply to the same request. If there is none, `seen` is used. A
   * `read` that sends several requests can instead give each its own fallback, with the option `or`.
   *
   * `sent`: an earlier attempt without a reply, if there is one. It may tell what to look for.
   */
  read: (look: Look, sent?: Sent) => Promise<Row | null | undefined>;
  /** Returns a text for the user if the record can't be changed any more, for example because it is closed. */
  whyNot?: (now: Row) => string | undefined;
  /**
   * The values to compare with a colleague's version: those that the user can change here, and others that they should
   * know about before they delete the record. Leave out values that the server stores but never returns.
   */
  values: (row: Row) => Values;
  /** Groups of keys whose values belong together, such as a photo and where it was taken. */
  together?: Together;
  /** The keys of numbers, including coordinates: there "4.50" equals 4.5. All other texts are compared as text. */
  numbers?: () => readonly string[];
  /** Describes the values of these keys to the user, for example in the question which version to save. */
  words: (keys: readonly string[], values: Values) => string;
}

/** The record that a new one belongs to, such as the one that a report is about. Colleagues may close or delete it. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- only it knows its rows
export type Under<Row = any> = Pick<Shared<Row>, 'seen' | 'read' | 'whyNot'>;
