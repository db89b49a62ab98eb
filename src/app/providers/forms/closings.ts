import { Subject, fromEvent, map } from 'rxjs';
import { KeptEntries, KeptForm, SHELF } from './kept-entries';

/** A form that is sent or given up, by its key, and what it held: all of it, or as a list shows it. */
export interface Closing {
  key: string;
  held?: string;
  words?: string;
}

const here = new Subject<Closing>();
const tabs = new BroadcastChannel('entries');

/** The same form may be open on a screen below, or in another browser tab. */
export const closedHere = here.asObservable();
export const closedInOtherTabs = fromEvent<MessageEvent<Closing>>(tabs, 'message').pipe(
  map(({ data }) => data),
);

/** Closes a form wherever it is open, and tells other tabs once it is `gone` from the phone: they may hold more. */
export async function tellClosed(closing: Closing, gone: Promise<unknown>) {
  here.next(closing);
  await gone;
  tabs.postMessage(closing);
}

/** Gives up a form that is kept, by its name. */
export function discardForm(kept: KeptEntries, name: string, { text: words }: KeptForm) {
  const gone = kept.forget((entry) => entry.startsWith(name));
  return tellClosed({ key: `${SHELF}${name}`, words }, gone);
}
