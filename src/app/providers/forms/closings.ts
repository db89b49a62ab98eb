import { Subject, fromEvent, map } from 'rxjs';
import { KeptEntries, KeptForm, SHELF } from './kept-entries';

/** Message that a form was sent or discarded. If it is open in another tab with the same input, it is emptied there. */
export interface Closing {
  /** storage key of the form's draft */
  key: string;
  /** the form's whole input, as `FormParts.text()` returns it */
  held?: string;
  /** for a form that was discarded in the list of unsent forms: the user's input, as that list shows it */
  words?: string;
}

const here = new Subject<Closing>();
const tabs = new BroadcastChannel('entries');

/** Emits when a form is sent or discarded in this tab, in case another screen shows the same form. */
export const closedHere = here.asObservable();
/** Emits when a form is sent or discarded in another browser tab, in case this tab shows the same form. */
export const closedInOtherTabs = fromEvent<MessageEvent<Closing>>(tabs, 'message').pipe(
  map(({ data }) => data),
);

/**
 * Tells all open copies of a form that it was sent or discarded. Other tabs are told only after the draft is `deleted`:
 * if one of them has other input, it stores a new draft, which must stay.
 */
export async function tellClosed(closing: Closing, deleted: Promise<unknown>) {
  here.next(closing);
  await deleted;
  tabs.postMessage(closing);
}

/** Discards a form that the list of unsent forms shows: deletes its draft, and empties open copies. */
export function discardForm(kept: KeptEntries, name: string, { text: words }: KeptForm) {
  const deleted = kept.forget((entry) => entry.startsWith(name));
  return tellClosed({ key: `${SHELF}${name}`, words }, deleted);
}
