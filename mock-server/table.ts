import { sampleSecretariat } from './accounts.ts';
import { Refusal } from './api.ts';
import type { Call } from './api.ts';

/** A sample row. `table()` adds its id and `svm_id`. */
type Sample<Row> = {
  [Key in keyof Row as Key extends `${string}_id` ? never : Key]: Row[Key];
} & Partial<Row>;

/**
 * A table of the mock server, in memory, newest row first. `id` is the name of its key field.
 *
 *     const parks = table<ParkRow>('prk_id', [{ prk_nm: 'Lake Park', … }]);
 *     api.get('parks/:svm_id', parks.list).change('parks', parks.add);
 */
export function table<Row extends object>(id: keyof Row & string, samples: Sample<Row>[]) {
  type Stored = Row & Record<string, unknown>;
  let next = 1001;
  const stored = (row: Partial<Row>, svm_id: unknown) =>
    ({ svm_id, ...row, [id]: row[id] || next++ }) as object as Stored;
  const rows = samples.map((row, i) => stored(row, sampleSecretariat(i).svm_id));

  /** Finds the row whose id is in the request's path or body. */
  const one = ({ params, body }: Call) => {
    const row = rows.find((it) => String(it[id]) === String(params[id] ?? body?.[id]));
    if (!row) throw new Refusal('This record no longer exists');
    return row;
  };

  return {
    rows,
    one,
    /** Returns the rows that match the request in the fields `by`. Empty values and 0 match every row. */
    list: ({ params, body }: Call, by: string[] = ['svm_id']) =>
      rows.filter((row) =>
        by.every((key) => {
          const wanted = String(params[key] ?? body?.[key] ?? '');
          return ['', '0', String(row[key])].includes(wanted);
        }),
      ),
    add({ body, me }: Call, more?: Partial<Row>) {
      const row = stored({ ...body, ...more }, me.user.lctn?.svm_id);
      rows.unshift(row);
      return row;
    },
    change: (call: Call, more?: Partial<Row>) => Object.assign(one(call), call.body, more),
    delete: (call: Call) => void rows.splice(rows.indexOf(one(call)), 1),
  };
}
