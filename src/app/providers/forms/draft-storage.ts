import { inject, linkedSignal, untracked } from '@angular/core';
import { Session } from '../api-service/session';
import { CurrentSecretariat } from '../api-service/current-secretariat';
import { KeyValueStore } from '../device/key-value-store';
import { DRAFT_PREFIX, Drafts, DRAFT_READ_TIMEOUT_MS, SUMMARY_PART, draftOwnerPrefix } from './drafts';

/** The secretariat that a draft belongs to. 'user': the draft appears in all secretariats. */
export type DraftOwner = 'user' | (() => number | 'user' | undefined);

/**
 * Stores the draft of one form on the phone. Each `DraftForm` has its own `DraftStorage`.
 *
 * Each part of a draft, such as the remarks, has a key that names the user, the secretariat, the form and the part:
 * `entry/12/502/close 7/remarks`. So every user has separate drafts for each secretariat.
 *
 * If a slow phone can't read a draft in time, the form opens empty. `deleteIfRead()` spares such a draft: it deletes
 * only parts that were read or stored before.
 *
 * `Drafts` lists the drafts of all forms. See also docs/sending.md.
 */
export class DraftStorage {
  private readonly drafts = inject(Drafts);
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  private readonly svm = inject(CurrentSecretariat).svm;
  /** `12/502/`: user 12 in secretariat 502. Stays the same when the session expires, or input would be lost. */
  private readonly ownerPrefix = linkedSignal<string | undefined, string>({
    source: () => {
      const user = this.session.user();
      return user && draftOwnerPrefix(user.usr_id, this.svmId());
    },
    computation: (ownerPrefix, previous) => ownerPrefix ?? previous?.value ?? '/',
  });
  private readonly deletableKeys = new Set<string>();

  constructor(
    private readonly name: () => string,
    private readonly draftOwner?: DraftOwner,
  ) {}

  key(part = '') {
    return `${DRAFT_PREFIX}${this.ownerPrefix()}${this.name()}/${part}`;
  }

  async read<T>(parts: readonly string[]): Promise<Record<string, T | undefined>> {
    const keys = parts.map((part) => this.key(part));
    const values = await Promise.all(keys.map((key) => this.store.get<T>(key, DRAFT_READ_TIMEOUT_MS)));
    return Object.fromEntries(parts.map((part, i) => [part, values[i]]));
  }

  /** Notes which parts of the draft were read, so that `deleteIfRead()` may delete them. */
  noteReadParts(draft: Record<string, unknown>) {
    const parts = Object.keys(draft).filter((part) => draft[part] !== undefined);
    this.deletableKeys.clear();
    for (const part of parts.length ? [SUMMARY_PART, ...parts] : []) this.deletableKeys.add(this.key(part));
  }

  set(part: string, value: unknown) {
    const key = untracked(() => this.key(part));
    this.deletableKeys.add(key);
    return this.store.set(key, value);
  }

  /** Deletes a part of the draft. A part that a slow phone hasn't read yet stays: the user hasn't seen it. */
  deleteIfRead(part: string) {
    const key = untracked(() => this.key(part));
    return this.deletableKeys.delete(key) ? this.store.remove(key) : undefined;
  }

  /** Unlike `deleteIfRead()`, also deletes parts of the draft that the user hasn't seen yet. */
  deleteParts(parts: readonly string[]) {
    return this.store.remove(...parts.map((part) => this.key(part)));
  }

  /** Call this when another screen or tab has deleted the draft. */
  forgetParts() {
    this.deletableKeys.clear();
  }

  storeSvmName() {
    this.drafts.storeSvmName(this.svm());
  }

  private svmId() {
    const draftOwner = typeof this.draftOwner === 'function' ? this.draftOwner() : this.draftOwner;
    return draftOwner === 'user' ? undefined : (draftOwner ?? this.svm()?.svm_id);
  }
}
