import { Injectable, inject } from '@angular/core';
import { Cover } from '../cover';
import { Values, part } from './changes';
import { FIRST_IS_SAVED, Saved, Sending, Step, Verdict, Wish, fateOf, judge, judgeNew } from './judge';
import { Finder, unreadText } from './sent';
import type { Shared, Under } from './shared';
import { Form, Unconfirmed, formOf } from './unconfirmed';
import { Messages } from '../messages';
import { Ask } from '../api-service/ask';
import type { Answers } from '../api-service/look';
import { textOf } from '../same';
import { Delivery, SendOptions } from './delivery';
import { LostReplies } from './lost-replies';
import type { Other } from './others';

/** The route of a request, and its body and method if it needs them: `['benches/add', { name: 'Oak' }]`. */
type RequestParts = readonly [rte: string, body?: unknown, method?: SendOptions<unknown>['method']];
/** The request to send. Undefined sends nothing, for example because the user has cancelled. */
type Request = RequestParts | undefined | Promise<RequestParts | undefined>;
type Options<T> = Omit<SendOptions<T>, 'finder' | 'method' | 'to' | 'left' | 'besides'>;

export interface Change<Row, T> extends Options<T> {
  /** The record to change: how to re-read it, and how to compare and describe its values. */
  of: Shared<Row>;
  /**
   * The new values; unchanged ones can be included. Null deletes the record: then pass a `step` as well, which has the
   * texts for the question whether to delete it.
   */
  to: Values | null;
  /**
   * Returns the request. `now`: the record as re-read; `agreed`: its values with the user's changes merged in. Send
   * these, not the values on the screen, which may be out of date.
   */
  request: (now: Row, agreed: Values) => Request;
  /** For a one-time action, such as closing a ticket: the texts with which the user is asked to confirm it. */
  step?: Step;
  /**
   * If the user keeps a colleague's values ("Keep theirs"), there may be nothing left to send. Then this is called, for
   * example to go back to the previous screen. `theirs`: the record's values, with the colleague's changes.
   */
  leave?: (theirs: Values) => unknown;
}

/**
 * The options of `add()`. If no form sends the record, pass a `finder`: after a lost reply, it checks whether the
 * record was saved.
 */
type Addition<T, Row> = Options<T> & {
  /**
   * The existing record that the new one belongs to, such as the black spot that was inspected; 'nothing' if there is
   * none.
   */
  under: Under<Row> | 'nothing';
  /** Returns the request. `now`: the existing record that the new one belongs to, as just read from the server. */
  request: (now: Row) => Request;
} & ({ from: Form; finder?: undefined } | { from: object; finder: Finder });

/** Used as `under` if the new record belongs to no other record: there is nothing to re-read before adding it. */
const NOTHING: Under<object> = { seen: () => ({}), read: async () => ({}) };

