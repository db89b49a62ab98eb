import { Injectable, inject } from '@angular/core';
import { announce } from '../announce';
import { Cover } from '../cover';
import { Sending } from '../device/connection';
import { Form, Outbox } from '../forms/outbox';
import { Found, Look, Sent } from '../forms/sent';
import { namesAny } from '../same';
import { unlessStopped } from '../stopped';
import { HTTPService, endsSession } from './http.service';
import { Messages } from '../messages';
import { Session } from './session';
import { ApiReply } from './session.records';

/** What the user is told when the server refuses, or doesn't reply. */
export interface Texts {
  /** The text when no reply came, or a refusal without a reason. Without this text nothing is shown. */
  failed?: string;
  /** Whether the server's reason takes the place of that text, where an HTTP error brings one. */
  saysWhy?: boolean;
  /** The text for a refusal without a reason, if not the same. */
  unexplained?: string;
  /** The text for a refusal, in place of the server's own reason. */
  refused?: string;
  /** Whether a refusal isn't told at all. */
  quiet?: boolean;
  /** The texts for certain refusals, by their status, and how long each stays. */
  refusals?: Readonly<Record<number, readonly [text: string, ms: number]>>;
  /** What the text is about, above it: where several records can be changed one after the other. */
  name?: string;
  /** How long the text stays, in ms. */
  ms?: number;
}

export interface SendOptions<T> extends Texts {
  /** GET without a body, where the route says it all, and POST with one, unless told otherwise. */
  method?: Sending['method'];
  /**
   * What is sent: the form, or whatever stands for it. While that is on its way, a second tap does nothing. A form that
   * has arrived is closed: it is neither sent again nor kept.
   */
  from: object;
  /** Whether more of the form is to be sent: it stays open. */
  more?: boolean;
  /** For a change: what it makes of the record's values. */
  to?: Sent['to'];
  /** Whether the app is covered meanwhile, and what stands there. */
  cover?: boolean;
  doing?: string;

  /** What the data of a success must hold, `true` for any data: without it nothing is known to have arrived. */
  needs?: keyof T | true;
  /** How to find out whether it has arrived when no reply came; an `Entry` has its own. */
  look?: Look;
  /** What to load again when nobody can tell whether it has arrived. */
  unsure?: () => unknown;
  /** What the user can do then to find out. */
  doubt?: string;

  failed: string;
  /** The text when a success lacks what it `needs`, if that is a refusal. */
  missing?: string;
  /** The heading of an alert that says why it failed, and stays until it was read. */
  alert?: string;
  /** The text after a success, and how long that stays, if not as long as others. */
  done?: string;
  doneMs?: number;
  /** Whether it has a button "Dismiss". */
  dismiss?: boolean;
  /** Whether the server's own text goes before that. */
  says?: boolean;
}

const UNKNOWN = /Unknown error$/;
const NOT_FOUND = 'Not found at the server.';

/** What is said of an HTTP error. A text that ends in "Unknown error" says the server's reason there, if it gave one. */
export const failureOf = ({ status, message }: ApiReply, { failed, saysWhy }: Texts) => {
  const text = message ? failed?.replace(saysWhy ? /.*/ : UNKNOWN, () => message) : failed;
  return status === 404 ? `${sentence(text)} ${NOT_FOUND}`.trim() : text;
};

/** Why the server has refused, in its own words unless ours hold. */
export const reasonOf = (reply: ApiReply, texts: Texts) => {
  const { status, message, isError } = reply;
  const { failed, unexplained = failed, quiet } = texts;
  const { refused = quiet ? undefined : message || unexplained } = texts;
  return isError ? failureOf(reply, texts) : (texts.refusals?.[status]?.[0] ?? refused);
};

export const FAILED = { dismiss: true, outcome: 'failure' } as const;
const ANOTHER = [
  'Saved already',
  'What you sent first has been saved. Do you want to save this as another one?',
  'Save another one',
] as const;
const AGAIN = ['Send it again?', 'The last one may have been saved already.', 'Send again'] as const;
const NOT_THERE = 'It is not there yet. Send it again.';
const DOUBT = 'It may have been saved all the same: look before you send it again.';

/** What a browser sends again may arrive so many ms later. */
const TWINS_MS = 5 * 60_000;

/** A request may carry photos over a weak network. */
export const SEND_MS = 180_000;

/** With its full stop, so that another one can follow. */
export const sentence = (text = '') => text.replace(/[^.!?]$/, '$&.');

/** Tells one question from the next. A null in it asks for nothing more than a missing value. */
export const askedFor = (rte: string, post?: unknown) =>
  JSON.stringify([rte, post], (_, value: unknown) => value ?? undefined);

/** The form, if that is what something is sent from. */
const formOf = (from: object) => ('outbox' in from ? (from as Form) : undefined);

