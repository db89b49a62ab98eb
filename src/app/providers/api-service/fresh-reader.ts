import { isNothing } from './replies';
import type { ApiReply } from './session.records';

type Send = <T>(rte: string, post: unknown) => Promise<ApiReply<T> | undefined>;

interface RereadOptions<T> {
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
 * - `or`, the data on the screen, if the server refuses: then `isRefused` is true.
 *
 * The user sees no message, and is never logged out.
 */
export class FreshReader {
  private state: 'answered' | 'refused' | 'lost' = 'answered';

  constructor(private readonly send: Send) {}

  get isRefused() {
    return this.state === 'refused';
  }

  async get<T>(rte: string, { post, or }: RereadOptions<T> = {}): Promise<T | null | undefined> {
    let reply = await this.send<T>(rte, post);
    if (BUSY.includes(reply?.status ?? 0)) {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      reply = await this.send<T>(rte, post);
    }
    if (!reply) this.state = 'lost';
    const { status, data } = reply ?? {};
    const found = isNothing(data) ? null : data!;
    return status === 200 && typeof found === 'object' ? found : reply && this.refused(or);
  }

  async list<T>(rte: string, options?: RereadOptions<T[]>): Promise<T[] | undefined> {
    const rows = await this.get<T[]>(rte, options);
    if (rows === null) return [];
    return !rows || Array.isArray(rows) ? rows : this.refused(options?.or);
  }

  async row<T>(rte: string, isIt: (row: T) => boolean, { post, or }: RereadOptions<T> = {}) {
    const rows = await this.list<T>(rte, { post, or: or && [or] });
    return rows && (rows.find(isIt) ?? null);
  }

  private refused<T>(or: T) {
    if (this.state === 'answered') this.state = 'refused';
    return or;
  }
}
