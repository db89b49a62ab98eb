import { Injectable, inject } from '@angular/core';
import { Cover } from '../cover';
import { Values, changesIn, merged, part } from '../forms/changes';
import type { Form, Outbox } from '../forms/outbox';
import { Shared, arrivedOf, lookAt, stands } from '../forms/shared';
import { Look, unsentText } from '../forms/sent';
import { Messages } from '../messages';
import { sameValue } from '../same';
import { AGAIN, Delivery, SendOptions } from './delivery';
import type { Other } from './others';
import { sentence } from './replies';

/** What goes out, as soon as it is known what that is; undefined when the user doesn't want to go on. */
type Called = readonly [rte: string, body?: unknown, method?: SendOptions<unknown>['method']];
type Request = Called | undefined | Promise<Called | undefined>;
type Told<T> = Omit<SendOptions<T>, 'look' | 'method' | 'to'>;

/**
 * Something that is done or not, whatever stands there: what the button says that does it. The question comes first each
 * time, or without one only when a colleague has changed something.
 */
export interface Step {
  yes: string;
  /** "Cancel", unless told otherwise */
  no?: string;
  header?: string;
  question?: string;
}

export interface Change<Row, T> extends Told<T> {
  of: Shared<Row>;
  /** What it makes of the record's values, or all of them as the form has them; null takes the record away. */
  to: Values | null;
  /** `now`: the record as it is; `agreed`: its values with the user's changes. */
  request: (now: Row, agreed: Values) => Request;
  step?: Step;
  /** Is told of what a colleague has made of it, once the form is closed since nothing of the user's own is left. */
  leave?: (theirs: Values) => unknown;
}

/** What something is added to, which a colleague may have closed or taken away. */
export type Under<Row = any> = Pick<Shared<Row>, 'read' | 'may'>; // eslint-disable-line @typescript-eslint/no-explicit-any -- only it knows its rows

type Addition<T, Row> = Told<T> & {
  under: Under<Row> | 'nothing';
  /** `now`: what it is added to, as that is. */
  request: (now: Row) => Request;
} /** How it is found after a lost reply: a form knows that itself. */ & (
    { from: Form; look?: undefined } | { from: object; look: Look }
  );

const CHANGED = 'A colleague has changed this, too';
const GONE = 'This was deleted meanwhile.';
const NOT_SHOWN = 'Whether you did that or a colleague can not be seen here. Nothing was sent again.';
const ARRIVED = 'That had arrived already. Correct it if it does not belong there.';
const NOT_READ = 'What a colleague may have changed could not be read. Try again.';

/** The record that the form changes, as the user knows it. */
const formOf = (from: object) => ('seen' in from ? (from as Form) : undefined);

/** Adds and changes records, never unseen over what a colleague has done. */
@Injectable({ providedIn: 'root' })
export class Records {
  private readonly cover = inject(Cover);
  private readonly delivery = inject(Delivery);
  private readonly messages = inject(Messages);

  /** Sends what is no record that colleagues share. */
  send<T>(rte: Other, body: unknown, options: Told<T>): Promise<{ data: T } | undefined> {
    return this.delivery.once(options.from, async (outbox) => {
      const arrived = outbox.doubt() ? await this.delivery.arrived(options) : false;
      return arrived === false ? this.delivery.sendOnce(rte, body, options) : arrived;
    });
  }

