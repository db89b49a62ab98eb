import { Injectable } from '@angular/core';
import { Capacitor, CapacitorHttp } from '@capacitor/core';
import { environment } from '@environment';

export interface Sending {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  headers: Record<string, string>;
  /** goes out as JSON */
  body?: object;
  /** gives it up */
  signal: AbortSignal;
  /** how much of it is out, in percent; phones can't tell */
  onProgress?: (percent: number) => void;
}

export interface Received {
  status: number;
  body: string;
  /** the session's renewed token */
  token?: string | null;
}

/** One request and its reply. Phones send it themselves, a browser through the page. Fails without a reply. */
@Injectable({ providedIn: 'root' })
export class Connection {
  readonly native = environment.production && Capacitor.isNativePlatform();

  send(sending: Sending): Promise<Received> {
    return this.native ? this.sendNative(sending) : this.sendWeb(sending);
  }

  private async sendNative({ method, url, headers, body, signal }: Sending): Promise<Received> {
    const reply = await new Promise<Awaited<ReturnType<typeof CapacitorHttp.request>>>((resolve, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason));
      CapacitorHttp.request({
        method,
        url,
        // Where a connection that served before breaks, Android sends the request again on a new one.
        headers: { ...headers, Connection: 'close' },
        data: body,
        responseType: 'text',
      }).then(resolve, reject);
    });
    const token = Object.entries(reply.headers).find(([name]) => name.toLowerCase() === 'x-access-token');
    const text = typeof reply.data === 'string' ? reply.data : JSON.stringify(reply.data);
    return { status: reply.status, body: text, token: token?.[1] };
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
