import { Injectable, inject } from '@angular/core';
import { LoadingOverlay } from '../loading-overlay';
import { Loadable } from '../loadable';
import { rethrowCancelled } from '../cancelled';
import {
  FAILURE_TOAST,
  SAVE_TIMEOUT_MS,
  ReplyTexts,
  requestKeyOf,
  describeHttpError,
  isNothing,
  describeFailure,
} from './replies';
import { HTTPService } from './http.service';
import { FreshReader } from './fresh-reader';
import { Messages, currentUrl } from '../messages';
import { Session } from './session';
import { ApiReply } from './session.records';

export interface ReadOptions extends ReplyTexts {
  /** The request's body. Makes the request a POST instead of a GET. */
  post?: unknown;
  /** The screen or `Loadable` that the data is for. A newer request for it aborts this one. */
  requester?: object;
  /** Replaces `null` rows with `{}` instead of removing them, for lists such as `[today, yesterday]`. */
  keepsEmptyRows?: boolean;
  /** Accepts the data of a reply even if its status isn't 200. */
  acceptsAnyStatus?: boolean;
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
const READ_TIMEOUT_MS = 30_000;

/**
 * Reads data from the server. To save something, use `Records` instead.
 *
 * - `load()` loads data into a `Loadable`, which the screen shows with `<app-load-state>`. Most screens use this.
 * - `get()` and `list()` return the data, `getReply()` the whole reply.
 * - `createFreshReader()` re-reads records right before a save: see docs/sending.md.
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
    const reportError = this.createErrorReporter(rte, options);
    const reply = await this.getReply<T>(rte, options);
    if (!reply) return undefined;
    const isAccepted = reply.status === 200 || (options.acceptsAnyStatus && !isNothing(reply.data));
    if (!isAccepted) {
      reportError(describeFailure(reply, options));
      return undefined;
    }
    this.messages.closeErrorsAbout(options.requester ?? rte);
    return isNothing(reply.data) ? null : reply.data!;
  }

  /** Returns a reply's rows; `[]` if there are none, `undefined` after a refusal or a failure. */
  async list<T>(rte: string, options: ReadOptions = {}): Promise<T[] | undefined> {
    const reportError = this.createErrorReporter(rte, options);
    const rows = await this.get<T[]>(rte, options);
    if (!rows) return rows === null ? [] : undefined;
    if (Array.isArray(rows)) return rows;
    reportError(options.failed);
    return undefined;
  }

  createFreshReader() {
    let stopSignal: AbortSignal | undefined;
    const send = <T>(rte: string, post: unknown) => {
      // After "Stop waiting", the other requests of this save must stop, too.
      stopSignal ??= this.overlay.stopSignal;
      const method = post === undefined ? 'GET' : 'POST';
      const reply = this.http.send<T>(method, rte, post, {
        timeoutMs: READ_TIMEOUT_MS,
        keepsSession: true,
        signal: stopSignal,
      });
      return this.session.cancelIfEnded(reply).catch(rethrowCancelled);
    };
    return new FreshReader(send);
  }

  /** Loads data into a `Loadable`. If the same request is repeated, the old value stays meanwhile. */
  load<T, Data = T>(loadable: Loadable<T>, rte: string, options: LoadOptions<T, Data> = {}): Promise<void> {
    const pendingRequest = this.loadInto(loadable, rte, options).finally(() => {
      if (loadable.pendingRequest === pendingRequest) loadable.pendingRequest = undefined;
    });
    return (loadable.pendingRequest = pendingRequest);
  }

  private async loadInto<T, Data>(
    loadable: Loadable<T>,
    rte: string,
    options: LoadOptions<T, Data>,
  ): Promise<void> {
    const requestKey = requestKeyOf(rte, options.post);
    if (requestKey !== loadable.requestKey) loadable.clear();
    loadable.requestKey = requestKey;
    loadable.reload = () => this.load(loadable, rte, options);
    loadable.state.set('loading');
    loadable.error.set('');
    loadable.hasReply.set(false);
    const readOptions = { ...options, requester: loadable };
    const reportError = this.createErrorReporter(rte, readOptions);
    const pendingData = this.get<Data>(rte, readOptions);
    const abortController = this.latestRequests.get(loadable);
    const data = await pendingData;
    if (this.latestRequests.get(loadable) !== abortController) return;
    if (data === undefined) return loadable.setData(undefined);
    let value: unknown = NaN;
    try {
      value = options.convert ? options.convert(data) : data;
    } catch {
      // Data in an unexpected form counts as a failure.
    }
    if (!loadable.isExpectedData(value)) reportError(options.failed);
    loadable.setData(value as T);
  }

  /** Returns the whole reply, even a refusal; `undefined` after an HTTP error or without a reply. */
  async getReply<T>(rte: string, options: ReadOptions = {}): Promise<ApiReply<T> | undefined> {
    const { post, requester, overlay, onProgress, keepsEmptyRows, keepsSession } = options;
    const reportError = this.createErrorReporter(rte, options);
    const abortController = new AbortController();
    if (requester) {
      this.abortRequest(requester);
      this.latestRequests.set(requester, abortController);
    }
    options.signal?.addEventListener('abort', () => abortController.abort());
    const how = {
      timeoutMs: onProgress ? SAVE_TIMEOUT_MS : READ_TIMEOUT_MS,
      onProgress,
      keepsEmptyRows,
      keepsSession,
    };
    const send = (signal: AbortSignal) =>
      this.http.send<T>(post === undefined ? 'GET' : 'POST', rte, post, { ...how, signal });
    try {
      const reply = await (overlay
        ? this.overlay.showDuring(send, { text: options.overlayText })
        : this.session.cancelIfEnded(send(abortController.signal)));
      if (reply && requester instanceof Loadable && !abortController.signal.aborted)
        requester.hasReply.set(true);
      if (!reply?.isError) return reply;
      const isSessionOver = reply.status === 403 && requester && !this.session.user();
      // Requests without `failed`, `requester` or `overlay` run in the background, and fail silently.
      const isAwaited = options.failed || requester || overlay;
      if (isAwaited && !isSessionOver) reportError(describeHttpError(reply, options));
      return undefined;
    } catch (error) {
      rethrowCancelled(error);
      if (!abortController.signal.aborted) reportError(options.failed);
      return undefined;
    }
  }

  /** Aborts a running request whose reply might be out of date, for example after a save. */
  abortRequest(requester: object) {
    this.latestRequests.get(requester)?.abort();
  }

  /** Returns a function that shows an error message: in place of the missing data, or in a toast. */
  private createErrorReporter(rte: string, { messageMs = 3000, requester, overlay }: ReadOptions) {
    const at = currentUrl();
    const unloaded = overlay ? undefined : (requester ?? rte);
    return (text: string | undefined) => {
      if (requester instanceof Loadable) {
        requester.error.set(text ?? '');
        if (requester.errorReporters().length && requester.isEmpty()) return;
      }
      this.messages.toast(text, messageMs, { ...FAILURE_TOAST, loadSubject: unloaded, onlyAtUrl: at });
    };
  }
}
