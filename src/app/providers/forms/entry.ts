import { DestroyRef, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { LostReplies } from '../records/lost-replies';
import { Messages } from '../messages';
import { Cover } from '../cover';
import { KeyValueStore } from '../device/key-value-store';
import { Closing, closedHere, closedInOtherTabs, tellClosed } from './closings';
import { FormParts, Part, ValuesOf } from './form-parts';
import { ABOUT, KeptForm, SENT } from './kept-entries';
import { Shelf, Whose } from './shelf';
import { Unconfirmed } from '../records/unconfirmed';
import { Seen } from './seen';
import type { Shared } from '../records/shared';
import { Found, Finder, Sent } from '../records/sent';

/** The phone goes on keeping it while the app is open. */
const LATE = [
  'Not kept on this phone yet',
  'What you entered stays as long as the app is open.',
  'Leave',
  'Keep editing',
] as const;

/** The cover comes only after so many ms: nobody taps a form's button sooner. */
const UNSEEN_MS = 100;

interface FormOptions {
  /** The record that it changes; a new one is found by `finder` when a reply was lost. */
  shared?: () => Shared | undefined;
  finder?: (lost: LostReplies) => Finder | undefined;
  /** Keys that change though no part has their name, such as a photo's. */
  replaced?: () => readonly string[];
  whose?: Whose;
  /**
   * Whether it may be left half done, to go on with later; 'unasked' if that is so usual that nobody is asked, a text if
   * there is more to say then than that it waits.
   */
  stays?: () => boolean | string | undefined;
  /** What the user has entered, where the bare values wouldn't tell. */
  words?: (touched: readonly string[]) => string;
}

/**
 * A form that the phone keeps until it is sent or given up: one that was cut off comes back as it was. The form's
 * frame, `<app-page [entry]="entry">`, asks before the form is left, and what is sent `from` it closes it.
 *
 *     readonly entry = new Entry(() => `close ${this.id()}`, { remarks: this.remarks, photos: this.photos });
 */
export class Entry<Parts extends Record<string, Part> = Record<string, Part>> {
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);
  private readonly shelf: Shelf;
  private readonly parts: FormParts<Parts>;
  readonly unconfirmed: Unconfirmed;
  readonly seen: Seen;
  /** Whether what was kept has been put back. */
  private readonly ready = signal(false);
  /** Whether the form was sent or given up. */
  readonly closed = signal(false);
  /** What was sent without a reply. */
  readonly doubt = computed(() => this.unconfirmed.doubt());
  /** Whether that may have arrived. */
  readonly unsure = computed(() => !!this.doubt());
  /** The form's heading, and where it is shown: its frame tells that. */
  readonly shownAt = signal<Pick<KeptForm, 'heading' | 'at' | 'record'> | undefined>(undefined);
  /** Whether leaving the form would lose something. */
  readonly unsaved = computed(() => !this.closed() && this.parts.isChanged());
  /** Aborted as the form closes: who has left it neither waits for what was kept, nor hears of it. */
  private readonly gone = new AbortController();
  private question?: Promise<boolean>;
  /** The latest run of `bringBack`: those before it change nothing any more. */
  private latest?: object;
  /** Settles once that has brought back what was kept. */
  private comesBack?: Promise<void>;
  /** The forms that this screen has shown: who goes from one to the next has left none. */
  private readonly shownBefore = new Set<string>();
  /** The search for what was sent from a form: one, however often its record is loaded until that ends. */
  private looking?: { form: string; sent: Sent; found: Promise<Found> };

  /** `name` tells the form from all others, and for one record from the next. */
  constructor(
    name: () => string,
    parts: Parts,
    private readonly more: FormOptions = {},
  ) {
    this.shelf = new Shelf(name, more.whose);
    const changed = () => [...this.parts.touched(), ...(more.replaced?.() ?? [])];
    const record = () => {
      const of = more.shared?.();
      const row: unknown = of?.seen();
      return row ? of!.values(row) : undefined;
    };
    this.seen = new Seen(record, changed, () => more.shared?.()?.together);
    this.parts = new FormParts({ ...parts, before: this.seen });
    const lost = inject(LostReplies);
    const finder = () => {
      const of = more.shared?.();
      return of ? lost.forChange(of) : more.finder?.(lost);
    };
    this.unconfirmed = new Unconfirmed(this.parts, finder, {
      store: inject(KeyValueStore),
      key: () => this.shelf.key(SENT),
    });
    let shown: string | undefined;
    effect(() => {
      const form = this.shelf.key();
      untracked(() => {
        // Its record may be loaded in the moment in which the user takes back the last thing that they entered.
        if (form === shown && !this.unsaved()) this.keepAgain();
        // What is known of the record may change while the user goes on.
        if (form !== shown || !this.unsaved()) this.comesBack = this.bringBack(form);
        shown = form;
      });
    });
    for (const part of this.parts.names) effect(() => void this.keep(part));
    effect(() => this.describe());
    inject(DestroyRef).onDestroy(() => this.gone.abort());
    const isThis = ({ key }: Closing) => key === this.shelf.key() && (this.unsaved() || this.unsure());
    closedHere.pipe(filter(isThis), takeUntilDestroyed()).subscribe(() => this.beginAnew());
    closedInOtherTabs.pipe(filter(isThis), takeUntilDestroyed()).subscribe(({ held, words }) => {
      if (held === this.parts.text() || words === this.words()) this.beginAnew();
      else this.keepAgain();
    });
    effect(() => {
      const isBegun = this.unsaved();
      const isKnownByPhoto = !!this.parts.addresses();
      if (!isBegun) return;
      untracked(() => {
        if (!isKnownByPhoto) this.unconfirmed.noteIdsThere();
        this.shelf.nameSvm();
      });
    });
  }

  /** Puts in what was loaded, except where the user has entered something already. */
  fill(values: ValuesOf<Parts>) {
    this.parts.fill(values);
  }

  /** Empties the form, for the next entry. */
  begin() {
    this.parts.reset();
    this.unconfirmed.begin();
    this.closed.set(false);
  }

  /** Forgets what was entered: the form is sent, or given up. */
  close() {
    const closing = { key: this.shelf.key(), held: this.parts.text() };
    this.closed.set(true);
    tellClosed(closing, this.forget());
  }

  /** Whether the form may be left; asks where that would lose something, and once at a time. */
  mayLeave(): Promise<boolean> {
    return (this.question ??= this.askToLeave().finally(() => (this.question = undefined)));
  }

  private async askToLeave(): Promise<boolean> {
    if (!this.unsaved()) return true;
    const stays = this.more.stays?.();
    const mayStay = this.unsure() || !!stays;
    if (stays !== 'unasked') {
      const discards = await this.asksToDiscard(mayStay);
      if (discards && this.ready()) this.close();
      // Nobody has seen yet what a slow phone still reads: that stays.
      else if (discards) this.begin();
      if (discards || discards === undefined || !mayStay) return !!discards;
    }
    const kept = await this.keepAll();
    if (kept === undefined) return false;
    if (kept === 'late') return !!(await this.messages.confirm(...LATE));
    if (kept) return true;
    const givesUp = await this.asksToDiscard(false, 'This phone has no room to keep it.');
    if (givesUp) this.close();
    return !!givesUp;
  }

  /**
   * Has the phone keep all parts, and photos that are still on their way: they would be lost with the screen. Whether it
   * has; undefined when the user has stopped waiting for what it had kept before.
   */
  private async keepAll(): Promise<boolean | 'late' | undefined> {
    await this.cover.over(() => Promise.all([this.parts.arrival(), this.comesBack]));
    if (!this.ready()) return undefined;
    const keeps = () => Promise.all(this.parts.names.map((name) => this.keep(name)));
    const kept = await this.cover.over(keeps);
    return [false, 'late' as const].find((it) => kept?.includes(it)) ?? true;
  }

  private asksToDiscard(mayStay: boolean, full?: string) {
    const whyNot = this.unconfirmed.whyNot();
    const why = full ?? whyNot ?? 'It has not been sent yet.';
    if (!mayStay) return this.messages.confirm('Discard what you entered?', why, 'Discard', 'Keep editing');
    const said = this.more.stays?.();
    const usual = this.unsure()
      ? 'It may have been saved already. If you find it was not, open the form again.'
      : 'It has not been sent yet. Open the form again to go on.';
    const text = whyNot ?? (typeof said === 'string' ? said : usual);
    return this.messages.confirm('Keep what you entered?', text, 'Discard', 'Keep');
  }

  /** Empties the form, and brings back what the phone has kept of it, unless that has arrived at the server since. */
  private async bringBack(form: string) {
    const run = (this.latest = {});
    // The screen may show another record by the time the phone or the server answers, or be closed.
    const isGone = () => run !== this.latest || form !== this.shelf.key() || this.gone.signal.aborted;
    this.begin();
    this.ready.set(false);
    this.parts.begin((part) => this.shelf.key(part));
    const kept = await this.read();
    if (isGone()) return;
    this.shelf.knows(kept);
    const sent: Sent | undefined = this.looking?.form === form ? this.looking.sent : kept[SENT];
    const isAsSent = sent?.entered === this.parts.digest(kept);
    // If there is more to send, the user goes on with that.
    const found = isAsSent && !sent?.more ? await this.find(form, sent!) : undefined;
    if (isGone()) return;
    this.looking = undefined;
    if (found) this.forget();
    // The user may have said which records are others.
    if (found === false) this.shelf.set(SENT, sent);
    // On a slow phone the form may have been sent meanwhile.
    const isBack = this.parts.restore(found || this.closed() ? {} : kept);
    // A form may be sent as it begins.
    if (sent && (isBack || (isAsSent && !found))) this.unconfirmed.doubt.set(sent);
    else if (sent) this.shelf.clear([SENT]);
    this.ready.set(true);
    // Until the next screen has slid in, this one isn't closed.
    const [path] = (this.shownAt()?.at ?? location.pathname).split('?');
    if (!found && path !== location.pathname) return;
    this.tellReturn(form, isBack, found, sent);
    if (!isBack) await this.nameOthers(isGone);
  }

  /** Says what has come back, and what of it may stand at the server. */
  private tellReturn(form: string, isBack: boolean, found: Found, sent?: Sent) {
    if (found) this.messages.toast('What you entered last was saved.', 3000, { outcome: 'success' });
    if (found && sent?.besides) this.messages.tell('Saved before', sent.besides);
    const doubt = this.unsure() && found !== false ? ' It may have been saved already.' : '';
    // An earlier try has saved what the user then took out: the record shows it again.
    const isThere = Object.keys(sent?.left ?? {}).some((key) => sent?.to?.[key] === null);
    const again = isThere ? ' Something you removed may still be there: please remove it again.' : '';
    const wasLeft = !this.shownBefore.has(form) || this.more.stays?.() !== 'unasked';
    this.shownBefore.add(form);
    if (isBack && (wasLeft || doubt))
      this.messages.toast(`What you entered is back.${doubt}${again}`, again ? 8000 : 3000, {
        outcome: 'news',
      });
  }

  /** What the phone has kept, by part. While a slow one reads, no tap counts: the form would be sent without it. */
  private async read(): Promise<Record<string, Sent | undefined>> {
    const reading = this.shelf.read<Sent>([SENT, ...this.parts.names]);
    const how = { types: true, opens: true, gone: this.gone.signal };
    const slow = setTimeout(() => this.cover.over(() => reading, how), UNSEEN_MS);
    return reading.finally(() => clearTimeout(slow));
  }

  /** Whether what was sent from the form has arrived. */
  private find(form: string, sent: Sent) {
    const find = async () => this.unconfirmed.finder()?.find(sent);
    const gone = this.gone.signal;
    if (this.looking?.form !== form) this.looking = { form, sent, found: this.cover.over(find, { gone }) };
    return this.looking.found;
  }

  /** Says for which other secretariats the same was begun: that isn't lost. */
  private async nameOthers(isGone: () => boolean) {
    const others = await this.shelf.others();
    if (others.length && !isGone())
      this.messages.toast(
        `You also began this for ${others.join(', ')}. Choose that secretariat to go on.`,
        5000,
        {
          outcome: 'news',
        },
      );
  }

  /** Has the phone keep a part as it is now. */
  private keep(part: string): Promise<boolean | 'late' | void> | undefined {
    // What was kept before may not be back yet.
    if (this.closed() || !this.ready()) return undefined;
    if (!this.unsaved() || this.parts.isUntouched(part)) return this.shelf.drop(part);
    return this.shelf.set(part, this.parts.changed(part));
  }

  /** What the user has entered, to be read. */
  private words() {
    return this.more.words?.(this.parts.touched()) ?? this.parts.words();
  }

  /** Has it keep what the form is, for a list of forms. */
  private describe() {
    const its = this.shownAt();
    if (!its || !this.ready()) return;
    const isKept = !this.closed() && (this.unsaved() || this.unsure());
    const [text, whyNot, unsure] = [this.words(), this.unconfirmed.whyNot(), this.unsure()];
    const form: KeptForm = { ...its, text, whyNot, unsure };
    if (isKept) this.shelf.set(ABOUT, form);
    else this.shelf.drop(ABOUT);
  }

  /** The same form was closed elsewhere: what the phone had kept of it is gone. */
  private beginAnew() {
    this.shelf.emptied();
    this.begin();
  }

  /** Has the phone keep the form as it is now, whatever it has of it. */
  private keepAgain() {
    for (const part of this.parts.names) this.keep(part);
    this.describe();
    if (this.unsure()) this.shelf.set(SENT, this.doubt());
  }

  /** Has it forget the whole form. */
  private forget() {
    const gone = this.shelf.clear([...this.parts.names, ABOUT]);
    this.unconfirmed.forget();
    return gone;
  }
}
