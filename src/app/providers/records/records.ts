import { Injectable, inject } from '@angular/core';
import { Cover } from '../cover';
import { Values, part } from './changes';
import { FIRST_IS_SAVED, Saved, Sending, Step, Verdict, Wish, fateOf, judge, judgeNew } from './judge';
import { Finder, unreadText } from './sent';
import type { Shared, Under } from './shared';
import { Form, Unconfirmed, formOf } from './unconfirmed';
import { Messages } from '../messages';
import { Ask } from '../api-service/ask';
import { Delivery, SendOptions } from './delivery';
import { LostReplies } from './lost-replies';
import type { Other } from './others';

/** Example: `['benches/add', { name: 'Oak' }]`. */
type RequestParts = readonly [rte: string, body?: unknown, method?: SendOptions<unknown>['method']];
type Request = RequestParts | undefined | Promise<RequestParts | undefined>;
type Options<T> = Omit<SendOptions<T>, 'finder' | 'method' | 'to' | 'left' | 'besides'>;

export interface Change<Row, T> extends Options<T> {
  of: Shared<Row>;
  /** The record's new values. To delete the record, pass null and a `step`. */
  to: Values | null;
  /** `agreed`: the record with the user's changes merged in. Send these values, not those on the screen. */
  request: (now: Row, agreed: Values) => Request;
  /** For a one-time action, such as closing a ticket: the texts with which the user confirms it. */
  step?: Step;
  /** Called instead of saving if the user keeps a colleague's values. */
  leave?: (theirs: Values) => unknown;
}

type Addition<T, Row> = Options<T> & {
  /** The record that the new one belongs to, such as the black spot of a report. */
  under: Under<Row> | 'nothing';
  /** `now`: the latest version of the record that the new one belongs to. */
  request: (now: Row) => Request;
} & ({ from: Form; finder?: undefined } | { from: object; finder: Finder });

const NOTHING: Under<object> = { seen: () => ({}), read: async () => ({}) };

