import { WritableSignal, computed, signal } from '@angular/core';
import type { SentRequest } from '../records/sent-request';

/** A part of a form that isn't a plain value, such as the photos. */
export interface DraftPart {
  /** Returns the content as plain data, for the draft. */
  toDraft(): unknown;
  restore(data: unknown): void;
  /** Whether the app fills in this part itself, such as the user's location. */
  readonly isFilledByApp?: boolean;
  /** Returns everything entered in the form, as a text. The form sets this function. */
  entered?: () => string;
}

/** The photos of a form. They are uploaded while the user fills in the rest. */
export interface DraftPhotos extends DraftPart {
  /** Returns a value that changes when the user adds or removes a photo, but not when a photo is uploaded. */
  readonly mark: () => unknown;
  /** Whether a photo is being taken or prepared. */
  readonly busy: () => boolean;
  /** Settles once all photos are taken and prepared. */
  readonly arrival: () => Promise<unknown>;
  /** Server addresses of new photos. */
  readonly addresses: () => readonly string[];
  /** Storage key of the photos in the draft. */
  readonly draftKey: WritableSignal<string>;
  /** Whether the draft has been restored. */
  readonly isRestored: WritableSignal<boolean>;
}

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a signal of anything
export type Part = WritableSignal<any> | DraftPart;
type ValueOf<P> = P extends WritableSignal<infer V> ? (V extends object ? Partial<V> : V) : unknown;
export type ValuesOf<Parts> = { [Name in keyof Parts]?: ValueOf<Parts[Name]> };
type Values = Record<string, unknown>;

const read = (part: Part): unknown => ('toDraft' in part ? part.toDraft() : part());
const write = (part: Part, value: unknown) => ('toDraft' in part ? part.restore(value) : part.set(value));
const photosIn = (part: Part) => part as Partial<DraftPhotos>;
const same = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b);
const differ = (a: unknown, b: unknown) => !same(a, b);
const isRecord = (value: unknown): value is Values =>
  !!value && Object.getPrototypeOf(value) === Object.prototype;

const merge = (value: unknown, changes: unknown) =>
  isRecord(value) && isRecord(changes) ? { ...value, ...changes } : changes;

/** Merges a draft with what the user has typed while the phone was reading it. */
const withTyped = (draft: unknown, now: unknown, was: unknown): unknown => {
  if (!isRecord(draft) || !isRecord(now) || !isRecord(was)) return now;
  // Values that must never be stored have a symbol as their key. `Object.keys()` would leave them out.
  const typed = (Reflect.ownKeys(now) as string[]).filter((key) => !same(now[key], was[key]));
  return {
    ...draft,
    ...Object.fromEntries(typed.map((key) => [key, withTyped(draft[key], now[key], was[key])])),
  };
};

/** Puts all values into one record: `{ note: 'x', form: { name: 'Oak' } }` becomes `{ note: 'x', name: 'Oak' }`. */
const valuesIn = (parts: object): Values =>
  Object.assign({}, ...Object.entries(parts).map(([name, it]) => (isRecord(it) ? it : { [name]: it })));

const digest = (values: unknown) =>
  JSON.stringify(values, (_, it) => (typeof it === 'string' && it.length > 2000 ? it.length : it));

/**
 * The parts of a form, and what the user has changed in them. Each `DraftForm` has one `FormParts`.
 *
 * A part is a signal, such as the remarks, or a `DraftPart`, such as the photos.
 *
 * - `begin()` notes the initial values.
 * - `fill()` adds loaded values, and `restore()` adds the draft. Both leave alone what the user has entered.
 * - `touched()` returns the keys of what the user has changed, `typed()` the new values without photos.
 *
 * After a save without a reply, what was changed stays changed, even if it is set back: the record may have the other
 * value.
 *
 * See docs/sending.md.
 */
export class FormParts<Parts extends Record<string, Part> = Record<string, Part>> {
  readonly names: readonly string[];
  private readonly filledByUser: readonly string[];
  private readonly filledByApp: readonly string[];
  /** The parts' values before the user changed anything. */
  private readonly before = signal<Values>({});
  private readonly marks = signal<Values>({});
  readonly isChanged = computed(() =>
    this.filledByUser.some((name) => !this.isUntouched(name) || !!photosIn(this.parts[name]).busy?.()),
  );

  /** The parts that have been filled since `begin()`. */
  private readonly filled = new Set<string>();
  /** What the user had changed at the last save, if that got no reply. */
  private readonly sent = computed(() => valuesIn(this.unconfirmed()?.changedParts ?? {}));

  /** `unconfirmed`: the last change of a record, if it got no reply. */
  constructor(
    private readonly parts: Parts,
    private readonly unconfirmed: () => Pick<SentRequest, 'changedParts'> | undefined = () => undefined,
  ) {
    this.filledByApp = Object.keys(parts).filter((name) => 'isFilledByApp' in parts[name]);
    this.filledByUser = Object.keys(parts).filter((name) => !this.filledByApp.includes(name));
    // What the app fills in is stored first. If it is closed meanwhile, no input lacks its day or location.
    this.names = [...this.filledByApp, ...this.filledByUser];
    for (const name of this.filledByApp) (parts[name] as DraftPart).entered = () => this.text();
  }

