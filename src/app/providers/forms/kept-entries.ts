import { KeyValueStore } from '../device/key-value-store';

/** Where the phone keeps what was begun and isn't sent. */
export const SHELF = 'entry/';
/** Where it notes which payments aren't confirmed: no other phone may find them. */
export const UNPAID = 'unpaid/';

/** Whose an entry is: a user's, and a secretariat's unless it belongs to none. */
export const ownedBy = (usr_id: unknown, svm_id: unknown) => `${usr_id}/${svm_id || ''}/`;

/** What was begun on this phone and isn't sent: whose it is, the form's name, and the part of it. */
export async function keptEntries(store: KeyValueStore): Promise<string[]> {
  const keys = await store.keys();
  return keys.filter((key) => key.startsWith(SHELF)).map((key) => key.slice(SHELF.length));
}

/** Removes what nobody will go on with. */
export async function forgetEntries(store: KeyValueStore, isOver: (name: string) => boolean) {
  const over = (await keptEntries(store)).filter(isOver);
  await Promise.all(over.map((name) => store.remove(`${SHELF}${name}`)));
}

/** Removes what others have entered on this phone. */
export function forgetEntriesOfOthers(store: KeyValueStore, usr_id: number) {
  return forgetEntries(store, (name) => !name.startsWith(`${usr_id}/`));
}
