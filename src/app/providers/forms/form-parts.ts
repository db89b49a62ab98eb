import { WritableSignal, computed, signal } from '@angular/core';
import { formatDate } from '../days';
import type { SentRequest } from '../records/sent-request';

/** A part of a form that isn't a plain value, such as the photos. */
export interface DraftPart {
  /** Returns the content as plain data, for the draft. */
  toDraft(): unknown;
  restore(data: unknown): void;
  /** Whether the app fills in this part itself, such as the user's location. */
  readonly isFilledByApp?: boolean;
  /** Returns everything entered in the form, as a text. The form sets this function. */
  readInputAsText?: () => string;
}

/** The photos of a form. They are uploaded while the user fills in the rest. */
export interface DraftPhotos extends DraftPart {
  /** Returns a value that changes when the user adds or removes a photo, but not when a photo is uploaded. */
  readonly revision: () => unknown;
  /** Whether a photo is being taken or prepared. */
  readonly isBusy: () => boolean;
  /** Settles once all photos are taken and prepared. */
  readonly whenPhotosTaken: () => Promise<unknown>;
  /** Server addresses of new photos. */
  readonly newUrls: () => readonly string[];
  /** Storage key of the photos in the draft. */
  readonly draftKey: WritableSignal<string>;
  /** Whether the draft has been restored. */
  readonly isRestored: WritableSignal<boolean>;
}

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a signal of anything
export type FormPart = WritableSignal<any> | DraftPart;
type ValueOf<P> = P extends WritableSignal<infer V> ? (V extends object ? Partial<V> : V) : unknown;
export type ValuesOf<Parts> = { [Name in keyof Parts]?: ValueOf<Parts[Name]> };
type Values = Record<string, unknown>;

const ISO_DAY = /^\d{4}-\d\d-\d\d$/;

const readPart = (part: FormPart): unknown => ('toDraft' in part ? part.toDraft() : part());
const writePart = (part: FormPart, value: unknown) =>
  'toDraft' in part ? part.restore(value) : part.set(value);
const asPhotos = (part: FormPart) => part as Partial<DraftPhotos>;
const isSame = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b);
const isDifferent = (a: unknown, b: unknown) => !isSame(a, b);
const isRecord = (value: unknown): value is Values =>
  !!value && Object.getPrototypeOf(value) === Object.prototype;

const mergeValues = (value: unknown, changes: unknown) =>
  isRecord(value) && isRecord(changes) ? { ...value, ...changes } : changes;

/** Merges a draft with what the user has typed while the phone was reading it. */
const mergeTypedValues = (draft: unknown, latest: unknown, initial: unknown): unknown => {
  if (!isRecord(draft) || !isRecord(latest) || !isRecord(initial)) return latest;
  // Values that must never be stored have a symbol as their key. `Object.keys()` would leave them out.
  const typedKeys = (Reflect.ownKeys(latest) as string[]).filter((key) => !isSame(latest[key], initial[key]));
  return {
    ...draft,
    ...Object.fromEntries(
      typedKeys.map((key) => [key, mergeTypedValues(draft[key], latest[key], initial[key])]),
    ),
  };
};

/** Puts all values into one record: `{ note: 'x', form: { name: 'Oak' } }` becomes `{ note: 'x', name: 'Oak' }`. */
const flattenParts = (parts: object): Values =>
  Object.assign({}, ...Object.entries(parts).map(([name, it]) => (isRecord(it) ? it : { [name]: it })));

const toDigest = (values: unknown) =>
  JSON.stringify(values, (_, it) => (typeof it === 'string' && it.length > 2000 ? it.length : it));

/**
 * The parts of a form, and what the user has changed in them. Each `DraftForm` has one `FormParts`.
 *
 * A part is a signal, such as the remarks, or a `DraftPart`, such as the photos.
 *
 * - `noteInitialValues()` notes the initial values.
 * - `fill()` adds loaded values, and `restore()` adds the draft. Both leave alone what the user has entered.
 * - `changedKeys()` returns the keys of what the user has changed, `changedParts()` the new values without photos.
 *
 * After a save without a reply, what was changed stays changed, even if it is set back: the record may have the other
 * value.
 *
 * See docs/sending.md.
 */
