import { WritableSignal, computed, signal } from '@angular/core';

/** A part of a form that isn't just a value, such as the photos or the user's location. */
export interface Held {
  /** Returns the content as plain data, for the draft. `restore()` accepts the same data. */
  held(): unknown;
  restore(data: unknown): void;
  /**
   * True for a part that the user doesn't fill in, such as their location. The phone stores it only if they have filled
   * in something else. If there is no draft, `restore()` is called with undefined.
   */
  readonly goesAlong?: boolean;
  /** Set by the form if `goesAlong` is true. Returns a text that changes whenever the user changes the form. */
  entered?: () => string;
}

/** The photos of a form. They are taken and uploaded while the user fills in the rest. */
export interface HeldPhotos extends Held {
  /** Returns a value that changes when the user adds or removes a photo, but not when a photo is uploaded. */
  readonly mark: () => unknown;
  /** Whether a photo is being taken or prepared, and isn't in the form yet. */
  readonly busy: () => boolean;
  /** Settles once all photos that are being taken are in the form, or were given up. */
  readonly arrival: () => Promise<unknown>;
  /** Server addresses of the photos that the user has added. Undefined if the form uploads no photos. */
  readonly addresses: () => readonly string[] | undefined;
  /** Storage key of the photos in the form's draft. It also shows which form a photo was taken for. */
  readonly keptAt: WritableSignal<string>;
  /** Whether the draft of the shown record has been restored. */
  readonly isBack: WritableSignal<boolean>;
}

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a signal of anything
export type Part = WritableSignal<any> | Held;
type ValueOf<P> = P extends WritableSignal<infer V> ? (V extends object ? Partial<V> : V) : unknown;
export type ValuesOf<Parts> = { [Name in keyof Parts]?: ValueOf<Parts[Name]> };
type Values = Record<string, unknown>;

const read = (part: Part): unknown => ('held' in part ? part.held() : part());
const write = (part: Part, value: unknown) => ('held' in part ? part.restore(value) : part.set(value));
const photosIn = (part: Part) => part as Partial<HeldPhotos>;
const same = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b);
const isRecord = (value: unknown): value is Values =>
  !!value && Object.getPrototypeOf(value) === Object.prototype;

/**
 * Returns a record with the `changes`: `{ a: 1, b: 2 }` and `{ b: 3 }` give `{ a: 1, b: 3 }`. If one of the two isn't a
 * record, returns the `changes`.
 */
const merge = (value: unknown, changes: unknown) =>
  isRecord(value) && isRecord(changes) ? { ...value, ...changes } : changes;

/**
 * Adds a draft to the form without overwriting what the user has typed while the phone was reading the draft. `was`:
 * the form's values before the user typed, `now`: those after it.
 */
const withTyped = (draft: unknown, now: unknown, was: unknown): unknown => {
  if (!isRecord(draft) || !isRecord(now) || !isRecord(was)) return now;
  const typed = Object.entries(now).filter(([key, value]) => !same(value, was[key]));
  return {
    ...draft,
    ...Object.fromEntries(typed.map(([key, value]) => [key, withTyped(draft[key], value, was[key])])),
  };
};

/**
 * Puts the values of all parts into one record: `{ note: 'x', form: { name: 'Oak' } }` becomes
 * `{ note: 'x', name: 'Oak' }`.
 */
const valuesIn = (parts: object): Values =>
  Object.assign({}, ...Object.entries(parts).map(([name, it]) => (isRecord(it) ? it : { [name]: it })));

/** Returns values as a text, to compare them. Of a long text, such as a photo, it contains only the length. */
const digest = (values: unknown) =>
  JSON.stringify(values, (_, it) => (typeof it === 'string' && it.length > 2000 ? it.length : it));

/**
 * The parts of a form, and what the user has changed in them. Each `Entry` has one `FormParts`.
 *
 * A part is a signal with a value or a record of values, or a `Held`, such as the photos.
 *
 * - `begin()` notes the values that the form starts with. Later values are compared with them.
 * - `fill()` adds loaded values, and `restore()` adds the draft. Both leave alone what the user has entered.
 * - `changed()`, `typed()` and `touched()` return what the user has changed: for the draft, and for saving.
 *
 * docs/sending.md explains how saving works.
 */
export class FormParts<Parts extends Record<string, Part> = Record<string, Part>> {
  readonly names: readonly string[];
  /** Names of the parts that the user fills in. */
  private readonly enteredNames: readonly string[];
  /** Names of the parts that the user doesn't fill in, such as the location (see `goesAlong`). */
  private readonly alongNames: readonly string[];
  /** The parts' values before the user changed anything. */
  private readonly before = signal<Values>({});
  /** For the photos: what `mark()` returned at first. If it differs later, the user has added or removed one. */
  private readonly marks = signal<Values>({});
  readonly isChanged = computed(() =>
    this.enteredNames.some((name) => !this.isUntouched(name) || !!photosIn(this.parts[name]).busy?.()),
  );

  constructor(private readonly parts: Parts) {
    this.alongNames = Object.keys(parts).filter((name) => 'goesAlong' in parts[name]);
    this.enteredNames = Object.keys(parts).filter((name) => !this.alongNames.includes(name));
    // Store the day and the location first. If the app is closed halfway, no input is stored without them.
    this.names = [...this.alongNames, ...this.enteredNames];
    for (const name of this.alongNames) (parts[name] as Held).entered = () => this.text();
  }

