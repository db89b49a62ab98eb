import { WritableSignal, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject } from 'rxjs';
import { Messages } from './messages';
import { Session } from './api-service/session';
import { sameId } from './api-service/same-id';
import { SvmInUse } from './api-service/svm-in-use';
import { Cover } from './cover';
import { KeyValueStore } from './device/key-value-store';
import { Found, Look, Sent } from './sent';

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
  /** Set, for what goes along, to a text that tells whether the user has changed anything. */
  entered?: () => string;
  /** What it is compared by, if that is less than all it holds. */
  readonly mark?: () => unknown;
  /** Whether something that the user has entered is still on its way into it. */
  readonly busy?: () => boolean;
  /** Over when that has come in. */
  readonly arrival?: () => Promise<unknown>;
  /** Addresses that the server gives to what it holds, if it does: no other record has them. */
  readonly addresses?: () => readonly string[] | undefined;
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

/** Tells whether something is the same; photos are told by their length, not letter by letter. */
const digest = (value: unknown) =>
  JSON.stringify(value, (_, it) => (typeof it === 'string' && it.length > 2000 ? it.length : it));

/** Forms that were sent or given up, by where they are kept: the same one may be open on a screen below. */
const closings = new Subject<{ by: object; shelf: string }>();

const SHELF = 'entry/';
const SENT = ' sent';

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
  private readonly session = inject(Session);
  private readonly svm = inject(SvmInUse).id;
  /** Once the session is over it stays as it was: the form waits for the next login. */
  private readonly owner = linkedSignal<string | undefined, string>({
    source: () => (this.session.user() ? this.ownerAt(this.home()) : undefined),
    computation: (owner, before) => owner ?? before?.value ?? '/',
  });

  /** What the form held before the user began. */
  private readonly before = signal<Values>({});
  /** Whether what was kept has been put back. */
  private readonly ready = signal(false);
  /** Sent, or given up. */
  readonly closed = signal(false);
  /** What was sent without a reply. */
  readonly doubt = signal<Sent | undefined>(undefined);
  /** Whether it may have arrived. */
  readonly unsure = computed(() => !!this.doubt() && !this.doubt()!.refused);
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
  /** Where it is kept what was sent: the secretariat may be another one since. */
  private sentAt = '';
  /** The ids of those that were there before, once they are known. */
  private others?: { ids?: readonly unknown[]; another?: boolean };

  /**
   * `name` tells the form from all others, and for one record from the next. `stays` tells of one that may be left
   * half done, to go on with later; 'unasked' if that is so usual that nobody is asked. It belongs to the
   * secretariat that it was begun for, unless it is `of` the user or of another one. `look` finds out whether it has
   * arrived when a reply was lost.
   */
  constructor(
    private readonly name: () => string,
    private readonly parts: Parts,
    private readonly more: {
      stays?: () => boolean | 'unasked' | undefined;
      of?: 'user' | (() => number | undefined);
      look?: () => Look | undefined;
    } = {},
  ) {
    const goesAlong = (name: string) => 'goesAlong' in parts[name];
    this.names = Object.keys(parts);
    this.along = this.names.filter(goesAlong);
    this.entered = this.names.filter((name) => !goesAlong(name));
    for (const name of this.along) (parts[name] as Held).entered = () => this.text();
    effect(() => {
      const form = this.key('');
      untracked(() => {
        // What is known of the record may change while the user goes on.
        if (form !== this.form || !this.unsaved()) this.open(this.name());
        this.form = form;
      });
    });
    for (const name of this.names) effect(() => void this.keep(name));
    closings.pipe(takeUntilDestroyed()).subscribe(({ by, shelf }) => {
      if (by !== this && shelf === this.key('') && this.unsaved()) this.begin();
    });
    effect(() => {
      const isBegun = this.unsaved();
      untracked(() => isBegun && this.noteOthers());
    });
  }

  /** How to find out whether it has arrived. */
  get look() {
    return this.more.look?.();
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
    for (const name of this.names) this.store.remove(this.key(name));
    this.answered();
    closings.next({ by: this, shelf: this.key('') });
  }

  /** It goes out: should the app be closed before a reply comes, it may have arrived. */
  sending(rte: string, body: unknown, more?: boolean): Sent {
    const said = JSON.stringify(body) ?? '';
    const photos = this.names.flatMap((name) => this.addressesOf(name) ?? []);
    this.sentAt = this.key(SENT);
    const doubt = this.doubt();
    // What is known of an earlier one holds also when this one is refused.
    if (doubt) this.others = { ids: doubt.before, another: doubt.another };
    const sent: Sent = {
      rte,
      body: said && JSON.parse(said),
      photos: photos.filter((url) => said.includes(url)),
      before: this.others?.ids,
      another: this.others?.another,
      entered: digest(this.changes()),
      typed: this.changes((name) => !('held' in this.parts[name])),
      more,
    };
    this.store.set(this.sentAt, sent);
    return sent;
  }

  /** No reply came, or only that the session has ended. */
  unanswered(sent: Sent) {
    this.doubt.set(sent);
    this.store.set(this.sentAt, sent);
  }

  /** What was sent is answered, or found. */
  answered() {
    this.doubt.set(undefined);
    this.store.remove(this.key(SENT));
  }

  /** Whether it still says what was sent. */
  isAsSent({ entered }: Sent): boolean {
    return entered === digest(this.changes());
  }

  /** Empties the form, for the next entry. */
  begin() {
    for (const [name, value] of Object.entries(this.before())) write(this.parts[name], value);
    this.others = undefined;
    this.doubt.set(undefined);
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
    const valueOfNow = (part: string) => (this.along.includes(part) ? undefined : read(this.parts[part]));
    this.before.set(Object.fromEntries(this.names.map((part) => [part, valueOfNow(part)])));
    const [sent, ...kept] = await Promise.all([
      this.store.get<Sent>(this.key(SENT)),
      ...this.names.map((part) => this.store.get(this.key(part))),
    ]);
    if (name !== this.name()) return;
    const valueOf = (part: string) => kept[this.names.indexOf(part)];
    const isKept = (part: string) => valueOf(part) !== undefined;
    const entered = Object.fromEntries(this.entered.filter(isKept).map((part) => [part, valueOf(part)]));
    const found = sent?.entered === digest(entered) ? await this.find(sent) : undefined;
    const hasArrived = !!found;
    if (name !== this.name()) return;
    if (hasArrived) {
      for (const part of this.names) this.store.remove(this.key(part));
      this.answered();
    }
    const back = hasArrived ? [] : Object.keys(entered).filter((part) => this.isUntouched(part));
    for (const part of [...back, ...this.along]) {
      const [now, value] = [read(this.parts[part]), hasArrived ? undefined : valueOf(part)];
      // what others have changed since stays
      write(this.parts[part], isRecord(now) && isRecord(value) ? { ...now, ...value } : value);
    }
    if (sent && back.length) this.doubt.set(sent);
    this.ready.set(true);
    if (hasArrived) this.messages.toast('What you entered last was saved.', 3000, { outcome: 'success' });
    const doubt = this.unsure() && found !== false ? ' It may have been saved already.' : '';
    if (back.length) this.messages.toast(`What you entered is back.${doubt}`, 3000, { outcome: 'news' });
    else if (this.more.of !== 'user') await this.nameOthers(name);
  }

  /** Says which other secretariats the same was begun for: it isn't lost. */
  private async nameOthers(name: string) {
    const kept = await keptEntries(this.store);
    const others = (this.session.svmData() ?? [])
      .filter(({ svm_id }) => !sameId(svm_id, this.home()))
      .filter(({ svm_id }) => kept.some((it) => it.startsWith(`${this.ownerAt(svm_id)}${name}/`)))
      .map(({ svm_nm }) => svm_nm);
    if (others.length && name === this.name())
      this.messages.toast(`What you entered for ${others.join(', ')} is kept there.`, 5000, {
        outcome: 'news',
      });
  }

  /** Looks for what was sent as the app was closed. If there is more to send, the user goes on with that. */
  private async find(sent: Sent): Promise<Found> {
    const { look } = this;
    return look && !sent.more ? this.cover.over(() => look.find(sent)) : undefined;
  }

  /** Those that are there before it is sent can't be this one. A photo proves more. */
  private async noteOthers() {
    if (this.others || this.names.some((name) => this.addressesOf(name))) return;
    const others: { ids?: readonly unknown[] } = {};
    this.others = others;
    others.ids = await this.look?.before?.();
  }

  private addressesOf(name: string) {
    const part = this.parts[name];
    return 'held' in part ? part.addresses?.() : undefined;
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

  /** Tells whether the user has changed anything. That a photo was uploaded meanwhile is no change. */
  private text(): string {
    const marks = Object.entries(this.changes()).map(([name, value]) => {
      const part = this.parts[name];
      if ('held' in part && part.mark) return [name, part.mark()];
      return [name, isRecord(value) ? Object.entries(value).sort() : value];
    });
    return digest(marks);
  }

  /** What the user has entered, by the form's parts. */
  private changes(isMeant: (name: string) => boolean = () => true): Values {
    const touched = this.entered.filter((name) => !this.isUntouched(name) && isMeant(name));
    return Object.fromEntries(touched.map((name) => [name, this.changed(name)]));
  }

  private isUntouched(name: string) {
    return same(read(this.parts[name]), this.before()[name]);
  }

  /** The secretariat that it belongs to, if it belongs to one. */
  private home() {
    const { of } = this.more;
    return of === 'user' ? undefined : (of?.() ?? this.svm());
  }

  private ownerAt(svm: unknown) {
    return `${this.session.user()?.usr_id}/${svm || ''}/`;
  }

  private key(part: string) {
    return `${SHELF}${this.owner()}${this.name()}/${part}`;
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