/** Sends something once, and finds out whether it has arrived when no reply comes. */
@Injectable({ providedIn: 'root' })
export class Delivery {
  private readonly covering = inject(Cover);
  private readonly http = inject(HTTPService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly sending = new WeakSet<object>();
  /** For what isn't sent from an `Entry`. */
  private readonly outboxes = new WeakMap<object, Outbox>();
  /** The photos of new records, and the list that shows them. */
  private added: readonly { asked: string; photos: readonly string[]; at: number }[] = [];

  send<T>(rte: string, body: unknown, options: SendOptions<T>): Promise<{ data: T } | undefined> {
    return this.once(options.from, async (outbox) => {
      const arrived = outbox.doubt() ? await this.arrived(options) : false;
      return arrived === false ? this.sendOnce(rte, body, options) : arrived;
    });
  }

  /** A second tap means what is under way already. */
  async once<T>(from: object, work: (outbox: Outbox) => Promise<T | undefined>): Promise<T | undefined> {
    if (this.sending.has(from) || formOf(from)?.closed()) return undefined;
    this.sending.add(from);
    try {
      return await work(this.outboxOf(from));
    } finally {
      this.sending.delete(from);
    }
  }

  /** Whether an earlier try has arrived; undefined when the user doesn't want to go on without knowing. */
  async arrived<T>(options: SendOptions<T>): Promise<{ data: T } | false | undefined> {
    const outbox = this.outboxOf(options.from);
    const earlier = outbox.doubt();
    if (!earlier) return false;
    const found = await this.covering.before(() => this.find<T>(earlier, options), { outbox });
    if (found && outbox.isAsSent(earlier)) return this.succeed(found, earlier, options);
    if (found === undefined && !(await this.messages.confirm(...AGAIN))) return undefined;
    const look = outbox.look();
    if (found && look?.before) {
      if (!(await this.messages.confirm(...ANOTHER))) return undefined;
      const before = await this.covering.before(() => look.before!(), { outbox });
      outbox.doubt.set({ ...earlier, before, another: true });
    }
    return false;
  }

  async sendOnce<T>(rte: string, body: unknown, options: SendOptions<T>) {
    const { from, needs, missing, alert, ms = 3000 } = options;
    const method = options.method ?? (body === undefined ? 'GET' : 'POST');
    const online = navigator.onLine;
    const outbox = this.outboxOf(from);
    const sent = outbox.sending(rte, body, options);
    const send = async (signal?: AbortSignal) => {
      const reply = await this.http.send<T>(method, rte, body, { ms: SEND_MS, signal, once: true });
      // What waits for the reply ends with the session, which took nothing.
      if (endsSession(reply.status)) outbox.refused();
      return reply;
    };
    const reply = await this.wait(send, options).catch(unlessStopped);
    const isGood = reply?.status === 200;
    const isConfirmed = !needs || !!(needs === true ? reply?.data : reply?.data?.[needs]);
    const saysNothing = !reply?.status || (isGood && !isConfirmed && !missing);
    if (saysNothing && (reply || online)) return this.lookFor(sent, options);
    const said = options.says ? reply?.message : undefined;
    if (isGood && isConfirmed) return this.succeed({ data: reply.data as T }, sent, options, said);
    outbox.refused();
    const why = isGood ? missing : reply ? reasonOf(reply, options) : options.failed;
    if (why && alert) this.messages.tell(alert, why, 'OK');
    else {
      const [, its = ms] = options.refusals?.[reply?.status ?? 0] ?? [];
      this.messages.toast(why, its, { ...FAILED, header: options.name, sent: from });
    }
    return undefined;
  }

  /** No reply came: whether it has arrived, only a look can tell. */
  private async lookFor<T>(sent: Sent, options: SendOptions<T>) {
    const { from, failed, alert, doubt = DOUBT, ms = 3000 } = options;
    this.outboxOf(from).unanswered(sent);
    const { before } = sent;
    const found = await this.wait(() => this.find<T>(sent, options), options);
    if (found) return this.succeed(found, sent, options);
    if (found === undefined) options.unsure?.();
    const isAnother = sent.before !== before;
    if (isAnother) this.outboxOf(from).unanswered(sent);
    const isUnsure = found === undefined;
    const why = isAnother && !isUnsure ? NOT_THERE : failed;
    const text = isUnsure ? `${sentence(why)} ${doubt}`.trim() : why;
    if (alert) this.messages.tell(alert, text, 'OK');
    else this.messages.toast(text, isUnsure ? 8000 : ms, { ...FAILED, sent: from });
    return undefined;
  }

  private async find<T>(sent: Sent, { from, look = this.outboxOf(from).look() }: SendOptions<T>) {
    return (await look?.find(sent)) as Found<T>;
  }

  succeed<T>(found: { data: T }, { photos, another }: Sent, options: SendOptions<T>, said?: string) {
    const { from, more, done, dismiss, name, ms = 3000, doneMs = ms } = options;
    const outbox = this.outboxOf(from);
    const list = outbox.look()?.list?.();
    if (list && photos.length && !another)
      this.added = [...this.added, { asked: askedFor(...list), photos, at: Date.now() }];
    const form = formOf(from);
    if (form && !more) form.close();
    else outbox.answered();
    const text = said || done;
    this.messages.toast(text, doneMs, { header: name, dismiss, outcome: 'success', sent: from });
    if (!text) this.messages.succeeded(from);
    if (form && !text) {
      this.messages.clear();
      announce('Saved');
    }
    return found;
  }

  /**
   * A browser may have sent it a second time by itself, when the connection broke before the reply, or the first try
   * was only late.
   */
  lookForTwins(asked: string, rows: unknown) {
    if (!Array.isArray(rows)) return;
    const isTwice = (it: (typeof this.added)[number]) =>
      it.asked === asked && rows.filter((row) => namesAny(row, it.photos)).length > 1;
    const twins = this.added.filter(isTwice);
    this.added = this.added.filter((it) => !twins.includes(it) && Date.now() - it.at < TWINS_MS);
    if (!twins.length) return;
    const why = 'The connection broke off, and this was saved twice. Please delete one.';
    this.messages.tell('Saved twice', why);
  }

  private outboxOf(from: object): Outbox {
    const outbox = formOf(from)?.outbox ?? this.outboxes.get(from) ?? new Outbox();
    this.outboxes.set(from, outbox);
    return outbox;
  }

  private wait<R>(
    work: (signal?: AbortSignal) => Promise<R>,
    { cover = true, doing }: { cover?: boolean; doing?: string },
  ) {
    return cover ? this.covering.over(work, doing) : this.session.within(work());
  }
}
