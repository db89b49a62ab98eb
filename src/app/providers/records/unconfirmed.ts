import { signal } from '@angular/core';
import { KeyValueStore } from '../device/key-value-store';
import type { Values } from './changes';
import { Finder, Sent } from './sent';

/** What is sent as a whole, and forgotten once it has arrived. */
export interface Form {
  readonly unconfirmed: Unconfirmed;
  readonly closed: () => boolean;
  /** Whether it holds anything that the user has entered. */
  readonly unsaved: () => boolean;
  /** The record that it changes, as the user knows it. */
  readonly seen: {
    readonly record: () => Values;
    /** The keys of what they have changed. */
    readonly changed: () => readonly string[];
    /** They have read what a colleague has made of it. */
    take(now: Values): void;
  };
  close(): void;
}

/** The form, if that is what something is sent from. */
export const formOf = (from: object) => ('unconfirmed' in from ? (from as Form) : undefined);

/** A request waits at most so long for the phone to note it. */
const NOTE_MS = 500;

/** What a form holds, as far as it tells what was sent. */
interface Entered {
  isChanged(): boolean;
  /** Tells whether the form has changed since. */
  digest(): string;
  typed(): Values;
  /** The addresses of new photos; undefined for a form without photos. */
  addresses(): readonly string[] | undefined;
}

const NOTHING: Entered = {
  isChanged: () => false,
  digest: () => '',
  typed: () => ({}),
  addresses: () => undefined,
};

/** What was sent from a form, until it is known whether that has arrived. */
export class Unconfirmed {
  /** What went out without a reply. */
  readonly doubt = signal<Sent | undefined>(undefined);
  /** Why the form can't be sent any more. */
  readonly whyNot = signal<string | undefined>(undefined);
  /** What the user has let stand of a colleague's. */
  theirs?: Values;
  /** The records that were there before: none of them is the new one. */
  private alreadyThere?: Pick<Sent, 'before' | 'another'>;
  /** Where the form keeps what was sent: the user may have changed the secretariat since. */
  private sentKey = '';

  /** Without arguments for what is sent from no form. `shelf` is where a form keeps what was sent. */
  constructor(
    private readonly entered: Entered = NOTHING,
    readonly finder: () => Finder | undefined = () => undefined,
    private readonly shelf?: { store: KeyValueStore; key: () => string },
  ) {}

  /** Begins anew, for another record. */
  begin() {
    this.alreadyThere = this.theirs = undefined;
    this.doubt.set(undefined);
    this.whyNot.set(undefined);
  }

  /** Notes what is sent, before it goes out: the app may be closed before a reply comes. */
  async noteSent(
    rte: string,
    body: unknown,
    { more, to, left, besides }: Pick<Sent, 'more' | 'to' | 'left' | 'besides'> = {},
  ): Promise<Sent> {
    // The record takes it again.
    this.whyNot.set(undefined);
    const said = JSON.stringify(body) ?? '';
    const doubt = this.doubt();
    // What is known of an earlier one holds also when this one is refused.
    if (doubt) this.alreadyThere = { before: doubt.before, another: doubt.another };
    const sent: Sent = {
      rte,
      body: said && JSON.parse(said),
      photos: this.entered.addresses()?.filter((url) => said.includes(url)) ?? [],
      ...this.alreadyThere,
      entered: this.entered.digest(),
      typed: this.entered.typed(),
      more,
      to,
      left,
      besides,
    };
    this.sentKey = this.shelf?.key() ?? '';
    const late = new Promise((go) => setTimeout(go, NOTE_MS));
    await Promise.race([this.shelf?.store.set(this.sentKey, sent), late]);
    return sent;
  }

  /** No reply came. */
  unanswered(sent: Sent) {
    this.doubt.set(sent);
    this.shelf?.store.set(this.sentKey, sent);
  }

  /** It was not taken. An earlier one may have arrived anyway. */
  notTaken() {
    const earlier = this.doubt();
    if (earlier) this.unanswered(earlier);
    else this.forget();
  }

  /** What was sent is answered, or found. */
  forget() {
    this.doubt.set(undefined);
    this.shelf?.store.remove(this.shelf.key());
  }

  /** Where a form keeps it: that tells the form from all others. */
  shelfKey() {
    return this.shelf?.key() ?? '';
  }

  /** Whether anything is entered in the form. */
  isBegun() {
    return this.entered.isChanged();
  }

  /** Whether the form still says what was sent. */
  isAsSent({ entered }: Sent): boolean {
    return entered === this.entered.digest();
  }

  /** Records that are there before this one is sent can't be this one. Photos tell it from them, too. */
  async noteIdsThere() {
    if (this.alreadyThere || this.entered.addresses()) return;
    const there: Pick<Sent, 'before'> = (this.alreadyThere = {});
    there.before = await this.finder()?.idsThere?.();
    // Without a connection they are asked for again before it is sent.
    if (!there.before && this.alreadyThere === there) this.alreadyThere = undefined;
  }
}
