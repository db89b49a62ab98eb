import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Loadable } from '@app/providers/loadable';
import { RecordForm } from '@app/town/record-form/record-form';

/** A row that the user has opened, and its list. */
export interface OpenedRow<Row> {
  list: Loadable<Row[]>;
  /** the request that loads the list */
  listRequest: readonly [rte: string, post: object];
  isSameRow: (row: Row) => boolean;
}

/** Reads a row again. Returns null if the row was deleted, undefined if the list can't be read. */
export async function rereadRow<Row>(
  { list, listRequest: [rte, post], isSameRow }: OpenedRow<Row>,
  reader: FreshReader,
) {
  const rows = await reader.list<Row>(rte, { post });
  if (rows) list.setData(rows);
  // Without this copy, the screen wouldn't reload the list.
  else list.value.update((rows) => [...rows]);
  return rows && (rows.find(isSameRow) ?? null);
}

/** Whether the row is missing in its list. If the last load has failed or isn't finished, reloads the list first. */
export async function isRowDeleted<Row>({ list, isSameRow }: Pick<OpenedRow<Row>, 'list' | 'isSameRow'>) {
  if (list.state() !== 'ready') await list.reload?.();
  return list.state() === 'ready' && !list.value().some(isSameRow);
}

/** Shows the saved values at once: reloading the list may be slow. */
export const updateRowInList = <Row>(
  { list, isSameRow }: Pick<OpenedRow<Row>, 'list' | 'isSameRow'>,
  update: (row: Row) => Row,
) => list.value.update((rows) => rows.map((row) => (isSameRow(row) ? update(row) : row)));

/** Returns a form that reads the row again before a save. `whyReadOnly` says why the row can't be changed any more. */
export const createRereadableForm = <Row>(
  openedRow: OpenedRow<Row>,
  row: Row,
  createForm: (row: Row) => RecordForm,
  whyReadOnly: (now: Row) => string | undefined = () => undefined,
) => ({
  ...createForm(row),
  reread: async (reader: FreshReader) => {
    const latestRow = await rereadRow(openedRow, reader);
    return latestRow && { ...createForm(latestRow), whyReadOnly: whyReadOnly(latestRow) };
  },
});
