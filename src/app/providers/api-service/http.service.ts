import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Connection, Received, HttpRequest } from '../device/connection';
import { SignOut } from '../sign-out';
import { Session } from './session';
import { ApiReply } from './session.records';

/** The HTTP statuses that say that the session has ended, each with the text for the user. */
const ENDED: Record<number, string | undefined> = {
  403: 'Session expired. Please relogin app.',
  406: 'Session expired. Please relogin app.',
  257: 'Session Expired',
  258: 'Session Expired',
  259: 'Session Expired',
};
export const endsSession = (status: number) => status in ENDED;
/** Matches technical error messages of the server. Users couldn't understand them, so they aren't shown. */
const TECHNICAL =
  /[<>{}[\]]|\w_\w|:\/\/|\b(undefined|null|SQL|\w+(Error|Exception)|E(CONN\w+|TIMEDOUT|NOTFOUND)|status code|Internal Server|Bad Request)\b/;
/** HTTP statuses of a proxy that lost the server's reply. They count as no reply: the request may have arrived. */
const LOST = [408, 502, 504, 520, 522, 524];

/** A request body for the few routes that don't expect it wrapped in `{ data: … }`. */
export class Bare {
  constructor(readonly body: object) {}
}

interface SendOptions extends Pick<HttpRequest, 'ms' | 'signal' | 'onProgress' | 'once'> {
  /** Turns `null` rows into `{}` instead of removing them: for lists with a fixed order, like `[today, yesterday]`. */
  inPlace?: boolean;
  /** For background requests: the user stays logged in even if the reply says that the session has ended. */
  endsNothing?: boolean;
}

/**
 * Sends single requests to the municipal server. Screens never call it: they read data with `Ask`, and save it with
 * `Records`, which sends it through `Delivery` (see docs/sending.md).
 *
 * It adds the session's token to each request, and stores the new token that a reply may bring. If a reply says that
 * the session has ended, it logs the user out. It also cleans up replies: it removes `null` rows and technical error
 * messages. `Connection` does the transport.
 */
@Injectable({ providedIn: 'root' })
export class HTTPService {
  private readonly connection = inject(Connection);
  private readonly session = inject(Session);
  private readonly signOut = inject(SignOut);

  /**
   * Sends a request to a route of the municipal server, or to a URL of another server, which doesn't get the session's
   * token. Rejects if no readable reply comes. Even then, the request may have arrived.
   */
  async send<T>(
    method: HttpRequest['method'],
    rte: string,
    payload: unknown,
    { inPlace, endsNothing, ...options }: SendOptions,
  ): Promise<ApiReply<T>> {
    const isForeign = /^https?:\/\//i.test(rte);
    const { login } = this.session;
    const { native } = this.connection;
    const headers: Record<string, string> = { Accept: 'application/json' };
    const token = this.session.text('x-access-token')();
    // Before a login there is no token: the phone app then sends the header empty, and browsers leave it out.
    if (native && !isForeign) headers['x-access-token'] = '';
    if (token && !isForeign)
      Object.assign(headers, { 'x-access-token': token, 'Cache-Control': 'no-cache', Pragma: 'no-cache' });
    const wrapped = payload instanceof Bare ? payload.body : { data: payload };
    const body = method === 'POST' || method === 'PUT' ? wrapped : undefined;
    if (body || !(native || isForeign)) headers['Content-Type'] = 'application/json';

    const url = isForeign ? rte : `${environment.origin}/apiv1/${rte}`;
    const reply = await this.connection.send({ method, url, headers, body, ...options });
    // If another login has begun since the request, the reply must not renew or end the new session.
    if (!isForeign && login === this.session.login) this.follow(reply, endsNothing);
    return read<T>(reply, inPlace);
  }

  private follow({ status, token }: Received, endsNothing?: boolean) {
    const endedText = ENDED[status];
    if (!endedText && token && status < 300) this.session.store('x-access-token', token);
    // Without a token, this tab isn't logged in. Then `expire()` would only log out the other tabs.
    if (endedText && !endsNothing && this.session.text('x-access-token')()) this.signOut.expire(endedText);
  }
}

function read<T>({ status, body }: Received, inPlace?: boolean): ApiReply<T> {
  if (LOST.includes(status)) throw new Error(`No reply from the server: ${status}`);
  const isGood = status >= 200 && status < 300 && !endsSession(status);
  try {
    const reply: ApiReply<T> = withoutGaps(JSON.parse(body), inPlace) ?? {};
    if (isGood) return { ...reply, status: Number(reply.status) };
    return {
      status,
      message: TECHNICAL.test(reply.message ?? '') ? undefined : reply.message,
      isError: true,
    };
  } catch (unreadable) {
    if (isGood) throw unreadable;
    return { status, isError: true };
  }
}

/**
 * Removes `null` rows from all lists in a reply, because no screen expects them. If a list consists of lists, `null`
 * becomes an empty list instead, so that the others keep their index.
 */
function withoutGaps<T>(value: T, inPlace?: boolean): T {
  if (Array.isArray(value)) {
    const placeholder = value.some(Array.isArray) ? [] : inPlace && {};
    const isOfRecords = value.every((it) => typeof it === 'object');
    const filled = () => value.map((it) => it ?? placeholder).filter(Boolean);
    return (isOfRecords ? filled() : value).map((it) => withoutGaps(it, inPlace)) as T;
  }
  if (!value || typeof value !== 'object') return value;
  for (const [key, inner] of Object.entries(value))
    if (inner && typeof inner === 'object')
      (value as Record<string, unknown>)[key] = withoutGaps(inner, inPlace);
  return value;
}
