import type { Context, Hono } from 'hono';
import type { UserRecord } from '@app/providers/api-service/session.records';
import { accountOf } from './accounts.ts';
import type { Account } from './accounts.ts';
import { BODIES } from './bodies.ts';
import { keepPhoto } from './photos.ts';

/* eslint-disable @typescript-eslint/no-explicit-any -- bodies are whatever a screen posts */

/** What a route is given: the path's values, the body's `data`, and who asks. */
export interface Call<Body = any> {
  params: Record<string, string>;
  body: Body;
  /** the user record of the position that is logged in */
  me: UserRecord;
  /** a login sets it, and the reply carries its token */
  account: Account;
}

/** Thrown or returned by a route that refuses: the envelope's status and message. */
export class Refusal {
  readonly message: string;
  readonly status: number;
  readonly data?: unknown;

  constructor(message: string, status = 500, data?: unknown) {
    this.message = message;
    this.status = status;
    this.data = data;
  }
}

type Answer = (call: Call) => unknown;
type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

/** These answer before anyone has logged in. */
const OPEN = /^(auth2|open|support\/district)\//;

/** The permissions that come with every reply. */
const MAY_ALL = [{ slct_in: 1, insrt_in: 1, updt_in: 1, dlte_in: 1, exprt_in: 1 }];

/** Keeps the photos in what was posted, and puts their addresses in their places. */
const read = (text: string): { data?: any } =>
  JSON.parse(text, (_, value) => (/^data:[^,]*;base64,/.test(value) ? keepPhoto(value) : value));

/** Keys that the route doesn't know, or misses beside a whole record. */
function wrongKeys(path: string, body: unknown): string[] {
  const known = (BODIES[path] ?? '').split(/\s+/);
  const sent = [body].flat().flatMap((it) => (typeof it === 'object' && it ? Object.keys(it) : []));
  if (known.includes('…')) return known.filter((key) => key !== '…' && !sent.includes(key));
  return [...new Set(sent)].filter((key) => !known.includes(key));
}

/**
 * Registers a feature's routes below the server base, each wrapped in the reply envelope. `get` and `post` ask;
 * the others store or send something.
 */
export class Api {
  private readonly app: Hono;
  /** What answers the routes that store or send something. */
  private readonly changing = new Set<unknown>();
  /** Those of them that take a body. */
  readonly taking: string[] = [];

  constructor(app: Hono) {
    this.app = app;
  }

  /** Answers with what the function returns as `data`, or with its refusal. */
  private on(method: Method, path: string, answer: Answer, changes = true) {
    const handler = async (c: Context) => {
      const account = accountOf(c.req.header('x-access-token'));
      if (!account && !OPEN.test(path)) return c.json({ status: 403, message: 'Please log in' }, 403);
      const { data: body } = method === 'POST' || method === 'PUT' ? read(await c.req.text()) : {};
      const call: Call = {
        params: c.req.param(),
        body,
        account: account!,
        me: account?.record as UserRecord,
      };
      let data: unknown;
      try {
        const wrong = changes ? wrongKeys(path, body) : [];
        if (wrong.length) {
          const message = `${method} ${path}: unknown or missing keys: ${wrong.join(', ')} (sandbox/bodies.ts)`;
          // Most forms tell the user a text of their own.
          console.error(message);
          throw new Refusal(message, 400);
        }
        data = await answer(call);
      } catch (thrown) {
        if (!(thrown instanceof Refusal)) throw thrown;
        data = thrown;
      }
      if (call.account) c.header('x-access-token', call.account.token);
      // For tests: a browser may have dropped the reply itself by the time they ask.
      c.header('x-status', String(data instanceof Refusal ? data.status : 200));
      if (data instanceof Refusal) return c.json(data);
      return c.json({ status: 200, data, message: '', perm: MAY_ALL });
    };
    this.app.on(method, `/apiv1/${path}`, handler);
    if (changes) this.changing.add(handler);
    if (changes && (method === 'POST' || method === 'PUT')) this.taking.push(path);
    return this;
  }

  /** Another server, that of the collection's scans: it knows neither sessions nor envelopes around bodies. */
  scans(path: string, answer: (body: any) => unknown) {
    this.app.post(`/apiv1/${path}`, async (c) => c.json({ status: 200, data: answer(await c.req.json()) }));
    return this;
  }

  get(path: string, answer: Answer) {
    return this.on('GET', path, answer, false);
  }

  post(path: string, answer: Answer) {
    return this.on('POST', path, answer, false);
  }

  change(path: string, answer: Answer) {
    return this.on('POST', path, answer);
  }

  changeByGet(path: string, answer: Answer) {
    return this.on('GET', path, answer);
  }

  put(path: string, answer: Answer) {
    return this.on('PUT', path, answer);
  }

  delete(path: string, answer: Answer) {
    return this.on('DELETE', path, answer);
  }

  /** Whether a request stores or sends something. */
  changes(method: string, url: string) {
    const { router, getPath } = this.app;
    const [[found]] = router.match(method, getPath(new Request(url)));
    if (!found) throw new Error(`No such route: ${method} ${url}`);
    return this.changing.has(found[0][0]);
  }
}
