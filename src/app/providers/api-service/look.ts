import { isNothing, questionOf } from './replies';
import type { ApiReply } from './session.records';

/** What the server has answered last, by what it was asked. */
export type Answers = Map<string, unknown>;

type Send = <T>(rte: string, post: unknown) => Promise<ApiReply<T> | undefined>;

interface Asked<T> {
  /** The body, for routes that take their question so. */
  post?: unknown;
  /** What the screen has of it: that holds where the server has always refused to tell. */
  or?: T;
}

/** What stands before the server has too much to do just now. */
const BUSY = [429, 503];

/**
 * A look at how things are by now, before something is sent. The user isn't told of it, and no session ends with it.
 * Its answers are null where there is nothing, and undefined where no reply came.
 */
export class Look {
  private state: 'answered' | 'refused' | 'lost' = 'answered';

  /** `before`: the answers to earlier looks. They hold where the server refuses to tell now. */
  constructor(
    private readonly send: Send,
    private readonly before: Answers = new Map(),
  ) {}

  /** Whether the server has refused to tell something, and everything else was answered. */
  get isRefused() {
    return this.state === 'refused';
  }

  async get<T>(rte: string, { post, or }: Asked<T> = {}): Promise<T | null | undefined> {
    let reply = await this.send<T>(rte, post);
    if (BUSY.includes(reply?.status ?? 0)) {
      await new Promise((go) => setTimeout(go, 1000));
      reply = await this.send<T>(rte, post);
    }
    if (!reply) this.state = 'lost';
    const asked = questionOf(rte, post);
    const { status, data } = reply ?? {};
    const answer = isNothing(data) ? null : data!;
    // A text in place of a record tells nothing of that.
    if (status !== 200 || typeof answer !== 'object')
      return reply && this.refused(this.before.has(asked) ? (this.before.get(asked) as T) : or);
    this.before.set(asked, answer);
    return answer;
  }

  /** Rows: an empty list when there are none. */
  async list<T>(rte: string, asked?: Asked<T[]>): Promise<T[] | undefined> {
    const rows = await this.get<T[]>(rte, asked);
    if (rows === null) return [];
    return !rows || Array.isArray(rows) ? rows : this.refused(asked?.or);
  }

  /** A row of a list: null when it isn't there any more. */
  async row<T>(rte: string, isIt: (row: T) => boolean, { post, or }: Asked<T> = {}) {
    const rows = await this.list<T>(rte, { post, or: or && [or] });
    return rows && (rows.find(isIt) ?? null);
  }

  private refused<T>(or: T) {
    if (this.state === 'answered') this.state = 'refused';
    return or;
  }
}
