/**
 * A request that was sent. Its form stores it on the phone until the outcome is known: if the app is closed before the
 * reply comes, the form can still find out whether it has arrived.
 */
export interface Sent {
  rte: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever a form sends
  body: any;
  /**
   * Server addresses of the new photos in `body`. No other record has them, so they show whether this one has arrived.
   */
  photos: readonly string[];
  /**
   * For a new record: ids in its list that can't be its own. These rows were there before, or the user has said that
   * they aren't the record that was sent. Undefined if unknown.
   */
  before?: readonly unknown[];
  /**
   * The user's input as a text, as it was sent. If the form now has a different text, the user has changed it since.
   */
  entered?: string;
  /** The values that the user had changed, grouped by the form's parts, such as `{ form: { name: 'Oak' } }`. */
  typed?: Readonly<Record<string, unknown>>;
  /** Whether the form sends another request after this one, and so stays open. */
  more?: boolean;
  /**
   * Whether the user has chosen "Save another one", although an earlier version is already saved. Both may have the
   * same photos.
   */
  another?: boolean;
  /** For a change: the user's new values, by key; null if it deletes the record. For a new record: `{}`. */
  to?: Readonly<Record<string, unknown>> | null;
  /** For a change: values that the record already had before this request, from the user's earlier attempts. */
  left?: Readonly<Record<string, unknown>>;
  /**
   * For a change: shown once it has arrived, if an earlier attempt has stored a value that the user no longer wanted to
   * change: "Price 7. An earlier try has saved this, too. Please check it."
   */
  besides?: string;
}

/**
 * The text if nothing was sent, for example because the user has stopped waiting. `doubt`: an earlier attempt without a
 * reply, which may have arrived.
 */
export const unsentText = (doubt?: Sent) =>
  doubt ? 'Not sent again. An earlier try may have arrived.' : 'Nothing was sent.';

/** The text if nothing was sent because re-reading the record got no reply. `isBegun`: whether the form has entries. */
export const unreadText = (doubt: Sent | undefined, isBegun: boolean) =>
  doubt
    ? 'Not sent again: the server did not answer. An earlier try may have arrived. Try again later.'
    : `Not sent: the server did not answer. ${isBegun ? 'What you entered is still here. ' : ''}Try again.`;

/**
 * Whether a request without a reply has arrived. If so, `data` is what the reply would have contained. False if it
 * hasn't arrived, undefined if that can't be found out.
 */
export type Found<T = unknown> = { data: T } | false | undefined;

/** Checks whether a request has arrived although its reply was lost. `LostReplies` creates most finders. */
export interface Finder<T = unknown> {
  /**
   * Returns whether the request has arrived. If there is a similar record, may ask the user whether it is the one they
   * sent. If they say no, its id is added to `sent.before`.
   */
  find(sent: Sent): Promise<Found<T>>;
  /**
   * For a new record: returns the ids that are in its list now; undefined if the list can't be read. Leave this
   * function out only if saving the record again replaces the first version: the user isn't asked first then.
   */
  idsThere?(): Promise<readonly unknown[] | undefined>;
  /** For a new record: the request that loads its list. `Twins` checks that list for duplicates of the record. */
  list?(): readonly [rte: string, post?: unknown];
}
