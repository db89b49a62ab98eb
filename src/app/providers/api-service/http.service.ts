import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Connection, HttpReply, HttpRequest } from '../device/connection';
import { SessionEndHandler } from './session-end-handler';
import { Session } from './session';
import { ApiReply } from './session.records';

const SESSION_END_TEXTS: Record<number, string | undefined> = {
  403: 'Session expired. Please relogin app.',
  406: 'Session expired. Please relogin app.',
  257: 'Session Expired',
  258: 'Session Expired',
  259: 'Session Expired',
};
export const endsSession = (status: number) => status in SESSION_END_TEXTS;
/** Matches technical error messages, which users shouldn't read. */
const TECHNICAL_MESSAGE =
  /[<>{}[\]]|\w_\w|:\/\/|\b(undefined|null|SQL|\w+(Error|Exception)|E(CONN\w+|TIMEDOUT|NOTFOUND)|status code|Internal Server|Bad Request)\b/;
/** HTTP statuses of a proxy that has lost the reply: the request may have arrived. */
const LOST_REPLY_STATUSES = [408, 502, 504, 520, 522, 524];

/** A request body that is sent without the usual wrapper `{ data: … }`. */
export class UnwrappedBody {
  constructor(readonly body: object) {}
}

interface HttpOptions extends Pick<HttpRequest, 'timeoutMs' | 'signal' | 'onProgress' | 'changesData'> {
  keepsEmptyRows?: boolean;
  /** For background requests: their replies must not log the user out. */
  keepsSession?: boolean;
}

/**
 * Sends single requests to the municipal server. Screens use `Api` to read data and `Records` to save it, never this
 * class. See docs/sending.md.
 *
 * It adds the session's token to requests, stores renewed tokens, and logs the user out when the session has ended.
 * From replies it removes `null` rows and technical error messages.
 */
@Injectable({ providedIn: 'root' })
export class HTTPService {
  private readonly connection = inject(Connection);
  private readonly session = inject(Session);
  private readonly sessionEndHandler = inject(SessionEndHandler);

  /** Sends a request to a route, or to the URL of another server. If it rejects, the request may still have arrived. */
  async send<T>(
    method: HttpRequest['method'],
    rte: string,
    payload: unknown,
    { keepsEmptyRows, keepsSession, ...options }: HttpOptions,
  ): Promise<ApiReply<T>> {
    const isForeign = /^https?:\/\//i.test(rte);
    const { loginId } = this.session;
    const { isNative } = this.connection;
    const headers: Record<string, string> = { Accept: 'application/json' };
    const token = this.session.storedText('x-access-token')();
    if (isNative && !isForeign) headers['x-access-token'] = '';
    if (token && !isForeign)
      Object.assign(headers, { 'x-access-token': token, 'Cache-Control': 'no-cache', Pragma: 'no-cache' });
    const wrapped = payload instanceof UnwrappedBody ? payload.body : { data: payload };
    const body = method === 'POST' || method === 'PUT' ? wrapped : undefined;
    if (body || !(isNative || isForeign)) headers['Content-Type'] = 'application/json';

    const url = isForeign ? rte : `${environment.origin}/apiv1/${rte}`;
    const reply = await this.connection.send({ method, url, headers, body, ...options });
    // A late reply to a request from an earlier login must not renew or end the current session.
    if (!isForeign && loginId === this.session.loginId) this.updateSession(reply, keepsSession);
    return parseReply<T>(reply, keepsEmptyRows);
  }

  private updateSession({ status, token }: HttpReply, keepsSession?: boolean) {
    const endedText = SESSION_END_TEXTS[status];
    if (!endedText && token && status < 300) this.session.store('x-access-token', token);
    // A tab without a login must not log out the other tabs.
    if (endedText && !keepsSession && this.session.storedText('x-access-token')())
      this.sessionEndHandler.expire(endedText);
  }
}

function parseReply<T>({ status, body }: HttpReply, keepsEmptyRows?: boolean): ApiReply<T> {
  if (LOST_REPLY_STATUSES.includes(status)) throw new Error(`No reply from the server: ${status}`);
  const isGood = status >= 200 && status < 300 && !endsSession(status);
  try {
    const reply: ApiReply<T> = removeNullRows(JSON.parse(body), keepsEmptyRows) ?? {};
    if (isGood) return { ...reply, status: Number(reply.status) };
    return {
      status,
      message: TECHNICAL_MESSAGE.test(reply.message ?? '') ? undefined : reply.message,
      isError: true,
    };
  } catch (unreadable) {
    if (isGood) throw unreadable;
    return { status, isError: true };
  }
}

/** Removes `null` rows from lists of records. In a list of lists, `null` becomes an empty list. */
function removeNullRows<T>(value: T, keepsEmptyRows?: boolean): T {
  if (Array.isArray(value)) {
    const placeholder = value.some(Array.isArray) ? [] : keepsEmptyRows && {};
    const isOfRecords = value.every((it) => typeof it === 'object');
    const filled = () => value.map((it) => it ?? placeholder).filter(Boolean);
    return (isOfRecords ? filled() : value).map((it) => removeNullRows(it, keepsEmptyRows)) as T;
  }
  if (!value || typeof value !== 'object') return value;
  for (const [key, inner] of Object.entries(value))
    if (inner && typeof inner === 'object')
      (value as Record<string, unknown>)[key] = removeNullRows(inner, keepsEmptyRows);
  return value;
}
