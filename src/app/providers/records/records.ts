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

/** What goes out, as soon as it is known what that is; undefined when the user doesn't want to go on. */
type Called = readonly [rte: string, body?: unknown, method?: SendOptions<unknown>['method']];
type Request = Called | undefined | Promise<Called | undefined>;
type Options<T> = Omit<SendOptions<T>, 'finder' | 'method' | 'to' | 'left' | 'besides'>;

export interface Change<Row, T> extends Options<T> {
  of: Shared<Row>;
  /** What it makes of the record's values, or all of them as the form has them; null takes the record away. */
  to: Values | null;
  /** `now`: the record as it is; `agreed`: its values with the user's changes. */
  request: (now: Row, agreed: Values) => Request;
  step?: Step;
  /** Is told of what a colleague has made of it, once the form is closed since nothing of the user's own is left. */
  leave?: (theirs: Values) => unknown;
}

type Addition<T, Row> = Options<T> & {
  under: Under<Row> | 'nothing';
  /** `now`: what it is added to, as that is. */
  request: (now: Row) => Request;
} /** How it is found after a lost reply: a form knows that itself. */ & (
    { from: Form; finder?: undefined } | { from: object; finder: Finder }
  );

const NOTHING: Under<object> = { seen: () => ({}), read: async () => ({}) };

/** Adds and changes records: looks how they are now, lets `judge` decide, and does what that says. */
@Injectable({ providedIn: 'root' })
export class Records {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly delivery = inject(Delivery);
  private readonly lost = inject(LostReplies);
  private readonly messages = inject(Messages);
  /** What the user has saved last, by the record's form. */
  private readonly saved = new Map<string, Saved>();
  /** What looks were answered last, by the same, and what the screen showed then. */
  private readonly looked = new Map<string, { shown: string; answers: Answers }>();

  /** Sends what is no record that colleagues share. */
  send<T>(rte: Other, body: unknown, options: Options<T>): Promise<{ data: T } | undefined> {
    return this.addTo(NOTHING, { ...options, request: () => [rte, body] });
  }

  /** Adds a record. Undefined when it wasn't added, and the user has been told. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- only it knows its rows
  add<T, Row = any>({ under, ...it }: Addition<T, Row>): Promise<{ data: T } | undefined> {
    return this.addTo(under === 'nothing' ? (NOTHING as Under) : under, it);
  }

  private addTo<T, Row>(
    under: Under<Row>,
    it: Options<T> & { request: (now: Row) => Request; finder?: Finder },
  ): Promise<{ data: T } | undefined> {
    return this.delivery.once(it.from, async (unconfirmed) => {
      const earlier = unconfirmed.doubt();
      const isAsSent = !!earlier && unconfirmed.isAsSent(earlier);
      const found = !!earlier && (await this.delivery.find<T>(earlier, it));
      const { row } = found && isAsSent ? {} : await this.look(under, unconfirmed);
      const { idsThere } = unconfirmed.finder() ?? {};
      const verdict = await this.decided(judgeNew(under, row, { found, isAsSent, another: !!idsThere }));
      if (verdict?.is === 'arrived') return this.delivery.succeed(found as { data: T }, earlier!, it);
      // Who leaves the form then has lost nothing but their correction.
      if (found && !verdict) unconfirmed.whyNot.set(FIRST_IS_SAVED);
      if (verdict?.is !== 'sent') return this.tell<T>(verdict, unconfirmed);
      if (found && idsThere) {
        const before = await this.cover.beforeSending(idsThere, { unconfirmed });
        unconfirmed.doubt.set({ ...earlier!, before, another: true });
      } else if (!earlier) await this.cover.beforeSending(() => unconfirmed.noteIdsThere(), { unconfirmed });
      const [rte, body, method] = (await it.request(row!)) ?? [];
      if (rte === undefined) return undefined;
      const sent = await this.delivery.sendOnce<T>(rte, body, {
        ...it,
        method,
        to: {},
        isStillToDo: found !== undefined,
      });
      if (sent) this.looked.delete(unconfirmed.shelfKey());
      return sent;
    });
  }

  /** Changes a record, or takes it away. Undefined when it wasn't changed, and the user has been told. */
  change<Row, T = unknown>(it: Change<Row, T>): Promise<{ data: T } | undefined> {
    const { from, of } = it;
    return this.delivery.once(from, async (unconfirmed) => {
      const { row, isRefused } = await this.look(of, unconfirmed);
      const wish = { ...this.wishOf(it, row, unconfirmed), isRefused };
      const verdict = await this.decided(judge(of, row, wish));
      if (verdict?.is === 'sent') {
        unconfirmed.theirs = verdict.theirs;
        const isStillToDo = ['arrived', 'missing'].includes(fateOf(of, row!, wish));
        const sent = await this.sendChange({ ...it, isStillToDo }, row!, verdict);
        if (sent) this.noteSaved(unconfirmed, wish.seen, verdict.to);
        return sent;
      }
      if (verdict?.is === 'arrived') {
        this.noteSaved(unconfirmed, wish.seen, wish.earlier!.to);
        return this.delivery.succeed({ data: undefined as T }, wish.earlier!, it);
      }
      if (verdict?.is !== 'theirs') return this.tell<T>(verdict, unconfirmed);
      formOf(from)?.close();
      await it.leave?.(verdict.values);
      return undefined;
    });
  }

