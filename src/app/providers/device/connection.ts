import { Injectable } from '@angular/core';
import { Capacitor, CapacitorHttp, HttpResponse } from '@capacitor/core';
import { environment } from '@environment';

export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  headers: Record<string, string>;
  /** goes out as JSON */
  body?: object;
  /** Whether it changes something, and so may not arrive twice. */
  once?: boolean;
  /** gives it up when nothing has come for so many ms, and as many more as a large body needs to go out */
  ms: number;
  /** gives it up at once */
  signal?: AbortSignal;
  /** how much of it is out, in percent; neither phones nor a stream can tell */
  onProgress?: (percent: number) => void;
}

/** A sending under way. */
interface Call extends HttpRequest {
  signal: AbortSignal;
  /** told of each piece of the reply */
  onPiece: () => void;
}

export interface Received {
  status: number;
  body: string;
  /** the session's renewed token */
  token?: string | null;
}

/** So many bytes a ms get through even a very weak network. */
const SLOWEST = 10;
/** More than that is on its way for seconds. */
const LARGE = 100_000;
/** The answer of a server that takes no stream. */
const LENGTH_REQUIRED = 411;
/** So does what lies before some servers answer one. */
const UNCLEAR = [400, 501];
/** In a stream, out in pieces of so many bytes. */
const PIECE = 64 * 1024;
/** A question whether streams are taken is given up after so many ms without a word. */
const ASKS_MS = 10_000;

/** Whether this browser sends a body as a stream: one that doesn't makes a text of it. */
function canStream() {
  let isAsked = false;
  const init = {
    method: 'POST',
    body: new ReadableStream(),
    get duplex() {
      isAsked = true;
      return 'half';
    },
  };
  return !new Request(location.href, init).headers.has('Content-Type') && isAsked;
}

/** One request and its reply. Phones send it themselves, a browser through the page. Fails without a reply. */
@Injectable({ providedIn: 'root' })
export class Connection {
  readonly native = environment.production && Capacitor.isNativePlatform();
  private readonly canStream = !this.native && canStream();
  /** The servers, by origin, that speak HTTP/2: others take no stream. */
  private readonly modern = new Set<string>();
  /** Whether a server takes streams, once that is known. */
  private readonly takes = new Map<string, boolean>();
  /** The servers that are being asked for that. */
  private readonly asking = new Set<string>();
  /** Photos on their way from a phone, which can't take them back when nobody waits any more. */
  private readonly underway = new Map<string, Promise<HttpResponse>>();

  constructor() {
    new PerformanceObserver((heard) => {
      for (const { name, nextHopProtocol: spoken } of heard.getEntries() as PerformanceResourceTiming[]) {
        if (spoken === 'h2') this.modern.add(new URL(name).origin);
        else if (spoken) this.modern.delete(new URL(name).origin);
      }
    }).observe({ type: 'resource', buffered: true });
  }

  async send(sending: HttpRequest): Promise<Received> {
    const { body, signal, once, onProgress } = sending;
    // Older web views tell no reason.
    if (signal?.aborted) throw signal.reason ?? new Error('Not wanted any more');
    const ms = sending.ms + (body ? JSON.stringify(body).length / SLOWEST : 0);
    const stop = new AbortController();
    signal?.addEventListener('abort', () => stop.abort(signal.reason));
    let timer: ReturnType<typeof setTimeout> | undefined;
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(() => stop.abort(new Error(`No reply after ${ms / 1000} s`)), ms);
    };
    // A phone tells nothing of a reply that is coming in, and gives up by itself; not while something goes out.
    if (!this.native || once || onProgress) wait();
    const call = { ...sending, signal: stop.signal, onPiece: wait };
    try {
      return await (this.native ? this.sendNative(call) : this.sendWeb(call));
    } finally {
      clearTimeout(timer);
    }
  }

  private async sendNative({ method, url, headers, body, once, ms, signal }: Call) {
    const what = once && body ? JSON.stringify([method, url, body]) : '';
    const before = this.underway.get(what);
    const request =
      before ??
      CapacitorHttp.request({
        method,
        url,
        // Where a connection that served before breaks, Android sends the request again on a new one. What is saved
        // would take one that a question has left open, so nothing leaves any.
        headers: { ...headers, Connection: 'close' },
        data: body,
        responseType: 'text',
        // Each without a byte; iPhones know the first one only, and take it for both.
        connectTimeout: ms,
        readTimeout: ms,
      });
    if (!before && what.length > LARGE) {
      const end = () => this.underway.delete(what);
      this.underway.set(what, request);
      request.then(end, end);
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
    const streams = this.canStream && this.modern.has(origin) && this.takes.get(origin) !== false;
    if (streams && once && body) return this.sendStream(call, origin);
    return onProgress ? this.upload(call) : this.fetch(call);
  }

  /**
   * When a connection breaks before the reply, a browser sends the request once more by itself, and a record
   * is stored twice. It can't do so with a stream, which is read as it goes out.
   */
  private async sendStream(call: Call, origin: string): Promise<Received> {
    const bytes = new TextEncoder().encode(JSON.stringify(call.body));
    let read = 0;
    const stream = new ReadableStream<Uint8Array>({
      pull(out) {
        if (read >= bytes.length) return out.close();
        out.enqueue(bytes.subarray(read, (read += PIECE)));
      },
    });
    try {
      const reply = await this.fetch(call, stream);
      const { status } = reply;
      if (status < 400) this.takes.set(origin, true);
      const isUnclear = UNCLEAR.includes(status) && !this.takes.get(origin);
      if (status !== LENGTH_REQUIRED && !isUnclear) return reply;
      const second = await this.fetch(call);
      // What is refused for itself is refused as a text, too.
      if (second.status !== status) this.takes.set(origin, false);
      return second;
    } catch (error) {
      if (!this.takes.has(origin) && !this.asking.has(origin)) this.findOut(call);
      throw error;
    }
  }

  /**
   * A save that fails doesn't tell why: there may have been no connection. What changes nothing is asked instead, above
   * all routes: a server that answers it as a text, before and after, but not as a stream takes none.
   */
  private async findOut({ url }: Call) {
    const { origin, pathname } = new URL(url);
    const isAnswered = (once: boolean) =>
      this.send({
        method: 'POST',
        url: `${origin}/${pathname.split('/')[1]}/`,
        headers: { 'Content-Type': 'application/json' },
        body: {},
        ms: ASKS_MS,
        once,
      }).then(Boolean, () => false);
    this.asking.add(origin);
    if ((await isAnswered(false)) && !(await isAnswered(true)) && (await isAnswered(false)))
      this.takes.set(origin, false);
    this.asking.delete(origin);
  }

  /** The browser keeps nothing of it: whoever sits there next would find the reply, and the session in it. */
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

  /** Only so a browser tells how much is out. */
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
