import { Subject, fromEvent, map } from 'rxjs';
import { KeptEntries, KeptForm, SHELF } from './kept-entries';

/** Message that a form was sent or discarded. If it is open in another tab with the same input, it is emptied there. */
export interface Closing {
  /** storage key of the form's draft */
  key: string;
  /** the form's whole input, as `FormParts.text()` returns it */
  held?: string;
  /** the input as the list of unsent forms shows it; only set if the form was discarded there */
  words?: string;
}

const here = new Subject<Closing>();
const tabs = new BroadcastChannel('entries');

/** Emits when a form is closed in this tab. The screen below may show the same form. */
export const closedHere = here.asObservable();
/** Emits when a form is closed in another browser tab. This tab may show the same form. */
export const closedInOtherTabs = fromEvent<MessageEvent<Closing>>(tabs, 'message').pipe(
  map(({ data }) => data),
);

/**
 * Tells all open copies of a form that it was closed. Other tabs are told only once the draft is `deleted`: if they
 * hold newer input, they store it again.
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
