import { Injectable } from '@angular/core';
import { UseStore, delMany, get, keys, promisifyRequest, set } from 'idb-keyval';

/** Some phones never open their storage: nobody waits longer for it, in ms. */
const PATIENCE = 5000;
/** Who has waited in vain once doesn't wait so long again. */
const IMPATIENCE = 100;

/** The store of `idb-keyval` as another page of this app opens it. */
function storeIn({ indexedDB }: Window): UseStore {
  const opening = indexedDB.open('keyval-store');
  const opened = promisifyRequest(opening);
  return async (mode, use) => use((await opened).transaction('keyval', mode).objectStore('keyval'));
}

/** The asynchronous store: what has to survive a restart and isn't part of the session. */
@Injectable({ providedIn: 'root' })
export class KeyValueStore {
  /** What the phone couldn't keep: there as long as the app is open. */
  private readonly unkept = new Map<string, unknown>();
  private patience = PATIENCE;
  private hasWorked = false;
  /** An iPhone may end the storage of a page in the background. A new page has one again: a frame, and its store. */
  private frame?: HTMLIFrameElement;
  private store?: UseStore;

  async get<T>(key: string): Promise<T | undefined> {
    return this.unkept.has(key)
      ? (this.unkept.get(key) as T)
      : this.tried((store) => get<T>(key, store), undefined);
  }

  /** Whether it will be there after a restart. */
  async set(key: string, value: unknown): Promise<boolean> {
    this.unkept.set(key, value);
    const isKept = await this.tried((store) => set(key, value, store).then(() => true), false);
    if (isKept && this.unkept.get(key) === value) this.unkept.delete(key);
    return isKept;
  }

  /** All at once: the app may be closed meanwhile. */
  remove(...its: string[]): Promise<void> {
    for (const key of its) this.unkept.delete(key);
    return this.tried((store) => delMany(its, store), undefined);
  }

  async keys(): Promise<string[]> {
    return [...new Set([...(await this.tried((store) => keys<string>(store), [])), ...this.unkept.keys()])];
  }

  /** Removes everything, except what stays. */
  async clear(stays: readonly string[] = []): Promise<void> {
    await this.remove(...(await this.keys()).filter((key) => !stays.includes(key)));
  }

  /** What the storage gives, or something else when it is full or broken. */
  private async tried<T>(work: (store?: UseStore) => Promise<T>, or: T): Promise<T> {
    let timer: ReturnType<typeof setTimeout>;
    const late = new Promise<T>((give) => {
      timer = setTimeout(() => {
        this.patience = IMPATIENCE;
        give(or);
      }, this.patience);
    });
    const done = this.run(work);
    done.then(
      () => (this.patience = PATIENCE),
      () => undefined,
    );
    return Promise.race([done.catch(() => or), late]).finally(() => clearTimeout(timer));
  }

  private async run<T>(work: (store?: UseStore) => Promise<T>): Promise<T> {
    const { store } = this;
    try {
      const done = await work(store);
      this.hasWorked = true;
      return done;
    } catch (error) {
      const isLost = this.hasWorked && (error as Error).name !== 'QuotaExceededError';
      if (!isLost) throw error;
      if (store === this.store) this.renew();
      return work(this.store);
    }
  }

  private renew() {
    this.frame?.remove();
    this.frame = document.createElement('iframe');
    this.frame.hidden = true;
    document.body.append(this.frame);
    this.store = storeIn(this.frame.contentWindow!);
  }
}
