import { Injectable, inject } from '@angular/core';
import { LoadingOverlay } from '../loading-overlay';
import { Values, pick } from './changes';
import {
  Decision,
  FIRST_IS_SAVED_TEXT,
  OneTimeAction,
  PendingChange,
  SavedValues,
  SendDecision,
  decideAddition,
  decideChange,
  findLastSaveOutcome,
} from './decide';
import type { ArrivalCheck } from './sent-request';
import { failedRereadText } from '../api-service/replies';
import type { ParentRecord, SharedRecord } from './shared-record';
import { Form, RequestTracker, formOf } from './request-tracker';
import { Messages } from '../messages';
import { Api } from '../api-service/api';
import { Delivery, SendOptions } from './delivery';
import { ArrivalChecks } from './arrival-checks';
import type { RouteWithoutSharedRecord } from './unshared-routes';

/** Example: `['benches/add', { name: 'Oak' }]`. */
type RequestParts = readonly [rte: string, body?: unknown, method?: SendOptions<unknown>['method']];
type RequestToSend = RequestParts | undefined | Promise<RequestParts | undefined>;
type SaveOptions<T> = Omit<
  SendOptions<T>,
  'arrivalCheck' | 'method' | 'changedValues' | 'valuesOfEarlierTries' | 'noticeAfterSave'
>;

export interface Change<Row, T> extends SaveOptions<T> {
  record: SharedRecord<Row>;
  /** The record's new values. To delete the record, pass null and an `action`. */
  newValues: Values | null;
  /** `mergedValues`: the record with the user's changes merged in. Send these, not the values on the screen. */
  request: (latestRow: Row, mergedValues: Values) => RequestToSend;
  /** For a one-time action, such as closing a ticket: the texts with which the user confirms it. */
  action?: OneTimeAction;
  /** Called instead of saving if the user keeps a colleague's values. */
  onKeepTheirs?: (theirs: Values) => unknown;
}

type Addition<T, Row> = SaveOptions<T> & {
  /** The record that the new one belongs to, such as the black spot of a report. */
  parent: ParentRecord<Row> | 'none';
  /** `latestParent`: the latest version of the record that the new one belongs to. */
  request: (latestParent: Row) => RequestToSend;
} & ({ sender: Form; arrivalCheck?: undefined } | { sender: object; arrivalCheck: ArrivalCheck });

const NO_PARENT: ParentRecord<object> = { seenVersion: () => ({}), reread: async () => ({}) };

