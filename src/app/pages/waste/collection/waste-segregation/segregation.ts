import { MONTHS, reverseDate } from '@app/providers/days';
import { hasLevel } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import type { Values } from '@app/providers/records/changes';
import { Role } from '@app/providers/api-service/session.records';
import { parseAmount } from '@app/ui/sums';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';

type AreaId = number | string | undefined;

export type RowKind = 'days' | 'svms' | 'ulbs';

/** Configuration of the lists of households with collected and segregated waste. */
export interface SegregationConfig {
  heading: string;
  /** Heading of the first column, for each kind of list. */
  firstColumnHeadings: Readonly<Record<RowKind, string>>;
  /** Headings of the counts: all households, with collected waste, and with segregated waste. */
  countHeadings: readonly [string, string, string];
  /** Returns whether the rows are days, secretariats or towns. */
  rowKind: (ulb_id: AreaId, ownSvm: AreaId) => RowKind;
  /** Where the town's name is shown: as the screen's heading, or in a line above the rows. */
  townNameIn: 'heading' | 'line';
  listRequest: (ulb_id: AreaId, svm_id: AreaId) => readonly [rte: string, post?: object];
  /** Whether users enter the counts of a whole town. Default: of a secretariat. */
  isForTown?: true;
  /** Whether users with this role can add a day. */
  canAddDay: (role: Role | undefined) => boolean;
  /** Route that saves the counts of a day. */
  addRoute: string;
  /** Returns the body of the request that saves the counts. */
  requestBody: (entry: WasteSegregationEntry, svm_id: AreaId) => object;
  /** Whether the form starts with the counts that the user has already sent for the same day. */
  startsWithLastCounts?: true;
  tooManyMessages: readonly [collected: string, segregated: string];
}

const INCORRECT_MESSAGE = 'Submited Values are incorrect.Please Correct';

export const TOWN_SEGREGATION: SegregationConfig = {
  heading: 'Household Waste Segration',
  firstColumnHeadings: { days: 'Date', svms: '', ulbs: 'Name of ULB' },
  countHeadings: ['Total Households', 'Waste Collected Households', 'Waste Segregation Households'],
  rowKind: (ulb_id) => (ulb_id ? 'days' : 'ulbs'),
  townNameIn: 'heading',
  listRequest: (ulb_id) => [route`kruv/d2d/wasteSegregation/${ulb_id || 0}`],
  isForTown: true,
  canAddDay: (role) => !hasLevel('state', role),
  addRoute: 'kruv/d2d/addHouseWstSeg',
  requestBody: (entry) => entry,
  startsWithLastCounts: true,
  tooManyMessages: [INCORRECT_MESSAGE, INCORRECT_MESSAGE],
};

export const SECRETARIAT_SEGREGATION: SegregationConfig = {
  heading: 'D2D Collection & Segregation of Waste',
  firstColumnHeadings: { days: 'Date', svms: 'Name of the Sachivalayam', ulbs: 'Name of the ULB' },
  countHeadings: ['Total Households', 'D2D Collection (No of H/Hs)', 'Source Segregation (No of H/Hs)'],
  rowKind: (ulb_id, ownSvm) => (ownSvm ? 'days' : ulb_id ? 'svms' : 'ulbs'),
  townNameIn: 'line',
  listRequest: (ulb_id, svm_id) => ['kruv/d2d/svmwasteSegregation', { svm_id, ulb_id }],
  canAddDay: (role) => hasLevel('secretariat', role),
  addRoute: 'kruv/d2d/svmaddHouseWstSeg',
  requestBody: ({ dt, tot_hse_ct, cvrd_hse, seg_hse }, svm_id) => ({
    svm_id,
    dt,
    tot_hse_ct,
    cvrd_hse: Number(cvrd_hse),
    seg_hse: Number(seg_hse),
  }),
  tooManyMessages: [
    'Collected houses count should be less than or equal to total houses',
    'Segregated houses count should be less than or equal to collected houses',
  ],
};

export function findError(
  { tot_hse_ct, cvrd_hse, seg_hse }: WasteSegregationEntry,
  { tooManyMessages }: SegregationConfig,
): string | undefined {
  const total = parseAmount(tot_hse_ct);
  if (total && Number(cvrd_hse) > total) return tooManyMessages[0];
  return Number(seg_hse) > Number(cvrd_hse) ? tooManyMessages[1] : undefined;
}

/** Matches dates such as `24-12-2026` and `2026-12-24`, with any separator. */
const NUMERIC_DATE = /^(\d\d\D\d\d\D\d{4}|\d{4}\D\d\d\D\d\d)/;
/** Matches dates such as `Dec 24 2026` and `24 Dec 2026`. */
const DATE_IN_WORDS = /^(\d\d?)?\W*([A-Z][a-z]{2})[a-z]*\W+(\d\d?)?\W*(\d{4})/;

function parseDay({ clctn_dt }: WasteSegregationRow): string | undefined {
  const [, before, name, after, year] = DATE_IN_WORDS.exec(clctn_dt) ?? [];
  const month = MONTHS.findIndex((it) => name && it.startsWith(name)) + 1;
  if (month) return [year, month, before ?? after].map((it) => `${it}`.padStart(2, '0')).join('-');
  return NUMERIC_DATE.exec(clctn_dt)?.[0].replace(/\D/g, '-');
}

const findRow = (rows: readonly WasteSegregationRow[], dt: string) =>
  rows.find((it) => [dt, reverseDate(dt)].includes(parseDay(it) ?? ''));

export const findTotalHouseholds = (rows: readonly WasteSegregationRow[]) =>
  rows.find(({ tot_hshlds_ct }) => parseAmount(tot_hshlds_ct) > 0)?.tot_hshlds_ct ?? 0;

/** Users type 1250, but the server may send "1,250". */
const removeCommas = (count: unknown) => (typeof count === 'string' ? count.replaceAll(',', '') : count);

export function findCountsOnDay(rows: readonly WasteSegregationRow[], dt: string): Values {
  const row = findRow(rows, dt);
  if (!row && !rows.some(parseDay)) return {};
  return { cvrd_hse: removeCommas(row?.clctd_hshlds_ct), seg_hse: removeCommas(row?.sgrtd_hshlds_ct) };
}

/** Returns the list of days with the counts that the user has just sent. */
export function addOrReplaceEntry(rows: readonly WasteSegregationRow[], entry: WasteSegregationEntry) {
  const { dt, tot_hse_ct: tot_hshlds_ct } = entry;
  const [clctd_hshlds_ct, sgrtd_hshlds_ct] = [entry.cvrd_hse, entry.seg_hse].map(Number);
  const counts = { tot_hshlds_ct, clctd_hshlds_ct, sgrtd_hshlds_ct };
  const existingRow = findRow(rows, dt);
  if (existingRow) return rows.map((row) => (row === existingRow ? { ...row, ...counts } : row));
  return [{ ...rows[0], clctn_dt: reverseDate(dt), ...counts }, ...rows];
}
