import { Injectable, inject } from '@angular/core';
import { LoadingOverlay } from '../loading-overlay';
import { Values, pick } from './changes';
import {
  Decision,
  FIRST_IS_SAVED,
  OneTimeAction,
  PendingChange,
  Saved,
  Sending,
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
type Request = RequestParts | undefined | Promise<RequestParts | undefined>;
type Options<T> = Omit<SendOptions<T>, 'arrivalCheck' | 'method' | 'to' | 'left' | 'besides'>;

export interface Change<Row, T> extends Options<T> {
  of: SharedRecord<Row>;
  /** The record's new values. To delete the record, pass null and an `action`. */
  to: Values | null;
  /** `agreed`: the record with the user's changes merged in. Send these values, not those on the screen. */
  request: (now: Row, agreed: Values) => Request;
  /** For a one-time action, such as closing a ticket: the texts with which the user confirms it. */
  action?: OneTimeAction;
  /** Called instead of saving if the user keeps a colleague's values. */
  leave?: (theirs: Values) => unknown;
}

type Addition<T, Row> = Options<T> & {
  /** The record that the new one belongs to, such as the black spot of a report. */
  parent: ParentRecord<Row> | 'none';
  /** `now`: the latest version of the record that the new one belongs to. */
  request: (now: Row) => Request;
} & ({ from: Form; arrivalCheck?: undefined } | { from: object; arrivalCheck: ArrivalCheck });

const NO_PARENT: ParentRecord<object> = { seen: () => ({}), read: async () => ({}) };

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
  private readonly saved = new Map<string, Saved>();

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
    options: Options<T> & { request: (now: Row) => Request; arrivalCheck?: ArrivalCheck },
  ): Promise<{ data: T } | undefined> {
    return this.delivery.once(options.from, async (unconfirmed) => {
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
        unconfirmed.request.set({ ...earlier!, before });
      } else if (!earlier)
        await this.overlay.beforeSending(() => unconfirmed.noteExistingIds(), { unconfirmed });
      const [rte, body, method] = (await options.request(row!)) ?? [];
      if (rte === undefined) return undefined;
      return this.delivery.sendOnce<T>(rte, body, {
        ...options,
        method,
        to: {},
        // `found` is undefined if nobody can tell whether the last save has arrived.
        isStillToDo: found !== undefined,
      });
    });
  }

  change<Row, T = unknown>(change: Change<Row, T>): Promise<{ data: T } | undefined> {
    const { from, of } = change;
    return this.delivery.once(from, async (unconfirmed) => {
      const { row, isRefused } = await this.reread(of, unconfirmed);
      const pending = { ...this.pendingChange(change, row, unconfirmed), isRefused };
      const decision = await this.decided(decideChange(of, row, pending));
      if (decision?.is === 'sent') {
        // Even if the last save has arrived, the new values aren't saved yet: the form has changed since.
        const isStillToDo = ['arrived', 'missing'].includes(lastSaveOutcome(of, row!, pending));
        const arrived = await this.sendChange({ ...change, isStillToDo }, row!, decision);
        if (arrived) this.noteSaved(unconfirmed, pending.seen, decision.to);
        return arrived;
      }
      if (decision?.is === 'arrived') {
        this.noteSaved(unconfirmed, pending.seen, pending.earlier!.to);
        return this.delivery.succeed({ data: undefined as T }, pending.earlier!, change);
      }
      if (decision?.is !== 'theirs') return this.tell<T>(decision, unconfirmed);
      // The user keeps the colleague's values, so nothing is left to save.
      formOf(from)?.close();
      await change.leave?.(decision.values);
      return undefined;
    });
  }

  private pendingChange<Row, T>(
    { from, of, to, action }: Change<Row, T>,
    now: Row | null | undefined,
    unconfirmed: Unconfirmed,
  ): PendingChange {
    const form = formOf(from);
    const row = of.seen() ?? now;
    const earlier = unconfirmed.request();
    return {
      seen: { ...(row && of.values(row)), ...form?.seen.record() },
      to,
      typed: form?.seen.changed(),
      earlier,
      isAsSent: !!earlier && unconfirmed.isAsSent(earlier),
      saved: this.saved.get(unconfirmed.draftKey()),
      action,
    };
  }

  private async sendChange<Row, T>(
    change: Change<Row, T>,
    row: Row,
    { values, to, left, besides, read }: Sending,
  ) {
    const form = formOf(change.from);
    // After "Save mine", the user has seen the colleague's version: don't ask about it again.
    if (read) form?.seen.take(read);
    const [rte, body, method] = (await change.request(row, values)) ?? [];
    if (rte === undefined) return undefined;
    const arrivalCheck = this.arrivalChecks.forChange(change.of, row);
    return this.delivery.sendOnce<T>(rte, body, { ...change, method, to, left, besides, arrivalCheck });
  }

  /** Remembers what the user has saved, so that it isn't mistaken for a colleague's change at the next save. */
  private noteSaved(unconfirmed: Unconfirmed, seen: Values, to: Sending['to'] | undefined) {
    const key = unconfirmed.draftKey();
    const last = this.saved.get(key);
    // All values from before the user's saves: the screen may still show any of them.
    const before = [...(last ? [...last.before, last.to] : []), pick(seen, Object.keys(to ?? {}))];
    if (key) this.saved.set(key, { to: { ...last?.to, ...to }, before });
  }

  /** Reads a record again right before a save. If the server refuses, returns what is on the screen. */
  private async reread<Row>(of: ParentRecord<Row> | SharedRecord<Row>, unconfirmed: Unconfirmed) {
    const { seen, read } = of;
    const reader = this.api.freshReader();
    const row = await this.overlay.beforeSending(() => read(reader, unconfirmed.request()), { unconfirmed });
    const { isRefused } = reader;
    return { row: row === undefined && isRefused ? seen() : row, isRefused };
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
