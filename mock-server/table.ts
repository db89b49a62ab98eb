import { sampleSecretariat } from './accounts.ts';
import { Refusal } from './api.ts';
import type { Call } from './api.ts';

/** A sample row. `createTable()` adds its id and `svm_id`. */
type Sample<Row> = {
  [Key in keyof Row as Key extends `${string}_id` ? never : Key]: Row[Key];
} & Partial<Row>;

/**
 * A table of the mock server, in memory, newest row first. `id` is the name of its key field.
 *
 *     const parks = createTable<ParkRow>('prk_id', [{ prk_nm: 'Lake Park', … }]);
 *     api.get('parks/:svm_id', parks.list).change('parks', parks.add);
 */
export function createTable<Row extends object>(id: keyof Row & string, samples: Sample<Row>[]) {
  type StoredRow = Row & Record<string, unknown>;
  let next = 1001;
  const createRow = (row: Partial<Row>, svm_id: unknown) =>
    ({ svm_id, ...row, [id]: row[id] || next++ }) as object as StoredRow;
  const rows = samples.map((row, i) => createRow(row, sampleSecretariat(i).svm_id));

  /** Finds the row whose id is in the request's path or body. */
  const findRow = ({ params, body }: Call) => {
    const row = rows.find((it) => String(it[id]) === String(params[id] ?? body?.[id]));
    if (!row) throw new Refusal('This record no longer exists');
    return row;
  };

  return {
    rows,
    findRow,
    /** Returns the rows that match the request in the fields `keys`. Empty values and 0 match every row. */
    list: ({ params, body }: Call, keys: string[] = ['svm_id']) =>
      rows.filter((row) =>
        keys.every((key) => {
          const wanted = String(params[key] ?? body?.[key] ?? '');
          return ['', '0', String(row[key])].includes(wanted);
        }),
      ),
    add({ body, me }: Call, extraValues?: Partial<Row>) {
      const row = createRow({ ...body, ...extraValues }, me.user.lctn?.svm_id);
      rows.unshift(row);
      return row;
    },
    change: (call: Call, extraValues?: Partial<Row>) => Object.assign(findRow(call), call.body, extraValues),
    delete: (call: Call) => void rows.splice(rows.indexOf(findRow(call)), 1),
  };
}
