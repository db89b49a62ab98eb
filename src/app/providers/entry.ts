import { WritableSignal, computed, effect, inject, signal, untracked } from '@angular/core';
import { Messages } from './api-service/messages';
import { Session } from './api-service/session';
import { SvmInUse } from './api-service/svm-in-use';
import { Cover } from './cover';
import { KeyValueStore } from './device/key-value-store';

/** A part of a form that is more than a value: photos, for example. */
export interface Held {
  /** what it holds, as plain data that `restore` takes back */
  held(): unknown;
  restore(data: unknown): void;
  /**
   * Whether it is nothing that the user enters, and only goes along with that: it alone is neither kept nor
   * asked about. As the form opens it is given what was kept, or undefined to begin anew.
   */
  readonly goesAlong?: boolean;
  /** Whether something that the user has entered is still on its way into it. */
  readonly busy?: () => boolean;
  /** Over when that has come in. */
  readonly arrival?: () => Promise<unknown>;
  /** Set to where it is kept for the record that the form shows. What comes late for an earlier one goes there. */
  readonly keptAt?: WritableSignal<string>;
}

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a signal of anything
type Part = WritableSignal<any> | Held;
type ValueOf<P> = P extends WritableSignal<infer V> ? (V extends object ? Partial<V> : V) : unknown;
type Values = Record<string, unknown>;

const read = (part: Part): unknown => ('held' in part ? part.held() : part());
const write = (part: Part, value: unknown) => ('held' in part ? part.restore(value) : part.set(value));
const isBusy = (part: Part) => 'held' in part && !!part.busy?.();
const arrivalOf = (part: Part) => 'held' in part && part.arrival?.();
const same = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b);
const isRecord = (value: unknown): value is Values =>
  !!value && Object.getPrototypeOf(value) === Object.prototype;

const SHELF = 'entry/';
const UNSURE = ' unsure';

/**
 * What the user enters into a form. It stays on the phone until it is sent or given up: a form that was cut
 * off comes back as it was. The form's frame, `<app-page [entry]="entry">`, asks before it is left, and
 * `ask.send(…, { from: this.entry })` closes it.
 *
 *     readonly entry = new Entry(() => `close ${this.id()}`, { remarks: this.remarks, photos: this.photos });
 */