export class FormParts<Parts extends Record<string, FormPart> = Record<string, FormPart>> {
  readonly names: readonly string[];
  private readonly namesFilledByUser: readonly string[];
  private readonly namesFilledByApp: readonly string[];
  /** The parts' values before the user changed anything. */
  private readonly initialValues = signal<Values>({});
  private readonly initialRevisions = signal<Values>({});
  readonly isChanged = computed(() =>
    this.namesFilledByUser.some((name) => !this.isUnchanged(name) || !!asPhotos(this.parts[name]).isBusy?.()),
  );

  /** The parts that have been filled since `noteInitialValues()`. */
  private readonly filledParts = new Set<string>();
  /** What the user had changed at the last save, if that got no reply. */
  private readonly changesInLastSave = computed(() =>
    flattenParts(this.unconfirmedRequest()?.changedParts ?? {}),
  );

  /** `unconfirmedRequest`: the last change of a record, if it got no reply. */
  constructor(
    private readonly parts: Parts,
    private readonly unconfirmedRequest: () => Pick<SentRequest, 'changedParts'> | undefined = () =>
      undefined,
  ) {
    this.namesFilledByApp = Object.keys(parts).filter((name) => 'isFilledByApp' in parts[name]);
    this.namesFilledByUser = Object.keys(parts).filter((name) => !this.namesFilledByApp.includes(name));
    // What the app fills in is stored first. If it is closed meanwhile, no input lacks its day or location.
    this.names = [...this.namesFilledByApp, ...this.namesFilledByUser];
    for (const name of this.namesFilledByApp)
      (parts[name] as DraftPart).readInputAsText = () => this.comparableInput();
  }

  noteInitialValues(keyOf: (name: string) => string) {
    this.filledParts.clear();
    for (const name of this.names) {
      const photos = asPhotos(this.parts[name]);
      photos.draftKey?.set(keyOf(name));
      photos.isRestored?.set(false);
    }
    this.initialRevisions.set(
      Object.fromEntries(this.names.map((name) => [name, asPhotos(this.parts[name]).revision?.()])),
    );
    const initial = (name: string) =>
      this.namesFilledByApp.includes(name) ? undefined : readPart(this.parts[name]);
    this.initialValues.set(Object.fromEntries(this.names.map((name) => [name, initial(name)])));
  }

  reset() {
    for (const [name, value] of Object.entries(this.initialValues())) writePart(this.parts[name], value);
  }

  fill(values: ValuesOf<Parts>) {
    const initialValues = this.initialValues();
    for (const [name, value] of Object.entries(values)) {
      const current = readPart(this.parts[name]);
      const initial = name in initialValues ? initialValues[name] : current;
      // Before the first values are loaded, the user can't have set anything back.
      const isKept: typeof this.isEdited = this.filledParts.has(name) ? this.isEdited : isDifferent;
      this.filledParts.add(name);
      if (isRecord(current) && isRecord(initial) && isRecord(value)) {
        const unchangedFields = Object.entries(value).filter(
          ([key]) => !isKept(current[key], initial[key], key),
        );
        writePart(this.parts[name], { ...current, ...Object.fromEntries(unchangedFields) });
      } else if (!isKept(current, initial, name)) writePart(this.parts[name], value);
      this.initialValues.update((all) => ({ ...all, [name]: mergeValues(initial, value) }));
    }
  }

