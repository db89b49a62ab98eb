import { Injectable } from '@angular/core';
import { Capacitor, CapacitorHttp, HttpResponse } from '@capacitor/core';
import { environment } from '@environment';

export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  headers: Record<string, string>;
  body?: object;
  /** true if the request changes data: it must not arrive twice */
  changesData?: boolean;
  /** timeout in milliseconds; restarts whenever a part of the reply arrives */
  timeoutMs: number;
  signal?: AbortSignal;
  onProgress?: (percent: number) => void;
}

interface RunningRequest extends HttpRequest {
  signal: AbortSignal;
  /** call this whenever a part of the reply arrives */
  onChunk: () => void;
}

/** The server's reply, which can be a refusal. */
export interface HttpReply {
  status: number;
  body: string;
  /** the session's new token, if the server has renewed it */
  token?: string | null;
}

/** Even a very weak network sends this many bytes per millisecond. */
const MIN_BYTES_PER_MS = 10;
const LARGE_REQUEST_LENGTH = 100_000;
/** Servers that accept no streamed bodies reply with this HTTP status. */
const STATUS_LENGTH_REQUIRED = 411;
const POSSIBLE_STREAM_REFUSAL_STATUSES = [400, 501];
const CHUNK_BYTES = 64 * 1024;
const PROBE_TIMEOUT_MS = 10_000;

function canStream() {
  let readsDuplex = false;
  const init = {
    method: 'POST',
    body: new ReadableStream(),
    get duplex() {
      readsDuplex = true;
      return 'half';
    },
  };
  return !new Request(location.href, init).headers.has('Content-Type') && readsDuplex;
}

