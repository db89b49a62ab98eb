import { Injectable, inject } from '@angular/core';
import { LoadingOverlay } from '../loading-overlay';
import { Values, pick } from './changes';
import {
  Decision,
  FIRST_IS_SAVED,
  OneTimeAction,
  PendingChange,
  SavedValues,
  SendDecision,
  decideAddition,
  decideChange,
  lastSaveOutcome,
} from './decide';
import { ArrivalCheck, unreadText } from './sent-request';
import type { ParentRecord, SharedRecord } from './shared-record';
import { Form, Unconfirmed, formOf } from './unconfirmed';
import { Messages } from '../messages';
import { Api } from '../api-service/api';
import { Delivery, SendOptions } from './delivery';
import { ArrivalChecks } from './arrival-checks';
import type { UnsharedRoute } from './unshared-routes';

/** Example: `['benches/add', { name: 'Oak' }]`. */
type RequestParts = readonly [rte: string, body?: unknown, method?: SendOptions<unknown>['method']];
type PendingRequest = RequestParts | undefined | Promise<RequestParts | undefined>;
type Options<T> = Omit<
  SendOptions<T>,
  'arrivalCheck' | 'method' | 'changedValues' | 'valuesOfEarlierTries' | 'noticeAfterSave'
>;

export interface Change<Row, T> extends Options<T> {
  record: SharedRecord<Row>;
  /** The record's new values. To delete the record, pass null and an `action`. */
  newValues: Values | null;
  /** `agreed`: the record with the user's changes merged in. Send these values, not those on the screen. */
  request: (now: Row, agreed: Values) => PendingRequest;
  /** For a one-time action, such as closing a ticket: the texts with which the user confirms it. */
  action?: OneTimeAction;
  /** Called instead of saving if the user keeps a colleague's values. */
  onKeepTheirs?: (theirs: Values) => unknown;
}

type Addition<T, Row> = Options<T> & {
  /** The record that the new one belongs to, such as the black spot of a report. */
  parent: ParentRecord<Row> | 'none';
  /** `now`: the latest version of the record that the new one belongs to. */
  request: (now: Row) => PendingRequest;
} & ({ sender: Form; arrivalCheck?: undefined } | { sender: object; arrivalCheck: ArrivalCheck });

