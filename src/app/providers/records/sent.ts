/** A sent request. The phone stores it until its outcome is known, even if the app is closed before that. */
export interface Sent {
  rte: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever a form sends
  body: any;
  /** Server addresses of the new photos in `body`. The app recognises the saved record by them. */
  photos: readonly string[];
  /** For a new record: ids of the other records in its list, to tell them from the new one. */
  before?: readonly unknown[];
  /** The user's input as a text, to notice whether they have changed the form since. */
  entered?: string;
  /** The changed values by part of the form, such as `{ form: { name: 'Oak' } }`. */
  typed?: Readonly<Record<string, unknown>>;
  /** Whether the form sends another request after this one. */
  more?: boolean;
  /** For a new record: whether the user has chosen "Save another one". Then it isn't reported as a duplicate. */
  another?: boolean;
  /** The changed values of an existing record. Null if the request deletes it; `{}` if it adds a record. */
  to?: Readonly<Record<string, unknown>> | null;
  /** Values that the record already had from earlier attempts without a reply. */
  left?: Readonly<Record<string, unknown>>;
  /** Shown once the request has arrived, such as "Price 7. An earlier try has saved this, too. Please check it." */
  besides?: string;
}

/** The message if nothing was sent. `doubt`: an earlier attempt without a reply. */
export const unsentText = (doubt?: Sent) =>
  doubt ? 'Not sent again. An earlier try may have arrived.' : 'Nothing was sent.';

/** The message if nothing was sent because the server didn't reply. */
export const unreadText = (doubt: Sent | undefined, isBegun: boolean) =>
  doubt
    ? 'Not sent again: the server did not answer. An earlier try may have arrived. Try again later.'
    : `Not sent: the server did not answer. ${isBegun ? 'What you entered is still here. ' : ''}Try again.`;

/** Whether a request has arrived: `{ data }` of the lost reply, false, or undefined if nobody can tell. */
export type Found<T = unknown> = { data: T } | false | undefined;

/** Checks whether a request has arrived although no reply came. `LostReplies` creates most finders. */
export interface Finder<T = unknown> {
  /**
   * Returns whether the request has arrived. May ask the user whether a similar record is theirs. If not, adds its id
   * to `sent.before`.
   */
  find(sent: Sent): Promise<Found<T>>;
  /**
   * Returns the ids in the list that will contain the new record. With this function, the user is asked before they
   * save a second record. Leave it out if saving again replaces the first one.
   */
  idsThere?(): Promise<readonly unknown[] | undefined>;
  /** The request for the list that will contain the new record. `Twins` looks for duplicates there. */
  list?(): readonly [rte: string, post?: unknown];
}
