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
   * Reads the record from the server again, right before it is saved. Returns null if it was deleted, undefined if no
   * reply came. Example: `(look) => look.row('benches', ({ id }) => id === 7)`.
   *
   * `sent`: the user's earlier attempt to save, if it got no reply. Use it to find out whether the record already has
   * what they have added, such as a comment.
   */
  read: (look: Look, sent?: Sent) => Promise<Row | null | undefined>;
  /**
   * If the record can't be changed any more, returns the reason as a text for the user, such as "It is already closed."
   */
  whyNot?: (now: Row) => string | undefined;
  /**
   * The values to compare with a colleague's version: those that the user can change here, and others that they should
   * know about before they delete the record. Leave out values that the server stores but never returns.
   */
  values: (row: Row) => Values;
  /**
   * Groups of keys whose values belong together, such as `[['photo', 'lat', 'lng']]`: a photo and where it was taken.
   */
  together?: Together;
  /**
   * The keys of numbers, including coordinates: there "4.50" equals "4.5". All other texts are compared as text: house
   * 4.10 isn't house 4.1.
   */
  numbers?: () => readonly string[];
  /** Describes the values of these keys to the user, for example in the question which version to save. */
  words: (keys: readonly string[], values: Values) => string;
}

/**
 * The existing record that a new record belongs to. Example: a report belongs to the black spot that it is about. If a
 * colleague has deleted the black spot, the report can't be saved.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- only it knows its rows
export type Under<Row = any> = Pick<Shared<Row>, 'seen' | 'read' | 'whyNot'>;
