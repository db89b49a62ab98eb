import { isNothing, questionOf } from './replies';
import type { ApiReply } from './session.records';

/** The data of earlier replies, by request. Used if the server refuses the same request later. */
export type Answers = Map<string, unknown>;

type Send = <T>(rte: string, post: unknown) => Promise<ApiReply<T> | undefined>;

interface LookOptions<T> {
  post?: unknown;
  /** The data to return if the server refuses. */
  or?: T;
}

/** Statuses of an overloaded server: the request is repeated once. */
const BUSY = [429, 503];

/**
 * Re-reads records right before a save, to find out what colleagues have changed: step 3 in docs/sending.md. A form's
 * `read()` calls `get()`, `list()` or `row()`, which return
 *
 * - the current data; `null` or `[]` if there is none;
 * - `undefined` if no reply comes: then nothing is sent;
 * - the last known data if the server refuses, or `undefined` if there is none: then `isRefused` is true.
 *
 * The user sees no message, and is never logged out.
 */
export class Look {
  private state: 'answered' | 'refused' | 'lost' = 'answered';

  constructor(
    private readonly send: Send,
    private readonly before: Answers = new Map(),
  ) {}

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
    if (status !== 200 || typeof found !== 'object')
      return reply && this.refused(this.before.has(question) ? (this.before.get(question) as T) : or);
    this.before.set(question, found);
    return found;
  }

  async list<T>(rte: string, options?: LookOptions<T[]>): Promise<T[] | undefined> {
    const rows = await this.get<T[]>(rte, options);
    if (rows === null) return [];
    return !rows || Array.isArray(rows) ? rows : this.refused(options?.or);
  }

  async row<T>(rte: string, isIt: (row: T) => boolean, { post, or }: LookOptions<T> = {}) {
    const rows = await this.list<T>(rte, { post, or: or && [or] });
    return rows && (rows.find(isIt) ?? null);
  }

  private refused<T>(or: T) {
    if (this.state === 'answered') this.state = 'refused';
    return or;
  }
}
