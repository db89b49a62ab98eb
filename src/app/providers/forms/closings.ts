import { Subject, fromEvent, map } from 'rxjs';
import { DRAFT_PREFIX, DraftSummary, Drafts } from './drafts';

/** Tells other screens and tabs that a form was sent or discarded. */
export interface Closing {
  /** storage key of the form's draft */
  key: string;
  /** if the form was sent or discarded on its own screen: everything entered in it, as a text */
  held?: string;
  /** if the form was discarded in the list of unsent forms: the text that describes it there */
  words?: string;
}

const closingSubject = new Subject<Closing>();
const otherTabs = new BroadcastChannel('entries');

/** Emits when a form is sent or discarded in this tab. */
export const closingsInThisTab = closingSubject.asObservable();
export const closingsInOtherTabs = fromEvent<MessageEvent<Closing>>(otherTabs, 'message').pipe(
  map(({ data }) => data),
);

export async function announceClosing(closing: Closing, deleted: Promise<unknown>) {
  closingSubject.next(closing);
  // If other tabs knew earlier, this could delete a new draft that they store.
  await deleted;
  otherTabs.postMessage(closing);
}

/** Deletes a form's draft, and empties the form wherever it is open. */
export function discardForm(drafts: Drafts, name: string, { text: words }: DraftSummary) {
  const deleted = drafts.delete((part) => part.startsWith(name));
  return announceClosing({ key: `${DRAFT_PREFIX}${name}`, words }, deleted);
}
