import { isNothing, questionOf } from './replies';
import type { ApiReply } from './session.records';

/** The data of earlier replies, by request (see `questionOf()`). Used if the server refuses the same request later. */
export type Answers = Map<string, unknown>;

type Send = <T>(rte: string, post: unknown) => Promise<ApiReply<T> | undefined>;

interface LookOptions<T> {
  /** The request's body. With a body it is a POST, otherwise a GET. */
  post?: unknown;
  /** The data that the screen shows. It is used if the server refuses the request and there is no newer data. */
  or?: T;
}

/** Statuses of an overloaded server. The request is repeated once, a second later. */
const BUSY = [429, 503];

/**
 * Re-reads records right before a save, to find out what colleagues have changed since the screen was loaded. See step
 * 3 in docs/sending.md.
 *
 * `Ask.look()` creates one for each save, and the form's `read()` calls `get()`, `list()` or `row()` on it:
 *
 * - They return the current data: `null` or `[]` if there is none.
 * - If no reply comes, they return `undefined`. Then nothing is sent.
 * - If the server refuses, they return the last known data, and `isRefused` is true.
 *
 * The user sees no message in any of these cases, and stays logged in even if the reply says that the session has
 * ended.
 */
export class Look {
  private state: 'answered' | 'refused' | 'lost' = 'answered';

  /** `before`: the data from earlier attempts to save the form. Used if the server refuses to send it now. */
  constructor(
    private readonly send: Send,
    private readonly before: Answers = new Map(),
  ) {}

  /** Whether the server has refused at least one of the requests, and has replied to all others. */
  get isRefused() {
    return this.state === 'refused';
  }

  async get<T>(rte: string, { post, or }: LookOptions<T> = {}): Promise<T | null | undefined> {
    let reply = await this.send<T>(rte, post);
    if (BUSY.includes(reply?.status ?? 0)) {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      reply = await this.send<T>(rte, post);
    }
    if (!reply) this.state = 'lost';
    const question = questionOf(rte, post);
    const { status, data } = reply ?? {};
    const found = isNothing(data) ? null : data!;
    // Data that is neither a record nor a list, such as a text, counts as a refusal.
    if (status !== 200 || typeof found !== 'object')
      return reply && this.refused(this.before.has(question) ? (this.before.get(question) as T) : or);
    this.before.set(question, found);
    return found;
  }

  /** Returns the rows of a list: `[]` if there are none. */
  async list<T>(rte: string, options?: LookOptions<T[]>): Promise<T[] | undefined> {
    const rows = await this.get<T[]>(rte, options);
    if (rows === null) return [];
    return !rows || Array.isArray(rows) ? rows : this.refused(options?.or);
  }

  /** Returns the row for which `isIt` is true; `null` if the list doesn't contain it any more. */
  async row<T>(rte: string, isIt: (row: T) => boolean, { post, or }: LookOptions<T> = {}) {
    const rows = await this.list<T>(rte, { post, or: or && [or] });
    return rows && (rows.find(isIt) ?? null);
  }

  private refused<T>(or: T) {
    if (this.state === 'answered') this.state = 'refused';
    return or;
  }
}
