import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Loadable } from '@app/providers/loadable';
import { RecordForm } from '@app/town/record-form/record-form';

/** A row that the user has opened, and its list. */
export interface RowOf<Row> {
  list: Loadable<Row[]>;
  /** the request that loads the list */
  asked: readonly [rte: string, post: object];
  isIt: (row: Row) => boolean;
}

/** Reads a row again. Returns null if the row was deleted, undefined if the list can't be read. */
export async function rowNow<Row>({ list, asked: [rte, post], isIt }: RowOf<Row>, reader: FreshReader) {
  const rows = await reader.list<Row>(rte, { post });
  if (rows) list.setData(rows);
  // Without this copy, the screen wouldn't reload the list.
  else list.value.update((known) => [...known]);
  return rows && (rows.find(isIt) ?? null);
}

/** Whether the row is missing in its list. If the last load has failed or isn't finished, reloads the list first. */
export async function isGone<Row>({ list, isIt }: Pick<RowOf<Row>, 'list' | 'isIt'>) {
  if (list.state() !== 'ready') await list.reload?.();
  return list.state() === 'ready' && !list.value().some(isIt);
}

/** Shows the saved values at once: reloading the list may be slow. */
export const keepSaved = <Row>({ list, isIt }: Pick<RowOf<Row>, 'list' | 'isIt'>, saved: (row: Row) => Row) =>
  list.value.update((rows) => rows.map((row) => (isIt(row) ? saved(row) : row)));

/** Returns a form that reads the row again before a save. `whyNot`: why the row can't be changed any more. */
export const overRow = <Row>(
  source: RowOf<Row>,
  row: Row,
  form: (row: Row) => RecordForm,
  whyNot: (now: Row) => string | undefined = () => undefined,
) => ({
  ...form(row),
  reread: async (reader: FreshReader) => {
    const now = await rowNow(source, reader);
    return now && { ...form(now), whyReadOnly: whyNot(now) };
  },
});
