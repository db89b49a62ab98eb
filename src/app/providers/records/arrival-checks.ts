import { Injectable, inject } from '@angular/core';
import { IsSameValue, Values, createComparer } from './changes';
import { hasChangeArrived } from './decide';
import { Arrival, ArrivalCheck, SentRequest } from './sent-request';
import type { SharedRecord } from './shared-record';
import { mentionsAnyFile, simplifyTexts, sameValue } from '../compare';
import { Api } from '../api-service/api';
import { Messages } from '../messages';

type Row = Record<string, unknown>;

/** The list where `forNewRecord()` looks for a new record if no reply comes. */
export interface RecordList<T extends object = Row, Data = readonly T[]> {
  rte: string;
  post?: unknown;
  /** If the reply's data isn't simply a list, returns the rows in it. */
  rowsIn?: (data: Data) => readonly T[] | undefined;
  /** Returns the row's id, or something else that distinguishes it, such as `JSON.stringify(row)`. */
  idOf: (row: T) => unknown;
  /** Describes a row in the question "Is this the one you sent?" */
  nameOf: (row: T) => string | Promise<string>;
  /** Whether a row looks like the record that was sent; undefined if nobody can tell. */
  isSimilar?: (row: T, sent: SentRequest) => boolean | undefined;
  /** Whether a new row is certainly the user's, for example because it has their name. */
  isOwn?: (row: T, sent: SentRequest) => boolean;
  /** Whether a saved record can be missing in this list. */
  mightOmitRecord?: boolean;
  /** Returns the data that the lost reply would have contained. Default: `{ insertId }`. */
  toReplyData?: (row: T) => unknown;
}

function hasSameValues<T extends object>(
  row: T,
  { body, changedParts = {} }: SentRequest,
): boolean | undefined {
  const sentValues: Row = Object.assign({}, [body].flat()[0], ...Object.values(changedParts));
  const comparable = Object.entries(sentValues).filter(
    ([key, value]) =>
      value !== '' && value != null && typeof value !== 'object' && row[key as keyof T] != null,
  );
  const hasText = comparable.some(([, value]) => typeof value === 'string');
  return hasText ? comparable.every(([key, value]) => sameValue(row[key as keyof T], value)) : undefined;
}

function findNewRows<T>(rows: readonly T[], idOf: (row: T) => unknown, knownIds: readonly unknown[] = []) {
  const unmatchedIds = [...knownIds];
  return rows.filter((row) => {
    const index = unmatchedIds.indexOf(idOf(row));
    if (index >= 0) unmatchedIds.splice(index, 1);
    return index < 0;
  });
}

/**
 * Finds out whether a request has arrived although its reply was lost. `forNewRecord()` creates an `ArrivalCheck` for a new
 * record, `forChange()` one for a change.
 *
 * `Delivery` runs the check right after a reply was lost. If the request hasn't arrived, or if nobody can tell, the
 * form stays open. The app then checks again before the next save, and when the form is opened again. See
 * docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class ArrivalChecks {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);

  /** If no reply came, looks for the new record in its list. Asks the user if it only finds a similar one. */
  forNewRecord<T extends object, Data = readonly T[]>(getList: () => RecordList<T, Data>): ArrivalCheck {
    const readRows = async ({
      rte,
      post,
      rowsIn,
    }: RecordList<T, Data>): Promise<readonly T[] | undefined> => {
      const data = await this.api.createFreshReader().get<Data>(rte, { post });
      if (!data) return data === null ? [] : undefined;
      let rows: unknown;
      try {
        rows = rowsIn ? (rowsIn(data) ?? []) : data;
      } catch {
        // A reply in an unexpected format counts as no reply.
      }
      return Array.isArray(rows) ? rows : undefined;
    };
    return {
      existingIds: async () => {
        const list = getList();
        return (await readRows(list))?.map(list.idOf);
      },
      run: async (sent) => {
        const list = getList();
        const { idOf, nameOf, isSimilar = hasSameValues, isOwn } = list;
        const { toReplyData = (row: T) => ({ insertId: idOf(row) }) } = list;
        const allRows = await readRows(list);
        if (!allRows) return undefined;
        const newRows = findNewRows(allRows, idOf, sent.existingIds);
        const isCertain = (row: T) =>
          mentionsAnyFile(row, sent.photos) || (!!sent.existingIds && !!isOwn?.(row, sent));
        const certain = newRows.find(isCertain);
        if (certain) return { data: toReplyData(certain) };
        // If other rows show their photos, the new record's row would, too: then it hasn't arrived.
        const others = newRows.length ? newRows : allRows;
        if (mentionsAnyFile(others, sent.photos.map(folderOf).filter(Boolean))) return false;
        if (!newRows.length) return list.mightOmitRecord ? undefined : false;
        const plainSent = simplifyTexts(sent);
        const compared = newRows.map((row) => [row, isSimilar(simplifyTexts(row), plainSent)] as const);
        if (compared.every(([, isSimilarRow]) => isSimilarRow === undefined)) return undefined;
        const similar = compared.filter(([, isSimilarRow]) => isSimilarRow);
        // Without `existingIds`, an older record could be taken for the new one.
        if (similar.length && sent.photos.length && !sent.existingIds) return undefined;
        for (const [row] of similar) {
          const name = `Found in the list: ${await nameOf(row)}`;
          const answer = await this.messages.confirm('Is this the one you sent?', name, 'Yes', 'No');
          if (answer !== false) return answer && { data: toReplyData(row) };
          // The row isn't the user's. Note its id, so that they aren't asked again.
          sent.existingIds = [...(sent.existingIds ?? []), idOf(row)];
        }
        return false;
      },
    };
  }

  /** If no reply came, reads the record again to see whether the change has arrived. */
  forChange<Row>(record: SharedRecord<Row>, rowBeforeSave?: Row): ArrivalCheck {
    return {
      run: async (sent) => {
        const rowBefore = rowBeforeSave ?? record.seenVersion();
        const reader = this.api.createFreshReader();
        const row = await record.reread(reader, sent);
        const hasArrived =
          row === undefined || reader.isRefused ? undefined : hasChangeArrived(record, row, sent);
        if (hasArrived) return { data: undefined };
        const isChangedAgain =
          row &&
          rowBefore &&
          isChangedByOthers(
            record.values(row),
            record.values(rowBefore),
            sent,
            createComparer(record.numericKeys?.()),
          );
        return isChangedAgain ? undefined : (hasArrived as Arrival);
      },
    };
  }
}

const isChangedByOthers = (
  latestValues: Values,
  valuesBefore: Values,
  { changedValues }: SentRequest,
  isSame: IsSameValue,
) =>
  Object.keys(changedValues ?? {}).some(
    (key) =>
      key in latestValues &&
      ![changedValues![key], valuesBefore[key]].some((value) => isSame(key, value, latestValues[key])),
  );

const folderOf = (photoUrl: string) => photoUrl.slice(0, photoUrl.lastIndexOf('/') + 1);
