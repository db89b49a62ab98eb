import { Loaded } from '@app/providers/loaded';
import { RecordForm } from '@app/town/record-form/record-form';

/** A row of the list that it was opened from. */
export interface RowOf<Row> {
  list: Loaded<Row[]>;
  isIt: (row: Row) => boolean;
}

/** The row as the server has it by now: null when it is gone, undefined when nobody can tell. */
export async function rowNow<Row>({ list, isIt }: RowOf<Row>): Promise<Row | null | undefined> {
  await list.again?.();
  return list.state() === 'ready' ? (list.value().find(isIt) ?? null) : undefined;
}

/**
 * A form that changes the row: what the user enters goes over what a colleague has made of it meanwhile. `over` tells why
 * it can't be changed any more.
 */
export const overRow = <Row>(
  of: RowOf<Row>,
  row: Row,
  form: (row: Row) => RecordForm,
  over: (now: Row) => string | undefined = () => undefined,
) => ({
  ...form(row),
  anew: async () => {
    const now = await rowNow(of);
    return now && { ...form(now), over: over(now) };
  },
});
