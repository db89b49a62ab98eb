import { Injectable, inject } from '@angular/core';
import { LoadingOverlay } from '../loading-overlay';
import { Loadable } from '../loadable';
import { rethrowCancelled } from '../cancelled';
import { FAILED, SEND_MS, ReplyTexts, requestKeyOf, failureOf, isNothing, reasonOf } from './replies';
import { HTTPService } from './http.service';
import { FreshReader } from './fresh-reader';
import { Messages, placeNow } from '../messages';
import { Session } from './session';
import { ApiReply } from './session.records';

export interface ReadOptions extends ReplyTexts {
  /** The request's body. Makes the request a POST instead of a GET. */
  post?: unknown;
  /** The screen or `Loadable` that the data is for. A newer request for it aborts this one. */
  requester?: object;
  /** Replaces `null` rows with `{}` instead of removing them, for lists such as `[today, yesterday]`. */
  inPlace?: boolean;
  /** Accepts the data of a reply even if its status isn't 200. */
  anyStatus?: boolean;
  /** Whether to show the loading overlay until the reply comes. */
  overlay?: boolean;
  /** For background requests: their replies must not log the user out. */
  keepsSession?: boolean;
  /** The text on the loading overlay. */
  overlayText?: string;
  onProgress?: (percent: number) => void;
  signal?: AbortSignal;
}

interface LoadOptions<T, Data> extends ReadOptions {
  /** Converts the reply's data into the value of the `Loadable`. */
  convert?: (data: Data | null) => T;
}

/** Milliseconds to wait for more data before a request is aborted. */
const READ_MS = 30_000;

/**
 * Reads data from the server. To save something, use `Records` instead.
 *
 * - `load()` loads data into a `Loadable`, which the screen shows with `<app-load-state>`. Most screens use this.
 * - `get()` and `list()` return the data, `reply()` the whole reply.
 * - `freshReader()` re-reads records right before a save: see docs/sending.md.
 *
 * No call needs a `catch`: if a request fails, the user reads why, and the caller gets `undefined`. If the login ends
 * first, the call rejects with `Cancelled`, which is never reported as an error.
 */
@Injectable({ providedIn: 'root' })
export class Api {
  private readonly overlay = inject(LoadingOverlay);
  private readonly http = inject(HTTPService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly latestRequests = new WeakMap<object, AbortController>();

  /** Returns a reply's data; `null` if there is none, `undefined` after a refusal or a failure. */
  async get<T>(rte: string, options: ReadOptions = {}): Promise<T | null | undefined> {
    const tell = this.teller(rte, options);
    const reply = await this.reply<T>(rte, options);
    if (!reply) return undefined;
    const isAccepted = reply.status === 200 || (options.anyStatus && !isNothing(reply.data));
    if (!isAccepted) {
      tell(reasonOf(reply, options));
      return undefined;
    }
    this.messages.succeeded(options.requester ?? rte);
    return isNothing(reply.data) ? null : reply.data!;
  }

  /** Returns a reply's rows; `[]` if there are none, `undefined` after a refusal or a failure. */
  async list<T>(rte: string, options: ReadOptions = {}): Promise<T[] | undefined> {
    const tell = this.teller(rte, options);
    const rows = await this.get<T[]>(rte, options);
    if (!rows) return rows === null ? [] : undefined;
    if (Array.isArray(rows)) return rows;
    tell(options.failed);
    return undefined;
  }

  freshReader() {
    let userStopped: AbortSignal | undefined;
    const send = <T>(rte: string, post: unknown) => {
      // After "Stop waiting", the other requests of this save must stop, too.
      userStopped ??= this.overlay.stopSignal;
      const method = post === undefined ? 'GET' : 'POST';
      const reply = this.http.send<T>(method, rte, post, {
        ms: READ_MS,
        endsNothing: true,
        signal: userStopped,
      });
      return this.session.within(reply).catch(rethrowCancelled);
    };
    return new FreshReader(send);
  }

  /** Loads data into a `Loadable`. If the same request is repeated, the old value stays meanwhile. */
  load<T, Data = T>(into: Loadable<T>, rte: string, options: LoadOptions<T, Data> = {}): Promise<void> {
    const loading = this.reload(into, rte, options).finally(() => {
      if (into.pending === loading) into.pending = undefined;
    });
    return (into.pending = loading);
  }

  private async reload<T, Data>(
    into: Loadable<T>,
    rte: string,
    options: LoadOptions<T, Data>,
  ): Promise<void> {
    const requestKey = requestKeyOf(rte, options.post);
    if (requestKey !== into.requestKey) into.clear();
    into.requestKey = requestKey;
    into.reload = () => this.load(into, rte, options);
    into.state.set('loading');
    into.error.set('');
    into.answered.set(false);
    const readOptions = { ...options, requester: into };
    const tell = this.teller(rte, readOptions);
    const data = this.get<Data>(rte, readOptions);
    const request = this.latestRequests.get(into);
    const loaded = await data;
    if (this.latestRequests.get(into) !== request) return;
    if (loaded === undefined) return into.setData(undefined);
    let value: unknown = NaN;
    try {
      value = options.convert ? options.convert(loaded) : loaded;
    } catch {
      // Data in an unexpected form counts as a failure.
    }
    if (!into.fits(value)) tell(options.failed);
    into.setData(value as T);
  }

  /** Returns the whole reply, even a refusal; `undefined` after an HTTP error or without a reply. */
  async reply<T>(rte: string, options: ReadOptions = {}): Promise<ApiReply<T> | undefined> {
    const { post, requester, overlay, onProgress, inPlace, keepsSession } = options;
    const tell = this.teller(rte, options);
    const stop = new AbortController();
    if (requester) {
      this.drop(requester);
      this.latestRequests.set(requester, stop);
    }
    options.signal?.addEventListener('abort', () => stop.abort());
    const how = { ms: onProgress ? SEND_MS : READ_MS, onProgress, inPlace, endsNothing: keepsSession };
    const send = (signal: AbortSignal) =>
      this.http.send<T>(post === undefined ? 'GET' : 'POST', rte, post, { ...how, signal });
    try {
      const reply = await (overlay
        ? this.overlay.showDuring(send, { text: options.overlayText })
        : this.session.within(send(stop.signal)));
      if (reply && requester instanceof Loadable && !stop.signal.aborted) requester.answered.set(true);
      if (!reply?.isError) return reply;
      const isSessionOver = reply.status === 403 && requester && !this.session.user();
      // Requests without `failed`, `latest` or `overlay` run in the background, and fail silently.
      const isAwaited = options.failed || requester || overlay;
      if (isAwaited && !isSessionOver) tell(failureOf(reply, options));
      return undefined;
    } catch (error) {
      rethrowCancelled(error);
      if (!stop.signal.aborted) tell(options.failed);
      return undefined;
    }
  }

  /** Aborts a running request whose reply might be out of date, for example after a save. */
  drop(latest: object) {
    this.latestRequests.get(latest)?.abort();
  }

  /** Returns a function that shows an error message: in place of the missing data, or in a toast. */
  private teller(rte: string, { ms = 3000, requester, overlay }: ReadOptions) {
    const at = placeNow();
    const unloaded = overlay ? undefined : (requester ?? rte);
    return (text: string | undefined) => {
      if (requester instanceof Loadable) {
        requester.error.set(text ?? '');
        if (requester.tellers().length && requester.isEmpty()) return;
      }
      this.messages.toast(text, ms, { ...FAILED, unloaded, at });
    };
  }
}
