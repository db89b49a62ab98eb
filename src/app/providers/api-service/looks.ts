import { Injectable, inject } from '@angular/core';
import { Cover } from '../cover';
import { Found, Look, Sent, Values, merged, namesAny, sameValue } from '../sent';
import { Ask } from './ask';
import { Messages } from '../messages';

type Row = Record<string, unknown>;

/** Where the server lists the records of a kind. */
export interface Listed<T extends object = Row, Data = readonly T[]> {
  rte: string;
  /** what it is asked with, if that isn't in its route */
  post?: unknown;
  /** the rows in the reply, if it isn't made up of them */
  rows?: (data: Data) => readonly T[] | undefined;
  /** what tells one from the next */
  idOf: (row: T) => unknown;
  /** what a row is called, for the question "Is it this one?" */
  nameOf: (row: T) => string;
  /** the question, if it is another one */
  asks?: string;
  /** whether a row says what was sent, where their keys differ; undefined when nobody can tell */
  isLike?: (row: T, sent: Sent) => boolean | undefined;
  /** what the reply would have given of a row, if not just its new id */
  gives?: (row: T) => unknown;
}

/** What a user has changed of a record that others change, too. */
interface Change {
  /** the record as the user began */
  before: Values;
  changes: Values;
  /** what went out of it before without a reply: where the server says that, it is no colleague's */
  sent?: Values;
  /** the record by now: null if it is gone, undefined when nobody can tell */
  read: () => Promise<Values | null | undefined>;
  /** what a colleague has made of the values that both have changed */
  said: (keys: readonly string[], theirs: Values) => string;
}

/** Whether a row says the same as what was sent, as far as both name it. */
function saysTheSame<T extends object>(row: T, { body, typed = {} }: Sent): boolean | undefined {
  const said: Row = Object.assign({}, [body].flat()[0], ...Object.values(typed));
  const both = Object.entries(said).filter(
    ([key, value]) =>
      value !== '' && value != null && typeof value !== 'object' && row[key as keyof T] != null,
  );
  const isTelling = both.some(([, value]) => typeof value === 'string');
  return isTelling ? both.every(([key, it]) => sameValue(row[key as keyof T], it)) : undefined;
}

/** Ways to find out whether something has arrived whose reply was lost. Nothing is told when a look fails. */
@Injectable({ providedIn: 'root' })
export class Looks {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);

  /**
   * For what adds a record: it is there when a row has its photo. Without one the user is shown the new rows that say
   * the same, for a colleague's may.
   */
  forNew<T extends object, Data = readonly T[]>(listed: (sent?: Sent) => Listed<T, Data>): Look {
    const rowsOf = async ({ rte, post, rows }: Listed<T, Data>) => {
      const data = await this.read<Data>(rte, post);
      if (!data) return data === null ? [] : undefined;
      return (rows ? rows(data) : (data as unknown as readonly T[])) ?? [];
    };
    return {
      list: () => [listed().rte, listed().post],
      before: async () => {
        const list = listed();
        return (await rowsOf(list))?.map(list.idOf);
      },
      find: async (sent) => {
        const list = listed(sent);
        const { idOf, nameOf, asks = 'Is it this one?', isLike = saysTheSame } = list;
        const { gives = (row: T) => ({ insertId: idOf(row) }) } = list;
        const rows = (await rowsOf(list))?.filter((row) => !sent.before?.includes(idOf(row)));
        if (!rows) return undefined;
        const its = rows.find((row) => namesAny(row, sent.photos));
        if (its) return { data: gives(its) };
        if (!rows.length || namesAny(rows, sent.photos.map(folderOf).filter(Boolean))) return false;
        const judged = rows.map((row) => [row, isLike(row, sent)] as const);
        if (judged.every(([, isIt]) => isIt === undefined)) return undefined;
        for (const [row] of judged.filter(([, isIt]) => isIt)) {
          const isIt = await this.messages.confirm(`No reply came. ${asks}`, nameOf(row), 'Yes', 'No');
          if (isIt !== false) return isIt && { data: gives(row) };
        }
        return false;
      },
    };
  }

  /**
   * For what changes something: `judge` tells from what the route says now whether it has arrived, undefined when
   * that can't be told.
   */
  forChange<Data>(
    rte: (sent: Sent) => string | readonly [rte: string, post?: unknown],
    judge: (now: Data | null, sent: Sent) => boolean | undefined,
  ): Look {
    return {
      find: async (sent) => {
        const [route, post] = [rte(sent)].flat() as [string, unknown?];
        const now = await this.read<Data>(route, post);
        const isDone = now === undefined ? undefined : judge(now, sent);
        return isDone ? { data: undefined } : (isDone as Found);
      },
    };
  }

  /** For what adds a row to a list or takes one away: whether the row is there now tells whether that has arrived. */
  forRow<T>(
    list: string | readonly [rte: string, post?: unknown],
    isIt: (row: T) => unknown,
    isAdded = false,
  ) {
    return this.forChange<readonly T[]>(
      () => list,
      (rows) => !!rows?.some(isIt) === isAdded,
    );
  }

  /**
   * A record as the server has it by now, for a change that goes over it. Undefined when it can't be read: then nothing
   * is sent, and the user knows why.
   */
  async now<T>(read: () => Promise<T | null | undefined>): Promise<T | undefined> {
    const now = await this.cover.before(read);
    if (now) return now;
    const unread = 'Nothing was sent: what a colleague may have changed could not be read. Try again.';
    this.messages.toast(now === null ? 'This was deleted meanwhile.' : unread, 4000, { outcome: 'failure' });
    return undefined;
  }

  /** What the user has changed, over the record as it is by now. Undefined when nothing is to be sent. */
  async overNow({ before, changes, sent, read, said }: Change): Promise<Values | undefined> {
    const now = await this.now(read);
    return now && this.agreed(before, changes, now, (keys) => said(keys, now), sent);
  }

  /**
   * What the user has changed, over the record as it is now. Where a colleague has changed the same values, they read
   * `theirs` and decide; undefined when they don't. What the user has `sent` before, without a reply, is no colleague's.
   */
  async agreed(
    before: Values,
    changes: Values,
    now: Values,
    theirs: (keys: readonly string[]) => string,
    sent: Values = {},
  ) {
    const { record, clashes: changed } = merged(before, changes, now);
    const clashes = changed.filter((key) => !(key in sent) || !sameValue(now[key], sent[key]));
    if (!clashes.length) return record;
    const header = 'A colleague has changed this, too';
    const isMine = await this.messages.confirm(header, theirs(clashes), 'Save mine', 'Keep theirs');
    if (isMine === undefined) return undefined;
    return isMine ? record : { ...record, ...Object.fromEntries(clashes.map((key) => [key, now[key]])) };
  }

  private read<Data>(rte: string, post: unknown) {
    return this.ask.get<Data>(rte, { post, refused: '' });
  }
}

/** The folder of a photo: where others are named, this one would be, too. */
const folderOf = (url: string) => url.slice(0, url.lastIndexOf('/') + 1);
