import { Injectable } from '@angular/core';
import { clear, del, get, keys, set } from 'idb-keyval';

/** Some phones never open their storage: nobody waits longer for it, in ms. */
const PATIENCE = 5000;
/** Who has waited in vain once doesn't wait so long again. */
const IMPATIENCE = 100;

/** The asynchronous store: what has to survive a restart and isn't part of the session. */
@Injectable({ providedIn: 'root' })
export class KeyValueStore {
  /** What the phone couldn't keep: there as long as the app is open. */
  private readonly unkept = new Map<string, unknown>();
  private patience = PATIENCE;

  async get<T>(key: string): Promise<T | undefined> {
    return this.unkept.has(key) ? (this.unkept.get(key) as T) : this.tried(get<T>(key), undefined);
  }

  /** Whether it will be there after a restart. */
  async set(key: string, value: unknown): Promise<boolean> {
    this.unkept.set(key, value);
    const isKept = await this.tried(
      set(key, value).then(() => true),
      false,
    );
    if (isKept && this.unkept.get(key) === value) this.unkept.delete(key);
    return isKept;
  }

  remove(key: string): Promise<void> {
    this.unkept.delete(key);
    return this.tried(del(key), undefined);
  }

  async keys(): Promise<string[]> {
    return [...new Set([...(await this.tried(keys<string>(), [])), ...this.unkept.keys()])];
  }

  clear(): Promise<void> {
    this.unkept.clear();
    return this.tried(clear(), undefined);
  }

  /** What the storage gives, or something else when it is full or broken. */
  private async tried<T>(work: Promise<T>, or: T): Promise<T> {
    let timer: ReturnType<typeof setTimeout>;
    const late = new Promise<T>((give) => {
      timer = setTimeout(() => {
        this.patience = IMPATIENCE;
        give(or);
      }, this.patience);
    });
    work.then(
      () => (this.patience = PATIENCE),
      () => undefined,
    );
    return Promise.race([work.catch(() => or), late]).finally(() => clearTimeout(timer));
  }
}
