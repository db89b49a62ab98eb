import type { Look } from '../api-service/look';
import type { Together, Values } from './changes';
import type { Sent } from './sent';

/** A record that colleagues change, too: as the user sees it, and as the server has it now. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a form needs to know only its values
export interface Shared<Row = any> {
  /** undefined until it is loaded */
  seen: () => Row | undefined;
  /**
   * Reads it as it is now: null when it is gone, undefined when nobody can tell. Where the server refuses to tell, what it
   * has told last counts, or else what is `seen`; a look that asks several things says for each what the screen has of
   * it. `sent` went out before without a reply, if something did: that may tell what to look for.
   */
  read: (look: Look, sent?: Sent) => Promise<Row | null | undefined>;
  /** Why this can't be done to it any more. */
  whyNot?: (now: Row) => string | undefined;
  /** What is changed here, and what speaks against it. What the server takes but doesn't show isn't among it. */
  values: (row: Row) => Values;
  /** Those that make sense only together. */
  together?: Together;
  /** The keys of numbers, places among them: "4.50" is 4.5 there. Any other text counts letter by letter. */
  numbers?: () => readonly string[];
  /** Such values in words. */
  words: (keys: readonly string[], values: Values) => string;
}

/** What something is added to, which a colleague may have closed or taken away. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- only it knows its rows
export type Under<Row = any> = Pick<Shared<Row>, 'seen' | 'read' | 'whyNot'>;
