import { DestroyRef, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { ArrivalChecks } from '../records/arrival-checks';
import { Messages } from '../messages';
import { LoadingOverlay } from '../loading-overlay';
import { KeyValueStore } from '../device/key-value-store';
import { Closing, closingsInThisTab, closingsInOtherTabs, announceClosing } from './closings';
import { FormParts, FormPart, ValuesOf } from './form-parts';
import { DraftSummary, SENT_PART, SUMMARY_PART } from './drafts';
import { DraftOwner, DraftStorage } from './draft-storage';
import { RequestTracker } from '../records/request-tracker';
import { SeenRecord } from './seen-record';
import type { SharedRecord } from '../records/shared-record';
import {
  Arrival,
  ArrivalCheck,
  SentRequest,
  fromStoredRequest,
  toStoredRequest,
} from '../records/sent-request';

const STILL_STORING_QUESTION = [
  'Not kept on this phone yet',
  'What you entered stays as long as the app is open.',
  'Leave',
  'Keep editing',
] as const;

/** If reading a draft takes longer than this many milliseconds, the loading overlay appears. */
const OVERLAY_DELAY_MS = 100;

interface FormOptions {
  /** The record that the form changes. */
  sharedRecord?: () => SharedRecord | undefined;
  /** Finds out whether a new record is saved although no reply came. */
  arrivalCheck?: (checks: ArrivalChecks) => ArrivalCheck | undefined;
  /**
   * Returns keys of the record that the user has changed, but that have another name in the form. Example: a
   * new photo changes the record's `photo`. If a key is missing, a colleague's value might be overwritten
   * without a question.
   */
  additionalChangedKeys?: () => readonly string[];
  /** The secretariat that the draft belongs to. Default: the current secretariat. */
  draftOwner?: DraftOwner;
  /**
   * What happens to the draft when the user leaves the form:
   *
   * - `true` or a text: the user can keep it. The text appears in the question.
   * - 'unasked': it is kept without a question.
   * - otherwise: it is discarded, after a question.
   */
  keepsDraft?: () => boolean | string | undefined;
  /** Describes the draft in the list of unsent forms. Default: everything that was typed. */
  describe?: (changedKeys: readonly string[]) => string;
}

/**
 * A form whose input isn't lost: the phone stores it as a draft until it is sent or discarded.
 *
 * 1. When the form opens, its draft is restored, unless it was sent and has arrived.
 * 2. While the user types, each change is stored.
 * 3. When the user leaves a page with `<app-page [draftForm]="draftForm">`, `confirmLeaving()` asks whether to discard
 *    the input.
 * 4. The form is sent through `Records`, with `sender: this.draftForm`. Once it has arrived, `Records` calls `close()`,
 *    which deletes the draft. A form that stays open then calls `reset()`.
 *
 * docs/sending.md explains how saving works. Example:
 *
 *     readonly draftForm = new DraftForm(() => `close ${this.id()}`, { remarks: this.remarks, photos: this.photos });
 */
export class DraftForm<Parts extends Record<string, FormPart> = Record<string, FormPart>> {
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly storage: DraftStorage;
  private readonly parts: FormParts<Parts>;
  readonly requestTracker: RequestTracker;
  readonly seenRecord: SeenRecord;
  /** Until the draft is restored, nothing is stored: that would overwrite it. */
  private readonly isRestored = signal(false);
  /** Whether the form was sent or discarded. */
  readonly isClosed = signal(false);
  /** The form's latest request that got no reply. */
  readonly unconfirmedRequest = computed(() => this.requestTracker.unconfirmedRequest());
  /** Whether the form may be saved already: it was sent, but no reply came. */
  readonly isUnconfirmed = computed(() => !!this.unconfirmedRequest());
  /** The form's screen, for the list of unsent forms. Usually set by `<app-page>`. */
  readonly screen = signal<Pick<DraftSummary, 'heading' | 'at' | 'record'> | undefined>(undefined);
  readonly hasUnsavedChanges = computed(() => !this.isClosed() && this.parts.isChanged());
  private readonly abortOnDestroy = new AbortController();
  private pendingLeaveQuestion?: Promise<boolean>;
  /** Identifies the latest run of `restoreDraft()`. Earlier runs stop. */
  private latestRestore?: object;
  private pendingRestore?: Promise<void>;
  /** The forms that this screen has shown, such as one for each stage of a task. */
  private readonly shownFormKeys = new Set<string>();
  /** The running check whether the server has saved the form. Reloading the record doesn't repeat it. */
  private runningCheck?: { formKey: string; sentRequest: SentRequest; arrival: Promise<Arrival> };

  /** `name` identifies the form and its record. No other form may have the same name. */
  constructor(
    name: () => string,
    parts: Parts,
    private readonly options: FormOptions = {},
  ) {
    this.storage = new DraftStorage(name, options.draftOwner);
    const changedKeys = () => [...this.parts.changedKeys(), ...(options.additionalChangedKeys?.() ?? [])];
    const loadedValues = () => {
      const record = options.sharedRecord?.();
      const row: unknown = record?.seenVersion();
      return row ? record!.values(row) : undefined;
    };
    this.seenRecord = new SeenRecord(loadedValues, changedKeys, () => options.sharedRecord?.()?.valueGroups);
    this.parts = new FormParts({ ...parts, before: this.seenRecord }, () =>
      options.sharedRecord?.() ? this.unconfirmedRequest() : undefined,
    );
    const arrivalChecks = inject(ArrivalChecks);
    const arrivalCheck = () => {
      const record = options.sharedRecord?.();
      return record ? arrivalChecks.forChange(record) : options.arrivalCheck?.(arrivalChecks);
    };
    this.requestTracker = new RequestTracker(this.parts, arrivalCheck, {
      store: inject(KeyValueStore),
      key: () => this.storage.key(SENT_PART),
    });
    let shownFormKey: string | undefined;
    // Restores the draft when another record is shown. If the same record is loaded again, the input stays.
    effect(() => {
      const formKey = this.storage.key();
      untracked(() => {
        // Before restoring the draft, update it: it may still have text that the user has just deleted.
        if (formKey === shownFormKey && !this.hasUnsavedChanges()) this.storeDraft();
        if (formKey !== shownFormKey || !this.hasUnsavedChanges())
          this.pendingRestore = this.restoreDraft(formKey);
        shownFormKey = formKey;
      });
    });
    // Whenever a part of the form changes, such as the photos, update the draft.
    for (const part of this.parts.names) effect(() => void this.storePart(part));
    effect(() => this.storeSummary());
    inject(DestroyRef).onDestroy(() => this.abortOnDestroy.abort());
    const isThis = ({ key }: Closing) =>
      key === this.storage.key() && (this.hasUnsavedChanges() || this.isUnconfirmed());
    // If the same form is sent or discarded elsewhere, empties this copy, unless another tab had different input.
    closingsInThisTab.pipe(filter(isThis), takeUntilDestroyed()).subscribe(() => this.emptyAfterClosing());
    closingsInOtherTabs.pipe(filter(isThis), takeUntilDestroyed()).subscribe(({ held, words }) => {
      if (held === this.parts.comparableInput() || words === this.inputText()) this.emptyAfterClosing();
      else this.storeDraft();
    });
    // When the user starts typing, notes which records exist, to recognise a new one later. If that fails, tries again
    // after each uploaded photo.
    effect(() => {
      this.parts.newPhotoUrls();
      if (!this.hasUnsavedChanges()) return;
      untracked(() => {
        this.requestTracker.noteExistingIds({ isTyping: true });
        this.storage.storeSvmName();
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
    this.requestTracker.reset();
    this.isClosed.set(false);
  }

  /** Closes a form that was sent or discarded, also in other tabs. */
  close() {
    const closing = { key: this.storage.key(), held: this.parts.comparableInput() };
    this.isClosed.set(true);
    announceClosing(closing, this.deleteDraft());
  }

  /** Whether the user may leave the form. Asks them first if something would be lost. */
  confirmLeaving(): Promise<boolean> {
    return (this.pendingLeaveQuestion ??= this.askToLeave().finally(
      () => (this.pendingLeaveQuestion = undefined),
    ));
  }

  private async askToLeave(): Promise<boolean> {
    if (!this.hasUnsavedChanges()) return true;
    const keepsDraft = this.options.keepsDraft?.();
    const canKeep = this.isUnconfirmed() || !!keepsDraft;
    if (keepsDraft !== 'unasked') {
      const discards = await this.askToDiscard(canKeep);
      if (discards && this.isRestored()) this.close();
      // Don't delete a draft that is still loading: the user hasn't seen it.
      else if (discards) this.reset();
      if (discards || discards === undefined || !canKeep) return !!discards;
    }
    const result = await this.storeBeforeLeaving();
    if (result === undefined) return false;
    if (result === 'late') return !!(await this.messages.confirm(...STILL_STORING_QUESTION));
    if (result) return true;
    const discardsAnyway = await this.askToDiscard(false, 'This phone has no room to keep it.');
    if (discardsAnyway) this.close();
    return !!discardsAnyway;
  }

  /**
   * Stores the whole draft. Returns false if the phone can't, 'late' if it is still busy, and undefined if the user has
   * stopped waiting for an older draft.
   */
  private async storeBeforeLeaving(): Promise<boolean | 'late' | undefined> {
    await this.overlay.showDuring(() => Promise.all([this.parts.whenPhotosPrepared(), this.pendingRestore]));
    if (!this.isRestored()) return undefined;
    const storeParts = () => Promise.all(this.parts.names.map((name) => this.storePart(name)));
    const results = await this.overlay.showDuring(storeParts);
    return [false, 'late' as const].find((it) => results?.includes(it)) ?? true;
  }

  /** Returns true for "Discard", false for "Keep", and undefined if the user closes the question. */
  private askToDiscard(canKeep: boolean, problem?: string) {
    const whyUnsavable = this.requestTracker.whyUnsavable();
    const reason = problem ?? whyUnsavable ?? 'It has not been sent yet.';
    if (!canKeep)
      return this.messages.confirm('Discard what you entered?', reason, 'Discard', 'Keep editing');
    const keepsDraft = this.options.keepsDraft?.();
    const defaultText = this.isUnconfirmed()
      ? 'It may have been saved already. If you find it was not, open the form again.'
      : 'It has not been sent yet. Open the form again to go on.';
    const text = whyUnsavable ?? (typeof keepsDraft === 'string' ? keepsDraft : defaultText);
    return this.messages.confirm('Keep what you entered?', text, 'Discard', 'Keep');
  }

  /** Empties the form, then restores its draft. If the form is saved already, deletes the draft instead. */
  private async restoreDraft(formKey: string) {
    const run = (this.latestRestore = {});
    const isOutdated = () =>
      run !== this.latestRestore || formKey !== this.storage.key() || this.abortOnDestroy.signal.aborted;
    this.reset();
    this.isRestored.set(false);
    this.parts.noteInitialValues((part) => this.storage.key(part));
    const draft = await this.readDraft();
    if (isOutdated()) return;
    // From now on, `deleteIfRead()` can delete what was read. Parts that a slow phone hasn't read in time stay.
    this.storage.noteReadParts(draft);
    // If a check is still running, use its `sentRequest`: the check notes the user's answers there.
    const stored = draft[SENT_PART];
    const sent: SentRequest | undefined =
      this.runningCheck?.formKey === formKey
        ? this.runningCheck.sentRequest
        : stored && fromStoredRequest(stored);
    const isUnchanged = sent?.inputDigest === this.parts.inputDigest(draft);
    // If the form sends another request after `sent`, don't check: its draft is still needed.
    const arrival = isUnchanged && !sent?.keepsFormOpen ? await this.checkArrival(formKey, sent!) : undefined;
    if (isOutdated()) return;
    this.runningCheck = undefined;
    if (arrival) this.deleteDraft();
    // Store the answers that the check has noted in `sent`, so that the user isn't asked again.
    if (arrival === false && sent) this.storage.set(SENT_PART, toStoredRequest(sent));
    // Don't restore the draft if the form has been sent meanwhile.
    const hasRestoredInput = this.parts.restore(arrival || this.isClosed() ? {} : draft);
    if (sent && (hasRestoredInput || (isUnchanged && !arrival)))
      this.requestTracker.unconfirmedRequest.set(sent);
    else if (sent) this.storage.deleteParts([SENT_PART]);
    this.isRestored.set(true);
    // If the user has already opened another screen, only tell them that the form was saved.
    const [path] = (this.screen()?.at ?? location.pathname).split('?');
    if (!arrival && path !== location.pathname) return;
    this.reportRestored(formKey, hasRestoredInput, arrival, sent);
  }

  private reportRestored(formKey: string, hasRestoredInput: boolean, arrival: Arrival, sent?: SentRequest) {
    if (arrival) this.messages.toast('What you sent last was saved.', 3000, { outcome: 'success' });
    if (arrival && sent?.noticeAfterSave) this.messages.showAlert('Saved before', sent.noticeAfterSave);
    const warning = this.isUnconfirmed() && arrival !== false ? 'It may have been saved already.' : '';
    // Whether the user has removed something that an earlier save had stored, and the draft doesn't say so.
    const removedKeys = Object.keys(sent?.valuesOfEarlierTries ?? {}).filter(
      (key) => sent?.changedValues?.[key] === null,
    );
    const isRemovalLost = removedKeys.some((key) => !this.parts.changedKeys().includes(key));
    const removalWarning = isRemovalLost
      ? 'Something you removed may still be there: please remove it again.'
      : '';
    // Switching between the stages of a task, for example, needs no message.
    const isReopened = !this.shownFormKeys.has(formKey) || this.options.keepsDraft?.() !== 'unasked';
    this.shownFormKeys.add(formKey);
    if (!hasRestoredInput || !(isReopened || warning)) return;
    const text = ['What you entered is back.', warning, removalWarning].filter(Boolean).join(' ');
    this.messages.toast(text, removalWarning ? 8000 : 3000, { outcome: 'news' });
  }

  private async readDraft(): Promise<Record<string, object | undefined>> {
    const pendingDraft = this.storage.read<object>([SENT_PART, ...this.parts.names]);
    // While the draft is being read, the user can type and go back.
    const overlayOptions = {
      allowsTyping: true,
      allowsBack: true,
      formClosedSignal: this.abortOnDestroy.signal,
    };
    const timer = setTimeout(
      () => this.overlay.showDuring(() => pendingDraft, overlayOptions),
      OVERLAY_DELAY_MS,
    );
    return pendingDraft.finally(() => clearTimeout(timer));
  }

  private checkArrival(formKey: string, sent: SentRequest) {
    const runCheck = async () => this.requestTracker.arrivalCheck()?.run(sent);
    const formClosedSignal = this.abortOnDestroy.signal;
    if (this.runningCheck?.formKey !== formKey)
      this.runningCheck = {
        formKey,
        sentRequest: sent,
        arrival: this.overlay.showDuring(runCheck, { formClosedSignal }),
      };
    return this.runningCheck.arrival;
  }

  private storePart(part: string): Promise<boolean | 'late' | void> | undefined {
    if (this.isClosed() || !this.isRestored()) return undefined;
    if (!this.hasUnsavedChanges() || this.parts.isUnchanged(part)) return this.storage.deleteIfRead(part);
    return this.storage.set(part, this.parts.changedValue(part));
  }

  /** Returns the user's input for the list of unsent forms, such as "At the corner, by the well". */
  private inputText() {
    return this.options.describe?.(this.parts.changedKeys()) ?? this.parts.typedText();
  }

  /** Updates the form's row in the list of unsent forms. */
  private storeSummary() {
    const screen = this.screen();
    if (!screen || !this.isRestored()) return;
    const isUnsent = !this.isClosed() && (this.hasUnsavedChanges() || this.isUnconfirmed());
    const [text, whyNot, isUnconfirmed] = [
      this.inputText(),
      this.requestTracker.whyUnsavable(),
      this.isUnconfirmed(),
    ];
    const summary: DraftSummary = { ...screen, text, whyNot, unsure: isUnconfirmed };
    if (isUnsent) this.storage.set(SUMMARY_PART, summary);
    else this.storage.deleteIfRead(SUMMARY_PART);
  }

  /** Empties this form after it was sent or discarded on another screen or in another tab. */
  private emptyAfterClosing() {
    this.storage.forgetParts();
    this.reset();
  }

  /** Stores the whole draft again, for example because another tab has deleted it. */
  private storeDraft() {
    for (const part of this.parts.names) this.storePart(part);
    this.storeSummary();
    const sent = this.unconfirmedRequest();
    if (sent) this.storage.set(SENT_PART, toStoredRequest(sent));
  }

  private deleteDraft() {
    const deleted = this.storage.deleteParts([...this.parts.names, SUMMARY_PART]);
    this.requestTracker.forgetRequest();
    return deleted;
  }
}
