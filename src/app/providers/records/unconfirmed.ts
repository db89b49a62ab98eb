import { signal } from '@angular/core';
import { KeyValueStore } from '../device/key-value-store';
import type { Values } from './changes';
import { ArrivalCheck, SentRequest, toStored } from './sent-request';

/** What `Records` needs to know about a form. `DraftForm` implements this. */
export interface Form {
  readonly unconfirmed: Unconfirmed;
  /** Whether the form was sent or discarded. */
  readonly closed: () => boolean;
  /** The record that the form changes, as the user saw it. */
  readonly seen: {
    readonly record: () => Values;
    readonly changed: () => readonly string[];
    /** Notes that the user has seen a colleague's changes. `now`: the record with those changes. */
    take(now: Values): void;
  };
  /** Closes the form and deletes its draft. */
  close(): void;
}

/** Returns undefined if `from` is a component or row, not a form. */
export const formOf = (from: object) => ('unconfirmed' in from ? (from as Form) : undefined);

/** Milliseconds to wait for the phone to store a request. After that, the request is sent anyway. */
const NOTE_MS = 500;

/** What `Unconfirmed` needs to know about the form's contents. `FormParts` provides it. */
interface Entered {
  isChanged(): boolean;
  /** Returns the user's input as a text, to notice later changes. */
  digest(): string;
  typed(): Values;
  /** Returns the server addresses of new photos. */
  addresses(): readonly string[];
}

const NO_FORM: Entered = {
  isChanged: () => false,
  digest: () => '',
  typed: () => ({}),
  addresses: () => [],
};

/**
 * Remembers what a form has sent until the app knows whether it has arrived. Each `DraftForm` has one; for anything
 * else that is sent, `Delivery` creates one.
 *
 * `noteSent()` stores the request on the phone right before it is sent. Then `Delivery` calls one of these:
 *
 * - `forget()` if the request has arrived
 * - `notTaken()` if the server has refused it, or if it was never sent
 * - `unanswered()` if no reply came. Before the next save, the app checks whether this `request` has arrived.
 *
 * See docs/sending.md.
 */
export class Unconfirmed {
  /** The last request, if it got no reply: it may have arrived. */
  readonly request = signal<SentRequest | undefined>(undefined);
  /** Why the form can't be saved any more, such as "This is already deleted." */
  readonly whyNot = signal<string | undefined>(undefined);
  private existing?: Pick<SentRequest, 'existingIds'>;
  /** Storage key of the last request. Stays the same if the user switches to another secretariat. */
  private sentKey = '';

  constructor(
    private readonly entered: Entered = NO_FORM,
    readonly arrivalCheck: () => ArrivalCheck | undefined = () => undefined,
    private readonly storage?: { store: KeyValueStore; key: () => string },
  ) {}

  /** Call this when the form is emptied. */
  reset() {
    this.existing = undefined;
    this.request.set(undefined);
    this.whyNot.set(undefined);
  }

  /** Stores a request on the phone right before it is sent: the app might be closed before the reply. */
  async noteSent(
    rte: string,
    body: unknown,
    {
      keepsFormOpen,
      changedValues,
      valuesOfEarlierTries,
      noticeAfterSave,
    }: Pick<SentRequest, 'keepsFormOpen' | 'changedValues' | 'valuesOfEarlierTries' | 'noticeAfterSave'> = {},
  ): Promise<SentRequest> {
    this.whyNot.set(undefined);
    const json = JSON.stringify(body) ?? '';
    const earlier = this.request();
    if (earlier) this.existing = { existingIds: earlier.existingIds };
    const sent: SentRequest = {
      rte,
      body: json && JSON.parse(json),
      photos: this.entered.addresses().filter((url) => json.includes(url)),
      ...this.existing,
      inputDigest: this.entered.digest(),
      changedParts: this.entered.typed(),
      keepsFormOpen,
      changedValues,
      valuesOfEarlierTries,
      noticeAfterSave,
    };
    this.sentKey = this.storage?.key() ?? '';
    const timeout = new Promise((resolve) => setTimeout(resolve, NOTE_MS));
    await Promise.race([this.storage?.store.set(this.sentKey, toStored(sent)), timeout]);
    return sent;
  }

  /** Call it if no reply came: the request may have arrived. */
  unanswered(sent: SentRequest) {
    this.request.set(sent);
    this.storage?.store.set(this.sentKey, toStored(sent));
  }

  /** Call it if the request was refused or never sent. */
  notTaken() {
    const earlier = this.request();
    if (earlier) this.unanswered(earlier);
    else this.forget();
  }

  /** Call it if the request has arrived, or if the form is discarded. */
  forget() {
    this.request.set(undefined);
    this.storage?.store.remove(this.storage.key());
  }

  /** Returns a key that identifies the form and its record; empty without a form. */
  draftKey() {
    return this.storage?.key() ?? '';
  }

  isBegun() {
    return this.entered.isChanged();
  }

  isAsSent({ inputDigest }: SentRequest): boolean {
    return inputDigest === this.entered.digest();
  }

  /** Notes the ids in the list, to recognise a new record later. A save with photos doesn't wait for them. */
  async noteExistingIds({ isTyping = false } = {}) {
    if (this.existing || (!isTyping && this.entered.addresses().length)) return;
    const noted: Pick<SentRequest, 'existingIds'> = (this.existing = {});
    noted.existingIds = await this.arrivalCheck()?.existingIds?.();
    if (!noted.existingIds && this.existing === noted) this.existing = undefined;
  }
}