/**
 * Sends HTTP requests and returns the server's replies. Only `HTTPService` uses it.
 *
 * If the connection breaks, phones and browsers may resend a request on their own. A record would then be stored twice.
 * So requests that change data are sent in ways that prevent this.
 *
 * `send()` rejects if no reply comes in time. The request may have arrived all the same: see docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Connection {
  readonly isNative = environment.production && Capacitor.isNativePlatform();
  private readonly canStream = !this.isNative && canStream();
  /** Origins of the servers that use HTTP/2: browsers can only stream to these. */
  private readonly http2Origins = new Set<string>();
  private readonly streamSupportByOrigin = new Map<string, boolean>();
  private readonly probedOrigins = new Set<string>();
  private readonly largeRequests = new Map<string, Promise<HttpResponse>>();

  constructor() {
    new PerformanceObserver((list) => {
      for (const { name, nextHopProtocol: protocol } of list.getEntries() as PerformanceResourceTiming[]) {
        if (protocol === 'h2') this.http2Origins.add(new URL(name).origin);
        else if (protocol) this.http2Origins.delete(new URL(name).origin);
      }
    }).observe({ type: 'resource', buffered: true });
  }

  async send(request: HttpRequest): Promise<HttpReply> {
    const { body, signal, changesData, onProgress } = request;
    if (signal?.aborted) throw signal.reason ?? new Error('Not wanted any more');
    const ms = request.timeoutMs + (body ? JSON.stringify(body).length / MIN_BYTES_PER_MS : 0);
    const stop = new AbortController();
    signal?.addEventListener('abort', () => stop.abort(signal.reason));
    let timer: ReturnType<typeof setTimeout> | undefined;
    const restartTimer = () => {
      clearTimeout(timer);
      timer = setTimeout(() => stop.abort(new Error(`No reply after ${ms / 1000} s`)), ms);
    };
    if (!this.isNative || changesData || onProgress) restartTimer();
    const call = { ...request, signal: stop.signal, onChunk: restartTimer };
    try {
      return await (this.isNative ? this.sendNative(call) : this.sendWeb(call));
    } finally {
      clearTimeout(timer);
    }
  }

  private async sendNative({ method, url, headers, body, changesData, timeoutMs, signal }: RunningRequest) {
    const content = changesData && body ? JSON.stringify([method, url, body]) : '';
    const pending = this.largeRequests.get(content);
    const request =
      pending ??
      CapacitorHttp.request({
        method,
        url,
        // Close the connection even after reads: on a reused one, Android may send a save twice.
        headers: { ...headers, Connection: 'close' },
        data: body,
        responseType: 'text',
        // On iPhones, `connectTimeout` also limits the wait for the reply.
        connectTimeout: timeoutMs,
        readTimeout: timeoutMs,
      });
    if (!pending && content.length > LARGE_REQUEST_LENGTH) {
      const forget = () => this.largeRequests.delete(content);
      this.largeRequests.set(content, request);
      request.then(forget, forget);
    }
    const reply = await new Promise<HttpResponse>((resolve, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason));
      request.then(resolve, reject);
    });
    const token = Object.entries(reply.headers).find(([name]) => name.toLowerCase() === 'x-access-token');
    const text = typeof reply.data === 'string' ? reply.data : JSON.stringify(reply.data);
    return { status: reply.status, body: text, token: token?.[1] };
  }

  private sendWeb(call: RunningRequest): Promise<HttpReply> {
    const { url, body, changesData, onProgress } = call;
    const { origin } = new URL(url);
    const canStreamTo =
      this.canStream && this.http2Origins.has(origin) && this.streamSupportByOrigin.get(origin) !== false;
    if (canStreamTo && changesData && body) return this.sendStream(call, origin);
    return onProgress ? this.upload(call) : this.fetch(call);
  }

  /** Sends the body as a stream: browsers never resend a stream, so no record is stored twice. */
  private async sendStream(call: RunningRequest, origin: string): Promise<HttpReply> {
    const bytes = new TextEncoder().encode(JSON.stringify(call.body));
    let offset = 0;
    const stream = new ReadableStream<Uint8Array>({
      pull(controller) {
        if (offset >= bytes.length) return controller.close();
        controller.enqueue(bytes.subarray(offset, (offset += CHUNK_BYTES)));
      },
    });
    try {
      const reply = await this.fetch(call, stream);
      const { status } = reply;
      if (status < 400) this.streamSupportByOrigin.set(origin, true);
      const isUnclear =
        POSSIBLE_STREAM_REFUSAL_STATUSES.includes(status) && !this.streamSupportByOrigin.get(origin);
      if (status !== STATUS_LENGTH_REQUIRED && !isUnclear) return reply;
      const second = await this.fetch(call);
      if (second.status !== status) this.streamSupportByOrigin.set(origin, false);
      return second;
    } catch (error) {
      if (!this.streamSupportByOrigin.has(origin) && !this.probedOrigins.has(origin)) this.probeStreams(call);
      throw error;
    }
  }

  /** Finds out whether the server accepts streamed requests. */
  private async probeStreams({ url }: RunningRequest) {
    const { origin, pathname } = new URL(url);
    const getsReply = (asStream: boolean) =>
      this.send({
        method: 'POST',
        url: `${origin}/${pathname.split('/')[1]}/`,
        headers: { 'Content-Type': 'application/json' },
        body: {},
        timeoutMs: PROBE_TIMEOUT_MS,
        changesData: asStream,
      }).then(Boolean, () => false);
    this.probedOrigins.add(origin);
    // The last request makes sure that only the stream has failed, not the connection.
    if ((await getsReply(false)) && !(await getsReply(true)) && (await getsReply(false)))
      this.streamSupportByOrigin.set(origin, false);
    this.probedOrigins.delete(origin);
  }

  /** Replies aren't cached: they may contain the session's token. */
  private async fetch(call: RunningRequest, stream?: ReadableStream): Promise<HttpReply> {
    const { method, url, headers, signal, onChunk } = call;
    const body = stream ?? JSON.stringify(call.body);
    const credentials = url.startsWith(environment.origin) ? 'include' : 'same-origin';
    const init = { method, headers, body, signal, credentials, cache: 'no-store', duplex: 'half' } as const;
    const reply = await fetch(url, init);
    let text = '';
    const write = (piece: string) => {
      text += piece;
      onChunk();
    };
    await reply.body?.pipeThrough(new TextDecoderStream()).pipeTo(new WritableStream({ write }));
    return { status: reply.status, body: text, token: reply.headers.get('x-access-token') };
  }

  /** Uses `XMLHttpRequest`, because `fetch` doesn't report the upload progress. */
  private upload({ method, url, headers, body, signal, onProgress }: RunningRequest): Promise<HttpReply> {
    return new Promise((resolve, reject) => {
      const request = new XMLHttpRequest();
      request.open(method, url);
      request.withCredentials = url.startsWith(environment.origin);
      for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
      request.onload = () =>
        resolve({
          status: request.status,
          body: request.responseText,
          token: request.getResponseHeader('x-access-token'),
        });
      request.onerror = () => reject(new Error('No reply'));
      request.upload.onprogress = ({ loaded, total }) => onProgress?.(Math.round((loaded / total) * 100));
      signal.addEventListener('abort', () => {
        request.abort();
        reject(signal.reason);
      });
      request.send(JSON.stringify(body));
    });
  }
}
