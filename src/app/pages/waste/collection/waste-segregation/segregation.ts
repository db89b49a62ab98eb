import { MONTHS, reverseDate } from '@app/providers/days';
import { isAt } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import type { Values } from '@app/providers/records/changes';
import { Role } from '@app/providers/api-service/session.records';
import { parseAmount } from '@app/ui/sums';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';

type Id = number | string | undefined;

export type Rows = 'days' | 'svms' | 'ulbs';

/** Configuration of the lists of households with collected and segregated waste. */
export interface Segregation {
  heading: string;
  /** Heading of the first column, for each kind of list. */
  names: Readonly<Record<Rows, string>>;
  /** Headings of the counts: all households, with collected waste, and with segregated waste. */
  figures: readonly [string, string, string];
  /** Returns whether the rows are days, secretariats or towns. */
  rows: (ulb_id: Id, ownSvm: Id) => Rows;
  /** Where the town's name is shown: as the screen's heading, or in a line above the rows. */
  townAs: 'heading' | 'line';
  list: (ulb_id: Id, svm_id: Id) => readonly [rte: string, post?: object];
  /** Whether users enter the counts of a whole town. Default: of a secretariat. */
  ofTown?: true;
  /** Whether users with this role can add a day. */
  enteredBy: (role: Role | undefined) => boolean;
  /** Route that saves the counts of a day. */
  add: string;
  /** Returns the body of the request that saves the counts. */
  sent: (entry: WasteSegregationEntry, svm_id: Id) => object;
  /** Whether the form starts with the counts that the user has already sent for the same day. */
  again?: true;
  tooMany: readonly [collected: string, segregated: string];
}

const INCORRECT = 'Submited Values are incorrect.Please Correct';

export const OF_TOWNS: Segregation = {
  heading: 'Household Waste Segration',
  names: { days: 'Date', svms: '', ulbs: 'Name of ULB' },
  figures: ['Total Households', 'Waste Collected Households', 'Waste Segregation Households'],
  rows: (ulb_id) => (ulb_id ? 'days' : 'ulbs'),
  townAs: 'heading',
  list: (ulb_id) => [route`kruv/d2d/wasteSegregation/${ulb_id || 0}`],
  ofTown: true,
  enteredBy: (role) => !isAt('state', role),
  add: 'kruv/d2d/addHouseWstSeg',
  sent: (entry) => entry,
  again: true,
  tooMany: [INCORRECT, INCORRECT],
};

export const OF_SECRETARIATS: Segregation = {
  heading: 'D2D Collection & Segregation of Waste',
  names: { days: 'Date', svms: 'Name of the Sachivalayam', ulbs: 'Name of the ULB' },
  figures: ['Total Households', 'D2D Collection (No of H/Hs)', 'Source Segregation (No of H/Hs)'],
  rows: (ulb_id, ownSvm) => (ownSvm ? 'days' : ulb_id ? 'svms' : 'ulbs'),
  townAs: 'line',
  list: (ulb_id, svm_id) => ['kruv/d2d/svmwasteSegregation', { svm_id, ulb_id }],
  enteredBy: (role) => isAt('secretariat', role),
  add: 'kruv/d2d/svmaddHouseWstSeg',
  sent: ({ dt, tot_hse_ct, cvrd_hse, seg_hse }, svm_id) => ({
    svm_id,
    dt,
    tot_hse_ct,
    cvrd_hse: Number(cvrd_hse),
    seg_hse: Number(seg_hse),
  }),
  tooMany: [
    'Collected houses count should be less than or equal to total houses',
    'Segregated houses count should be less than or equal to collected houses',
  ],
};

export function errorOf(
  { tot_hse_ct, cvrd_hse, seg_hse }: WasteSegregationEntry,
  { tooMany }: Segregation,
): string | undefined {
  const total = parseAmount(tot_hse_ct);
  if (total && Number(cvrd_hse) > total) return tooMany[0];
  return Number(seg_hse) > Number(cvrd_hse) ? tooMany[1] : undefined;
}

/** Matches dates such as `24-12-2026` and `2026-12-24`, with any separator. */
const DAY = /^(\d\d\D\d\d\D\d{4}|\d{4}\D\d\d\D\d\d)/;
/** Matches dates such as `Dec 24 2026` and `24 Dec 2026`. */
const DAY_IN_WORDS = /^(\d\d?)?\W*([A-Z][a-z]{2})[a-z]*\W+(\d\d?)?\W*(\d{4})/;

function dayOf({ clctn_dt }: WasteSegregationRow): string | undefined {
  const [, before, name, after, year] = DAY_IN_WORDS.exec(clctn_dt) ?? [];
  const month = MONTHS.findIndex((it) => name && it.startsWith(name)) + 1;
  if (month) return [year, month, before ?? after].map((it) => `${it}`.padStart(2, '0')).join('-');
  return DAY.exec(clctn_dt)?.[0].replace(/\D/g, '-');
}

const rowOf = (rows: readonly WasteSegregationRow[], dt: string) =>
  rows.find((it) => [dt, reverseDate(dt)].includes(dayOf(it) ?? ''));

export const householdsIn = (rows: readonly WasteSegregationRow[]) =>
  rows.find(({ tot_hshlds_ct }) => parseAmount(tot_hshlds_ct) > 0)?.tot_hshlds_ct ?? 0;

/** Users type 1250, but the server may send "1,250". */
const withoutCommas = (count: unknown) => (typeof count === 'string' ? count.replaceAll(',', '') : count);

export function countsOf(rows: readonly WasteSegregationRow[], dt: string): Values {
  const row = rowOf(rows, dt);
  if (!row && !rows.some(dayOf)) return {};
  return { cvrd_hse: withoutCommas(row?.clctd_hshlds_ct), seg_hse: withoutCommas(row?.sgrtd_hshlds_ct) };
}

/** Returns the list of days with the counts that the user has just sent. */
export function withEntry(rows: readonly WasteSegregationRow[], entry: WasteSegregationEntry) {
  const { dt, tot_hse_ct: tot_hshlds_ct } = entry;
  const [clctd_hshlds_ct, sgrtd_hshlds_ct] = [entry.cvrd_hse, entry.seg_hse].map(Number);
  const counts = { tot_hshlds_ct, clctd_hshlds_ct, sgrtd_hshlds_ct };
  const known = rowOf(rows, dt);
  if (known) return rows.map((row) => (row === known ? { ...row, ...counts } : row));
  return [{ ...rows[0], clctn_dt: reverseDate(dt), ...counts }, ...rows];
}