  /** Remembers the form's initial values, to notice later what the user has changed. `keyOf`: storage key of a part. */
  begin(keyOf: (name: string) => string) {
    for (const name of this.names) {
      const photos = photosIn(this.parts[name]);
      photos.keptAt?.set(keyOf(name));
      photos.isBack?.set(false);
    }
    this.marks.set(Object.fromEntries(this.names.map((name) => [name, photosIn(this.parts[name]).mark?.()])));
    const initial = (name: string) => (this.alongNames.includes(name) ? undefined : read(this.parts[name]));
    this.before.set(Object.fromEntries(this.names.map((name) => [name, initial(name)])));
  }

  /** Resets all parts to the values that the form started with. */
  reset() {
    for (const [name, value] of Object.entries(this.before())) write(this.parts[name], value);
  }

  /** Fills in loaded values. What the user has already entered stays. */
  fill(values: ValuesOf<Parts>) {
    const before = this.before();
    for (const [name, value] of Object.entries(values)) {
      const now = read(this.parts[name]);
      const was = name in before ? before[name] : now;
      if (isRecord(now) && isRecord(was) && isRecord(value)) {
        const untouched = Object.entries(value).filter(([key]) => same(now[key], was[key]));
        write(this.parts[name], { ...now, ...Object.fromEntries(untouched) });
      } else if (same(now, was)) write(this.parts[name], value);
      this.before.update((all) => ({ ...all, [name]: merge(was, value) }));
    }
  }

  /** Restores a draft. What the user has already entered stays. Returns false if nothing was restored. */
  restore(draft: Values): boolean {
    const isMergeable = (name: string) => !('held' in this.parts[name]) && isRecord(read(this.parts[name]));
    const back = this.enteredNames.filter(
      (name) => draft[name] !== undefined && (this.isUntouched(name) || isMergeable(name)),
    );
    // A draft has only the values that the user has changed. All others stay as loaded: they may be newer.
    for (const name of [...back, ...this.alongNames]) {
      const restored = isMergeable(name)
        ? withTyped(draft[name], read(this.parts[name]), this.before()[name])
        : draft[name];
      write(this.parts[name], merge(read(this.parts[name]), restored));
    }
    for (const name of this.names) photosIn(this.parts[name]).isBack?.set(true);
    return back.length > 0;
  }

  isUntouched(name: string) {
    const { mark } = photosIn(this.parts[name]);
    // For photos, compare only what `mark()` returns. This runs at each typed letter, and whole photos take too long.
    return mark ? same(mark(), this.marks()[name]) : same(read(this.parts[name]), this.before()[name]);
  }

  /** Returns what the user has entered in a part. If the part is a record, returns only the changed values. */
  changed(name: string): unknown {
    const [now, was] = [read(this.parts[name]), this.before()[name]];
    if (!isRecord(now) || !isRecord(was)) return now;
    return Object.fromEntries(Object.entries(now).filter(([key, value]) => !same(value, was[key])));
  }

  /** Returns the changed values by part, without photos and other `Held` parts. */
  typed(): Values {
    return this.changes((name) => !('held' in this.parts[name]));
  }

  /** Returns the keys of everything that the user has changed, such as `['name', 'photos']`. */
  touched(): readonly string[] {
    const others = this.enteredNames.filter((name) => 'held' in this.parts[name] && !this.isUntouched(name));
    return [...Object.keys(valuesIn(this.typed())), ...others];
  }

  /**
   * Returns all texts that the user has typed, for people to read. Typed numbers are texts, too. Values of the type
   * `number` are left out, because they are ids of chosen options.
   */
  words(): string {
    const isWord = (it: unknown) => typeof it === 'string' && !!it.trim();
    return Object.values(valuesIn(this.typed())).flat().filter(isWord).join(', ');
  }

  /**
   * Returns the user's input as a text. It is stored with each request: if the text differs later, the user has changed
   * something since. For a draft that isn't restored yet, pass its values as `changes`.
   */
  digest(changes = this.changes()) {
    return digest(Object.fromEntries(this.enteredNames.map((name) => [name, changes[name]])));
  }

  /** Returns the server addresses of all new photos; undefined for a form without photos. */
  addresses(): readonly string[] | undefined {
    const all = this.names.map((name) => photosIn(this.parts[name]).addresses?.()).filter((it) => !!it);
    return all.length ? all.flat() : undefined;
  }

  /** Settles once all photos that are being taken are in the form, or were given up. */
  readonly arrival = () => Promise.all(this.names.map((name) => photosIn(this.parts[name]).arrival?.()));

  /** Returns a text that changes whenever the user changes something, but not when a photo is uploaded. */
  text(): string {
    const marks = Object.entries(this.changes()).map(([name, value]) => {
      const { mark } = photosIn(this.parts[name]);
      return [name, mark ? mark() : isRecord(value) ? Object.entries(value).sort() : value];
    });
    return digest(marks);
  }

  private changes(isWanted: (name: string) => boolean = () => true): Values {
    const touched = this.enteredNames.filter((name) => !this.isUntouched(name) && isWanted(name));
    return Object.fromEntries(touched.map((name) => [name, this.changed(name)]));
  }
}
