import { Injectable, inject } from '@angular/core';
import { announce } from '../announce';
import { Cover } from '../cover';
import { Sending } from '../device/connection';
import { Entry } from '../entry';
import { Loaded } from '../loaded';
import { Found, Look, Sent, namesAny } from '../sent';
import { unlessStopped } from '../stopped';
import { HTTPService, endsSession } from './http.service';
import { Messages } from '../messages';
import { Session } from './session';
import { ApiReply } from './session.records';

interface Texts {
  /** Text when no reply came, or a refusal without a reason. Without one nothing is shown. */
  failed?: string;
  /** Text when it refused without a reason, if not the same. */
  unexplained?: string;
  /** Text when the server refused, in place of its own reason. An empty text shows nothing. */
  refused?: string;
  /** Texts for certain reasons, by the status that tells them. */
  refusals?: Readonly<Record<number, string>>;
  /** What the text is about, above it: where several records can be changed one after the other. */
  name?: string;
  /** How long the text stays, in ms. */
  ms?: number;
}

export interface ReadOptions extends Texts {
  /** What is sent along: some routes take their filter so. */
  post?: unknown;
  /** A newer request of the same owner ends this one, whose reply counts for nothing. */
  latest?: object;
  /** Whether a row's place tells what it is: one that the server sends as null stays, empty. */
  inPlace?: boolean;
  /** Whether the app is covered meanwhile: for what a tap has to wait for. */
  cover?: boolean;
  /** The address that it is read for: once that was left, a failure isn't told. */
  at?: string;
  /** For what is large, and may take its time: tells how far it is, and can be given up. */
  upload?: Required<Pick<Sending, 'onProgress' | 'signal'>>;
}

export interface SendOptions<T> extends Texts {
  method?: Sending['method'];
  /**
   * What is sent: the form, or whatever stands for it. While it is on its way, a second tap does nothing. A
   * form that has arrived is closed: it is neither sent again nor kept.
   */
  from: Entry | object;
  /** Text when no reply came, or a refusal without a reason. */
  failed: string;
  /** Whether more of the form is to be sent: it stays open. */
  more?: boolean;
  /** What the data of a success must hold, `true` for any data: without it nothing is known to have arrived. */
  needs?: keyof T | true;
  /** Text when that is missing, if a success without it is a refusal. */
  missing?: string;
  /** How to find out whether it has arrived when no reply came; an `Entry` has its own. */
  look?: Look;
  /** Text after a success. */
  done?: string;
  /** Whether the server's own text goes before that. */
  says?: boolean;
  /** Heading of an alert that says why the server refused, and stays until it was read. */
  alert?: string;
  /** What to load again when nobody can tell whether it has arrived. */
  unsure?: () => unknown;
  /** Whether the app is covered meanwhile. */
  cover?: boolean;
}

/** Why the server has refused, in its own words unless ours hold. */
const reasonOf = (
  { status, message }: ApiReply,
  { refusals, refused, failed, unexplained = failed }: Texts,
) => refusals?.[status] ?? refused ?? (message || unexplained);

/** The server has several ways to say that there is nothing. */
const isNothing = (data: unknown) =>
  data === undefined || data === null || data === '' || (isPlain(data) && !Object.keys(data).length);
const isPlain = (data: unknown): data is object => Object.getPrototypeOf(data) === Object.prototype;

const DOUBT = ' It may have been saved all the same: look before you send it again.';

/** Tells one question from the next. */
const askedFor = (rte: string, post?: unknown) => JSON.stringify([rte, post]);

const READ_MS = 30_000;
/** It may carry photos over a weak network. */
const SEND_MS = 180_000;

/** Data of another kind than expected makes no value. */
function made<T, Data>(data: Data | null, as?: (data: Data | null) => T): unknown {
  try {
    return as ? as(data) : data;
  } catch {
    return NaN;
  }
}

/**
 * Every call to the server. It tells the user how a call ended; nothing it returns needs a `catch`. One that
 * outlasts its login is `Stopped`.
 */
