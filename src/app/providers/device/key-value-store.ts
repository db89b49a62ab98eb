import { Injectable } from '@angular/core';
import { UseStore, delMany, get, keys, promisifyRequest, set } from 'idb-keyval';

/** Some phones are slow to open their storage, or never do: nobody waits longer for it unless they say so, in ms. */
const PATIENCE = 5000;
/** After one wait in vain, a read waits only so long. */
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
  /** The longest wait in vain since the storage has answered. */
  private inVain = 0;
  private hasWorked = false;
  /** An iPhone may end the storage of a page in the background. A new page has one again: a frame, and its store. */
  private frame?: HTMLIFrameElement;
  private store?: UseStore;

  /** Waits for it as long as others, or so many ms; gives something else where it can't be read. */
  async get<T, L = undefined>(key: string, ms?: number, lost = undefined as L): Promise<T | L | undefined> {
    return this.unkept.has(key)
      ? (this.unkept.get(key) as T)
      : this.inTime(
          this.run((store) => get<T>(key, store)),
          lost,
          this.patience(ms),
        ).catch(() => lost);
  }

  /** Whether it will be there after a restart: false when the phone refuses it, 'late' while that isn't known. */
  async set(key: string, value: unknown): Promise<boolean | 'late'> {
    this.unkept.set(key, value);
    const keeps = async () => {
      await this.run((store) => set(key, value, store));
      if (this.unkept.get(key) === value) this.unkept.delete(key);
      return true;
    };
    return this.inTime(keeps(), 'late', PATIENCE).catch(() => false);
  }

  /** All at once: the app may be closed meanwhile. */
  async remove(...its: string[]): Promise<void> {
    for (const key of its) this.unkept.delete(key);
    return this.inTime(
      this.run((store) => delMany(its, store)),
      undefined,
    ).catch(() => undefined);
  }

  async keys(ms?: number): Promise<string[]> {
    const kept = await this.inTime(
      this.run((store) => keys<string>(store)),
      [],
      this.patience(ms),
    ).catch(() => []);
    return [...new Set([...kept, ...this.unkept.keys()])];
  }

  /** Removes everything, except what stays. Whether nothing else is there any more: what is late goes later. */
  async clear(stays: (keys: string[]) => string[] = () => []): Promise<boolean> {
    const gone = (all: string[]) => {
      const staying = stays(all);
      return all.filter((key) => !staying.includes(key));
    };
    for (const key of gone([...this.unkept.keys()])) this.unkept.delete(key);
    const clears = this.run(async (store) => {
      await delMany(gone(await keys<string>(store)), store);
      return true;
    });
    // Where nothing was ever kept, nothing is there.
    return this.inTime(clears, false).catch(() => !this.hasWorked);
  }

  /** Nobody waits in vain twice; who has a longer patience does, unless the storage has never answered. */
  private patience(ms = PATIENCE): number {
    const isWorthIt = this.inVain < ms || (ms > PATIENCE && this.hasWorked);
    return isWorthIt ? ms : IMPATIENCE;
  }

  /** What the storage gives, or something else when that takes too long. */
  private inTime<T, const L>(work: Promise<T>, late: L, ms = this.patience()): Promise<T | L> {
    let timer: ReturnType<typeof setTimeout>;
    const over = new Promise<L>((give) => {
      timer = setTimeout(() => {
        this.inVain = Math.max(this.inVain, ms);
        give(late);
      }, ms);
    });
    work.then(
      () => (this.inVain = 0),
      () => undefined,
    );
    return Promise.race([work, over]).finally(() => clearTimeout(timer));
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
