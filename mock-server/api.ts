import type { Context, Hono } from 'hono';
import type { UserRecord } from '@app/providers/api-service/session.records';
import { findAccountByToken } from './accounts.ts';
import type { Account } from './accounts.ts';
import { ALLOWED_KEYS } from './bodies.ts';
import { storePhoto } from './photos.ts';

/* eslint-disable @typescript-eslint/no-explicit-any -- bodies are whatever a screen posts */

/** A request: its parameters, the `data` of its body, and who sent it. */
export interface Call<Body = any> {
  params: Record<string, string>;
  body: Body;
  /** the logged-in user, in the chosen position */
  me: UserRecord;
  /** the sender's account; login routes set it */
  account: Account;
}

/** Thrown or returned by a route that refuses a request. The reply's HTTP status is 200 nevertheless. */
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

type RouteFunction = (call: Call) => unknown;
type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

/** Routes that work without a login. */
const PUBLIC_ROUTES = /^(auth2|open|support\/district)\//;

/** Part of every reply: the user may do everything. */
const ALL_PERMISSIONS = [{ slct_in: 1, insrt_in: 1, updt_in: 1, dlte_in: 1, exprt_in: 1 }];

/** Parses a request's body. Stores its photos, and replaces them with their addresses. */
const parseBody = (text: string): { data?: any } =>
  JSON.parse(text, (_, value) => (/^data:[^,]*;base64,/.test(value) ? storePhoto(value) : value));

/** Returns the keys of a body that `ALLOWED_KEYS` doesn't allow, and required keys that are missing. */
function findWrongKeys(path: string, body: unknown): string[] {
  const known = (ALLOWED_KEYS[path] ?? '').split(/\s+/);
  const sent = [body].flat().flatMap((it) => (typeof it === 'object' && it ? Object.keys(it) : []));
  if (known.includes('…')) return known.filter((key) => key !== '…' && !sent.includes(key));
  return [...new Set(sent)].filter((key) => !known.includes(key));
}

/**
 * Registers the routes of all features, below `/apiv1/`. A route's function returns the reply's `data`, or throws or
 * returns a `Refusal`.
 *
 * - `get` and `post`: for routes that only read, or that mark a notification as read.
 * - `change`, `changeByGet`, `put` and `delete`: for routes that store or send something. They refuse a body with keys
 *   that `ALLOWED_KEYS` doesn't list.
 */
export class Api {
  private readonly app: Hono;
  private readonly changingHandlers = new Set<unknown>();
  /** The paths of the routes that need an entry in `ALLOWED_KEYS`. */
  readonly routesWithBody: string[] = [];

  constructor(app: Hono) {
    this.app = app;
  }

  /** `isChangingRoute` is false for routes that only read. */
  private register(method: Method, path: string, run: RouteFunction, isChangingRoute = true) {
    const handler = async (c: Context) => {
      const account = findAccountByToken(c.req.header('x-access-token'));
      if (!account && !PUBLIC_ROUTES.test(path))
        return c.json({ status: 403, message: 'Please log in' }, 403);
      const { data: body } = method === 'POST' || method === 'PUT' ? parseBody(await c.req.text()) : {};
      const call: Call = {
        params: c.req.param(),
        body,
        account: account!,
        me: account?.record as UserRecord,
      };
      let data: unknown;
      try {
        const wrong = isChangingRoute ? findWrongKeys(path, body) : [];
        if (wrong.length) {
          const message = `${method} ${path}: unknown or missing keys: ${wrong.join(', ')} (mock-server/bodies.ts)`;
          // Also print the message here: most forms don't show it.
          console.error(message);
          throw new Refusal(message, 400);
        }
        data = await run(call);
      } catch (thrown) {
        if (!(thrown instanceof Refusal)) throw thrown;
        data = thrown;
      }
      if (call.account) c.header('x-access-token', call.account.token);
      // Tests can read this header even if the browser has dropped the reply's body.
      c.header('x-status', String(data instanceof Refusal ? data.status : 200));
      if (data instanceof Refusal) return c.json(data);
      return c.json({ status: 200, data, message: '', perm: ALL_PERMISSIONS });
    };
    this.app.on(method, `/apiv1/${path}`, handler);
    if (isChangingRoute) this.changingHandlers.add(handler);
    if (isChangingRoute && (method === 'POST' || method === 'PUT')) this.routesWithBody.push(path);
    return this;
  }

  /** Registers a route of the server for waste scans. It needs no login, and no `data` in the body. */
  registerScanRoute(path: string, run: (body: any) => unknown) {
    this.app.post(`/apiv1/${path}`, async (c) => c.json({ status: 200, data: run(await c.req.json()) }));
    return this;
  }

  get(path: string, run: RouteFunction) {
    return this.register('GET', path, run, false);
  }

  post(path: string, run: RouteFunction) {
    return this.register('POST', path, run, false);
  }

  change(path: string, run: RouteFunction) {
    return this.register('POST', path, run);
  }

  changeByGet(path: string, run: RouteFunction) {
    return this.register('GET', path, run);
  }

  put(path: string, run: RouteFunction) {
    return this.register('PUT', path, run);
  }

  delete(path: string, run: RouteFunction) {
    return this.register('DELETE', path, run);
  }

  /** Whether a request does more than read: it stores a record or sends a one-time code, for example. */
  isChangingRoute(method: string, url: string) {
    const { router, getPath } = this.app;
    const [[found]] = router.match(method, getPath(new Request(url)));
    if (!found) throw new Error(`No such route: ${method} ${url}`);
    return this.changingHandlers.has(found[0][0]);
  }
}
