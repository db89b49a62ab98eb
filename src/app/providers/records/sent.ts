/** What was sent: a form keeps it until the reply comes, also when the app is closed. */
export interface Sent {
  rte: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever a form sends
  body: any;
  /** addresses of new photos at the server, which no other record has */
  photos: readonly string[];
  /** ids of the records that were there before, if they are known, and of those that the user has ruled out */
  before?: readonly unknown[];
  /** the user's changes as a text, which tells whether the form has changed since */
  entered?: string;
  /** the values that the user had changed, by the form's parts */
  typed?: Readonly<Record<string, unknown>>;
  /** whether more of the form goes out later */
  more?: boolean;
  /** whether the user wants this beside a record that was saved first, with the same photos */
  another?: boolean;
  /** for a change: what it makes of the record's values; null takes the record away; empty for a new one */
  to?: Readonly<Record<string, unknown>> | null;
  /** what earlier tries have left on record */
  left?: Readonly<Record<string, unknown>>;
  /** what the user reads once it has arrived: an earlier try had stored more than they want now */
  besides?: string;
}

/** What is true when a tap has sent nothing: what went out before may have arrived. */
export const unsentText = (doubt?: Sent) =>
  doubt ? 'Not sent again. An earlier try may have arrived.' : 'Nothing was sent.';

/** The same where the server hasn't told how things are now. */
export const unreadText = (doubt: Sent | undefined, isBegun: boolean) =>
  doubt
    ? 'Not sent again: the server did not answer. An earlier try may have arrived. Try again later.'
    : `Not sent: the server did not answer. ${isBegun ? 'What you entered is still here. ' : ''}Try again.`;

/** What the reply would have given; false when nothing has arrived, undefined when nobody can tell. */
export type Found<T = unknown> = { data: T } | false | undefined;

/** How the app finds out for itself whether something has arrived. */
export interface Finder<T = unknown> {
  /** Notes in `sent` which records the user has ruled out. */
  find(sent: Sent): Promise<Found<T>>;
  /** For a new record: the ids of those that are there already. */
  idsThere?(): Promise<readonly unknown[] | undefined>;
  /** For a new record: how the list is asked for in which the record must not stand twice. */
  list?(): readonly [rte: string, post?: unknown];
}
