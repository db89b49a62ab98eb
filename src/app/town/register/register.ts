import type { RecordList } from '@app/providers/records/arrival-checks';
import type { RecordOwner } from '@app/providers/api-service/current-secretariat';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { sameId } from '@app/providers/compare';
import type { PreviewPhoto } from '@app/ui/image-preview/image-preview.component';
import type { LabelRow } from '@app/ui/label-rows/label-rows.component';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import type { Values } from '@app/ui/fields/fields';
import type { RecordForm } from '../record-form/record-form';

/** A line below an entry's name, such as "Area: 120". */
type EntryLine = readonly [label: string, value: unknown, tone?: 'danger'];

/**
 * A list of all things of one kind in a secretariat, such as its dustbins. A feature declares its register as in
 * `pages/waste/dustbins/dustbins.ts`, and passes it to these components:
 *
 * - `<app-register-list>` lists and deletes the entries, and opens the form for a new one.
 * - `<app-register-add>` is the screen with that form, if `add` is an address.
 * - `<app-register-report>` shows one entry and takes reports on it, configured by `ReportSettings`.
 *
 * All changes go through `Records`, see docs/sending.md.
 */
export interface Register<Row extends object> {
  title: string;
  heading?: string;
  /** keys of an entry's id and name */
  id: keyof Row & string;
  name: keyof Row & string;
  /** Returns the route of the list, and the body if the route needs a POST. */
  list: (owner: RecordOwner) => readonly [rte: string, post?: object];
  lines: (row: Row) => readonly EntryLine[];
  photos?: (row: Row) => readonly PreviewPhoto[];
  /** text at an entry's marker on the map. Default: no map */
  pinText?: string;
  /** text after the number of entries. Default: no number */
  countText?: string;
  search?: string;
  empty: string;
  /** the form for a new entry, or the address of the screen with that form */
  add: (() => RecordForm) | string;
  /** address of the screen that shows an entry */
  details?: string;
  /** Returns the route that deletes an entry. */
  deleteRoute?: (row: Row) => string;
}

/** For a new entry, the server expects null in place of a missing id. */
export const ownerWithNulls = ({ svm_id, ulb_id, pstn_id }: RecordOwner) => ({
  svm_id: svm_id || null,
  ulb_id: ulb_id || null,
  pstn_id: pstn_id || null,
});

/** Returns the list where a form looks for its new entry if no reply comes. */
export const recordListOf =
  <Row extends object>(register: Register<Row>) =>
  (owner: RecordOwner): RecordList => {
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

/** Lets `Records` notice what a colleague has changed in an entry. */
export const createSharedEntry = <Row extends object>(
  register: Register<Row>,
  owner: RecordOwner,
  row: Row,
): SharedRecord<Row> => ({
  seenVersion: () => row,
  reread: (reader) => {
    const [rte, post] = register.list(owner);
    return reader.row<Row>(rte, (it) => sameId(it[register.id], row[register.id]), { post });
  },
  values: (it) => Object.fromEntries(register.lines(it).map(([label, value]) => [label, value ?? '–'])),
  describe: (keys, values) => keys.map((label) => `${label} ${values[label] as string}`).join(', '),
});

export const TAKE_PHOTO_LABEL = 'Take Photo';

/** Configures `<app-register-report>`, which shows an entry of a register and takes reports on it. */
export interface ReportSettings<Row extends object, EarlierReport extends object = Row> {
  register: Register<Row>;
  /** text if the screen was opened without an entry */
  notOpenedText: string;
  /** Returns the route of the earlier reports, latest first. */
  history: (row: Row) => string;
  /** For reports that change the entry: returns its new values. Earlier reports aren't shown then. */
  updatedValues?: (answers: Values) => object;
  /**
   * whether the register's list also contains the values from the reports. Then the reports aren't loaded
   * until the user sends a new one
   */
  listHasReportedValues?: true;
  /** Returns details of the entry that are collapsed at first. */
  collapsedDetails?: (row: Row) => {
    name: string;
    rows: readonly LabelRow[];
    photos: readonly RecordPhoto[];
  };
  /** Returns the form for a new report. If no more reports are needed, return a form without a `submitLabel`. */
  form: (row: Row) => RecordForm;
  describeReport: (report: EarlierReport) => readonly [heading: string, rows: readonly LabelRow[]];
}
