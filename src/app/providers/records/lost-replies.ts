import { Injectable, inject } from '@angular/core';
import { Same, Values, sameIn } from './changes';
import { stands } from './judge';
import { Finder, Found, Sent } from './sent';
import type { Shared } from './shared';
import { namesAny, sameValue, withoutHost } from '../same';
import { Ask } from '../api-service/ask';
import { Messages } from '../messages';

type Row = Record<string, unknown>;

/** Where the server lists the records of a kind. */
export interface Listed<T extends object = Row, Data = readonly T[]> {
  rte: string;
  /** what the list is asked with, if the route doesn't say that */
  post?: unknown;
  /** the rows in the reply, if the reply is more than its rows */
  rows?: (data: Data) => readonly T[] | undefined;
  /** what tells a row from the next, as far as anything does */
  idOf: (row: T) => unknown;
  /** what a row is called, for the question whether it is the one that was sent */
  nameOf: (row: T) => string | Promise<string>;
  /** whether a row says what was sent, where their keys differ; undefined when nobody can tell */
  isLike?: (row: T, sent: Sent) => boolean | undefined;
  /** whether a new row can only be the user's own */
  isOwn?: (row: T, sent: Sent) => boolean;
  /** whether the server needn't keep a row for each: an unchanged list proves nothing then */
  mayLack?: boolean;
  /** what the reply would have given of a row, if not just its new id */
  gives?: (row: T) => unknown;
}

/** A photo counts by its path. */
const pathIn = (value: unknown) => (typeof value === 'string' ? withoutHost(value) : value);

/** Whether a row says the same as what was sent, as far as both name it. */
function saysTheSame<T extends object>(row: T, { body, typed = {} }: Sent): boolean | undefined {
  const said: Row = Object.assign({}, [body].flat()[0], ...Object.values(typed));
  const both = Object.entries(said).filter(
    ([key, value]) =>
      value !== '' && value != null && typeof value !== 'object' && row[key as keyof T] != null,
  );
  const isTelling = both.some(([, value]) => typeof value === 'string');
  return isTelling
    ? both.every(([key, it]) => sameValue(pathIn(row[key as keyof T]), pathIn(it)))
    : undefined;
}

/** The rows that weren't there before. Where several have the same id, there are as many new ones as there are more. */
function newOf<T>(rows: readonly T[], idOf: (row: T) => unknown, before: readonly unknown[] = []) {
  const known = [...before];
  return rows.filter((row) => {
    const at = known.indexOf(idOf(row));
    if (at >= 0) known.splice(at, 1);
    return at < 0;
  });
}

/** Finds out whether something has arrived, when no reply came. */
@Injectable({ providedIn: 'root' })
export class LostReplies {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);

  /**
   * For what adds a record: a row with the same photo is that record. Without photos the user is shown the new rows that
   * say the same, for they may be a colleague's.
   */
  forNew<T extends object, Data = readonly T[]>(listed: () => Listed<T, Data>): Finder {
    const rowsOf = async ({ rte, post, rows }: Listed<T, Data>): Promise<readonly T[] | undefined> => {
      const data = await this.ask.look().get<Data>(rte, { post });
      if (!data) return data === null ? [] : undefined;
      let its: unknown;
      try {
        its = rows ? (rows(data) ?? []) : data;
      } catch {
        // Data of another kind than expected tells nothing.
      }
      return Array.isArray(its) ? its : undefined;
    };
    return {
      list: () => [listed().rte, listed().post],
      idsThere: async () => {
        const list = listed();
        return (await rowsOf(list))?.map(list.idOf);
      },
      find: async (sent) => {
        const list = listed();
        const { idOf, nameOf, isLike = saysTheSame, isOwn } = list;
        const { gives = (row: T) => ({ insertId: idOf(row) }) } = list;
        const all = await rowsOf(list);
        if (!all) return undefined;
        const rows = newOf(all, idOf, sent.before);
        const isIts = (row: T) => namesAny(row, sent.photos) || (!!sent.before && !!isOwn?.(row, sent));
        const its = rows.find(isIts);
        if (its) return { data: gives(its) };
        if (!rows.length && list.mayLack) return undefined;
        if (!rows.length || namesAny(rows, sent.photos.map(folderOf).filter(Boolean))) return false;
        const judged = rows.map((row) => [row, isLike(row, sent)] as const);
        if (judged.every(([, isIt]) => isIt === undefined)) return undefined;
        for (const [row] of judged.filter(([, isIt]) => isIt)) {
          const name = `Found in the list: ${await nameOf(row)}`;
          const isIt = await this.messages.confirm('Is this the one you sent?', name, 'Yes', 'No');
          if (isIt !== false) return isIt && { data: gives(row) };
          sent.before = [...(sent.before ?? []), idOf(row)];
        }
        return false;
      },
    };
  }

  /**
   * For a change: arrived if all of it stands there, not arrived if all is as `before`. Anything else: nobody can tell.
   */
  forChange<Row>(of: Shared<Row>, before?: Row): Finder {
    return {
      find: async (sent) => {
        const seen = before ?? of.seen();
        const look = this.ask.look();
        const row = await of.read(look, sent);
        const isThere = row === undefined || look.isRefused ? undefined : stands(of, row, sent);
        if (isThere) return { data: undefined };
        const isOther =
          row && seen && isReplaced(of.values(row), of.values(seen), sent, sameIn(of.numbers?.()));
        return isOther ? undefined : (isThere as Found);
      },
    };
  }
}

/** Whether a value is neither what was sent nor what stood there before. */
const isReplaced = (now: Values, before: Values, { to }: Sent, same: Same) =>
  Object.keys(to ?? {}).some(
    (key) => key in now && ![to![key], before[key]].some((it) => same(key, it, now[key])),
  );

/** The folder of a photo: where others are named, this one would be, too. */
const folderOf = (url: string) => url.slice(0, url.lastIndexOf('/') + 1);