/**
 * Saves what the user enters. Screens call `add()` for a new record, `change()` to change or delete one, and `send()`
 * for anything that colleagues don't share, such as a password. Each call takes these steps:
 *
 * 1. Read the record again. If the last save got no reply, check whether it has arrived.
 * 2. Decide what to do (`decideChange()`, `decideAddition()`), and ask the user if necessary.
 * 3. Send the request once (`Delivery`).
 *
 * Each method tells the user how it ended. It returns `{ data }` if the record is saved, and undefined if it isn't, or
 * if nobody can tell. A second tap during a save rejects with `Cancelled`, which nobody has to handle.
 *
 * See docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Records {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly delivery = inject(Delivery);
  private readonly arrivalChecks = inject(ArrivalChecks);
  private readonly messages = inject(Messages);
  private readonly savedValues = new Map<string, SavedValues>();

  send<T>(
    rte: RouteWithoutSharedRecord,
    body: unknown,
    options: SaveOptions<T>,
  ): Promise<{ data: T } | undefined> {
    return this.addToParent(NO_PARENT, { ...options, request: () => [rte, body] });
  }

  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- `parent` can be any kind of record
  add<T, Row = any>({ parent, ...options }: Addition<T, Row>): Promise<{ data: T } | undefined> {
    return this.addToParent(parent === 'none' ? (NO_PARENT as ParentRecord) : parent, options);
  }

  /** If the last save got no reply, first checks whether it has arrived. That avoids duplicates. */
  private addToParent<T, Row>(
    parent: ParentRecord<Row>,
    options: SaveOptions<T> & { request: (latestParent: Row) => RequestToSend; arrivalCheck?: ArrivalCheck },
  ): Promise<{ data: T } | undefined> {
    return this.delivery.runOnce(options.sender, async (requestTracker) => {
      // The last request, if it got no reply.
      const earlierRequest = requestTracker.unconfirmedRequest();
      const isFormUnchanged = !!earlierRequest && requestTracker.isUnchangedSince(earlierRequest);
      const arrival = !!earlierRequest && (await this.delivery.checkArrival<T>(earlierRequest, options));
      const { row } = arrival && isFormUnchanged ? {} : await this.reread(parent, requestTracker);
      // An arrival check only has `existingIds` if saving twice adds a second record.
      const { existingIds } = requestTracker.arrivalCheck() ?? {};
      const decision = await this.confirmIfNeeded(
        decideAddition(parent, row, { arrival, isFormUnchanged, addsSecondRecord: !!existingIds }),
      );
      if (decision?.kind === 'arrived')
        return this.delivery.completeSave(arrival as { data: T }, earlierRequest!, options);
      if (arrival && !decision) requestTracker.whyUnsavable.set(FIRST_IS_SAVED_TEXT);
      if (decision?.kind !== 'sent') return this.reportUnsent<T>(decision, requestTracker);
      // Note the ids of all listed records, to recognise the new one if no reply comes.
      if (arrival && existingIds) {
        // The first record has arrived, and the user adds another one.
        const idsBefore = await this.overlay.waitBeforeSending(existingIds, { requestTracker });
        // Without the ids, the first record would be taken for the new one: it has the same photos.
        if (!idsBefore) return this.reportUnsent<T>({ kind: 'unread' }, requestTracker);
        requestTracker.unconfirmedRequest.set({ ...earlierRequest!, existingIds: idsBefore });
      } else if (!earlierRequest)
        await this.overlay.waitBeforeSending(() => requestTracker.noteExistingIds(), { requestTracker });
      const [rte, body, method] = (await options.request(row!)) ?? [];
      if (rte === undefined) return undefined;
      return this.delivery.sendOnce<T>(rte, body, {
        ...options,
        method,
        changedValues: {},
        // `arrival` is undefined if nobody can tell whether the last save has arrived.
        isSurelyUnsaved: arrival !== undefined,
      });
    });
  }

  change<Row, T = unknown>(change: Change<Row, T>): Promise<{ data: T } | undefined> {
    const { sender, record } = change;
    return this.delivery.runOnce(sender, async (requestTracker) => {
      const { row, isRereadRefused } = await this.reread(record, requestTracker);
      const pendingChange = { ...this.createPendingChange(change, row, requestTracker), isRereadRefused };
      const decision = await this.confirmIfNeeded(decideChange(record, row, pendingChange));
      if (decision?.kind === 'sent') {
        // Even if the last save has arrived, the new values aren't saved yet: the form has changed since.
        const isSurelyUnsaved = ['arrived', 'missing'].includes(
          findLastSaveOutcome(record, row!, pendingChange),
        );
        const result = await this.sendChange({ ...change, isSurelyUnsaved }, row!, decision);
        if (result) this.noteSaved(requestTracker, pendingChange.seenValues, decision.changedValues);
        return result;
      }
      if (decision?.kind === 'arrived') {
        this.noteSaved(requestTracker, pendingChange.seenValues, pendingChange.earlierRequest!.changedValues);
        return this.delivery.completeSave({ data: undefined as T }, pendingChange.earlierRequest!, change);
      }
      if (decision?.kind !== 'theirs') return this.reportUnsent<T>(decision, requestTracker);
      // The user keeps the colleague's values, so nothing is left to save.
      formOf(sender)?.close();
      await change.onKeepTheirs?.(decision.values);
      return undefined;
    });
  }

  private createPendingChange<Row, T>(
    { sender, record, newValues, action }: Change<Row, T>,
    latestRow: Row | null | undefined,
    requestTracker: RequestTracker,
  ): PendingChange {
    const form = formOf(sender);
    const row = record.seenVersion() ?? latestRow;
    const earlierRequest = requestTracker.unconfirmedRequest();
    return {
      seenValues: { ...(row && record.values(row)), ...form?.seenRecord.values() },
      newValues,
      typedKeys: form?.seenRecord.changedKeys(),
      earlierRequest,
      isFormUnchanged: !!earlierRequest && requestTracker.isUnchangedSince(earlierRequest),
      savedValues: this.savedValues.get(requestTracker.draftKey()),
      action,
    };
  }

  private async sendChange<Row, T>(
    change: Change<Row, T>,
    latestRow: Row,
    { values, changedValues, valuesOfEarlierTries, noticeAfterSave, theirValues }: SendDecision,
  ) {
    const form = formOf(change.sender);
    // After "Save mine", the user has seen the colleague's version: don't ask about it again.
    if (theirValues) form?.seenRecord.markAsSeen(theirValues);
    const [rte, body, method] = (await change.request(latestRow, values)) ?? [];
    if (rte === undefined) return undefined;
    const arrivalCheck = this.arrivalChecks.forChange(change.record, latestRow);
    return this.delivery.sendOnce<T>(rte, body, {
      ...change,
      method,
      changedValues,
      valuesOfEarlierTries,
      noticeAfterSave,
      arrivalCheck,
    });
  }

  /** Remembers what the user has saved, so that it isn't mistaken for a colleague's change at the next save. */
  private noteSaved(
    requestTracker: RequestTracker,
    seenValues: Values,
    changedValues: SendDecision['changedValues'] | undefined,
  ) {
    const key = requestTracker.draftKey();
    const earlierSaves = this.savedValues.get(key);
    // All values from before the user's saves: the screen may still show any of them.
    const olderValues = [
      ...(earlierSaves ? [...earlierSaves.olderValues, earlierSaves.newValues] : []),
      pick(seenValues, Object.keys(changedValues ?? {})),
    ];
    if (key)
      this.savedValues.set(key, { newValues: { ...earlierSaves?.newValues, ...changedValues }, olderValues });
  }

  /** Reads a record again right before a save. If the server refuses, returns what is on the screen. */
  private async reread<Row>(record: ParentRecord<Row> | SharedRecord<Row>, requestTracker: RequestTracker) {
    const { seenVersion, reread } = record;
    const reader = this.api.createFreshReader();
    const row = await this.overlay.waitBeforeSending(
      () => reread(reader, requestTracker.unconfirmedRequest()),
      {
        requestTracker,
      },
    );
    const { isRefused } = reader;
    return { row: row === undefined && isRefused ? seenVersion() : row, isRereadRefused: isRefused };
  }

  /** Asks the user if necessary. Returns the decision after their answer; undefined if they cancel. */
  private async confirmIfNeeded(
    decision?: Decision,
  ): Promise<Exclude<Decision, { kind: 'asked' }> | undefined> {
    if (decision?.kind !== 'asked') return decision;
    const answer = await this.messages.confirm(...decision.question);
    return answer === undefined ? undefined : this.confirmIfNeeded(answer ? decision.yes : decision.no);
  }

  /** Tells the user why nothing was sent. Deleting a record that is already gone counts as a success. */
  private reportUnsent<T>(
    decision: Exclude<Decision, { kind: 'sent' }> | undefined,
    requestTracker: RequestTracker,
  ): { data: T } | undefined {
    if (decision?.kind === 'unread') {
      const text = failedRereadText(requestTracker.unconfirmedRequest(), requestTracker.hasInput());
      this.messages.toast(text, 5000, { outcome: 'failure' });
    }
    if (!decision || !('reason' in decision)) return undefined;
    const { kind, reason, isAlreadyDeleted } = decision;
    // The form is empty, so there is nothing to save again.
    const hasNothingToSend = kind === 'unclear' && !requestTracker.hasInput();
    if (hasNothingToSend) requestTracker.forgetRequest();
    if (kind === 'over' || hasNothingToSend) requestTracker.whyUnsavable.set(reason);
    this.messages.toast(reason, 5000, { outcome: 'failure' });
    return isAlreadyDeleted ? { data: undefined as T } : undefined;
  }
}