  /** Adds a record. Undefined when it wasn't added, and the user has been told. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- only it knows its rows
  add<T, Row = any>(it: Addition<T, Row>): Promise<{ data: T } | undefined> {
    const { from, under, request } = it;
    return this.delivery.once(from, async (outbox) => {
      const arrived = outbox.doubt() ? await this.delivery.arrived(it) : false;
      if (arrived !== false) return arrived;
      const now = under === 'nothing' || (await this.read(under, outbox));
      if (!now) return undefined;
      if (!outbox.doubt()) await this.cover.before(() => outbox.noteOthers(), { outbox });
      const [rte, body, method] = (await request(now as Row)) ?? [];
      return rte === undefined ? undefined : this.delivery.sendOnce(rte, body, { ...it, method });
    });
  }

  /** Changes a record, or takes it away. Undefined when it wasn't changed, and the user has been told. */
  change<Row, T = unknown>(it: Change<Row, T>): Promise<{ data: T } | undefined> {
    const { from, of, to, step } = it;
    return this.delivery.once(from, async (outbox) => {
      const earlier = outbox.doubt();
      const now = await this.cover.before(() => of.read(earlier), { outbox });
      const seen = formOf(from)?.seen;
      const row = of.seen();
      const before = { ...(row && of.values(row)), ...seen?.record() };
      const its = now ? of.values(now) : {};
      // Who types what stands there already means it.
      const meant = Object.entries(to ?? {}).filter(([key]) => seen?.isChanged(key));
      const went = { ...earlier?.to, ...earlier?.left };
      // What belongs to a change may be shown by now as a colleague has it.
      const isTheirs = ([key, value]: [string, unknown]) =>
        seen && !(key in went) && sameValue(value, its[key]);
      const others = Object.entries(changesIn(to ?? {}, before, went)).filter((it) => !isTheirs(it));
      const changes = to && Object.fromEntries([...others, ...meant]);
      // A screen may show by now what was sent.
      const all = to && { ...part(to, Object.keys(earlier?.to ?? {})), ...changes };
      // What the server takes but doesn't show may have been corrected since.
      const isAgain =
        earlier && outbox.isAsSent(earlier) && JSON.stringify(earlier.to) === JSON.stringify(all);
      const isThere = isAgain && now !== undefined ? stands(of, now, earlier) : false;
      if (isThere) return this.delivery.succeed({ data: undefined as T }, earlier!, it);
      if (!now) {
        if (now === null) this.refuse(outbox, GONE);
        else this.tell(this.unread(outbox));
        return now === to ? { data: undefined as T } : undefined;
      }
      const arrived = [earlier?.to, earlier?.left].flatMap(
        (sent) => arrivedOf(its, { to: sent, photos: earlier?.photos ?? [] }).there,
      );
      const own = [...new Set(arrived)];
      if (isThere === undefined && step && !own.length) {
        if (!(await this.messages.confirm(...AGAIN))) return undefined;
      } else if (isThere === undefined && step) {
        // Without a text there is nothing left to keep.
        if (!formOf(from)?.unsaved()) outbox.answered();
        return this.tell(`${sentence(of.words(Object.keys(its), its))} ${NOT_SHOWN}`);
      }
      const why = of.may(now);
      if (why) return this.refuse(outbox, why);
      for (const key of own) before[key] = its[key];
      const agreed = await this.agree(it, changes, before, its);
      if (!agreed) return undefined;
      const [rte, body, method] = (await it.request(now, agreed)) ?? [];
      if (rte === undefined) return undefined;
      const more = own.filter((key) => to && !(key in to));
      const besides = more.length ? `${sentence(of.words(more, its))} ${ARRIVED}` : earlier?.besides;
      // Who saves a form as it was has it saved where all of it stands.
      const asked = step || Object.keys(changes ?? {}).length ? changes : to;
      // After "Keep theirs" less has gone out than the user had changed.
      const out = asked && part(agreed, Object.keys(asked));
      const look: Look = { find: (sent) => lookAt(of).find({ ...sent, to: out }) };
      const left = part(its, own);
      return this.delivery.sendOnce<T>(rte, body, { ...it, method, to: changes, left, besides, look });
    });
  }

  /** The record's values as they go out; undefined when the user wants nothing sent, or nothing of their own is left. */
  private async agree<Row, T>(
    { from, of, step, leave }: Change<Row, T>,
    changes: Values | null,
    before: Values,
    now: Values,
  ): Promise<Values | undefined> {
    const all = Object.fromEntries(Object.keys(now).map((key) => [key, before[key]]));
    const { news, clashes, mine, theirs } = changes
      ? merged(before, changes, now, of.together)
      : merged(before, all, now);
    if (step) {
      if (!news.length && !step.question) return mine;
      const said = news.length ? of.words(news, now) : '';
      const text = [step.question, said && !changes ? `${CHANGED}: ${said}` : said]
        .filter(Boolean)
        .join('\n\n');
      return (await this.messages.confirm(step.header ?? step.yes, text, step.yes, step.no))
        ? mine
        : undefined;
    }
    if (!clashes.length) return mine;
    const keys = clashes.filter((key) => !sameValue(mine[key], theirs[key]));
    const [its, own] = [theirs, mine].map((values) => of.words(keys, values));
    // A photo has no more than its name.
    const text = its === own ? its : `Theirs: ${its}\n\nYours: ${own}`;
    const isMine = await this.messages.confirm(CHANGED, text, 'Save mine', 'Keep theirs');
    const form = formOf(from);
    if (isMine) form?.seen.take(now);
    if (isMine !== false) return isMine && mine;
    if (Object.keys(changes!).every((key) => sameValue(theirs[key], now[key]))) {
      form?.close();
      await leave?.(theirs);
      return undefined;
    }
    return theirs;
  }

  /** Reads what something is added to; undefined when nothing can be added to it, and the user knows why. */
  private async read<Row>({ read, may }: Pick<Shared<Row>, 'read' | 'may'>, outbox: Outbox) {
    const now = await this.cover.before(read, { outbox });
    if (now === undefined) return this.tell(this.unread(outbox));
    const why = now ? may(now) : GONE;
    return why ? this.refuse(outbox, why) : now;
  }

  private unread(outbox: Outbox) {
    return `${unsentText(outbox.doubt())} ${NOT_READ}`;
  }

  private refuse(outbox: Outbox, why: string) {
    outbox.over.set(why);
    return this.tell(why);
  }

  private tell(why: string) {
    this.messages.toast(why, 5000, { outcome: 'failure' });
    return undefined;
  }
}
