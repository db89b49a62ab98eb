import type { Look } from '@app/providers/api-service/look';
import { Loaded } from '@app/providers/loaded';
import { RecordForm } from '@app/town/record-form/record-form';

/** A row that the user has opened, and the list that it comes from. */
export interface RowOf<Row> {
  list: Loaded<Row[]>;
  /** how to load the list: the route, and the body of the request */
  asked: readonly [rte: string, post: object];
  isIt: (row: Row) => boolean;
}

/** Re-reads a row's list. Returns the row as it is now, null if it was deleted, undefined if the list can't be read. */
export async function rowNow<Row>({ list, asked: [rte, post], isIt }: RowOf<Row>, look: Look) {
  const rows = await look.list<Row>(rte, { post });
  if (rows) list.take(rows);
  // The list couldn't be read. A new array makes the screen reload it once the form is closed.
  else list.value.update((known) => [...known]);
  return rows && (rows.find(isIt) ?? null);
}

/** Whether the row is no longer in its list. If the list is out of date, loads it first. */
export async function isGone<Row>({ list, isIt }: Pick<RowOf<Row>, 'list' | 'isIt'>) {
  if (list.state() !== 'ready') await list.again?.();
  return list.state() === 'ready' && !list.value().some(isIt);
}

/** Shows the saved values in the list at once: reloading it might be slow or fail. */
export const keepSaved = <Row>({ list, isIt }: Pick<RowOf<Row>, 'list' | 'isIt'>, saved: (row: Row) => Row) =>
  list.value.update((rows) => rows.map((row) => (isIt(row) ? saved(row) : row)));

/**
 * Returns the form for a row that colleagues may change, too. When the user saves it, the form re-reads the row and
 * applies only what the user has changed. `whyNot` returns a text for the user if the row can't be changed any more.
 */
export const overRow = <Row>(
  source: RowOf<Row>,
  row: Row,
  form: (row: Row) => RecordForm,
  whyNot: (now: Row) => string | undefined = () => undefined,
) => ({
  ...form(row),
  anew: async (look: Look) => {
    const now = await rowNow(source, look);
    return now && { ...form(now), whyNot: whyNot(now) };
  },
});