  begin(keyOf: (name: string) => string) {
    this.filled.clear();
    for (const name of this.names) {
      const photos = photosIn(this.parts[name]);
      photos.draftKey?.set(keyOf(name));
      photos.isRestored?.set(false);
    }
    this.marks.set(Object.fromEntries(this.names.map((name) => [name, photosIn(this.parts[name]).mark?.()])));
    const initial = (name: string) => (this.filledByApp.includes(name) ? undefined : read(this.parts[name]));
    this.before.set(Object.fromEntries(this.names.map((name) => [name, initial(name)])));
  }

  reset() {
    for (const [name, value] of Object.entries(this.before())) write(this.parts[name], value);
  }

  fill(values: ValuesOf<Parts>) {
    const before = this.before();
    for (const [name, value] of Object.entries(values)) {
      const now = read(this.parts[name]);
      const was = name in before ? before[name] : now;
      // Before the first values are loaded, the user can't have set anything back.
      const isKept: typeof this.isEdited = this.filled.has(name) ? this.isEdited : differ;
      this.filled.add(name);
      if (isRecord(now) && isRecord(was) && isRecord(value)) {
        const untouched = Object.entries(value).filter(([key]) => !isKept(now[key], was[key], key));
        write(this.parts[name], { ...now, ...Object.fromEntries(untouched) });
      } else if (!isKept(now, was, name)) write(this.parts[name], value);
      this.before.update((all) => ({ ...all, [name]: merge(was, value) }));
    }
  }

  restore(draft: Values): boolean {
    const isMergeable = (name: string) =>
      !('toDraft' in this.parts[name]) && isRecord(read(this.parts[name]));
    const back = this.filledByUser.filter(
      (name) => draft[name] !== undefined && (this.isUntouched(name) || isMergeable(name)),
    );
    // A draft has only the user's changes. Other values stay as loaded: they may be newer.
    for (const name of [...back, ...this.filledByApp]) {
      const restored = isMergeable(name)
        ? withTyped(draft[name], read(this.parts[name]), this.before()[name])
        : draft[name];
      write(this.parts[name], merge(read(this.parts[name]), restored));
    }
    for (const name of this.names) photosIn(this.parts[name]).isRestored?.set(true);
    return back.length > 0;
  }

  isUntouched(name: string) {
    const { mark } = photosIn(this.parts[name]);
    // Photos are compared by their short `mark`: comparing whole photos at each typed letter would be slow.
    if (mark) return same(mark(), this.marks()[name]);
    const [now, was] = [read(this.parts[name]), this.before()[name]];
    return isRecord(now) && isRecord(was)
      ? !Object.keys({ ...was, ...now }).some((key) => this.isEdited(now[key], was[key], key))
      : !this.isEdited(now, was, name);
  }

  /** Whether the user has changed a value, or had changed it at a save without a reply. */
  private readonly isEdited = (now: unknown, was: unknown, key: string) =>
    differ(now, was) || key in this.sent();

  /** Returns a part's value. If that is a record, returns only its changed fields. */
  changed(name: string): unknown {
    const [now, was] = [read(this.parts[name]), this.before()[name]];
    if (!isRecord(now) || !isRecord(was)) return now;
    return Object.fromEntries(
      Object.entries(now).filter(([key, value]) => this.isEdited(value, was[key], key)),
    );
  }

  /** Returns the changed values without photos, such as `{ form: { name: 'Oak' } }`. */
  typed(): Values {
    return this.changes((name) => !('toDraft' in this.parts[name]));
  }

  /** Returns the keys of everything that the user has changed, such as `['name', 'photos']`. */
  touched(): readonly string[] {
    const others = this.filledByUser.filter(
      (name) => 'toDraft' in this.parts[name] && !this.isUntouched(name),
    );
    return [...Object.keys(valuesIn(this.typed())), ...others];
  }

  /** Returns all texts that the user has typed. Numbers are left out, because they are ids. */
  words(): string {
    const isWord = (it: unknown) => typeof it === 'string' && !!it.trim();
    return Object.values(valuesIn(this.typed())).flat().filter(isWord).join(', ');
  }

  /** Returns the user's input as a text, to notice whether it has changed since it was sent. */
  digest(changes = this.changes()) {
    return digest(Object.fromEntries(this.filledByUser.map((name) => [name, changes[name]])));
  }

  addresses(): readonly string[] {
    return this.names.flatMap((name) => photosIn(this.parts[name]).addresses?.() ?? []);
  }

  readonly arrival = () => Promise.all(this.names.map((name) => photosIn(this.parts[name]).arrival?.()));

  text(): string {
    const marks = Object.entries(this.changes()).map(([name, value]) => {
      const { mark } = photosIn(this.parts[name]);
      return [name, mark ? mark() : isRecord(value) ? Object.entries(value).sort() : value];
    });
    return digest(marks);
  }

  private changes(isWanted: (name: string) => boolean = () => true): Values {
    const touched = this.filledByUser.filter((name) => !this.isUntouched(name) && isWanted(name));
    return Object.fromEntries(touched.map((name) => [name, this.changed(name)]));
  }
}
