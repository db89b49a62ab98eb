import { isNothing } from './replies';
import type { ApiReply } from './session.records';

type SendRequest = <T>(rte: string, post: unknown) => Promise<ApiReply<T> | undefined>;

interface RereadOptions<T> {
  post?: unknown;
  /** The data to return if the server refuses. */
  fallback?: T;
}

/** Statuses of an overloaded server: the request is repeated once. */
const BUSY_STATUSES = [429, 503];

/**
 * Re-reads records right before a save, to find out what colleagues have changed: step 3 in docs/sending.md. A form's
 * `reread()` calls `get()`, `list()` or `row()`, which return
 *
 * - the current data; `null` or `[]` if there is none;
 * - `undefined` if no reply comes: then nothing is sent;
 * - `fallback`, the data on the screen, if the server refuses: then `isRefused` is true.
 *
 * The user sees no message, and is never logged out.
 */
export class FreshReader {
  private outcome: 'answered' | 'refused' | 'lost' = 'answered';

  constructor(private readonly send: SendRequest) {}

  get isRefused() {
    return this.outcome === 'refused';
  }

  async get<T>(rte: string, { post, fallback }: RereadOptions<T> = {}): Promise<T | null | undefined> {
    let reply = await this.send<T>(rte, post);
    if (BUSY_STATUSES.includes(reply?.status ?? 0)) {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      reply = await this.send<T>(rte, post);
    }
    if (!reply) this.outcome = 'lost';
    const { status, data } = reply ?? {};
    const found = isNothing(data) ? null : data!;
    return status === 200 && typeof found === 'object' ? found : reply && this.noteRefusal(fallback);
  }

  async list<T>(rte: string, options?: RereadOptions<T[]>): Promise<T[] | undefined> {
    const rows = await this.get<T[]>(rte, options);
    if (rows === null) return [];
    return !rows || Array.isArray(rows) ? rows : this.noteRefusal(options?.fallback);
  }

  async row<T>(rte: string, isWanted: (row: T) => boolean, { post, fallback }: RereadOptions<T> = {}) {
    const rows = await this.list<T>(rte, { post, fallback: fallback && [fallback] });
    return rows && (rows.find(isWanted) ?? null);
  }

  private noteRefusal<T>(fallback: T) {
    if (this.outcome === 'answered') this.outcome = 'refused';
    return fallback;
  }
}
