import { KeyValueStore } from '../device/key-value-store';

/** Where the phone keeps what was begun and isn't sent. */
export const SHELF = 'entry/';
/** Where it notes which payments aren't confirmed: no other phone may find them. */
export const UNPAID = 'unpaid/';

/** What the phone keeps beside a form's parts: what was sent of it, and what it is. */
export const SENT = ' sent';
export const ABOUT = ' about';

/** So long a logout waits for a slow phone to tell what it has kept, in ms. */
export const LOGOUT_MS = 30_000;

/** A form that is kept, for whoever looks for it. */
export interface KeptForm {
  heading: string;
  /** what was entered */
  text: string;
  /** the screen that it belongs to, and what that was opened with */
  at: string;
  record?: unknown;
  /** why it can't be sent any more, if that is known */
  over?: string;
  /** whether it was sent, and may have arrived */
  unsure?: boolean;
}

/** Whose an entry is: a user's, and a secretariat's unless it belongs to none. */
export const ownedBy = (usr_id: unknown, svm_id: unknown) => `${usr_id}/${svm_id || ''}/`;

/** The secretariat that a form belongs to, by its name; empty if it belongs to none. */
export const homeOf = (name: string) => name.split('/')[1];

/** What was begun on this phone and isn't sent: whose it is, the form's name, and the part of it. */
export async function keptEntries(store: KeyValueStore): Promise<string[]> {
  const keys = await store.keys();
  return keys.filter((key) => key.startsWith(SHELF)).map((key) => key.slice(SHELF.length));
}

/** Whether something is kept under this key that tells of a form. */
export const isForm = (key: string) => key.startsWith(SHELF) && key.endsWith(`/${ABOUT}`);

/** The forms that are kept, by their names, for a logout. */
export async function keptForms(store: KeyValueStore): Promise<(readonly [name: string, form: KeptForm])[]> {
  const keys = (await store.keys(LOGOUT_MS)).filter(isForm);
  const forms = await Promise.all(keys.map((key) => store.get<KeptForm>(key)));
  const nameOf = (key: string) => key.slice(SHELF.length, -ABOUT.length);
  return keys.flatMap((key, i) => (forms[i] ? [[nameOf(key), forms[i]] as const] : []));
}

/** Removes what nobody will go on with. */
export async function forgetEntries(store: KeyValueStore, isOver: (name: string) => boolean) {
  const over = (await keptEntries(store)).filter(isOver);
  await store.remove(...over.map((name) => `${SHELF}${name}`));
}

/** Removes what others have entered on this phone. */
export function forgetEntriesOfOthers(store: KeyValueStore, usr_id: number) {
  return forgetEntries(store, (name) => !name.startsWith(`${usr_id}/`));
}
