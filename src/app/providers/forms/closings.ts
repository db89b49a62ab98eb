import { Subject, fromEvent, map } from 'rxjs';
import { KeptEntries, KeptForm, SHELF } from './kept-entries';

/** Message to other screens and tabs that a form was sent or discarded. */
export interface Closing {
  /** storage key of the form's draft */
  key: string;
  /** the form's whole input, from `FormParts.text()` */
  held?: string;
  /** the draft's text in the list of unsent forms; only set if the user has discarded it in that list */
  words?: string;
}

const here = new Subject<Closing>();
const tabs = new BroadcastChannel('entries');

/** Emits when a form is sent or discarded in this tab. */
export const closedHere = here.asObservable();
/** Emits when a form is sent or discarded in another browser tab. */
export const closedInOtherTabs = fromEvent<MessageEvent<Closing>>(tabs, 'message').pipe(
  map(({ data }) => data),
);

/**
 * Tells all open copies of a form that it was closed. Other tabs may then store a new draft, so the old one must be
 * `deleted` first.
 */
export async function tellClosed(closing: Closing, deleted: Promise<unknown>) {
  here.next(closing);
  await deleted;
  tabs.postMessage(closing);
}

/** For the list of unsent forms: deletes a form's draft, and empties the form wherever it is open. */
export function discardForm(kept: KeptEntries, name: string, { text: words }: KeptForm) {
  const deleted = kept.forget((entry) => entry.startsWith(name));
  return tellClosed({ key: `${SHELF}${name}`, words }, deleted);
}
