import { WritableSignal, computed, signal } from '@angular/core';

/** A part of a form that is more than a value: a place, for example. */
export interface Held {
  /** The content as plain data, which `restore` takes back. */
  held(): unknown;
  restore(data: unknown): void;
  /**
   * Whether the user enters nothing here, as with their position: such a part is kept with the others, never alone.
   * As the form opens, `restore` is given what was kept, or undefined.
   */
  readonly goesAlong?: boolean;
  /** Set by the form for a part that goes along: a text that differs once the user has changed another part. */
  entered?: () => string;
}

/** Photos: they come in and are uploaded while the user goes on. */
export interface HeldPhotos extends Held {
  /** What the user has changed. An upload is no change. */
  readonly mark: () => unknown;
  /** Whether a photo is still on its way into the form. */
  readonly busy: () => boolean;
  /** Settles once that photo has come in, or is given up. */
  readonly arrival: () => Promise<unknown>;
  /** The addresses of new photos at the server, which no other record has; undefined for a form without photos. */
  readonly addresses: () => readonly string[] | undefined;
  /** The key that the shown record's photos are kept under. A photo that comes late is kept under that of its own record. */
  readonly keptAt: WritableSignal<string>;
  /** Whether what was kept of the shown record is back. */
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

/** A record with these values changed, or another value. */
const merge = (before: unknown, value: unknown) =>
  isRecord(before) && isRecord(value) ? { ...before, ...value } : value;

/** What was kept, with what the user has typed since over it: also where that stands deeper within. */
const withTyped = (kept: unknown, now: unknown, was: unknown): unknown => {
  if (!isRecord(kept) || !isRecord(now) || !isRecord(was)) return now;
  const typed = Object.entries(now).filter(([key, value]) => !same(value, was[key]));
  return {
    ...kept,
    ...Object.fromEntries(typed.map(([key, value]) => [key, withTyped(kept[key], value, was[key])])),
  };
};

/** The values of a form's parts, those of records by their own keys. */
const valuesIn = (parts: object): Values =>
  Object.assign({}, ...Object.entries(parts).map(([name, it]) => (isRecord(it) ? it : { [name]: it })));

/** A text that is the same for the same values. Photos count by their length, not letter by letter. */
const digest = (values: unknown) =>
  JSON.stringify(values, (_, it) => (typeof it === 'string' && it.length > 2000 ? it.length : it));

/** The parts of a form, and what the user has changed in them. */
export class FormParts<Parts extends Record<string, Part> = Record<string, Part>> {
  readonly names: readonly string[];
  private readonly entered: readonly string[];
  private readonly along: readonly string[];
  /** What the parts held before the user began. */
  private readonly before = signal<Values>({});
  /** The same for photos, as their `mark` tells it. */
  private readonly marks = signal<Values>({});
  readonly isChanged = computed(() =>
    this.entered.some((name) => !this.isUntouched(name) || !!photosIn(this.parts[name]).busy?.()),
  );

  constructor(private readonly parts: Parts) {
    this.along = Object.keys(parts).filter((name) => 'goesAlong' in parts[name]);
    this.entered = Object.keys(parts).filter((name) => !this.along.includes(name));
    // Kept in this order: when the app closes in between, nothing entered is kept without its day or place.
    this.names = [...this.along, ...this.entered];
    for (const name of this.along) (parts[name] as Held).entered = () => this.text();
  }

  /** Takes the parts as they are for what the user begins with. `keyOf` tells where each is kept. */
  begin(keyOf: (name: string) => string) {
    for (const name of this.names) {
      const photos = photosIn(this.parts[name]);
      photos.keptAt?.set(keyOf(name));
      photos.isBack?.set(false);
    }
    this.marks.set(Object.fromEntries(this.names.map((name) => [name, photosIn(this.parts[name]).mark?.()])));
    const valueOfNow = (name: string) => (this.along.includes(name) ? undefined : read(this.parts[name]));
    this.before.set(Object.fromEntries(this.names.map((name) => [name, valueOfNow(name)])));
  }

  /** Makes the parts what they were before the user began. */
  reset() {
    for (const [name, value] of Object.entries(this.before())) write(this.parts[name], value);
  }

  /** Puts in what was loaded, except where the user has entered something already. */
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

  /** Puts back what was kept, except where the user has entered something already. False if that is everywhere. */
  restore(kept: Values): boolean {
    const isTyped = (name: string) => !('held' in this.parts[name]) && isRecord(read(this.parts[name]));
    const back = this.entered.filter(
      (name) => kept[name] !== undefined && (this.isUntouched(name) || isTyped(name)),
    );
    // What others have changed since stays, and what a quick user has typed meanwhile.
    for (const name of [...back, ...this.along]) {
      const its = isTyped(name)
        ? withTyped(kept[name], read(this.parts[name]), this.before()[name])
        : kept[name];
      write(this.parts[name], merge(read(this.parts[name]), its));
    }
    for (const name of this.names) photosIn(this.parts[name]).isBack?.set(true);
    return back.length > 0;
  }

  isUntouched(name: string) {
    const { mark } = photosIn(this.parts[name]);
    // Comparing the photos themselves would take long at each letter that is typed.
    return mark ? same(mark(), this.marks()[name]) : same(read(this.parts[name]), this.before()[name]);
  }

  /** What the user has entered in a part; of a record only the values that they have changed. */
  changed(name: string): unknown {
    const [now, was] = [read(this.parts[name]), this.before()[name]];
    if (!isRecord(now) || !isRecord(was)) return now;
    return Object.fromEntries(Object.entries(now).filter(([key, value]) => !same(value, was[key])));
  }

  /** The changed values, without photos and the like. */
  typed(): Values {
    return this.changes((name) => !('held' in this.parts[name]));
  }

  /** The keys of all that the user has changed: those of a record's values, and the names of other parts. */
  touched(): readonly string[] {
    const others = this.entered.filter((name) => 'held' in this.parts[name] && !this.isUntouched(name));
    return [...Object.keys(valuesIn(this.typed())), ...others];
  }

  /** What the user has typed, to be read. That is text, also where it means a number; numbers are the ids of choices. */
  words(): string {
    const isWord = (it: unknown) => typeof it === 'string' && !!it.trim();
    return Object.values(valuesIn(this.typed())).flat().filter(isWord).join(', ');
  }

  /** Tells whether the changes are the same as others, such as those that were kept. */
  digest(changes = this.changes()) {
    return digest(Object.fromEntries(this.entered.map((name) => [name, changes[name]])));
  }

  /** The addresses of new photos; undefined for a form without photos. */
  addresses(): readonly string[] | undefined {
    const all = this.names.map((name) => photosIn(this.parts[name]).addresses?.()).filter((it) => !!it);
    return all.length ? all.flat() : undefined;
  }

  /** Settles once the photos that are being taken have come in. */
  readonly arrival = () => Promise.all(this.names.map((name) => photosIn(this.parts[name]).arrival?.()));

  /** Differs once the user has changed something else. That a photo was uploaded meanwhile is no change. */
  text(): string {
    const marks = Object.entries(this.changes()).map(([name, value]) => {
      const { mark } = photosIn(this.parts[name]);
      return [name, mark ? mark() : isRecord(value) ? Object.entries(value).sort() : value];
    });
    return digest(marks);
  }

  private changes(isMeant: (name: string) => boolean = () => true): Values {
    const touched = this.entered.filter((name) => !this.isUntouched(name) && isMeant(name));
    return Object.fromEntries(touched.map((name) => [name, this.changed(name)]));
  }
}