/**
 * Saves what the user enters. Screens call `add()` for a new record, `change()` to change or delete one, and `send()`
 * for anything that colleagues don't share, such as a password. Each call takes these steps:
 *
 * 1. Read the record again. If the last save got no reply, check whether it has arrived.
 * 2. Decide what to do (`judge()`, `judgeNew()`), and ask the user if necessary.
 * 3. Send the request once (`Delivery`).
 *
 * Each method tells the user how it ended. It returns `{ data }` if the record is saved, and undefined if it isn't, or
 * if nobody can tell. A second tap during a save rejects with `Stopped`, which nobody has to handle.
 *
 * See docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Records {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly delivery = inject(Delivery);
  private readonly lost = inject(LostReplies);
  private readonly messages = inject(Messages);
  private readonly saved = new Map<string, Saved>();

  send<T>(rte: Other, body: unknown, options: Options<T>): Promise<{ data: T } | undefined> {
    return this.addTo(NOTHING, { ...options, request: () => [rte, body] });
  }

  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- `under` can be any kind of record
  add<T, Row = any>({ under, ...options }: Addition<T, Row>): Promise<{ data: T } | undefined> {
    return this.addTo(under === 'nothing' ? (NOTHING as Under) : under, options);
  }

  /** If the last save got no reply, first checks whether it has arrived. That avoids duplicates. */
  private addTo<T, Row>(
    under: Under<Row>,
    options: Options<T> & { request: (now: Row) => Request; finder?: Finder },
  ): Promise<{ data: T } | undefined> {
    return this.delivery.once(options.from, async (unconfirmed) => {
      // The last request, if it got no reply.
      const earlier = unconfirmed.doubt();
      const isAsSent = !!earlier && unconfirmed.isAsSent(earlier);
      const found = !!earlier && (await this.delivery.find<T>(earlier, options));
      const { row } = found && isAsSent ? {} : await this.look(under, unconfirmed);
      // A finder only has `idsThere` if saving twice adds a second record.
      const { idsThere } = unconfirmed.finder() ?? {};
      const verdict = await this.decided(judgeNew(under, row, { found, isAsSent, another: !!idsThere }));
      if (verdict?.is === 'arrived') return this.delivery.succeed(found as { data: T }, earlier!, options);
      if (found && !verdict) unconfirmed.whyNot.set(FIRST_IS_SAVED);
      if (verdict?.is !== 'sent') return this.tell<T>(verdict, unconfirmed);
      // Note the ids of all listed records, to recognise the new one if no reply comes.
      if (found && idsThere) {
        // The first record has arrived, and the user adds another one.
        const before = await this.cover.beforeSending(idsThere, { unconfirmed });
        unconfirmed.doubt.set({ ...earlier!, before });
      } else if (!earlier) await this.cover.beforeSending(() => unconfirmed.noteIdsThere(), { unconfirmed });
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
      const { row, isRefused } = await this.look(of, unconfirmed);
      const wish = { ...this.wishOf(change, row, unconfirmed), isRefused };
      const verdict = await this.decided(judge(of, row, wish));
      if (verdict?.is === 'sent') {
        // Even if the last save has arrived, the new values aren't saved yet: the form has changed since.
        const isStillToDo = ['arrived', 'missing'].includes(fateOf(of, row!, wish));
        const arrived = await this.sendChange({ ...change, isStillToDo }, row!, verdict);
        if (arrived) this.noteSaved(unconfirmed, wish.seen, verdict.to);
        return arrived;
      }
      if (verdict?.is === 'arrived') {
        this.noteSaved(unconfirmed, wish.seen, wish.earlier!.to);
        return this.delivery.succeed({ data: undefined as T }, wish.earlier!, change);
      }
      if (verdict?.is !== 'theirs') return this.tell<T>(verdict, unconfirmed);
      // The user keeps the colleague's values, so nothing is left to save.
      formOf(from)?.close();
      await change.leave?.(verdict.values);
      return undefined;
    });
  }

  private wishOf<Row, T>(
    { from, of, to, step }: Change<Row, T>,
    now: Row | null | undefined,
    unconfirmed: Unconfirmed,
  ): Wish {
    const form = formOf(from);
    const row = of.seen() ?? now;
    const earlier = unconfirmed.doubt();
    return {
      seen: { ...(row && of.values(row)), ...form?.seen.record() },
      to,
      typed: form?.seen.changed(),
      earlier,
      isAsSent: !!earlier && unconfirmed.isAsSent(earlier),
      saved: this.saved.get(unconfirmed.shelfKey()),
      step,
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
    const finder = this.lost.forChange(change.of, row);
    return this.delivery.sendOnce<T>(rte, body, { ...change, method, to, left, besides, finder });
  }

  /** Remembers what the user has saved, so that it isn't mistaken for a colleague's change at the next save. */
  private noteSaved(unconfirmed: Unconfirmed, seen: Values, to: Sending['to'] | undefined) {
    const key = unconfirmed.shelfKey();
    const last = this.saved.get(key);
    // All values from before the user's saves: the screen may still show any of them.
    const before = [...(last ? [...last.before, last.to] : []), part(seen, Object.keys(to ?? {}))];
    if (key) this.saved.set(key, { to: { ...last?.to, ...to }, before });
  }

  /** Reads a record again right before a save. If the server refuses, returns what is on the screen. */
  private async look<Row>(of: Under<Row> | Shared<Row>, unconfirmed: Unconfirmed) {
    const { seen, read } = of;
    const look = this.ask.look();
    const row = await this.cover.beforeSending(() => read(look, unconfirmed.doubt()), { unconfirmed });
    const { isRefused } = look;
    return { row: row === undefined && isRefused ? seen() : row, isRefused };
  }

  /** Asks the user if necessary. Returns the verdict after their answer; undefined if they cancel. */
  private async decided(verdict?: Verdict): Promise<Exclude<Verdict, { is: 'asked' }> | undefined> {
    if (verdict?.is !== 'asked') return verdict;
    const answer = await this.messages.confirm(...verdict.question);
    return answer === undefined ? undefined : this.decided(answer ? verdict.yes : verdict.no);
  }

  /** Tells the user why nothing was sent. Deleting a record that is already gone counts as a success. */
  private tell<T>(
    verdict: Exclude<Verdict, { is: 'sent' }> | undefined,
    unconfirmed: Unconfirmed,
  ): { data: T } | undefined {
    if (verdict?.is === 'unread') {
      const text = unreadText(unconfirmed.doubt(), unconfirmed.isBegun());
      this.messages.toast(text, 5000, { outcome: 'failure' });
    }
    if (!verdict || !('why' in verdict)) return undefined;
    const { is, why, isDone } = verdict;
    // The form is empty, so there is nothing to save again.
    const isSettled = is === 'unclear' && !unconfirmed.isBegun();
    if (isSettled) unconfirmed.forget();
    if (is === 'over' || isSettled) unconfirmed.whyNot.set(why);
    this.messages.toast(why, 5000, { outcome: 'failure' });
    return isDone ? { data: undefined as T } : undefined;
  }
}