@Injectable({ providedIn: 'root' })
export class Ask {
  private readonly covering = inject(Cover);
  private readonly http = inject(HTTPService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly newest = new WeakMap<object, AbortController>();
  private readonly sending = new WeakSet<object>();
  /** What was sent without a reply, from what isn't an `Entry`. */
  private readonly doubts = new WeakMap<object, Sent>();
  /** Photos of what was added, by the list that shows it next. */
  private readonly added = new Map<string, readonly string[]>();

  /** Data to read; null when there is none, undefined when it didn't come and the user has been told. */
  async get<T>(rte: string, options: ReadOptions = {}): Promise<T | null | undefined> {
    options = { at: location.pathname, ...options };
    const reply = await this.reply<T>(rte, options);
    if (!reply) return undefined;
    if (reply.status !== 200) {
      // A screen that closes with its session may still ask: why it gets nothing has been told.
      const isOver = reply.status === 403 && options.latest && !this.session.user();
      if (!isOver) this.tell(reasonOf(reply, options), options, rte);
      return undefined;
    }
    this.messages.succeeded(options.latest ?? rte);
    return isNothing(reply.data) ? null : reply.data!;
  }

  /** The same for routes that take what they are asked for as a body. Nothing is changed by it. */
  post<T>(rte: string, post: unknown, options: ReadOptions = {}) {
    return this.get<T>(rte, { ...options, post });
  }

  /** The same for rows: none when there are none. */
  async list<T>(rte: string, options: ReadOptions = {}): Promise<T[] | undefined> {
    options = { at: location.pathname, ...options };
    const rows = await this.get<T[]>(rte, options);
    if (!rows) return rows === null ? [] : undefined;
    if (Array.isArray(rows)) return rows;
    this.tell(options.failed, options, rte);
    return undefined;
  }

  /**
   * Loads a value of a screen and tells how far it is. The latest request wins. The same is renewed in place;
   * nothing old stands under another choice. `as` makes the value of what the server sends.
   */
  async load<T, Data = T>(
    into: Loaded<T>,
    rte: string,
    options: ReadOptions & { as?: (data: Data | null) => T } = {},
  ): Promise<void> {
    options = { at: location.pathname, ...options };
    const asked = askedFor(rte, options.post);
    if (asked !== into.asked) into.clear();
    into.asked = asked;
    into.again = () => this.load(into, rte, options);
    into.state.set('loading');
    into.why.set('');
    const data = this.get<Data>(rte, { ...options, latest: into });
    const run = this.newest.get(into);
    const loaded = await data;
    if (this.newest.get(into) !== run) return;
    if (loaded === undefined) return into.take(undefined);
    this.lookForTwins(asked, loaded);
    const value = made(loaded, options.as);
    if (into.fits(value)) return into.take(value);
    this.tell(options.failed, { ...options, latest: into }, rte);
    into.take(undefined);
  }

  /** A browser may have sent it a second time by itself, when the connection broke before the reply. */
  private lookForTwins(asked: string, rows: unknown) {
    const photos = this.added.get(asked);
    this.added.delete(asked);
    if (!photos || !Array.isArray(rows) || rows.filter((row) => namesAny(row, photos)).length < 2) return;
    this.messages.tell(
      'Saved twice',
      'The connection broke off, and this was saved twice. Please delete one.',
    );
  }

  /** The whole reply, whatever its status, for a caller that judges it; undefined when there is none. */
  async reply<T>(rte: string, options: ReadOptions = {}): Promise<ApiReply<T> | undefined> {
    options = { at: location.pathname, ...options };
    const { post, latest, cover, upload, inPlace } = options;
    const stop = new AbortController();
    if (latest) {
      this.newest.get(latest)?.abort();
      this.newest.set(latest, stop);
    }
    upload?.signal.addEventListener('abort', () => stop.abort());
    const ask = (signal: AbortSignal) =>
      this.http.send<T>(post === undefined ? 'GET' : 'POST', rte, post, {
        ms: upload ? SEND_MS : READ_MS,
        signal,
        onProgress: upload?.onProgress,
        inPlace,
      });
    try {
      return await (cover ? this.covering.over(ask) : this.session.within(ask(stop.signal)));
    } catch (error) {
      unlessStopped(error);
      if (!stop.signal.aborted) this.tell(options.failed, options, rte);
      return undefined;
    }
  }

  /** Ends a request: what was asked for isn't wanted any more. */
  drop(latest: object) {
    this.newest.get(latest)?.abort();
  }

  /** Has something changed by the server; undefined when it wasn't, and the user has been told. */
  async send<T>(rte: string, body: unknown, options: SendOptions<T>): Promise<{ data: T } | undefined> {
    const { from } = options;
    const entry = from instanceof Entry ? from : undefined;
    if (this.sending.has(from) || entry?.closed()) return undefined;
    this.sending.add(from);
    try {
      const earlier = entry ? entry.doubt() : this.doubts.get(from);
      const found = earlier && (await this.covering.before(() => this.find<T>(earlier, options)));
      if (found && entry && !entry.isAsSent(earlier)) {
        const { look } = entry;
        if (look?.before) {
          if (!(await this.sendAnother())) return undefined;
          const before = await this.covering.before(() => look.before!());
          entry.doubt.set({ ...earlier, before, another: true });
        }
      } else if (found) return this.succeed(found, earlier, options);
      else if (earlier && found === undefined && !earlier.refused && !(await this.sendAgain()))
        return undefined;
      return await this.sendOnce(rte, body, options);
    } finally {
      this.sending.delete(from);
    }
  }

  private async sendOnce<T>(rte: string, body: unknown, options: SendOptions<T>) {
    const { from, method = 'POST', failed, needs, missing, cover = true } = options;
    const online = navigator.onLine;
    const entry = from instanceof Entry ? from : undefined;
    const sent = entry?.sending(rte, body, options.more) ?? { rte, body, photos: [] };
    const send = async (signal?: AbortSignal) => {
      const reply = await this.http.send<T>(method, rte, body, { ms: SEND_MS, signal, once: true });
      // The next login sends it, once a look has shown that it isn't there.
      if (endsSession(reply.status)) entry?.unanswered({ ...sent, refused: true });
      return reply;
    };
    const answer = cover ? this.covering.over(send) : this.session.within(send());
    const reply = await answer.catch(unlessStopped);
    const isConfirmed = !needs || !!(needs === true ? reply?.data : reply?.data?.[needs]);
    if (reply ? reply.status === 200 && !isConfirmed && !missing : online) return this.lookFor(sent, options);
    entry?.answered();
    this.doubts.delete(from);
    if (reply?.status === 200 && isConfirmed)
      return this.succeed({ data: reply.data as T }, sent, options, reply);
    const why = reply?.status === 200 ? missing : reply ? reasonOf(reply, options) : failed;
    if (reply && why && options.alert) this.messages.tell(options.alert, why);
    else this.tell(why, options, from);
    return undefined;
  }

  /** No reply came: whether it has arrived, only a look can tell. */
  private async lookFor<T>(sent: Sent, options: SendOptions<T>) {
    const { from, failed, cover = true } = options;
    if (from instanceof Entry) from.unanswered(sent);
    else this.doubts.set(from, sent);
    const look = () => this.find<T>(sent, options);
    const found = await (cover ? this.covering.over(look) : this.session.within(look()));
    if (found) return this.succeed(found, sent, options);
    if (found === undefined) options.unsure?.();
    const doubt = found === undefined ? DOUBT : '';
    this.tell(`${failed.replace(/[^.!?]$/, '$&.')}${doubt}`.trim(), { ms: doubt ? 8000 : options.ms }, from);
    return undefined;
  }

  private async find<T>(sent: Sent, { from, look }: SendOptions<T>) {
    const its = look ?? (from instanceof Entry ? from.look : undefined);
    return (await its?.find(sent)) as Found<T>;
  }

  private succeed<T>(
    sent: { data: T },
    { photos, another }: Sent,
    options: SendOptions<T>,
    reply?: ApiReply,
  ) {
    const { from, more, says, ms = 3000 } = options;
    const entry = from instanceof Entry ? from : undefined;
    this.doubts.delete(from);
    const list = entry?.look?.list?.();
    if (list && photos.length && !another) this.added.set(askedFor(...list), photos);
    if (more) entry?.answered();
    else entry?.close();
    const done = (says && reply?.message) || options.done;
    this.messages.toast(done, ms, { header: options.name, outcome: 'success', sent: from });
    if (!done) this.messages.succeeded(from);
    if (entry && !done) {
      this.messages.clear();
      announce('Saved');
    }
    return sent;
  }

  /** What was sent first has turned up, and the form says something else since. */
  private sendAnother() {
    const why = 'What you sent first has been saved. Do you want to save this as another one?';
    return this.messages.confirm('Saved already', why, 'Save another one');
  }

  private sendAgain() {
    return this.messages.confirm('Send it again?', 'The last one may have been saved already.', 'Send again');
  }

  /**
   * Told once: where the value would stand, if the screen has such a place and nothing older stands there. It is `of`
   * what was sent, or of the route that was read.
   */
  private tell(
    text: string | undefined,
    { ms = 3000, name: header, latest, cover, at }: ReadOptions,
    of: object | string,
  ) {
    if (latest instanceof Loaded) {
      latest.why.set(text ?? '');
      if (latest.tellers && latest.isEmpty()) return;
    }
    // What a tap has asked for is its answer.
    const about =
      typeof of === 'object' ? { sent: of } : { unloaded: cover ? undefined : (latest ?? of), at };
    this.messages.toast(text, ms, { header, dismiss: true, outcome: 'failure', ...about });
  }
}
