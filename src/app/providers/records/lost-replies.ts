import { Injectable, inject } from '@angular/core';
import { Same, Values, sameIn } from './changes';
import { stands } from './judge';
import { Finder, Found, Sent } from './sent';
import type { Shared } from './shared';
import { namesAny, sameValue, withoutHost } from '../same';
import { Ask } from '../api-service/ask';
import { Messages } from '../messages';

type Row = Record<string, unknown>;

/** Describes the list in which the server shows new records of a kind, so that `forNew()` can find one there. */
export interface Listed<T extends object = Row, Data = readonly T[]> {
  rte: string;
  /** The request's body, if the route needs one. */
  post?: unknown;
  /** Returns the rows in the reply's data. Default: the data itself. */
  rows?: (data: Data) => readonly T[] | undefined;
  /** Returns the row's id. If rows have none, returns whatever distinguishes them best. */
  idOf: (row: T) => unknown;
  /** Describes the row in the question whether it is the one that the user sent. */
  nameOf: (row: T) => string | Promise<string>;
  /**
   * Whether a row has the values that were sent; undefined if it doesn't show them. Default: compares the values whose
   * keys are the same in both.
   */
  isLike?: (row: T, sent: Sent) => boolean | undefined;
  /** Whether a new row can only be the user's own, for example because it has their name. If so, nobody is asked. */
  isOwn?: (row: T, sent: Sent) => boolean;
  /** Whether the server may store a record without listing it. If so, a list without new rows proves nothing. */
  mayLack?: boolean;
  /** Returns what the lost reply's data would have been for this row. Default: `{ insertId }`, with the row's id. */
  gives?: (row: T) => unknown;
}

/** Removes the host from a photo's address: the server may return another one than was sent. */
const withoutHostIn = (value: unknown) => (typeof value === 'string' ? withoutHost(value) : value);

/**
 * Whether a row has the values that were sent. Compares only keys that both have. Returns undefined if none of these
 * values is a text: equal numbers alone prove too little.
 */
function saysTheSame<T extends object>(row: T, { body, typed = {} }: Sent): boolean | undefined {
  const sentValues: Row = Object.assign({}, [body].flat()[0], ...Object.values(typed));
  const comparable = Object.entries(sentValues).filter(
    ([key, value]) =>
      value !== '' && value != null && typeof value !== 'object' && row[key as keyof T] != null,
  );
  const hasText = comparable.some(([, value]) => typeof value === 'string');
  return hasText
    ? comparable.every(([key, value]) => sameValue(withoutHostIn(row[key as keyof T]), withoutHostIn(value)))
    : undefined;
}

/**
 * Returns the rows that are new since `before`, a list of ids. Several rows may have the same id: if there are more of
 * them than before, only the additional ones are new.
 */
function newOf<T>(rows: readonly T[], idOf: (row: T) => unknown, before: readonly unknown[] = []) {
  const known = [...before];
  return rows.filter((row) => {
    const index = known.indexOf(idOf(row));
    if (index >= 0) known.splice(index, 1);
    return index < 0;
  });
}

/**
 * Creates finders, which check whether a request has arrived although its reply was lost: `forNew()` for a new record,
 * `forChange()` for a change.
 *
 * `Delivery` runs the finder right after a reply was lost. If the request still hasn't arrived, or nobody can tell, the
 * form stays open, and the check is repeated before the next attempt and when the form is opened again.
 *
 * A finder only reads from the server. If it finds a new record that might be a colleague's, it asks the user. See
 * docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class LostReplies {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);

  /**
   * For a new record: looks for it in its list. A new row with one of its photos, or one that `isOwn` accepts, is the
   * record. Otherwise the user is shown each new row with the same values, and asked whether it is theirs.
   */
  forNew<T extends object, Data = readonly T[]>(listed: () => Listed<T, Data>): Finder {
    const rowsOf = async ({ rte, post, rows }: Listed<T, Data>): Promise<readonly T[] | undefined> => {
      const data = await this.ask.look().get<Data>(rte, { post });
      if (!data) return data === null ? [] : undefined;
      let found: unknown;
      try {
        found = rows ? (rows(data) ?? []) : data;
      } catch {
        // The data isn't what `rows` expects. That counts like a missing reply.
      }
      return Array.isArray(found) ? found : undefined;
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
        const newRows = newOf(all, idOf, sent.before);
        const isCertain = (row: T) => namesAny(row, sent.photos) || (!!sent.before && !!isOwn?.(row, sent));
        const certain = newRows.find(isCertain);
        if (certain) return { data: gives(certain) };
        if (!newRows.length && list.mayLack) return undefined;
        // If new rows have photos from the same folder, this list shows photos. None of them is a sent one, so the
        // record hasn't arrived.
        if (!newRows.length || namesAny(newRows, sent.photos.map(folderOf).filter(Boolean))) return false;
        const compared = newRows.map((row) => [row, isLike(row, sent)] as const);
        if (compared.every(([, hasSameValues]) => hasSameValues === undefined)) return undefined;
        for (const [row] of compared.filter(([, hasSameValues]) => hasSameValues)) {
          const name = `Found in the list: ${await nameOf(row)}`;
          const answer = await this.messages.confirm('Is this the one you sent?', name, 'Yes', 'No');
          if (answer !== false) return answer && { data: gives(row) };
          // The user said no: they aren't asked about this row again.
          sent.before = [...(sent.before ?? []), idOf(row)];
        }
        return false;
      },
    };
  }

  /**
   * For a change: re-reads the record. The change has arrived if the record has all values that were sent, and hasn't
   * if it still has the old ones. Otherwise nobody can tell. `before`: the record before the change. Default: as the
   * screen shows it.
   */
  forChange<Row>(of: Shared<Row>, before?: Row): Finder {
    return {
      find: async (sent) => {
        const rowBefore = before ?? of.seen();
        const look = this.ask.look();
        const row = await of.read(look, sent);
        const hasArrived = row === undefined || look.isRefused ? undefined : stands(of, row, sent);
        if (hasArrived) return { data: undefined };
        const isChangedAgain =
          row &&
          rowBefore &&
          hasThirdValue(of.values(row), of.values(rowBefore), sent, sameIn(of.numbers?.()));
        return isChangedAgain ? undefined : (hasArrived as Found);
      },
    };
  }
}

/**
 * Whether the record now has a value that is neither the sent one nor the one before. A colleague has changed it since,
 * so the sent value may have been there in between.
 */
const hasThirdValue = (now: Values, before: Values, { to }: Sent, same: Same) =>
  Object.keys(to ?? {}).some(
    (key) => key in now && ![to![key], before[key]].some((value) => same(key, value, now[key])),
  );

const folderOf = (photoUrl: string) => photoUrl.slice(0, photoUrl.lastIndexOf('/') + 1);
