import type { Look } from '@app/providers/api-service/look';
import { Loaded } from '@app/providers/loaded';
import { RecordForm } from '@app/town/record-form/record-form';

/** A row of the list that it was opened from. */
export interface RowOf<Row> {
  list: Loaded<Row[]>;
  /** how the server is asked for that list */
  asked: readonly [rte: string, post: object];
  isIt: (row: Row) => boolean;
}

/** The row as the server has it by now: null when it is gone, undefined when nobody can tell. */
export async function rowNow<Row>({ list, asked: [rte, post], isIt }: RowOf<Row>, look: Look) {
  const rows = await look.list<Row>(rte, { post });
  if (rows) list.take(rows);
  // A refusal stops no work: this list, too, isn't the one any more that the form was opened with.
  else list.value.update((known) => [...known]);
  return rows && (rows.find(isIt) ?? null);
}

/** Whether the row has left its list, which is asked for again only if that isn't loaded as it is. */
export async function isGone<Row>({ list, isIt }: Pick<RowOf<Row>, 'list' | 'isIt'>) {
  if (list.state() !== 'ready') await list.again?.();
  return list.state() === 'ready' && !list.value().some(isIt);
}

/** Puts in its list what was saved of it: that may not be loaded again so soon. */
export const keepSaved = <Row>({ list, isIt }: Pick<RowOf<Row>, 'list' | 'isIt'>, saved: (row: Row) => Row) =>
  list.value.update((rows) => rows.map((row) => (isIt(row) ? saved(row) : row)));

/**
 * A form that changes the row: what the user enters goes over what a colleague has made of it meanwhile. `whyNot`
 * tells why it can't be changed any more.
 */
export const overRow = <Row>(
  of: RowOf<Row>,
  row: Row,
  form: (row: Row) => RecordForm,
  whyNot: (now: Row) => string | undefined = () => undefined,
) => ({
  ...form(row),
  anew: async (look: Look) => {
    const now = await rowNow(of, look);
    return now && { ...form(now), whyNot: whyNot(now) };
  },
});
