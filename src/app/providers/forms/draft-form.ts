import { DestroyRef, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { ArrivalChecks } from '../records/arrival-checks';
import { Messages } from '../messages';
import { LoadingOverlay } from '../loading-overlay';
import { KeyValueStore } from '../device/key-value-store';
import { Closing, closedHere, closedInOtherTabs, tellClosed } from './closings';
import { FormParts, Part, ValuesOf } from './form-parts';
import { DraftSummary, SENT, SUMMARY } from './drafts';
import { DraftOwner, DraftStorage } from './draft-storage';
import { Unconfirmed } from '../records/unconfirmed';
import { SeenRecord } from './seen-record';
import type { SharedRecord } from '../records/shared-record';
import { Arrival, ArrivalCheck, SentRequest, fromStored, toStored } from '../records/sent-request';

const STILL_STORING = [
  'Not kept on this phone yet',
  'What you entered stays as long as the app is open.',
  'Leave',
  'Keep editing',
] as const;

/** If reading a draft takes longer than this many milliseconds, the loading overlay appears. */
const OVERLAY_DELAY_MS = 100;

interface FormOptions {
  /** The record that the form changes. */
  shared?: () => SharedRecord | undefined;
  /** Finds out whether a new record is saved although no reply came. */
  arrivalCheck?: (checks: ArrivalChecks) => ArrivalCheck | undefined;
  /**
   * Returns keys of the record that the user has changed, but that have another name in the form. Example: a
   * new photo changes the record's `photo`. If a key is missing, a colleague's value might be overwritten
   * without a question.
   */
  replaced?: () => readonly string[];
  /** The secretariat that the draft belongs to. Default: the secretariat in use. */
  whose?: DraftOwner;
  /**
   * What happens to the draft when the user leaves the form:
   *
   * - `true` or a text: the user can keep it. The text appears in the question.
   * - 'unasked': it is kept without a question.
   * - otherwise: it is discarded, after a question.
   */
  stays?: () => boolean | string | undefined;
  /** Describes the draft in the list of unsent forms. Default: everything that was typed. */
  describe?: (touched: readonly string[]) => string;
}

/**
 * A form whose input isn't lost: the phone stores it as a draft until it is sent or discarded.
 *
 * 1. When the form opens, its draft is restored, unless it was sent and has arrived.
 * 2. While the user types, each change is stored.
 * 3. When the user leaves a page with `<app-page [draftForm]="draftForm">`, `mayLeave()` asks whether to discard the
 *    input.
 * 4. The form is sent through `Records`, with `from: this.draftForm`. Once it has arrived, `Records` calls `close()`,
 *    which deletes the draft. A form that stays open then calls `reset()`.
 *
 * docs/sending.md explains how saving works. Example:
 *
 *     readonly draftForm = new DraftForm(() => `close ${this.id()}`, { remarks: this.remarks, photos: this.photos });
 */
export class DraftForm<Parts extends Record<string, Part> = Record<string, Part>> {
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly storage: DraftStorage;
  private readonly parts: FormParts<Parts>;
  readonly unconfirmed: Unconfirmed;
  readonly seen: SeenRecord;
  /** Until the draft is restored, nothing is stored: that would overwrite it. */
  private readonly isRestored = signal(false);
  /** Whether the form was sent or discarded. */
  readonly closed = signal(false);
  /** The form's latest request that got no reply. */
  readonly unconfirmedRequest = computed(() => this.unconfirmed.request());
  /** Whether the form may be saved already: it was sent, but no reply came. */
  readonly unsure = computed(() => !!this.unconfirmedRequest());
  /** The form's screen, for the list of unsent forms. Usually set by `<app-page>`. */
  readonly shownAt = signal<Pick<DraftSummary, 'heading' | 'at' | 'record'> | undefined>(undefined);
  readonly unsaved = computed(() => !this.closed() && this.parts.isChanged());
  private readonly destroyed = new AbortController();
  private leaveQuestion?: Promise<boolean>;
  /** Identifies the latest run of `restoreDraft()`. Earlier runs stop. */
  private latestRestore?: object;
  private restoring?: Promise<void>;
  /** The forms that this screen has shown, such as one for each stage of a task. */
  private readonly shownBefore = new Set<string>();
  /** The running check whether the server has saved the form. Reloading the record doesn't repeat it. */
  private runningCheck?: { form: string; sent: SentRequest; found: Promise<Arrival> };

  /** `name` identifies the form and its record. No other form may have the same name. */
  constructor(
    name: () => string,
    parts: Parts,
    private readonly options: FormOptions = {},
  ) {
    this.storage = new DraftStorage(name, options.whose);
    const changed = () => [...this.parts.touched(), ...(options.replaced?.() ?? [])];
    const loadedValues = () => {
      const shared = options.shared?.();
      const row: unknown = shared?.seenVersion();
      return row ? shared!.values(row) : undefined;
    };
    this.seen = new SeenRecord(loadedValues, changed, () => options.shared?.()?.valueGroups);
    this.parts = new FormParts({ ...parts, before: this.seen }, () =>
      options.shared?.() ? this.unconfirmedRequest() : undefined,
    );
    const arrivalChecks = inject(ArrivalChecks);
    const arrivalCheck = () => {
      const shared = options.shared?.();
      return shared ? arrivalChecks.forChange(shared) : options.arrivalCheck?.(arrivalChecks);
    };
    this.unconfirmed = new Unconfirmed(this.parts, arrivalCheck, {
      store: inject(KeyValueStore),
      key: () => this.storage.key(SENT),
    });
    let shownKey: string | undefined;
    // Restores the draft when another record is shown. If the same record is loaded again, the input stays.
    effect(() => {
      const formKey = this.storage.key();
      untracked(() => {
        // Before restoring the draft, update it: it may still have text that the user has just deleted.
        if (formKey === shownKey && !this.unsaved()) this.storeDraft();
        if (formKey !== shownKey || !this.unsaved()) this.restoring = this.restoreDraft(formKey);
        shownKey = formKey;
      });
    });
    // Whenever a part of the form changes, such as the photos, update the draft.
    for (const part of this.parts.names) effect(() => void this.storePart(part));
    effect(() => this.storeSummary());
    inject(DestroyRef).onDestroy(() => this.destroyed.abort());
    const isThis = ({ key }: Closing) => key === this.storage.key() && (this.unsaved() || this.unsure());
    // If the same form is sent or discarded elsewhere, empties this copy, unless another tab had different input.
    closedHere.pipe(filter(isThis), takeUntilDestroyed()).subscribe(() => this.followClosing());
    closedInOtherTabs.pipe(filter(isThis), takeUntilDestroyed()).subscribe(({ held, words }) => {
      if (held === this.parts.text() || words === this.inputText()) this.followClosing();
      else this.storeDraft();
    });
    // When the user starts typing, notes which records exist, to recognise a new one later. If that fails, tries again
    // after each uploaded photo.
    effect(() => {
      this.parts.addresses();
      if (!this.unsaved()) return;
      untracked(() => {
        this.unconfirmed.noteExistingIds({ isTyping: true });
        this.storage.nameSvm();
      });
    });
  }

  /** Fills in loaded values. What the user has entered stays. */
  fill(values: ValuesOf<Parts>) {
    this.parts.fill(values);
  }

  /** Empties the form for the next record. Call it after saving if the form stays open. */
  reset() {
    this.parts.reset();
    this.unconfirmed.reset();
    this.closed.set(false);
  }

  /** Closes a form that was sent or discarded, also in other tabs. */
  close() {
    const closing = { key: this.storage.key(), held: this.parts.text() };
    this.closed.set(true);
    tellClosed(closing, this.deleteDraft());
  }

  /** Whether the user may leave the form. Asks them first if something would be lost. */
  mayLeave(): Promise<boolean> {
    return (this.leaveQuestion ??= this.askToLeave().finally(() => (this.leaveQuestion = undefined)));
  }

  private async askToLeave(): Promise<boolean> {
    if (!this.unsaved()) return true;
    const stays = this.options.stays?.();
    const canStay = this.unsure() || !!stays;
    if (stays !== 'unasked') {
      const discards = await this.asksToDiscard(canStay);
      if (discards && this.isRestored()) this.close();
      // Don't delete a draft that is still loading: the user hasn't seen it.
      else if (discards) this.reset();
      if (discards || discards === undefined || !canStay) return !!discards;
    }
    const result = await this.storeBeforeLeaving();
    if (result === undefined) return false;
    if (result === 'late') return !!(await this.messages.confirm(...STILL_STORING));
    if (result) return true;
    const discardsAnyway = await this.asksToDiscard(false, 'This phone has no room to keep it.');
    if (discardsAnyway) this.close();
    return !!discardsAnyway;
  }

  /**
   * Stores the whole draft. Returns false if the phone can't, 'late' if it is still busy, and undefined if the user has
   * stopped waiting for an older draft.
   */
  private async storeBeforeLeaving(): Promise<boolean | 'late' | undefined> {
    await this.overlay.showDuring(() => Promise.all([this.parts.arrival(), this.restoring]));
    if (!this.isRestored()) return undefined;
    const storeParts = () => Promise.all(this.parts.names.map((name) => this.storePart(name)));
    const results = await this.overlay.showDuring(storeParts);
    return [false, 'late' as const].find((it) => results?.includes(it)) ?? true;
  }

  /** Returns true for "Discard", false for "Keep", and undefined if the user closes the question. */
  private asksToDiscard(canStay: boolean, problem?: string) {
    const whyNot = this.unconfirmed.whyNot();
    const why = problem ?? whyNot ?? 'It has not been sent yet.';
    if (!canStay) return this.messages.confirm('Discard what you entered?', why, 'Discard', 'Keep editing');
    const stays = this.options.stays?.();
    const usual = this.unsure()
      ? 'It may have been saved already. If you find it was not, open the form again.'
      : 'It has not been sent yet. Open the form again to go on.';
    const text = whyNot ?? (typeof stays === 'string' ? stays : usual);
    return this.messages.confirm('Keep what you entered?', text, 'Discard', 'Keep');
  }

  /** Empties the form, then restores its draft. If the form is saved already, deletes the draft instead. */
  private async restoreDraft(formKey: string) {
    const run = (this.latestRestore = {});
    const isOutdated = () =>
      run !== this.latestRestore || formKey !== this.storage.key() || this.destroyed.signal.aborted;
    this.reset();
    this.isRestored.set(false);
    this.parts.begin((part) => this.storage.key(part));
    const draft = await this.readDraft();
    if (isOutdated()) return;
    // From now on, `drop()` can delete what was read. Parts that a slow phone hasn't read in time stay.
    this.storage.knows(draft);
    // If a check is still running, use its `sent`: the check notes the user's answers there.
    const stored = draft[SENT];
    const sent: SentRequest | undefined =
      this.runningCheck?.form === formKey ? this.runningCheck.sent : stored && fromStored(stored);
    const isAsSent = sent?.inputDigest === this.parts.digest(draft);
    // If the form sends another request after `sent`, don't check: its draft is still needed.
    const found = isAsSent && !sent?.keepsFormOpen ? await this.checkArrival(formKey, sent!) : undefined;
    if (isOutdated()) return;
    this.runningCheck = undefined;
    if (found) this.deleteDraft();
    // Store the answers that the check has noted in `sent`, so that the user isn't asked again.
    if (found === false && sent) this.storage.set(SENT, toStored(sent));
    // Don't restore the draft if the form has been sent meanwhile.
    const isBack = this.parts.restore(found || this.closed() ? {} : draft);
    if (sent && (isBack || (isAsSent && !found))) this.unconfirmed.request.set(sent);
    else if (sent) this.storage.clear([SENT]);
    this.isRestored.set(true);
    // If the user has already opened another screen, only tell them that the form was saved.
    const [path] = (this.shownAt()?.at ?? location.pathname).split('?');
    if (!found && path !== location.pathname) return;
    this.tellRestored(formKey, isBack, found, sent);
  }

  private tellRestored(formKey: string, isBack: boolean, found: Arrival, sent?: SentRequest) {
    if (found) this.messages.toast('What you entered last was saved.', 3000, { outcome: 'success' });
    if (found && sent?.noticeAfterSave) this.messages.tell('Saved before', sent.noticeAfterSave);
    const warning = this.unsure() && found !== false ? 'It may have been saved already.' : '';
    // Whether the user has removed something that an earlier save had stored, and the draft doesn't say so.
    const removed = Object.keys(sent?.valuesOfEarlierTries ?? {}).filter(
      (key) => sent?.changedValues?.[key] === null,
    );
    const isRemovalLost = removed.some((key) => !this.parts.touched().includes(key));
    const again = isRemovalLost ? 'Something you removed may still be there: please remove it again.' : '';
    // Switching between the stages of a task, for example, needs no message.
    const wasLeft = !this.shownBefore.has(formKey) || this.options.stays?.() !== 'unasked';
    this.shownBefore.add(formKey);
    if (!isBack || !(wasLeft || warning)) return;
    const text = ['What you entered is back.', warning, again].filter(Boolean).join(' ');
    this.messages.toast(text, again ? 8000 : 3000, { outcome: 'news' });
  }

  private async readDraft(): Promise<Record<string, object | undefined>> {
    const reading = this.storage.read<object>([SENT, ...this.parts.names]);
    // While the draft is being read, the user can type and go back.
    const how = { allowsTyping: true, allowsBack: true, gone: this.destroyed.signal };
    const timer = setTimeout(() => this.overlay.showDuring(() => reading, how), OVERLAY_DELAY_MS);
    return reading.finally(() => clearTimeout(timer));
  }

  private checkArrival(formKey: string, sent: SentRequest) {
    const find = async () => this.unconfirmed.arrivalCheck()?.run(sent);
    const gone = this.destroyed.signal;
    if (this.runningCheck?.form !== formKey)
      this.runningCheck = { form: formKey, sent, found: this.overlay.showDuring(find, { gone }) };
    return this.runningCheck.found;
  }

  private storePart(part: string): Promise<boolean | 'late' | void> | undefined {
    if (this.closed() || !this.isRestored()) return undefined;
    if (!this.unsaved() || this.parts.isUntouched(part)) return this.storage.drop(part);
    return this.storage.set(part, this.parts.changed(part));
  }

  /** Returns the user's input for the list of unsent forms, such as "At the corner, by the well". */
  private inputText() {
    return this.options.describe?.(this.parts.touched()) ?? this.parts.words();
  }

  /** Updates the form's row in the list of unsent forms. */
  private storeSummary() {
    const shownAt = this.shownAt();
    if (!shownAt || !this.isRestored()) return;
    const isUnsent = !this.closed() && (this.unsaved() || this.unsure());
    const [text, whyNot, unsure] = [this.inputText(), this.unconfirmed.whyNot(), this.unsure()];
    const summary: DraftSummary = { ...shownAt, text, whyNot, unsure };
    if (isUnsent) this.storage.set(SUMMARY, summary);
    else this.storage.drop(SUMMARY);
  }

  /** Empties this form after it was sent or discarded on another screen or in another tab. */
  private followClosing() {
    this.storage.emptied();
    this.reset();
  }

  /** Stores the whole draft again, for example because another tab has deleted it. */
  private storeDraft() {
    for (const part of this.parts.names) this.storePart(part);
    this.storeSummary();
    const sent = this.unconfirmedRequest();
    if (sent) this.storage.set(SENT, toStored(sent));
  }

  private deleteDraft() {
    const deleted = this.storage.clear([...this.parts.names, SUMMARY]);
    this.unconfirmed.forget();
    return deleted;
  }
}
