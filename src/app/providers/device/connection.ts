import { Injectable } from '@angular/core';
import { Capacitor, CapacitorHttp } from '@capacitor/core';
import { environment } from '@environment';

export interface Sending {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  headers: Record<string, string>;
  /** goes out as JSON */
  body?: object;
  /** Whether it changes something, and so may not arrive twice. */
  once?: boolean;
  /** gives it up */
  signal: AbortSignal;
  /** how much of it is out, in percent; neither phones nor a stream can tell */
  onProgress?: (percent: number) => void;
}

export interface Received {
  status: number;
  body: string;
  /** the session's renewed token */
  token?: string | null;
}

/** The answer of a server that takes no stream. */
const LENGTH_REQUIRED = 411;
/** In a stream, out in pieces of so many bytes. */
const PIECE = 64 * 1024;
/** A question whether streams are taken is given up after so many ms. */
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

  constructor() {
    new PerformanceObserver((heard) => {
      for (const { name, nextHopProtocol: spoken } of heard.getEntries() as PerformanceResourceTiming[]) {
        if (spoken === 'h2') this.modern.add(new URL(name).origin);
        else if (spoken) this.modern.delete(new URL(name).origin);
      }
    }).observe({ type: 'resource', buffered: true });
  }

  send(sending: Sending): Promise<Received> {
    if (this.native) return this.sendNative(sending);
    const { origin } = new URL(sending.url);
    const streams = this.canStream && this.modern.has(origin) && this.takes.get(origin) !== false;
    return streams && sending.once && sending.body ? this.sendStream(sending, origin) : this.sendWeb(sending);
  }

  private async sendNative({ method, url, headers, body, signal }: Sending): Promise<Received> {
    const reply = await new Promise<Awaited<ReturnType<typeof CapacitorHttp.request>>>((resolve, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason));
      CapacitorHttp.request({
        method,
        url,
        // Where a connection that served before breaks, Android sends the request again on a new one. What is saved
        // would take one that a question has left open, so nothing leaves any.
        headers: { ...headers, Connection: 'close' },
        data: body,
        responseType: 'text',
      }).then(resolve, reject);
    });
    const token = Object.entries(reply.headers).find(([name]) => name.toLowerCase() === 'x-access-token');
    const text = typeof reply.data === 'string' ? reply.data : JSON.stringify(reply.data);
    return { status: reply.status, body: text, token: token?.[1] };
  }

  /**
   * When a connection breaks before the reply, a browser sends the request once more by itself, and a record
   * is stored twice. It can't do so with a stream, which is read as it goes out.
   */
  private async sendStream(sending: Sending, origin: string): Promise<Received> {
    const { method, url, headers, signal } = sending;
    const bytes = new TextEncoder().encode(JSON.stringify(sending.body));
    let read = 0;
    const body = new ReadableStream<Uint8Array>({
      pull(out) {
        if (read >= bytes.length) return out.close();
        out.enqueue(bytes.subarray(read, (read += PIECE)));
      },
    });
    const credentials = url.startsWith(environment.origin) ? 'include' : 'same-origin';
    try {
      const init = { method, headers, body, signal, credentials, duplex: 'half' } as const;
      const reply = await fetch(url, init);
      this.takes.set(origin, reply.status !== LENGTH_REQUIRED);
      if (reply.status === LENGTH_REQUIRED) return await this.sendWeb(sending);
      return { status: reply.status, body: await reply.text(), token: reply.headers.get('x-access-token') };
    } catch (error) {
      if (!this.takes.has(origin) && !this.asking.has(origin)) this.findOut(sending);
      throw error;
    }
  }

  /**
   * A save that fails doesn't tell why: there may have been no connection. What changes nothing is asked instead, above
   * all routes: a server that answers it as a text, before and after, but not as a stream takes none.
   */
  private async findOut({ url }: Sending) {
    const { origin, pathname } = new URL(url);
    const nothing = () => ({
      method: 'POST' as const,
      url: `${origin}/${pathname.split('/')[1]}/`,
      headers: { 'Content-Type': 'application/json' },
      body: {},
      signal: AbortSignal.timeout(ASKS_MS),
    });
    const isAnswered = (reply: Promise<Received>) => reply.then(Boolean, () => false);
    const asText = () => isAnswered(this.sendWeb(nothing()));
    const asStream = () => isAnswered(this.sendStream(nothing(), origin));
    this.asking.add(origin);
    if ((await asText()) && !(await asStream()) && (await asText())) this.takes.set(origin, false);
    this.asking.delete(origin);
  }

  private sendWeb({ method, url, headers, body, signal, onProgress }: Sending): Promise<Received> {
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
      if (onProgress)
        request.upload.onprogress = ({ loaded, total }) => onProgress(Math.round((loaded / total) * 100));
      signal.addEventListener('abort', () => {
        request.abort();
        reject(signal.reason);
      });
      request.send(body && JSON.stringify(body));
    });
  }
}
