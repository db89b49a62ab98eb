/**
 * A request that was sent. Its form stores it on the phone until the outcome is known: if the app is closed before the
 * reply comes, the form can still find out whether it has arrived.
 */
export interface Sent {
  rte: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever a form sends
  body: any;
  /** Server addresses of the new photos in `body`. No other record has them. */
  photos: readonly string[];
  /**
   * For a new record: the ids of other records in its list. They were there before it was sent, or the user has said
   * that they aren't the one that was sent. Undefined if unknown.
   */
  before?: readonly unknown[];
  /** Digest of the form's contents. If the form has a different one now, the user has changed it since. */
  entered?: string;
  /** The values that the user had changed, grouped by the form's parts. */
  typed?: Readonly<Record<string, unknown>>;
  /** Whether the form sends another request after this one, and so stays open. */
  more?: boolean;
  /** Whether the user knowingly saves this as a second record beside an earlier one, which may have the same photos. */
  another?: boolean;
  /** For a change: the user's new values, by key; null if it deletes the record. For a new record: `{}`. */
  to?: Readonly<Record<string, unknown>> | null;
  /** For a change: values that the record already had from the user's earlier attempts. */
  left?: Readonly<Record<string, unknown>>;
  /**
   * For a change: the text of an alert, shown once the request has arrived. It names values that an earlier attempt has
   * stored, though the user no longer wanted to change them.
   */
  besides?: string;
}

/** The text for a tap that has sent nothing. `doubt`: an earlier attempt without a reply, which may have arrived. */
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
  /** May ask the user whether a record is the one that was sent. If they say no, its id is added to `sent.before`. */
  find(sent: Sent): Promise<Found<T>>;
  /**
   * For a new record: returns the ids that are in its list now; undefined if the list can't be read. A finder for new
   * records must have this function. Without it, `Records` saves a corrected version as a second record without asking.
   */
  idsThere?(): Promise<readonly unknown[] | undefined>;
  /** For a new record: the request that loads its list. `Twins` checks that list for duplicates of the record. */
  list?(): readonly [rte: string, post?: unknown];
}