const NO_PARENT: ParentRecord<object> = { seenVersion: () => ({}), read: async () => ({}) };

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
  private readonly saved = new Map<string, SavedValues>();

  send<T>(rte: UnsharedRoute, body: unknown, options: Options<T>): Promise<{ data: T } | undefined> {
    return this.addTo(NO_PARENT, { ...options, request: () => [rte, body] });
  }

  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- `parent` can be any kind of record
  add<T, Row = any>({ parent, ...options }: Addition<T, Row>): Promise<{ data: T } | undefined> {
    return this.addTo(parent === 'none' ? (NO_PARENT as ParentRecord) : parent, options);
  }

  /** If the last save got no reply, first checks whether it has arrived. That avoids duplicates. */
  private addTo<T, Row>(
    parent: ParentRecord<Row>,
    options: Options<T> & { request: (now: Row) => PendingRequest; arrivalCheck?: ArrivalCheck },
  ): Promise<{ data: T } | undefined> {
    return this.delivery.once(options.sender, async (unconfirmed) => {
      // The last request, if it got no reply.
      const earlier = unconfirmed.request();
      const isAsSent = !!earlier && unconfirmed.isAsSent(earlier);
      const found = !!earlier && (await this.delivery.checkArrival<T>(earlier, options));
      const { row } = found && isAsSent ? {} : await this.reread(parent, unconfirmed);
      // An arrival check only has `existingIds` if saving twice adds a second record.
      const { existingIds } = unconfirmed.arrivalCheck() ?? {};
      const decision = await this.decided(
        decideAddition(parent, row, { found, isAsSent, another: !!existingIds }),
      );
      if (decision?.is === 'arrived') return this.delivery.succeed(found as { data: T }, earlier!, options);
      if (found && !decision) unconfirmed.whyNot.set(FIRST_IS_SAVED);
      if (decision?.is !== 'sent') return this.tell<T>(decision, unconfirmed);
      // Note the ids of all listed records, to recognise the new one if no reply comes.
      if (found && existingIds) {
        // The first record has arrived, and the user adds another one.
        const before = await this.overlay.beforeSending(existingIds, { unconfirmed });
        // Without the ids, the first record would be taken for the new one: it has the same photos.
        if (!before) return this.tell<T>({ is: 'unread' }, unconfirmed);
        unconfirmed.request.set({ ...earlier!, existingIds: before });
      } else if (!earlier)
        await this.overlay.beforeSending(() => unconfirmed.noteExistingIds(), { unconfirmed });
      const [rte, body, method] = (await options.request(row!)) ?? [];
      if (rte === undefined) return undefined;
      return this.delivery.sendOnce<T>(rte, body, {
        ...options,
        method,
        changedValues: {},
        // `found` is undefined if nobody can tell whether the last save has arrived.
        isSurelyUnsaved: found !== undefined,
      });
    });
  }

  change<Row, T = unknown>(change: Change<Row, T>): Promise<{ data: T } | undefined> {
    const { sender, record } = change;
    return this.delivery.once(sender, async (unconfirmed) => {
      const { row, isRefused } = await this.reread(record, unconfirmed);
      const pending = { ...this.pendingChange(change, row, unconfirmed), isRefused };
      const decision = await this.decided(decideChange(record, row, pending));
      if (decision?.is === 'sent') {
        // Even if the last save has arrived, the new values aren't saved yet: the form has changed since.
        const isStillToDo = ['arrived', 'missing'].includes(lastSaveOutcome(record, row!, pending));
        const arrived = await this.sendChange({ ...change, isSurelyUnsaved: isStillToDo }, row!, decision);
        if (arrived) this.noteSaved(unconfirmed, pending.seenValues, decision.changedValues);
        return arrived;
      }
      if (decision?.is === 'arrived') {
        this.noteSaved(unconfirmed, pending.seenValues, pending.earlierRequest!.changedValues);
        return this.delivery.succeed({ data: undefined as T }, pending.earlierRequest!, change);
      }
      if (decision?.is !== 'theirs') return this.tell<T>(decision, unconfirmed);
      // The user keeps the colleague's values, so nothing is left to save.
      formOf(sender)?.close();
      await change.onKeepTheirs?.(decision.values);
      return undefined;
    });
  }

  private pendingChange<Row, T>(
    { sender, record, newValues, action }: Change<Row, T>,
    now: Row | null | undefined,
    unconfirmed: Unconfirmed,
  ): PendingChange {
    const form = formOf(sender);
    const row = record.seenVersion() ?? now;
    const earlier = unconfirmed.request();
    return {
      seenValues: { ...(row && record.values(row)), ...form?.seen.record() },
      newValues,
      typedKeys: form?.seen.changed(),
      earlierRequest: earlier,
      isUnchangedSince: !!earlier && unconfirmed.isAsSent(earlier),
      saved: this.saved.get(unconfirmed.draftKey()),
      action,
    };
  }

  private async sendChange<Row, T>(
    change: Change<Row, T>,
    row: Row,
    { values, changedValues, valuesOfEarlierTries, noticeAfterSave, theirValues }: SendDecision,
  ) {
    const form = formOf(change.sender);
    // After "Save mine", the user has seen the colleague's version: don't ask about it again.
    if (theirValues) form?.seen.take(theirValues);
    const [rte, body, method] = (await change.request(row, values)) ?? [];
    if (rte === undefined) return undefined;
    const arrivalCheck = this.arrivalChecks.forChange(change.record, row);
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
  private noteSaved(unconfirmed: Unconfirmed, seen: Values, to: SendDecision['changedValues'] | undefined) {
    const key = unconfirmed.draftKey();
    const last = this.saved.get(key);
    // All values from before the user's saves: the screen may still show any of them.
    const before = [
      ...(last ? [...last.olderValues, last.newValues] : []),
      pick(seen, Object.keys(to ?? {})),
    ];
    if (key) this.saved.set(key, { newValues: { ...last?.newValues, ...to }, olderValues: before });
  }

  /** Reads a record again right before a save. If the server refuses, returns what is on the screen. */
  private async reread<Row>(of: ParentRecord<Row> | SharedRecord<Row>, unconfirmed: Unconfirmed) {
    const { seenVersion, read } = of;
    const reader = this.api.freshReader();
    const row = await this.overlay.beforeSending(() => read(reader, unconfirmed.request()), { unconfirmed });
    const { isRefused } = reader;
    return { row: row === undefined && isRefused ? seenVersion() : row, isRefused };
  }

  /** Asks the user if necessary. Returns the decision after their answer; undefined if they cancel. */
  private async decided(decision?: Decision): Promise<Exclude<Decision, { is: 'asked' }> | undefined> {
    if (decision?.is !== 'asked') return decision;
    const answer = await this.messages.confirm(...decision.question);
    return answer === undefined ? undefined : this.decided(answer ? decision.yes : decision.no);
  }

  /** Tells the user why nothing was sent. Deleting a record that is already gone counts as a success. */
  private tell<T>(
    decision: Exclude<Decision, { is: 'sent' }> | undefined,
    unconfirmed: Unconfirmed,
  ): { data: T } | undefined {
    if (decision?.is === 'unread') {
      const text = unreadText(unconfirmed.request(), unconfirmed.isBegun());
      this.messages.toast(text, 5000, { outcome: 'failure' });
    }
    if (!decision || !('why' in decision)) return undefined;
    const { is, why, isDone } = decision;
    // The form is empty, so there is nothing to save again.
    const hasNothingToSend = is === 'unclear' && !unconfirmed.isBegun();
    if (hasNothingToSend) unconfirmed.forget();
    if (is === 'over' || hasNothingToSend) unconfirmed.whyNot.set(why);
    this.messages.toast(why, 5000, { outcome: 'failure' });
    return isDone ? { data: undefined as T } : undefined;
  }
}
