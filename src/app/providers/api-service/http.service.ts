import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Connection, Received, HttpRequest } from '../device/connection';
import { SignOut } from '../sign-out';
import { Session } from './session';
import { ApiReply } from './session.records';

/** How the server says that the session has ended. */
const ENDED: Record<number, string | undefined> = {
  403: 'Session expired. Please relogin app.',
  406: 'Session expired. Please relogin app.',
  257: 'Session Expired',
  258: 'Session Expired',
  259: 'Session Expired',
};
export const endsSession = (status: number) => status in ENDED;
/** What tells of a fault in a server's program: nobody in the street can read it. */
const TECHNICAL =
  /[<>{}[\]]|\w_\w|:\/\/|\b(undefined|null|SQL|\w+(Error|Exception)|E(CONN\w+|TIMEDOUT|NOTFOUND)|status code|Internal Server|Bad Request)\b/;
/** Someone on the way gave up waiting for the server. */
const LOST = [408, 502, 504, 520, 522, 524];

/** A body that goes out as it is: some routes know no envelope. */
export class Bare {
  constructor(readonly body: object) {}
}

interface How extends Pick<HttpRequest, 'ms' | 'signal' | 'onProgress' | 'once'> {
  /** whether a row's place tells what it is: one that is null leaves an empty record there */
  inPlace?: boolean;
  /** whether the session goes on though the server says it is over: what nobody has asked for ends none */
  endsNothing?: boolean;
}

/** Requests to the municipal server, with the session's token, which each reply may renew. */
@Injectable({ providedIn: 'root' })
export class HTTPService {
  private readonly connection = inject(Connection);
  private readonly session = inject(Session);
  private readonly signOut = inject(SignOut);

  /**
   * Sends to a route, or to an address of another server, which knows no session. Fails when no reply can be
   * read: what was sent may have arrived all the same.
   */
  async send<T>(
    method: HttpRequest['method'],
    rte: string,
    payload: unknown,
    { inPlace, endsNothing, ...how }: How,
  ): Promise<ApiReply<T>> {
    const foreign = /^https?:\/\//i.test(rte);
    const { login } = this.session;
    const { native } = this.connection;
    const headers: Record<string, string> = { Accept: 'application/json' };
    const token = this.session.text('x-access-token')();
    // phones name it also before there is one
    if (native && !foreign) headers['x-access-token'] = '';
    if (token && !foreign)
      Object.assign(headers, { 'x-access-token': token, 'Cache-Control': 'no-cache', Pragma: 'no-cache' });
    const wrapped = payload instanceof Bare ? payload.body : { data: payload };
    const body = method === 'POST' || method === 'PUT' ? wrapped : undefined;
    if (body || !(native || foreign)) headers['Content-Type'] = 'application/json';

    const url = foreign ? rte : `${environment.origin}/apiv1/${rte}`;
    const reply = await this.connection.send({ method, url, headers, body, ...how });
    // A late reply to an earlier session neither renews nor ends the next one.
    if (!foreign && login === this.session.login) this.follow(reply, endsNothing);
    return read<T>(reply, inPlace);
  }

  private follow({ status, token }: Received, endsNothing?: boolean) {
    const ended = ENDED[status];
    if (!ended && token && status < 300) this.session.store('x-access-token', token);
    // Without a login here, what is stored belongs to another tab.
    if (ended && !endsNothing && this.session.text('x-access-token')()) this.signOut.expire(ended);
  }
}

function read<T>({ status, body }: Received, inPlace?: boolean): ApiReply<T> {
  if (LOST.includes(status)) throw new Error(`No reply from the server: ${status}`);
  const good = status >= 200 && status < 300 && !endsSession(status);
  try {
    const reply: ApiReply<T> = withoutGaps(JSON.parse(body), inPlace) ?? {};
    if (good) return { ...reply, status: Number(reply.status) };
    return {
      status,
      message: TECHNICAL.test(reply.message ?? '') ? undefined : reply.message,
      isError: true,
    };
  } catch (unreadable) {
    if (good) throw unreadable;
    return { status, isError: true };
  }
}

/**
 * Lists of records without those that are null: no screen expects a row without anything in it. Among lists, whose
 * place tells what they are, it is an empty one.
 */
function withoutGaps<T>(value: T, inPlace?: boolean): T {
  if (Array.isArray(value)) {
    const gap = value.some(Array.isArray) ? [] : inPlace && {};
    const ofRecords = value.every((it) => typeof it === 'object');
    const records = () => value.map((it) => it ?? gap).filter(Boolean);
    return (ofRecords ? records() : value).map((it) => withoutGaps(it, inPlace)) as T;
  }
  if (!value || typeof value !== 'object') return value;
  for (const [key, inner] of Object.entries(value))
    if (inner && typeof inner === 'object')
      (value as Record<string, unknown>)[key] = withoutGaps(inner, inPlace);
  return value;
}
