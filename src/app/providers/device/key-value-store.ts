import { Injectable } from '@angular/core';
import { clear, del, get, keys, set } from 'idb-keyval';

/** The asynchronous store: what has to survive a restart and isn't part of the session. */
@Injectable({ providedIn: 'root' })
export class KeyValueStore {
  get<T>(key: string): Promise<T | undefined> {
    return get<T>(key);
  }

  set(key: string, value: unknown): Promise<void> {
    return set(key, value);
  }

  remove(key: string): Promise<void> {
    return del(key);
  }

  keys(): Promise<string[]> {
    return keys<string>();
  }

  clear(): Promise<void> {
    return clear();
  }
}
