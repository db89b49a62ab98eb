import type { Listed } from '@app/providers/records/lost-replies';
import type { Owner } from '@app/providers/api-service/svm-in-use';
import type { Shared } from '@app/providers/records/shared';
import { sameId } from '@app/providers/same';
import type { PreviewPhoto } from '@app/ui/image-preview/image-preview.component';
import type { LabelRow } from '@app/ui/label-rows/label-rows.component';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import type { Values } from '@app/ui/fields/fields';
import type { RecordForm } from '../record-form/record-form';

/** A line below an entry's name in the list, such as "Area: 120". `danger` highlights the value. */
type Line = readonly [label: string, value: unknown, tone?: 'danger'];

/**
 * A register: the list of all things of one kind in a secretariat, such as its dustbins. A feature declares it as a
 * constant, as in `pages/waste/dustbins/dustbins.ts`, and passes it to these components:
 *
 * - `<app-register-list>` lists the entries, deletes them, and opens the form for a new one.
 * - `<app-register-add>` is the screen with that form, if `add` is an address.
 * - `<app-register-report>` shows one entry and takes a report on it. It needs a `Report`, see below.
 *
 * They send all changes through `Records`, which handles lost replies and colleagues' changes: see docs/sending.md.
 */
export interface Register<Row extends object> {
  title: string;
  /** heading above the list. Default: none */
  heading?: string;
  /** the keys of an entry's id and name */
  id: keyof Row & string;
  name: keyof Row & string;
  /** Returns the route of the list, and the body if it is requested by POST. */
  list: (owner: Owner) => readonly [rte: string, post?: object];
  lines: (row: Row) => readonly Line[];
  /** Returns an entry's photos; the list shows the first one. */
  photos?: (row: Row) => readonly PreviewPhoto[];
  /** text at an entry's marker on the map. Default: entries have no map */
  pin?: string;
  /** text after the number of entries. Default: the number isn't shown */
  total?: string;
  /** label of the search field. Default: `Search` */
  search?: string;
  /** text of an empty list */
  empty: string;
  /** the form for a new entry, which opens in a modal; or the address of the screen with that form */
  add: (() => RecordForm) | string;
  /** address of the screen that shows an entry. Default: entries can't be opened */
  details?: string;
  /** Returns the route that deletes an entry. Default: entries can't be deleted. */
  removal?: (row: Row) => string;
}

/** Returns the secretariat, town and position that a new entry belongs to. The server expects null for missing ids. */
export const statedOwner = ({ svm_id, ulb_id, pstn_id }: Owner) => ({
  svm_id: svm_id || null,
  ulb_id: ulb_id || null,
  pstn_id: pstn_id || null,
});

/** Tells a form in which list its new entry will appear. If no reply comes, the form looks there for the entry. */
export const listedIn =
  <Row extends object>(register: Register<Row>) =>
  (owner: Owner): Listed => {
    const [rte, post] = register.list(owner);
    const textsOf = (row: Row) => [
      row[register.name],
      ...register.lines(row).map((line) => line.slice(0, 2).join(' ')),
    ];
    return {
      rte,
      post,
      idOf: (row) => (row as Row)[register.id],
      nameOf: (row) => textsOf(row as Row).join(', '),
    };
  };

/** What `Records` needs to know about an entry: how to re-read it from the list, and how to compare and describe it. */
export const sharedRow = <Row extends object>(
  register: Register<Row>,
  owner: Owner,
  row: Row,
): Shared<Row> => ({
  seen: () => row,
  read: (look) => {
    const [rte, post] = register.list(owner);
    return look.row<Row>(rte, (it) => sameId(it[register.id], row[register.id]), { post });
  },
  values: (it) => Object.fromEntries(register.lines(it).map(([label, value]) => [label, value ?? '–'])),
  words: (keys, values) => keys.map((label) => `${label} ${values[label] as string}`).join(', '),
});

/** Text below a photo's name until the photo is taken. */
export const TAKE = 'Take Photo';

/**
 * Configuration of `<app-register-report>`: the screen that shows one entry of a register, takes a report on it, and
 * lists the earlier reports.
 */
export interface Report<Row extends object, Past extends object = Row> {
  of: Register<Row>;
  /** text if the screen was opened without an entry */
  none: string;
  /** Returns the route of the earlier reports, latest first. */
  history: (row: Row) => string;
  /**
   * For reports that change the entry, such as "bin removed": returns the changed values. The screen then shows only
   * the entry's present state, without the earlier reports.
   */
  renews?: (answers: Values) => object;
  /**
   * whether the entries in the register's list include what reports have changed. If so, the screen opens without
   * loading the reports
   */
  isTold?: true;
  /** Returns further details of the entry. They are collapsed below its name. */
  folded?: (row: Row) => { name: string; rows: readonly LabelRow[]; photos: readonly RecordPhoto[] };
  /** Returns the form for a new report. `owner`, `listed`, `under` and `repeats` are added automatically. */
  form: (row: Row) => RecordForm;
  /** Returns the heading and the details that the list shows for an earlier report. */
  past: (report: Past) => readonly [heading: string, rows: readonly LabelRow[]];
}
