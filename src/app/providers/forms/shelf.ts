import { inject, linkedSignal, untracked } from '@angular/core';
import { Session } from '../api-service/session';
import { SvmInUse } from '../api-service/svm-in-use';
import { KeyValueStore } from '../device/key-value-store';
import { sameId } from '../same';
import { ABOUT, KeptEntries, SHELF, SLOW_PHONE_MS, homeOf, ownedBy } from './kept-entries';

/** Whom a form belongs to, if that isn't the secretariat in use. */
export type Whose = 'user' | (() => number | 'user' | undefined);

/** Where the phone keeps a form, part by part: each user has their own for each secretariat. */
export class Shelf {
  private readonly kept = inject(KeptEntries);
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  private readonly svm = inject(SvmInUse).svm;
  /** Stays the same once the session is over: the form waits for the next login. */
  private readonly owner = linkedSignal<string | undefined, string>({
    source: () => (this.session.user() ? this.ownerAt(this.home()) : undefined),
    computation: (owner, before) => owner ?? before?.value ?? '/',
  });
  /** Under which keys something is kept, as far as the phone has told. */
  private readonly known = new Set<string>();

  /** `name` tells the form from all others, and for one record from the next. */
  constructor(
    private readonly name: () => string,
    private readonly whose?: Whose,
  ) {}

  /** Where a part is kept; without one, where all are. */
  key(part = '') {
    return `${SHELF}${this.owner()}${this.name()}/${part}`;
  }

  /** What is kept, by part. */
  async read<T>(parts: readonly string[]): Promise<Record<string, T | undefined>> {
    const keys = parts.map((part) => this.key(part));
    const kept = await Promise.all(keys.map((key) => this.store.get<T>(key, SLOW_PHONE_MS)));
    return Object.fromEntries(parts.map((part, i) => [part, kept[i]]));
  }

  /** Notes which parts the phone has told of. Only these are dropped later: a slow phone may have more. */
  knows(kept: Record<string, unknown>) {
    const there = Object.keys(kept).filter((part) => kept[part] !== undefined);
    this.known.clear();
    for (const part of there.length ? [ABOUT, ...there] : []) this.known.add(this.key(part));
  }

  set(part: string, value: unknown) {
    const key = untracked(() => this.key(part));
    this.known.add(key);
    return this.store.set(key, value);
  }

  /** Forgets a part, if it was kept. What a slow phone hasn't told of yet stays for the next time. */
  drop(part: string) {
    const key = untracked(() => this.key(part));
    return this.known.delete(key) ? this.store.remove(key) : undefined;
  }

  /** Forgets all of these, kept or not. */
  clear(parts: readonly string[]) {
    return this.store.remove(...parts.map((part) => this.key(part)));
  }

  /** Somebody else has emptied it. */
  emptied() {
    this.known.clear();
  }

  /** Keeps the name of the secretariat in use: another position may not know it. */
  nameSvm() {
    this.kept.nameSvm(this.svm());
  }

  /** The names of the other secretariats that the user has begun the same for. */
  async others(): Promise<string[]> {
    if (this.whoseNow() === 'user') return [];
    const name = this.name();
    const kept = await this.kept.names();
    const svms = [...new Set(kept.map(homeOf))]
      .filter((svm) => svm && !sameId(svm, this.home()))
      .filter((svm) => kept.some((it) => it.startsWith(`${this.ownerAt(svm)}${name}/`)));
    return (await Promise.all(svms.map((svm) => this.kept.svmNamed(svm)))).filter((it) => !!it) as string[];
  }

  private whoseNow() {
    return typeof this.whose === 'function' ? this.whose() : this.whose;
  }

  /** The secretariat that the form belongs to, if it belongs to one. */
  private home() {
    const whose = this.whoseNow();
    return whose === 'user' ? undefined : (whose ?? this.svm()?.svm_id);
  }

  private ownerAt(svm: unknown) {
    return ownedBy(this.session.user()?.usr_id, svm);
  }
}