export class Entry<Parts extends Record<string, Part> = Record<string, Part>> {
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);
  private readonly store = inject(KeyValueStore);
  private readonly user = inject(Session).user()?.usr_id ?? '';
  private readonly svm = inject(SvmInUse).id;
  private readonly owner = computed(() => {
    const svm = this.more.of !== 'user' && this.svm();
    return `${SHELF}${this.user}/${svm || ''}/`;
  });

  /** What the form held before the user began. */
  private readonly before = signal<Values>({});
  /** Whether what was kept has been put back. */
  private readonly ready = signal(false);
  /** Sent, or given up. */
  readonly closed = signal(false);
  /** Sent without a reply: it may have arrived. */
  readonly unsure = signal(false);
  /** Whether leaving the form would lose something. */
  readonly unsaved = computed(
    () =>
      this.ready() &&
      !this.closed() &&
      this.entered.some((name) => !this.isUntouched(name) || isBusy(this.parts[name])),
  );

  private readonly names: string[];
  /** Those that the user enters, and those that go along. */
  private readonly entered: string[];
  private readonly along: string[];
  private question?: Promise<boolean>;
  /** What it was opened for. */
  private form?: string;

  /**
   * `name` tells the form from all others, and for one record from the next. `stays` tells of one that may be left
   * half done, to go on with later; 'unasked' if that is so usual that nobody is asked. It belongs to the
   * secretariat that it was begun for, unless it is `of` the user.
   */
  constructor(
    private readonly name: () => string,
    private readonly parts: Parts,
    private readonly more: { stays?: () => boolean | 'unasked' | undefined; of?: 'user' } = {},
  ) {
    const goesAlong = (name: string) => 'goesAlong' in parts[name];
    this.names = Object.keys(parts);
    this.along = this.names.filter(goesAlong);
    this.entered = this.names.filter((name) => !goesAlong(name));
    effect(() => {
      const form = this.key('');
      untracked(() => {
        // What is known of the record may change while the user goes on.
        if (form !== this.form || !this.unsaved()) this.open(this.name());
        this.form = form;
      });
    });
    for (const name of this.names) effect(() => void this.keep(name));
    effect(() => {
      if (this.ready() && this.unsure()) this.store.set(this.key(UNSURE), true);
    });
  }

  /** Puts in what was loaded, except where the user has entered something already. */
  fill(values: { [Name in keyof Parts]?: ValueOf<Parts[Name]> }) {
    const before = this.before();
    for (const [name, value] of Object.entries(values)) {
      const part = this.parts[name];
      const now = read(part);
      const was = name in before ? before[name] : now;
      if (isRecord(now) && isRecord(was) && isRecord(value)) {
        const untouched = Object.entries(value).filter(([key]) => same(now[key], was[key]));
        write(part, { ...now, ...Object.fromEntries(untouched) });
        this.before.update((all) => ({ ...all, [name]: { ...was, ...value } }));
      } else {
        if (same(now, was)) write(part, value);
        this.before.update((all) => ({ ...all, [name]: value }));
      }
    }
  }

  /** Sent, or given up: nothing of it stays. */
  close() {
    this.closed.set(true);
    this.unsure.set(false);
    for (const name of [...this.names, UNSURE]) this.store.remove(this.key(name));
  }

  /** A part of it has been sent, and the rest stays. */
  arrived() {
    this.unsure.set(false);
    this.store.remove(this.key(UNSURE));
  }

  /** On its way, or answered. Should the app be closed before a reply comes, it may have arrived. */
  underway(isUnderway: boolean) {
    if (isUnderway) this.store.set(this.key(UNSURE), true);
    else if (!this.unsure()) this.store.remove(this.key(UNSURE));
  }

  /** Empties the form, for the next entry. */
  begin() {
    for (const [name, value] of Object.entries(this.before())) write(this.parts[name], value);
    this.unsure.set(false);
    this.closed.set(false);
  }

  /** Whether the form may be left; asks where that would lose something, and once at a time. */
  mayLeave(): Promise<boolean> {
    return (this.question ??= this.askToLeave().finally(() => (this.question = undefined)));
  }

  private async askToLeave(): Promise<boolean> {
    if (!this.unsaved()) return true;
    const mayStay = this.unsure() || !!this.more.stays?.();
    const discard = this.more.stays?.() !== 'unasked' && (await this.asksToDiscard(mayStay));
    if (discard) this.close();
    const stays = mayStay && discard === false;
    if (!stays || (await this.settled())) return !!discard || stays;
    const givesUp = await this.asksToDiscard(false, 'This phone has no room to keep it.');
    if (givesUp) this.close();
    return !!givesUp;
  }

  /** Waits for what is still on its way: it would be lost with the screen. False when the phone can't keep all. */
  private async settled(): Promise<boolean> {
    await this.cover.over(() => Promise.all(this.names.map((name) => arrivalOf(this.parts[name]))));
    return !(await Promise.all(this.names.map((name) => this.keep(name)))).includes(false);
  }

  private asksToDiscard(mayStay: boolean, why = 'It has not been sent yet.') {
    return mayStay
      ? this.messages.confirm(
          'Keep what you entered?',
          this.unsure()
            ? 'It may have been saved already. If you find it was not, open the form again.'
            : 'It has not been sent yet. Open the form again to go on.',
          'Discard',
          'Keep',
        )
      : this.messages.confirm('Discard what you entered?', why, 'Discard', 'Keep editing');
  }

  private async open(name: string) {
    this.begin();
    this.ready.set(false);
    for (const part of this.names) {
      const it = this.parts[part];
      if ('held' in it) it.keptAt?.set(this.key(part));
    }
    this.before.set(Object.fromEntries(this.names.map((part) => [part, read(this.parts[part])])));
    const kept = await Promise.all(this.names.map((part) => this.store.get(this.key(part))));
    if (name !== this.name()) return;
    const valueOf = (part: string) => kept[this.names.indexOf(part)];
    const back = this.entered.filter((part) => valueOf(part) !== undefined && this.isUntouched(part));
    for (const part of [...back, ...this.along]) {
      const [now, value] = [read(this.parts[part]), valueOf(part)];
      // what others have changed since stays
      write(this.parts[part], isRecord(now) && isRecord(value) ? { ...now, ...value } : value);
    }
    const unsure = !!back.length && !!(await this.store.get(this.key(UNSURE)));
    if (name !== this.name()) return;
    if (unsure) this.unsure.set(true);
    this.ready.set(true);
    const doubt = unsure ? ' It may have been saved already.' : '';
    if (back.length) this.messages.toast(`What you entered is back.${doubt}`, 3000, { outcome: 'news' });
  }

  /** Has the phone keep a part as it is now; false when it can't. */
  private keep(name: string): Promise<boolean | void> | undefined {
    if (!this.ready() || this.closed()) return undefined;
    const key = untracked(() => this.key(name));
    if (!this.unsaved() || this.isUntouched(name)) return this.store.remove(key);
    return this.store.set(key, this.changed(name));
  }

  /** What the user has entered; of a record only the values that they have changed. */
  private changed(name: string): unknown {
    const [now, was] = [read(this.parts[name]), this.before()[name]];
    if (!isRecord(now) || !isRecord(was)) return now;
    return Object.fromEntries(Object.entries(now).filter(([key, value]) => !same(value, was[key])));
  }

  private isUntouched(name: string) {
    return same(read(this.parts[name]), this.before()[name]);
  }

  private key(part: string) {
    return `${this.owner()}${this.name()}/${part}`;
  }
}

/** Removes what others have entered on this phone. */
export function forgetEntriesOfOthers(store: KeyValueStore, usr_id: number) {
  return forgetEntries(store, (name) => !name.startsWith(`${usr_id}/`));
}

/** Removes what nobody will go on with. */
export async function forgetEntries(store: KeyValueStore, isOver: (name: string) => boolean) {
  const over = (await keptEntries(store)).filter(isOver);
  await Promise.all(over.map((name) => store.remove(`${SHELF}${name}`)));
}

/** What was begun on this phone and isn't sent: whose it is, the form's name, and the part of it. */
export async function keptEntries(store: KeyValueStore): Promise<string[]> {
  const keys = await store.keys();
  return keys.filter((key) => key.startsWith(SHELF)).map((key) => key.slice(SHELF.length));
}
