import { Injectable } from '@angular/core';
import { Capacitor, CapacitorHttp, HttpResponse } from '@capacitor/core';
import { environment } from '@environment';

export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  headers: Record<string, string>;
  body?: object;
  /** true if the request changes data: it must not arrive twice */
  once?: boolean;
  /** timeout in milliseconds; restarts whenever a part of the reply arrives */
  ms: number;
  signal?: AbortSignal;
  onProgress?: (percent: number) => void;
}

interface Call extends HttpRequest {
  signal: AbortSignal;
  /** call this whenever a part of the reply arrives */
  onPiece: () => void;
}

/** The server's reply, which can be a refusal. */
export interface Received {
  status: number;
  body: string;
  /** the session's new token, if the server has renewed it */
  token?: string | null;
}

/** Even a very weak network sends this many bytes per millisecond. */
const MIN_BYTES_PER_MS = 10;
const LARGE_REQUEST_LENGTH = 100_000;
/** Servers that accept no streamed bodies reply with this HTTP status. */
const LENGTH_REQUIRED = 411;
const MAYBE_NO_STREAMS = [400, 501];
const PIECE_BYTES = 64 * 1024;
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
 * So requests that change data (`once`) are sent in ways that prevent this.
 *
 * `send()` rejects if no reply comes in time. The request may have arrived all the same: see docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Connection {
  readonly native = environment.production && Capacitor.isNativePlatform();
  private readonly canStream = !this.native && canStream();
  /** Origins of the servers that use HTTP/2: browsers can only stream to these. */
  private readonly http2Origins = new Set<string>();
  private readonly acceptsStreams = new Map<string, boolean>();
  private readonly openProbes = new Set<string>();
  private readonly largeRequests = new Map<string, Promise<HttpResponse>>();

  constructor() {
    new PerformanceObserver((list) => {
      for (const { name, nextHopProtocol: protocol } of list.getEntries() as PerformanceResourceTiming[]) {
        if (protocol === 'h2') this.http2Origins.add(new URL(name).origin);
        else if (protocol) this.http2Origins.delete(new URL(name).origin);
      }
    }).observe({ type: 'resource', buffered: true });
  }

  async send(request: HttpRequest): Promise<Received> {
    const { body, signal, once, onProgress } = request;
    if (signal?.aborted) throw signal.reason ?? new Error('Not wanted any more');
    const ms = request.ms + (body ? JSON.stringify(body).length / MIN_BYTES_PER_MS : 0);
    const stop = new AbortController();
    signal?.addEventListener('abort', () => stop.abort(signal.reason));
    let timer: ReturnType<typeof setTimeout> | undefined;
    const restartTimer = () => {
      clearTimeout(timer);
      timer = setTimeout(() => stop.abort(new Error(`No reply after ${ms / 1000} s`)), ms);
    };
    if (!this.native || once || onProgress) restartTimer();
    const call = { ...request, signal: stop.signal, onPiece: restartTimer };
    try {
      return await (this.native ? this.sendNative(call) : this.sendWeb(call));
    } finally {
      clearTimeout(timer);
    }
  }

  private async sendNative({ method, url, headers, body, once, ms, signal }: Call) {
    const content = once && body ? JSON.stringify([method, url, body]) : '';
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
        connectTimeout: ms,
        readTimeout: ms,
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

  private sendWeb(call: Call): Promise<Received> {
    const { url, body, once, onProgress } = call;
    const { origin } = new URL(url);
    const canStreamTo =
      this.canStream && this.http2Origins.has(origin) && this.acceptsStreams.get(origin) !== false;
    if (canStreamTo && once && body) return this.sendStream(call, origin);
    return onProgress ? this.upload(call) : this.fetch(call);
  }

  /** Sends the body as a stream: browsers never resend a stream, so no record is stored twice. */
  private async sendStream(call: Call, origin: string): Promise<Received> {
    const bytes = new TextEncoder().encode(JSON.stringify(call.body));
    let offset = 0;
    const stream = new ReadableStream<Uint8Array>({
      pull(controller) {
        if (offset >= bytes.length) return controller.close();
        controller.enqueue(bytes.subarray(offset, (offset += PIECE_BYTES)));
      },
    });
    try {
      const reply = await this.fetch(call, stream);
      const { status } = reply;
      if (status < 400) this.acceptsStreams.set(origin, true);
      const isUnclear = MAYBE_NO_STREAMS.includes(status) && !this.acceptsStreams.get(origin);
      if (status !== LENGTH_REQUIRED && !isUnclear) return reply;
      const second = await this.fetch(call);
      if (second.status !== status) this.acceptsStreams.set(origin, false);
      return second;
    } catch (error) {
      if (!this.acceptsStreams.has(origin) && !this.openProbes.has(origin)) this.probeStreams(call);
      throw error;
    }
  }

  /** Finds out whether the server accepts streamed requests. */
  private async probeStreams({ url }: Call) {
    const { origin, pathname } = new URL(url);
    const getsReply = (asStream: boolean) =>
      this.send({
        method: 'POST',
        url: `${origin}/${pathname.split('/')[1]}/`,
        headers: { 'Content-Type': 'application/json' },
        body: {},
        ms: PROBE_TIMEOUT_MS,
        once: asStream,
      }).then(Boolean, () => false);
    this.openProbes.add(origin);
    // The last request makes sure that only the stream has failed, not the connection.
    if ((await getsReply(false)) && !(await getsReply(true)) && (await getsReply(false)))
      this.acceptsStreams.set(origin, false);
    this.openProbes.delete(origin);
  }

  /** Replies aren't cached: they may contain the session's token. */
  private async fetch(call: Call, stream?: ReadableStream): Promise<Received> {
    const { method, url, headers, signal, onPiece } = call;
    const body = stream ?? JSON.stringify(call.body);
    const credentials = url.startsWith(environment.origin) ? 'include' : 'same-origin';
    const init = { method, headers, body, signal, credentials, cache: 'no-store', duplex: 'half' } as const;
    const reply = await fetch(url, init);
    let text = '';
    const write = (piece: string) => {
      text += piece;
      onPiece();
    };
    await reply.body?.pipeThrough(new TextDecoderStream()).pipeTo(new WritableStream({ write }));
    return { status: reply.status, body: text, token: reply.headers.get('x-access-token') };
  }

  /** Uses `XMLHttpRequest`, because `fetch` doesn't report the upload progress. */
  private upload({ method, url, headers, body, signal, onProgress }: Call): Promise<Received> {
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
