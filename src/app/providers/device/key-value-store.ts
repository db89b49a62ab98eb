import { Injectable } from '@angular/core';
import { UseStore, createStore, delMany, get, keys, promisifyRequest } from 'idb-keyval';
import { withoutAadhaar } from '../aadhaar';

/** Some phones open their storage slowly, or never. */
const TIMEOUT_MS = 5000;
/** Milliseconds to wait for a storage that has failed to respond before. */
const SHORT_TIMEOUT_MS = 100;

function openStoreIn({ indexedDB }: Window): UseStore {
  const opening = indexedDB.open('keyval-store');
  const opened = promisifyRequest(opening);
  return async (mode, callback) => callback((await opened).transaction('keyval', mode).objectStore('keyval'));
}

/** Without `commit()`, the browser would drop the value if the app is closed a moment later. */
const putAndCommit = (key: string, value: unknown, store: UseStore) =>
  store('readwrite', (values) => {
    values.put(value, key);
    values.transaction.commit();
    return promisifyRequest(values.transaction);
  });

/**
 * Stores values on the phone, such as drafts. No method rejects: if the storage fails, new values stay in memory until
 * the app is closed. Aadhaar numbers are replaced by checksums: see `withoutAadhaar()`.
 */
@Injectable({ providedIn: 'root' })
export class KeyValueStore {
  /** Values that aren't stored yet, or couldn't be. */
  private readonly unsavedValues = new Map<string, unknown>();
  private longestTimeout = 0;
  private hasWorked = false;
  /** An iPhone may end the app's access to the storage. A new iframe still has access. */
  private iframe?: HTMLIFrameElement;
  private store = createStore('keyval-store', 'keyval');

  /** Returns undefined if there is no value, and `fallback` if it can't be read in time. */
  async get<T, L = undefined>(
    key: string,
    ms?: number,
    fallback = undefined as L,
  ): Promise<T | L | undefined> {
    return this.unsavedValues.has(key)
      ? (this.unsavedValues.get(key) as T)
      : this.withTimeout(
          this.run((store) => get<T>(key, store)),
          fallback,
          this.timeoutFor(ms),
        ).catch(() => fallback);
  }

  /** Returns true once the value is stored, false if that fails, and 'late' if it takes longer than 5 s. */
  async set(key: string, given: unknown): Promise<boolean | 'late'> {
    const value = withoutAadhaar(given);
    this.unsavedValues.set(key, value);
    const write = async () => {
      await this.run((store) => putAndCommit(key, value, store));
      if (this.unsavedValues.get(key) === value) this.unsavedValues.delete(key);
      return true;
    };
    return this.withTimeout(write(), 'late', TIMEOUT_MS).catch(() => false);
  }

  /** Removes all these values, or none if the app is closed meanwhile. */
  async remove(...keysToRemove: string[]): Promise<void> {
    for (const key of keysToRemove) this.unsavedValues.delete(key);
    return this.withTimeout(
      this.run((store) => delMany(keysToRemove, store)),
      undefined,
    ).catch(() => undefined);
  }

  async keys(ms?: number): Promise<string[]> {
    const stored = await this.withTimeout(
      this.run((store) => keys<string>(store)),
      [],
      this.timeoutFor(ms),
    ).catch(() => []);
    return [...new Set([...stored, ...this.unsavedValues.keys()])];
  }

  async clear(keysToKeep: (keys: string[]) => string[] = () => []): Promise<void> {
    const withoutKept = (all: string[]) => {
      const kept = keysToKeep(all);
      return all.filter((key) => !kept.includes(key));
    };
    for (const key of withoutKept([...this.unsavedValues.keys()])) this.unsavedValues.delete(key);
    const clearing = this.run(async (store) => delMany(withoutKept(await keys<string>(store)), store));
    return this.withTimeout(clearing, undefined).catch(() => undefined);
  }

  private timeoutFor(ms = TIMEOUT_MS): number {
    const isFullTimeout = this.longestTimeout < ms || (ms > TIMEOUT_MS && this.hasWorked);
    return isFullTimeout ? ms : SHORT_TIMEOUT_MS;
  }

  private withTimeout<T, const L>(work: Promise<T>, late: L, ms = this.timeoutFor()): Promise<T | L> {
    let timer: ReturnType<typeof setTimeout>;
    const timeout = new Promise<L>((resolve) => {
      timer = setTimeout(() => {
        this.longestTimeout = Math.max(this.longestTimeout, ms);
        resolve(late);
      }, ms);
    });
    work.then(
      () => (this.longestTimeout = 0),
      () => undefined,
    );
    return Promise.race([work, timeout]).finally(() => clearTimeout(timer));
  }

  private async run<T>(work: (store: UseStore) => Promise<T>): Promise<T> {
    const { store } = this;
    try {
      const done = await work(store);
      this.hasWorked = true;
      return done;
    } catch (error) {
      const isLost = this.hasWorked && (error as Error).name !== 'QuotaExceededError';
      if (!isLost) throw error;
      if (store === this.store) this.reconnect();
      return work(this.store);
    }
  }

  private reconnect() {
    this.iframe?.remove();
    this.iframe = document.createElement('iframe');
    this.iframe.hidden = true;
    document.body.append(this.iframe);
    this.store = openStoreIn(this.iframe.contentWindow!);
  }
}
