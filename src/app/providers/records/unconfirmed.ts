import { signal } from '@angular/core';
import { KeyValueStore } from '../device/key-value-store';
import type { Values } from './changes';
import { Finder, Sent } from './sent';

/** What `Records` needs to know about the form that it saves. `Entry` implements it. */
export interface Form {
  readonly unconfirmed: Unconfirmed;
  /** Whether the form was sent or discarded. */
  readonly closed: () => boolean;
  /** Whether the form has entries that would be lost if the user left it. */
  readonly unsaved: () => boolean;
  /** The record that the form changes, as the user knows it. */
  readonly seen: {
    readonly record: () => Values;
    /** The keys of the values that the user has changed. */
    readonly changed: () => readonly string[];
    /**
     * Notes that the user has read a colleague's changes, so that the app doesn't ask about them again. `now`: the
     * record with these changes.
     */
    take(now: Values): void;
  };
  /** Closes the form and deletes its draft. */
  close(): void;
}

/** Returns `from` if it is a form; undefined for anything else that sends a request, such as a button's component. */
export const formOf = (from: object) => ('unconfirmed' in from ? (from as Form) : undefined);

/** Milliseconds to wait for the phone to store a request before it is sent. On a slow phone it is sent anyway. */
const NOTE_MS = 500;

/** What `Unconfirmed` needs to know about the form's contents. `FormParts` provides it. */
interface Entered {
  isChanged(): boolean;
  /** Returns the user's input as a text. Comparing two such texts shows whether the user has changed anything. */
  digest(): string;
  /** Returns the values that the user has changed, by part of the form: `{ form: { name: 'Oak' } }`. */
  typed(): Values;
  /** Returns the server addresses of new photos; undefined for a form without photos. */
  addresses(): readonly string[] | undefined;
}

const NO_FORM: Entered = {
  isChanged: () => false,
  digest: () => '',
  typed: () => ({}),
  addresses: () => undefined,
};

/**
 * Remembers what a form has sent until it is known whether that has arrived. Each `Entry` has one; for anything else
 * that is sent, `Delivery` creates one.
 *
 * `noteSent()` stores the request on the phone right before it is sent. Then `Delivery` calls one of these:
 * - `forget()` if it has arrived;
 * - `notTaken()` if the server has refused it, or if it was never sent;
 * - `unanswered()` if no reply came. From then on `doubt` has the request, and the next attempt starts by checking
 *   whether it has arrived. After a restart of the app, `Entry` restores `doubt` from the phone.
 *
 * See docs/sending.md.
 */
export class Unconfirmed {
  /** The last request that got no reply: it may or may not have arrived. */
  readonly doubt = signal<Sent | undefined>(undefined);
  /**
   * Why the form can't be saved any more, such as "This is already deleted." The user reads it when they leave the
   * form.
   */
  readonly whyNot = signal<string | undefined>(undefined);
  /** A colleague's values that the user has chosen to keep ("Keep theirs") in the last attempt to save the form. */
  theirs?: Values;
  /** For a new record: which ids its list had before. None of them can be the new record's. See `Sent`. */
  private alreadyThere?: Pick<Sent, 'before' | 'another'>;
  /**
   * The key under which the phone stores the last request. It is noted because the form's own key changes when the user
   * chooses another secretariat.
   */
  private sentKey = '';

  /** `shelf`: where the form stores the request. Pass no arguments if something is sent without a form. */
  constructor(
    private readonly entered: Entered = NO_FORM,
    readonly finder: () => Finder | undefined = () => undefined,
    private readonly shelf?: { store: KeyValueStore; key: () => string },
  ) {}

  /** Forgets the last request, because the form is emptied or shows another record. The draft on the phone stays. */
  begin() {
    this.alreadyThere = this.theirs = undefined;
    this.doubt.set(undefined);
    this.whyNot.set(undefined);
  }

  /** Stores a request on the phone right before it is sent: the app might be closed before the reply comes. */
  async noteSent(
    rte: string,
    body: unknown,
    { more, to, left, besides }: Pick<Sent, 'more' | 'to' | 'left' | 'besides'> = {},
  ): Promise<Sent> {
    // The form can be sent after all, so forget why that was impossible before.
    this.whyNot.set(undefined);
    const json = JSON.stringify(body) ?? '';
    const earlier = this.doubt();
    // The user saves again. Records that were in the list before the first attempt still can't be the new one.
    if (earlier) this.alreadyThere = { before: earlier.before, another: earlier.another };
    const sent: Sent = {
      rte,
      body: json && JSON.parse(json),
      photos: this.entered.addresses()?.filter((url) => json.includes(url)) ?? [],
      ...this.alreadyThere,
      entered: this.entered.digest(),
      typed: this.entered.typed(),
      more,
      to,
      left,
      besides,
    };
    this.sentKey = this.shelf?.key() ?? '';
    const timeout = new Promise((resolve) => setTimeout(resolve, NOTE_MS));
    await Promise.race([this.shelf?.store.set(this.sentKey, sent), timeout]);
    return sent;
  }

  /** Call it if no reply came: the request may have arrived. */
  unanswered(sent: Sent) {
    this.doubt.set(sent);
    this.shelf?.store.set(this.sentKey, sent);
  }

  /** Call it if the request was refused or never sent. An earlier one that got no reply is then remembered. */
  notTaken() {
    const earlier = this.doubt();
    if (earlier) this.unanswered(earlier);
    else this.forget();
  }

  /** Forgets the request, also on the phone. Call it once the request has arrived, or if the user discards the form. */
  forget() {
    this.doubt.set(undefined);
    this.shelf?.store.remove(this.shelf.key());
  }

  /** Returns a key that identifies the form and its record. Empty if something is sent without a form. */
  shelfKey() {
    return this.shelf?.key() ?? '';
  }

  /** Whether the user has entered anything in the form. */
  isBegun() {
    return this.entered.isChanged();
  }

  /** Whether the form is unchanged since this request was sent. */
  isAsSent({ entered }: Sent): boolean {
    return entered === this.entered.digest();
  }

  /**
   * For a form that adds a record and has no photos: notes which ids are in the list before the record is sent. If the
   * reply gets lost, only a row with another id can be the new record. With photos, the record is recognised by these.
   */
  async noteIdsThere() {
    if (this.alreadyThere || this.entered.addresses()) return;
    const noted: Pick<Sent, 'before'> = (this.alreadyThere = {});
    noted.before = await this.finder()?.idsThere?.();
    // The list couldn't be read. So `Records` tries again right before it sends the record.
    if (!noted.before && this.alreadyThere === noted) this.alreadyThere = undefined;
  }
}
