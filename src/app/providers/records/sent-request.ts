/** A request that was sent. The phone stores it until the app knows whether it has arrived. */
export interface SentRequest {
  rte: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever a form sends
  body: any;
  /** Server addresses of the new photos in `body`. The app recognises the saved record by them. */
  photos: readonly string[];
  /** For a new record: the ids that were in its list before. The app recognises the new record by its new id. */
  existingIds?: readonly unknown[];
  /** The user's input as a text. The app compares it later, to notice changes in the form. */
  inputDigest?: string;
  /** The changed values by part of the form, such as `{ form: { name: 'Oak' } }`. */
  changedParts?: Readonly<Record<string, unknown>>;
  /** Whether the form sends another request after this one. */
  keepsFormOpen?: boolean;
  /** The changed values of an existing record. Null if the request deletes it; `{}` if it adds a record. */
  changedValues?: Readonly<Record<string, unknown>> | null;
  /** Values that earlier saves have stored in the record, although no reply came. */
  valuesOfEarlierTries?: Readonly<Record<string, unknown>>;
  /** Shown after the save, such as "Price 7. An earlier try has saved this, too. Please check it." */
  noticeAfterSave?: string;
}

/** Phones store some fields under these names. Don't change them: older versions of the app have used them. */
const STORED_NAMES: Readonly<Partial<Record<keyof SentRequest, string>>> = {
  existingIds: 'before',
  inputDigest: 'entered',
  changedParts: 'typed',
  keepsFormOpen: 'more',
  changedValues: 'to',
  valuesOfEarlierTries: 'left',
  noticeAfterSave: 'besides',
};
const NAMES_BY_STORED_NAME = Object.fromEntries(
  Object.entries(STORED_NAMES).map(([name, stored]) => [stored, name]),
);

const renameKeys = (record: object, names: Readonly<Record<string, string | undefined>>) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [names[key] ?? key, value as unknown]));

export const toStoredRequest = (sent: SentRequest) => renameKeys(sent, STORED_NAMES);

export const fromStoredRequest = (stored: object) =>
  renameKeys(stored, NAMES_BY_STORED_NAME) as unknown as SentRequest;

/** Whether a request has arrived: `{ data }` if it has, false if it hasn't, undefined if nobody can tell. */
export type Arrival<T = unknown> = { data: T } | false | undefined;

/** Checks whether a request has arrived although no reply came. `ArrivalChecks` creates most of them. */
export interface ArrivalCheck<T = unknown> {
  /** Looks for the saved record. May ask the user whether a similar one is theirs. */
  run(sent: SentRequest): Promise<Arrival<T>>;
  /**
   * Returns the ids of the records that exist before a save. If no reply comes, the app looks for a new id. Leave
   * this out if saving twice doesn't add a second record.
   */
  existingIds?(): Promise<readonly unknown[] | undefined>;
}
