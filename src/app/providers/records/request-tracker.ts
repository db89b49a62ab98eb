import { signal } from '@angular/core';
import { KeyValueStore } from '../device/key-value-store';
import type { Values } from './changes';
import { ArrivalCheck, SentRequest, toStoredRequest } from './sent-request';

/** What `Records` needs to know about a form. `DraftForm` implements this. */
export interface Form {
  readonly requestTracker: RequestTracker;
  /** Whether the form was sent or discarded. */
  readonly isClosed: () => boolean;
  /** The record that the form changes, as the user saw it. */
  readonly seenRecord: {
    readonly values: () => Values;
    readonly changedKeys: () => readonly string[];
    /** Notes that the user has seen a colleague's changes. `latestValues`: the record with those changes. */
    markAsSeen(latestValues: Values): void;
  };
  /** Closes the form and deletes its draft. */
  close(): void;
}

/** Returns undefined if `sender` is a component or row, not a form. */
export const formOf = (sender: object) => ('requestTracker' in sender ? (sender as Form) : undefined);

/** Milliseconds to wait for the phone to store a request. After that, the request is sent anyway. */
const STORE_TIMEOUT_MS = 500;

/** What `RequestTracker` needs to know about the form's contents. `FormParts` provides it. */
interface FormInput {
  isChanged(): boolean;
  /** Returns the user's input as a text, to notice later changes. */
  inputDigest(): string;
  changedParts(): Values;
  /** Returns the server addresses of new photos. */
  newPhotoUrls(): readonly string[];
}

const NO_INPUT: FormInput = {
  isChanged: () => false,
  inputDigest: () => '',
  changedParts: () => ({}),
  newPhotoUrls: () => [],
};

/**
 * Remembers what a form has sent until the app knows whether it has arrived. Each `DraftForm` has one; for anything
 * else that is sent, `Delivery` creates one.
 *
 * `storeRequest()` stores the request on the phone right before it is sent. Then `Delivery` calls one of these:
 *
 * - `forgetRequest()` if the request has arrived
 * - `markAsNotSaved()` if the server has refused it, or if it was never sent
 * - `markAsUnconfirmed()` if no reply came. Before the next save, the app checks whether this `unconfirmedRequest`
 *   has arrived.
 *
 * See docs/sending.md.
 */
export class RequestTracker {
  /** The last request, if it got no reply: it may have arrived. */
  readonly unconfirmedRequest = signal<SentRequest | undefined>(undefined);
  /** Why the form can't be saved any more, such as "This is already deleted." */
  readonly whyUnsavable = signal<string | undefined>(undefined);
  private notedIds?: Pick<SentRequest, 'existingIds'>;
  /** Storage key of the last request. Stays the same if the user switches to another secretariat. */
  private lastRequestKey = '';

  constructor(
    private readonly formInput: FormInput = NO_INPUT,
    readonly arrivalCheck: () => ArrivalCheck | undefined = () => undefined,
    private readonly storage?: { store: KeyValueStore; key: () => string },
  ) {}

  /** Call this when the form is emptied. */
  reset() {
    this.notedIds = undefined;
    this.unconfirmedRequest.set(undefined);
    this.whyUnsavable.set(undefined);
  }

  /** Stores a request on the phone right before it is sent: the app might be closed before the reply. */
  async storeRequest(
    rte: string,
    body: unknown,
    {
      keepsFormOpen,
      changedValues,
      valuesOfEarlierTries,
      noticeAfterSave,
    }: Pick<SentRequest, 'keepsFormOpen' | 'changedValues' | 'valuesOfEarlierTries' | 'noticeAfterSave'> = {},
  ): Promise<SentRequest> {
    this.whyUnsavable.set(undefined);
    const json = JSON.stringify(body) ?? '';
    const earlierRequest = this.unconfirmedRequest();
    if (earlierRequest) this.notedIds = { existingIds: earlierRequest.existingIds };
    const sent: SentRequest = {
      rte,
      body: json && JSON.parse(json),
      photos: this.formInput.newPhotoUrls().filter((url) => json.includes(url)),
      ...this.notedIds,
      inputDigest: this.formInput.inputDigest(),
      changedParts: this.formInput.changedParts(),
      keepsFormOpen,
      changedValues,
      valuesOfEarlierTries,
      noticeAfterSave,
    };
    this.lastRequestKey = this.storage?.key() ?? '';
    const timeout = new Promise((resolve) => setTimeout(resolve, STORE_TIMEOUT_MS));
    await Promise.race([this.storage?.store.set(this.lastRequestKey, toStoredRequest(sent)), timeout]);
    return sent;
  }

  /** Call it if no reply came: the request may have arrived. */
  markAsUnconfirmed(sent: SentRequest) {
    this.unconfirmedRequest.set(sent);
    this.storage?.store.set(this.lastRequestKey, toStoredRequest(sent));
  }

  /** Call it if the request was refused or never sent. */
  markAsNotSaved() {
    const earlierRequest = this.unconfirmedRequest();
    if (earlierRequest) this.markAsUnconfirmed(earlierRequest);
    else this.forgetRequest();
  }

  /** Call it if the request has arrived, or if the form is discarded. */
  forgetRequest() {
    this.unconfirmedRequest.set(undefined);
    this.storage?.store.remove(this.storage.key());
  }

  /** Returns a key that identifies the form and its record; empty without a form. */
  draftKey() {
    return this.storage?.key() ?? '';
  }

  hasInput() {
    return this.formInput.isChanged();
  }

  isUnchangedSince({ inputDigest }: SentRequest): boolean {
    return inputDigest === this.formInput.inputDigest();
  }

  /** Notes the ids in the list, to recognise a new record later. A save with photos doesn't wait for them. */
  async noteExistingIds({ isTyping = false } = {}) {
    if (this.notedIds || (!isTyping && this.formInput.newPhotoUrls().length)) return;
    const noted: Pick<SentRequest, 'existingIds'> = (this.notedIds = {});
    noted.existingIds = await this.arrivalCheck()?.existingIds?.();
    if (!noted.existingIds && this.notedIds === noted) this.notedIds = undefined;
  }
}
