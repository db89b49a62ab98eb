import { MONTHS, turned } from '@app/providers/days';
import { isAt } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import type { Values } from '@app/providers/records/changes';
import { Role } from '@app/providers/api-service/session.records';
import { amountOf } from '@app/ui/sums';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';

type Id = number | string | undefined;

/** What a list shows: the days of one place, or places. */
export type Rows = 'days' | 'svms' | 'ulbs';

/** The words and routes of the screen that lists households with segregated waste and takes those of a day. */
export interface Segregation {
  heading: string;
  /** Above the names of the rows. */
  names: Readonly<Record<Rows, string>>;
  /** Above their figures: all households, with collection, with segregation. */
  figures: readonly [string, string, string];
  /** What the rows are, in a town or, without one, in the whole state. */
  rows: (ulb_id: Id, ownSvm: Id) => Rows;
  /** The way back from a town: its name in place of the heading, or a line of its own above the rows. */
  townAs: 'heading' | 'line';
  list: (ulb_id: Id, svm_id: Id) => readonly [rte: string, post?: object];
  /** Whether the counts are those of a whole town, whichever secretariat is in use. */
  ofTown?: true;
  /** Whether such a user enters figures. */
  enteredBy: (role: Role | undefined) => boolean;
  add: string;
  /** The entry as it is sent. */
  sent: (entry: WasteSegregationEntry, svm_id: Id) => object;
  /** Whether the form shows again what was sent last that day. */
  again?: true;
  /** Said when more was collected than there is, or segregated than collected. */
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

/** What is wrong with the counts of a day: each is a part of the one before it, if that is known. */
export function faultOf(
  { tot_hse_ct, cvrd_hse, seg_hse }: WasteSegregationEntry,
  { tooMany }: Segregation,
): string | undefined {
  const total = amountOf(tot_hse_ct);
  if (total && Number(cvrd_hse) > total) return tooMany[0];
  return Number(seg_hse) > Number(cvrd_hse) ? tooMany[1] : undefined;
}

/** `24-12-2026` or `2026-12-24`, whatever stands between. */
const DAY = /^(\d\d\D\d\d\D\d{4}|\d{4}\D\d\d\D\d\d)/;
/** `Dec 24 2026` or `24 Dec 2026`. */
const DAY_IN_WORDS = /^(\d\d?)?\W*([A-Z][a-z]{2})[a-z]*\W+(\d\d?)?\W*(\d{4})/;

function dayOf({ clctn_dt }: WasteSegregationRow): string | undefined {
  const [, before, name, after, year] = DAY_IN_WORDS.exec(clctn_dt) ?? [];
  const month = MONTHS.findIndex((it) => name && it.startsWith(name)) + 1;
  if (month) return [year, month, before ?? after].map((it) => `${it}`.padStart(2, '0')).join('-');
  return DAY.exec(clctn_dt)?.[0].replace(/\D/g, '-');
}

const rowOf = (rows: readonly WasteSegregationRow[], dt: string) =>
  rows.find((it) => [dt, turned(dt)].includes(dayOf(it) ?? ''));

/** How many households there are: a line without any, such as a first day's, doesn't tell. */
export const householdsIn = (rows: readonly WasteSegregationRow[]) =>
  rows.find(({ tot_hshlds_ct }) => amountOf(tot_hshlds_ct) > 0)?.tot_hshlds_ct ?? 0;

/** "1,250" is what a user types as 1250. */
const asTyped = (count: unknown) => (typeof count === 'string' ? count.replaceAll(',', '') : count);

/** The counts that the list has for a day; none at all where its rows aren't days, or are written otherwise. */
export function countsOf(rows: readonly WasteSegregationRow[], dt: string): Values {
  const row = rowOf(rows, dt);
  if (!row && !rows.some(dayOf)) return {};
  return { cvrd_hse: asTyped(row?.clctd_hshlds_ct), seg_hse: asTyped(row?.sgrtd_hshlds_ct) };
}

/** The rows of a place's days with the counts that were sent. */
export function withEntry(rows: readonly WasteSegregationRow[], entry: WasteSegregationEntry) {
  const { dt, tot_hse_ct: tot_hshlds_ct } = entry;
  const [clctd_hshlds_ct, sgrtd_hshlds_ct] = [entry.cvrd_hse, entry.seg_hse].map(Number);
  const counts = { tot_hshlds_ct, clctd_hshlds_ct, sgrtd_hshlds_ct };
  const known = rowOf(rows, dt);
  if (known) return rows.map((row) => (row === known ? { ...row, ...counts } : row));
  return [{ ...rows[0], clctn_dt: turned(dt), ...counts }, ...rows];
}
