import type { Listed } from '@app/providers/records/lost-replies';
import type { Owner } from '@app/providers/api-service/svm-in-use';
import type { Shared } from '@app/providers/records/shared';
import { sameId } from '@app/providers/same';
import type { PreviewPhoto } from '@app/ui/image-preview/image-preview.component';
import type { LabelRow } from '@app/ui/label-rows/label-rows.component';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import type { Values } from '@app/ui/fields/fields';
import type { RecordForm } from '../record-form/record-form';

/** A line below a thing's name: "Area: 120". `danger` stands out. */
type Line = readonly [label: string, value: unknown, tone?: 'danger'];

/** A kind of thing that stands in the town: how it is listed, added and taken away. */
export interface Register<Row extends object> {
  title: string;
  /** stands above the list */
  heading?: string;
  id: keyof Row & string;
  name: keyof Row & string;
  list: (owner: Owner) => readonly [rte: string, post?: object];
  lines: (row: Row) => readonly Line[];
  /** its photos; of one they show the first */
  photos?: (row: Row) => readonly PreviewPhoto[];
  /** what its pin says; without this text it has no map */
  pin?: string;
  /** stands below their number */
  total?: string;
  /** what the search asks for */
  search?: string;
  empty: string;
  /** the form for a new one, over the list or at an address of its own */
  add: (() => RecordForm) | string;
  /** address of the screen that tells more of one */
  details?: string;
  /** the route that takes one away */
  removal?: (row: Row) => string;
}

/** Whose a new one is, with null for what the user has none of. */
export const statedOwner = ({ svm_id, ulb_id, pstn_id }: Owner) => ({
  svm_id: svm_id || null,
  ulb_id: ulb_id || null,
  pstn_id: pstn_id || null,
});

/** Where a new one turns up: the form for it looks there after a lost reply. */
export const listedIn =
  <Row extends object>(of: Register<Row>) =>
  (owner: Owner): Listed => {
    const [rte, post] = of.list(owner);
    const said = (row: Row) => [row[of.name], ...of.lines(row).map((line) => line.slice(0, 2).join(' '))];
    return {
      rte,
      post,
      idOf: (row) => (row as Row)[of.id],
      nameOf: (row) => said(row as Row).join(', '),
    };
  };

/** One of them, as the list has it by now. */
export const sharedRow = <Row extends object>(of: Register<Row>, owner: Owner, row: Row): Shared<Row> => ({
  seen: () => row,
  read: (look) => {
    const [rte, post] = of.list(owner);
    return look.row<Row>(rte, (it) => sameId(it[of.id], row[of.id]), { post });
  },
  values: (it) => Object.fromEntries(of.lines(it).map(([label, value]) => [label, value ?? '–'])),
  words: (keys, values) => keys.map((label) => `${label} ${values[label] as string}`).join(', '),
});

/** What stands at a photo that isn't taken yet. */
export const TAKE = 'Take Photo';

/** What is reported on a thing that was opened from its list. */
export interface Report<Row extends object, Past extends object = Row> {
  of: Register<Row>;
  /** said when none was opened */
  none: string;
  /** the route of what was reported, the latest first */
  history: (row: Row) => string;
  /** What a report makes of the thing, where the latest one tells how that is now: earlier ones aren't shown then. */
  renews?: (answers: Values) => object;
  /** whether the list's own row tells that, too: the history is asked for only after a report */
  isTold?: true;
  /** what is known of the thing besides the form, to unfold below its name */
  folded?: (row: Row) => { name: string; rows: readonly LabelRow[]; photos: readonly RecordPhoto[] };
  /** without what all reports share */
  form: (row: Row) => RecordForm;
  /** a report: its heading, and what it said */
  past: (report: Past) => readonly [heading: string, rows: readonly LabelRow[]];
}
