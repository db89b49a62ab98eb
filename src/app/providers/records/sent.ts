/**
 * A request that was sent. Its form stores it on the phone until the outcome is known: if the app is closed before the
 * reply comes, the form can still find out whether it has arrived.
 */
export interface Sent {
  rte: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever a form sends
  body: any;
  /**
   * Server addresses of the new photos in `body`. If a record on the server has one of them, the request has arrived.
   */
  photos: readonly string[];
  /**
   * For a new record: the ids that were in its list before it was sent. If the reply gets lost, the app looks for the
   * record among the other rows. If the user says that one of these isn't theirs, its id is added here.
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
   * For a new record: whether the user knows that it is the second one ("Save another one"). Then the app doesn't warn
   * about a duplicate, even if both have the same photos.
   */
  another?: boolean;
  /** For a change: the user's new values, by key; null if it deletes the record. For a new record: `{}`. */
  to?: Readonly<Record<string, unknown>> | null;
  /** For a change: values that the record had already, because earlier saves without a reply have arrived. */
  left?: Readonly<Record<string, unknown>>;
  /**
   * For a change: shown once it has arrived, if an earlier save without a reply has also changed values that this one
   * leaves alone: "Price 7. An earlier try has saved this, too. Please check it."
   */
  besides?: string;
}

/**
 * The text if nothing was sent, for example because the user has stopped waiting. `doubt`: an earlier attempt without a
 * reply, which may have arrived.
 */
export const unsentText = (doubt?: Sent) =>
  doubt ? 'Not sent again. An earlier try may have arrived.' : 'Nothing was sent.';

/**
 * The message if nothing was sent, because the server didn't reply. `isBegun`: whether the user has entered anything.
 */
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
   * For a new record: returns the ids that are in its list now; undefined if the list can't be read.
   *
   * If this function exists, the user is asked before they save a second version of a record that has already arrived.
   * Leave it out if the second version replaces the first, so that there is nothing to ask.
   */
  idsThere?(): Promise<readonly unknown[] | undefined>;
  /** For a new record: the request for the list that will contain it. `Twins` looks for duplicates there. */
  list?(): readonly [rte: string, post?: unknown];
}