  restore(draft: Values): boolean {
    const isMergeable = (name: string) =>
      !('toDraft' in this.parts[name]) && isRecord(readPart(this.parts[name]));
    const restoredNames = this.namesFilledByUser.filter(
      (name) => draft[name] !== undefined && (this.isUnchanged(name) || isMergeable(name)),
    );
    // A draft has only the user's changes. Other values stay as loaded: they may be newer.
    for (const name of [...restoredNames, ...this.namesFilledByApp]) {
      const restored = isMergeable(name)
        ? mergeTypedValues(draft[name], readPart(this.parts[name]), this.initialValues()[name])
        : draft[name];
      writePart(this.parts[name], mergeValues(readPart(this.parts[name]), restored));
    }
    for (const name of this.names) asPhotos(this.parts[name]).isRestored?.set(true);
    return restoredNames.length > 0;
  }

  isUnchanged(name: string) {
    const { revision } = asPhotos(this.parts[name]);
    // Photos are compared by their short `revision`: comparing whole photos at each typed letter would be slow.
    if (revision) return isSame(revision(), this.initialRevisions()[name]);
    const [current, initial] = [readPart(this.parts[name]), this.initialValues()[name]];
    return isRecord(current) && isRecord(initial)
      ? !Object.keys({ ...initial, ...current }).some((key) => this.isEdited(current[key], initial[key], key))
      : !this.isEdited(current, initial, name);
  }

  /** Whether the user has changed a value, or had changed it at a save without a reply. */
  private readonly isEdited = (current: unknown, initial: unknown, key: string) =>
    isDifferent(current, initial) || key in this.changesInLastSave();

  /** Returns a part's value. If that is a record, returns only its changed fields. */
  changedValue(name: string): unknown {
    const [current, initial] = [readPart(this.parts[name]), this.initialValues()[name]];
    if (!isRecord(current) || !isRecord(initial)) return current;
    return Object.fromEntries(
      Object.entries(current).filter(([key, value]) => this.isEdited(value, initial[key], key)),
    );
  }

  /** Returns the changed values without photos, such as `{ form: { name: 'Oak' } }`. */
  changedParts(): Values {
    return this.collectChanges((name) => !('toDraft' in this.parts[name]));
  }

  /** Returns the keys of everything that the user has changed, such as `['name', 'photos']`. */
  changedKeys(): readonly string[] {
    const otherKeys = this.namesFilledByUser.filter(
      (name) => 'toDraft' in this.parts[name] && !this.isUnchanged(name),
    );
    return [...Object.keys(flattenParts(this.changedParts())), ...otherKeys];
  }

  /** Returns the texts and days that the user has entered. Numbers are left out, because they are ids. */
  typedText(): string {
    const isWord = (it: unknown): it is string => typeof it === 'string' && !!it.trim();
    const texts = Object.values(flattenParts(this.changedParts())).flat().filter(isWord);
    return [...new Set(texts.map((it) => (ISO_DAY.test(it) ? formatDate(it) : it)))].join(', ');
  }

  /** Returns the user's input as a text, to notice whether it has changed since it was sent. */
  inputDigest(changes = this.collectChanges()) {
    return toDigest(Object.fromEntries(this.namesFilledByUser.map((name) => [name, changes[name]])));
  }

  newPhotoUrls(): readonly string[] {
    return this.names.flatMap((name) => asPhotos(this.parts[name]).newUrls?.() ?? []);
  }

  readonly whenPhotosPrepared = () =>
    Promise.all(this.names.map((name) => asPhotos(this.parts[name]).whenPhotosTaken?.()));

  comparableInput(): string {
    const comparableParts = Object.entries(this.collectChanges()).map(([name, value]) => {
      const { revision } = asPhotos(this.parts[name]);
      return [name, revision ? revision() : isRecord(value) ? Object.entries(value).sort() : value];
    });
    return toDigest(comparableParts);
  }

  private collectChanges(isWanted: (name: string) => boolean = () => true): Values {
    const changedNames = this.namesFilledByUser.filter((name) => !this.isUnchanged(name) && isWanted(name));
    return Object.fromEntries(changedNames.map((name) => [name, this.changedValue(name)]));
  }
}