/**
 * Saves what the user enters. Screens call `add()` for a new record, `change()` to change or delete one, and `send()`
 * for anything that colleagues don't share, such as a password. Each call takes these steps:
 *
 * 1. Re-read the record, because a colleague may have changed it, and check whether an earlier attempt has arrived.
 * 2. Let `judge()` or `judgeNew()` decide whether to send it, and ask the user if necessary.
 * 3. Send the request once, with `Delivery`.
 *
 * Each method returns `{ data }` if the record is saved, and undefined if it isn't, or if nobody can tell. Callers
 * needn't tell the user: that is done here. A second tap during a save rejects with `Stopped`, which nobody has to
 * handle.
 *
 * `unconfirmed` is what the form remembers about its requests without a reply: see `Unconfirmed`, and docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Records {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly delivery = inject(Delivery);
  private readonly lost = inject(LostReplies);
  private readonly messages = inject(Messages);
  /** What the user has saved with each form since the app was started, by the form's storage key. */
  private readonly saved = new Map<string, Saved>();
  /**
   * Before each save, the app reads the form's record from the server again. If the server refuses that, the app uses
   * these `answers` from the last time. `shown`: what the screen showed then. The key is the form's storage key.
   */
  private readonly lastLooks = new Map<string, { shown: string; answers: Answers }>();

  /** Sends something that isn't a shared record, such as a password. */
  send<T>(rte: Other, body: unknown, options: Options<T>): Promise<{ data: T } | undefined> {
    return this.addTo(NOTHING, { ...options, request: () => [rte, body] });
  }

  /** Adds a record. Returns undefined if it wasn't added, or if nobody can tell; the user has been told. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- `under` can be any kind of record
  add<T, Row = any>({ under, ...options }: Addition<T, Row>): Promise<{ data: T } | undefined> {
    return this.addTo(under === 'nothing' ? (NOTHING as Under) : under, options);
  }

  /** Adds a record. If an earlier save got no reply, first checks whether it has arrived, to avoid a duplicate. */
  private addTo<T, Row>(
    under: Under<Row>,
    options: Options<T> & { request: (now: Row) => Request; finder?: Finder },
  ): Promise<{ data: T } | undefined> {
    return this.delivery.once(options.from, async (unconfirmed) => {
      const earlier = unconfirmed.doubt();
      const isAsSent = !!earlier && unconfirmed.isAsSent(earlier);
      // Whether an earlier save without a reply has arrived. False if there was none, undefined if nobody can tell.
      const found = !!earlier && (await this.delivery.find<T>(earlier, options));
      const { row } = found && isAsSent ? {} : await this.look(under, unconfirmed);
      // If `idsThere` is set, saving a corrected form adds a second record. So `judgeNew()` asks the user first.
      const { idsThere } = unconfirmed.finder() ?? {};
      const verdict = await this.decided(judgeNew(under, row, { found, isAsSent, another: !!idsThere }));
      // The earlier attempt has arrived, and the form hasn't changed since. So the record is saved already.
      if (verdict?.is === 'arrived') return this.delivery.succeed(found as { data: T }, earlier!, options);
      // The user doesn't want a second record. When they leave the form, they read that their first version is saved.
      if (found && !verdict) unconfirmed.whyNot.set(FIRST_IS_SAVED);
      // Nothing is sent: it isn't possible now, or the user has cancelled.
      if (verdict?.is !== 'sent') return this.tell<T>(verdict, unconfirmed);
      // Note the ids in the list before sending. If no reply comes, only a row with another id can be the new record.
      if (found && idsThere) {
        const before = await this.cover.beforeSending(idsThere, { unconfirmed });
        unconfirmed.doubt.set({ ...earlier!, before, another: true });
      } else if (!earlier) await this.cover.beforeSending(() => unconfirmed.noteIdsThere(), { unconfirmed });
      const [rte, body, method] = (await options.request(row!)) ?? [];
      if (rte === undefined) return undefined;
      const arrived = await this.delivery.sendOnce<T>(rte, body, {
        ...options,
        method,
        to: {},
        // If nobody knows whether an earlier attempt has arrived, a refusal is reported as "may be done already".
        isStillToDo: found !== undefined,
      });
      if (arrived) this.lastLooks.delete(unconfirmed.shelfKey());
      return arrived;
    });
  }

  /** Changes or deletes a record. Returns undefined if that failed, or if nobody can tell; the user has been told. */
  change<Row, T = unknown>(change: Change<Row, T>): Promise<{ data: T } | undefined> {
    const { from, of } = change;
    return this.delivery.once(from, async (unconfirmed) => {
      const { row, isRefused } = await this.look(of, unconfirmed);
      const wish = { ...this.wishOf(change, row, unconfirmed), isRefused };
      const verdict = await this.decided(judge(of, row, wish));
      if (verdict?.is === 'sent') {
        unconfirmed.theirs = verdict.theirs;
        // Whether these values are certainly not saved yet. If they might be, the user is told so after a refusal.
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
      // The user keeps the colleague's values and has no other changes: there is nothing left to save.
      formOf(from)?.close();
      await change.leave?.(verdict.values);
      return undefined;
    });
  }

  /**
   * Collects what `judge()` needs to know: what the user wants to change, and the record as they saw it. If the screen
   * hasn't loaded the record yet, the one that was just re-read (`now`) is used instead.
   */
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
      theirs: unconfirmed.theirs,
      whyNot: unconfirmed.whyNot(),
      step,
    };
  }

  private async sendChange<Row, T>(
    change: Change<Row, T>,
    row: Row,
    { values, to, left, besides, read }: Sending,
  ) {
    const form = formOf(change.from);
    if (read) form?.seen.take(read);
    const [rte, body, method] = (await change.request(row, values)) ?? [];
    if (rte === undefined) return undefined;
    const finder = this.lost.forChange(change.of, row);
    return this.delivery.sendOnce<T>(rte, body, { ...change, method, to, left, besides, finder });
  }

  /**
   * Remembers what the user has saved, such as a price of 7, and what they saw before, such as 5. If the screen still
   * shows the 5 at the next save, the 7 isn't mistaken for a colleague's change.
   *
   * `to`: the user's own changes, without the colleague's values that were sent with them.
   */
  private noteSaved(unconfirmed: Unconfirmed, seen: Values, to: Sending['to'] | undefined) {
    const key = unconfirmed.shelfKey();
    this.lastLooks.delete(key);
    const last = this.saved.get(key);
    const before = [...(last ? [...last.before, last.to] : []), part(seen, Object.keys(to ?? {}))];
    if (key) this.saved.set(key, { to: { ...last?.to, ...to }, before });
  }

  /**
   * Re-reads a record right before a save, to find out what colleagues have changed. If the server refuses, returns the
   * latest version that the app knows: from the last re-read, or else from the screen.
   */
  private async look<Row>(of: Under<Row> | Shared<Row>, unconfirmed: Unconfirmed) {
    const { seen, read } = of;
    const look = this.ask.look(this.answersFor(of, unconfirmed));
    const row = await this.cover.beforeSending(() => read(look, unconfirmed.doubt()), { unconfirmed });
    const { isRefused } = look;
    return { row: row === undefined && isRefused ? seen() : row, isRefused };
  }

  /**
   * Returns the data that was read before the last attempt to save, in case the server refuses to send it again. If it
   * is out of date, returns an empty map. `Look` adds the new data there.
   */
  private answersFor<Row>(of: Under<Row> | Shared<Row>, unconfirmed: Unconfirmed): Answers {
    const key = unconfirmed.shelfKey();
    const row = of.seen();
    const shown = textOf('values' in of && row ? of.values(row) : row);
    const last = this.lastLooks.get(key);
    if (last?.shown === shown) return last.answers;
    const answers: Answers = new Map();
    if (key) this.lastLooks.set(key, { shown, answers });
    return answers;
  }

  /**
   * Asks the user the questions in a verdict, one after the other, and returns the verdict that their answers lead to.
   * Returns undefined if they cancel.
   */
  private async decided(verdict?: Verdict): Promise<Exclude<Verdict, { is: 'asked' }> | undefined> {
    if (verdict?.is !== 'asked') return verdict;
    const answer = await this.messages.confirm(...verdict.question);
    return answer === undefined ? undefined : this.decided(answer ? verdict.yes : verdict.no);
  }

  /**
   * Tells the user why nothing was sent. Without a `verdict` there is no message, because the user has cancelled.
   * Returns a success if the user wanted to delete a record that is already gone.
   */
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
    // With an empty form, the user loses nothing if the app stops checking whether the earlier attempt has arrived.
    const isSettled = is === 'unclear' && !unconfirmed.isBegun();
    if (isSettled) unconfirmed.forget();
    if (is === 'over' || isSettled) unconfirmed.whyNot.set(why);
    this.messages.toast(why, 5000, { outcome: 'failure' });
    return isDone ? { data: undefined as T } : undefined;
  }
}
