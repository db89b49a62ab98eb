import { Injectable, inject } from '@angular/core';
import { Cover } from '../cover';
import { Loaded } from '../loaded';
import { unlessStopped } from '../stopped';
import { FAILED, SEND_MS, ReplyTexts, questionOf, failureOf, isNothing, reasonOf } from './replies';
import { HTTPService } from './http.service';
import { Answers, Look } from './look';
import { Messages, placeNow } from '../messages';
import { Session } from './session';
import { ApiReply } from './session.records';
import { Twins } from './twins';

export interface ReadOptions extends ReplyTexts {
  /** The body, for routes that take their question so. */
  post?: unknown;
  /** A newer request of the same owner ends this one, whose reply counts for nothing. */
  latest?: object;
  /** Whether a row's place tells what the row is: one that the server sends as null stays, empty. */
  inPlace?: boolean;
  /** Whether data counts whatever status comes with it. */
  anyStatus?: boolean;
  /** Whether the app is covered meanwhile, and what stands there: for what a tap has to wait for. */
  cover?: boolean;
  doing?: string;
  /** For a photo: told how much of it is out, in percent, and ended by the signal. */
  onProgress?: (percent: number) => void;
  signal?: AbortSignal;
}

interface LoadOptions<T, Data> extends ReadOptions {
  /** makes the value of what the server sends */
  as?: (data: Data | null) => T;
}

/** Without a byte: a long list on a weak line takes its time. */
const READ_MS = 30_000;

/**
 * Asks the server, and tells the user why nothing came: no call needs a `catch`. One that outlasts its login is
 * `Stopped`.
 */
@Injectable({ providedIn: 'root' })
export class Ask {
  private readonly covering = inject(Cover);
  private readonly http = inject(HTTPService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly twins = inject(Twins);
  private readonly newest = new WeakMap<object, AbortController>();

  /** Data to read; null when there is none, undefined when it didn't come and the user has been told. */
  async get<T>(rte: string, options: ReadOptions = {}): Promise<T | null | undefined> {
    const tell = this.teller(rte, options);
    const reply = await this.reply<T>(rte, options);
    if (!reply) return undefined;
    const counts = reply.status === 200 || (options.anyStatus && !isNothing(reply.data));
    if (!counts) {
      tell(reasonOf(reply, options));
      return undefined;
    }
    this.messages.succeeded(options.latest ?? rte);
    return isNothing(reply.data) ? null : reply.data!;
  }

  /** Rows to read: an empty list when there are none. */
  async list<T>(rte: string, options: ReadOptions = {}): Promise<T[] | undefined> {
    const tell = this.teller(rte, options);
    const rows = await this.get<T[]>(rte, options);
    if (!rows) return rows === null ? [] : undefined;
    if (Array.isArray(rows)) return rows;
    tell(options.failed);
    return undefined;
  }

  /** Begins a look at how things are now. `before`: what earlier ones were told, if that still counts. */
  look(before?: Answers) {
    let left: AbortSignal | undefined;
    const send = <T>(rte: string, post: unknown) => {
      // The user may wait for it only once it begins to ask.
      left ??= this.covering.left;
      const method = post === undefined ? 'GET' : 'POST';
      const reply = this.http.send<T>(method, rte, post, { ms: READ_MS, endsNothing: true, signal: left });
      return this.session.within(reply).catch(unlessStopped);
    };
    return new Look(send, before);
  }

  /**
   * Loads a value of a screen; the latest request wins. The same question renews the value in place, nothing old stands
   * under another one.
   */
  load<T, Data = T>(into: Loaded<T>, rte: string, options: LoadOptions<T, Data> = {}): Promise<void> {
    const coming = this.renew(into, rte, options).finally(() => {
      if (into.coming === coming) into.coming = undefined;
    });
    return (into.coming = coming);
  }

  private async renew<T, Data>(into: Loaded<T>, rte: string, options: LoadOptions<T, Data>): Promise<void> {
    const asked = questionOf(rte, options.post);
    if (asked !== into.question) into.clear();
    into.question = asked;
    into.again = () => this.load(into, rte, options);
    into.state.set('loading');
    into.why.set('');
    into.answered.set(false);
    const latest = { ...options, latest: into };
    const tell = this.teller(rte, latest);
    const data = this.get<Data>(rte, latest);
    const run = this.newest.get(into);
    const loaded = await data;
    if (this.newest.get(into) !== run) return;
    if (loaded === undefined) return into.take(undefined);
    this.twins.lookFor(asked, loaded);
    let value: unknown = NaN;
    try {
      value = options.as ? options.as(loaded) : loaded;
    } catch {
      // Data of another kind than expected makes no value.
    }
    if (!into.fits(value)) tell(options.failed);
    into.take(value as T);
  }

  /** The whole reply, also a refusal, for a caller that judges it; undefined when the request has failed. */
  async reply<T>(rte: string, options: ReadOptions = {}): Promise<ApiReply<T> | undefined> {
    const { post, latest, cover, onProgress, inPlace } = options;
    const tell = this.teller(rte, options);
    const stop = new AbortController();
    if (latest) {
      this.drop(latest);
      this.newest.set(latest, stop);
    }
    options.signal?.addEventListener('abort', () => stop.abort());
    const ms = onProgress ? SEND_MS : READ_MS;
    const ask = (signal: AbortSignal) =>
      this.http.send<T>(post === undefined ? 'GET' : 'POST', rte, post, { ms, signal, onProgress, inPlace });
    try {
      const reply = await (cover
        ? this.covering.over(ask, { says: options.doing })
        : this.session.within(ask(stop.signal)));
      if (reply && latest instanceof Loaded && !stop.signal.aborted) latest.answered.set(true);
      if (!reply?.isError) return reply;
      // A screen that closes with its session may still ask: why it gets nothing has been told.
      const isOver = reply.status === 403 && latest && !this.session.user();
      // What looks in the background stays silent.
      const isAwaited = options.failed || latest || cover;
      if (isAwaited && !isOver) tell(failureOf(reply, options));
      return undefined;
    } catch (error) {
      unlessStopped(error);
      if (!stop.signal.aborted) tell(options.failed);
      return undefined;
    }
  }

  /** Ends a request: what was asked for isn't wanted any more. */
  drop(latest: object) {
    this.newest.get(latest)?.abort();
  }

  /**
   * Tells why nothing came, unless the user has left the screen: where the value would stand, if there is such a place
   * and nothing older stands there, or else in a message.
   */
  private teller(rte: string, { ms = 3000, name: header, latest, cover }: ReadOptions) {
    const at = placeNow();
    // What a tap has asked for is its answer.
    const unloaded = cover ? undefined : (latest ?? rte);
    return (text: string | undefined) => {
      if (latest instanceof Loaded) {
        latest.why.set(text ?? '');
        if (latest.tellers().length && latest.isEmpty()) return;
      }
      this.messages.toast(text, ms, { ...FAILED, header, unloaded, at });
    };
  }
}