  /** What the user wants, and what they know: what hasn't come to their screen yet is no news. */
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
    it: Change<Row, T>,
    row: Row,
    { values, to, left, besides, read }: Sending,
  ) {
    const form = formOf(it.from);
    if (read) form?.seen.take(read);
    const [rte, body, method] = (await it.request(row, values)) ?? [];
    if (rte === undefined) return undefined;
    const finder = this.lost.forChange(it.of, row);
    return this.delivery.sendOnce<T>(rte, body, { ...it, method, to, left, besides, finder });
  }

  /** Only the user's own: what a colleague has changed beside it, they may not have seen. */
  private noteSaved(unconfirmed: Unconfirmed, seen: Values, to: Sending['to'] | undefined) {
    const key = unconfirmed.shelfKey();
    this.looked.delete(key);
    const last = this.saved.get(key);
    const before = [...(last ? [...last.before, last.to] : []), part(seen, Object.keys(to ?? {}))];
    if (key) this.saved.set(key, { to: { ...last?.to, ...to }, before });
  }

  /** How something is now; where the server refuses to tell, as it was told last or as the user knows it. */
  private async look<Row>(of: Under<Row> | Shared<Row>, unconfirmed: Unconfirmed) {
    const { seen, read } = of;
    const look = this.ask.look(this.answersFor(of, unconfirmed));
    const row = await this.cover.beforeSending(() => read(look, unconfirmed.doubt()), { unconfirmed });
    const { isRefused } = look;
    return { row: row === undefined && isRefused ? seen() : row, isRefused };
  }

  /** What was answered for a form last, until it is saved or the screen shows the record anew. */
  private answersFor<Row>(of: Under<Row> | Shared<Row>, unconfirmed: Unconfirmed): Answers {
    const key = unconfirmed.shelfKey();
    const row = of.seen();
    const shown = textOf('values' in of && row ? of.values(row) : row);
    const last = this.looked.get(key);
    if (last?.shown === shown) return last.answers;
    const answers: Answers = new Map();
    if (key) this.looked.set(key, { shown, answers });
    return answers;
  }

  /** What the user's answers lead to. */
  private async decided(verdict?: Verdict): Promise<Exclude<Verdict, { is: 'asked' }> | undefined> {
    if (verdict?.is !== 'asked') return verdict;
    const answer = await this.messages.confirm(...verdict.question);
    return answer === undefined ? undefined : this.decided(answer ? verdict.yes : verdict.no);
  }

  /** Says why nothing goes out, unless the user has decided that. */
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
    // Without a text there is nothing left to keep.
    const isGone = is === 'unclear' && !unconfirmed.isBegun();
    if (isGone) unconfirmed.forget();
    if (is === 'over' || isGone) unconfirmed.whyNot.set(why);
    this.messages.toast(why, 5000, { outcome: 'failure' });
    return isDone ? { data: undefined as T } : undefined;
  }
}
