import { format } from 'date-fns/format';
import type { PlantDay, PlantDetails, PlantRecord, UlbWaste } from '@app/pages/waste/plants/plants.records';
import { TOWNS } from './accounts.ts';
import { day, reverseDate } from './days.ts';

/** A town's waste at a plant on one day: received and processed. */
interface Weights {
  plnt_id: number;
  ulb_id: number;
  wste_typ_id: number;
  date: string;
  gnrtd_wt: number | null;
  prcsd_wt: number | null;
  /** unprocessed weight, calculated by the app */
  unprcsd_wt?: number | string;
}

export const PLANT_TYPES = [
  { plnt_type_id: 1, plnt_type_nm: 'Compost Plant', hndlr_tx: 'compost', plnt_ctgry_id: 1 },
  { plnt_type_id: 2, plnt_type_nm: 'Sorting Plant', hndlr_tx: 'sorting', plnt_ctgry_id: 1 },
  { plnt_type_id: 11, plnt_type_nm: 'Dumpsite', hndlr_tx: 'dumpsites', plnt_ctgry_id: 2 },
  { plnt_type_id: 4, plnt_type_nm: 'Sewage Treatment Plant', hndlr_tx: 'stp', plnt_ctgry_id: 3 },
];
export const WASTE_TYPES = [
  { wste_typ_id: 1, wste_typ_nm: 'Dry Waste' },
  { wste_typ_id: 2, wste_typ_nm: 'Wet Waste' },
  { wste_typ_id: 3, wste_typ_nm: 'Mixed Waste' },
  { wste_typ_id: 4, wste_typ_nm: 'Liquid Waste' },
];
/** The towns that bring their waste to the plants. */
export const TOWNS_WITH_PLANTS = TOWNS.filter(({ ulb_nm }) => ['Nandipura', 'Devanagar'].includes(ulb_nm));

const findPlantType = (id: number) => PLANT_TYPES.find((it) => it.plnt_type_id === id)!;
const createPlant = (
  plnt_id: number,
  plnt_nm: string,
  type: number,
  waste: number,
  cpcty_ct: number,
): PlantDetails => ({
  plnt_id,
  plnt_nm,
  cpcty_ct,
  ...findPlantType(type),
  ...WASTE_TYPES[waste - 1],
  wste_unt_nm: waste === 4 ? 'MLD' : "MT's",
  cnstrctn_in: 0,
  adrs_tx: `Ring Road, ${TOWNS_WITH_PLANTS[plnt_id % 2].ulb_nm}`,
  plnt_dscn_tx: 'Runs on two shifts',
  eml_tx: `plant${plnt_id}@nandipura.example`,
  dstnce_fm_ulm_ct: 6 + (plnt_id % 5),
  tchn_cntct_nm: 'Ravi Teja',
  tchn_mble_ph: 9000000151,
  cntct_nm: 'Sunitha P.',
  cntct_ph: 9000000152,
});

export const PLANTS = [
  createPlant(301, 'Nandipura Compost', 1, 2, 60),
  createPlant(302, 'Devanagar Sorting', 2, 1, 35),
  createPlant(303, 'Old Dumpsite', 11, 3, 400),
  createPlant(304, 'River Side STP', 4, 4, 22),
];

/** The weights of the last two weeks. The first plant has none for today, so that its operator can add them. */
export const weightEntries: Weights[] = PLANTS.flatMap((it, at) =>
  TOWNS_WITH_PLANTS.flatMap(({ ulb_id }) => {
    const { plnt_id, wste_typ_id = 1 } = it;
    const isDumpsite = it.plnt_type_id === 11;
    const entry = (ago: number, gnrtd_wt: number, prcsd_wt: number): Weights => {
      return { plnt_id, ulb_id, wste_typ_id, date: day(ago), gnrtd_wt, prcsd_wt };
    };
    return [
      entry(15, isDumpsite ? 900 : 3, 0),
      ...Array.from({ length: at ? 15 : 14 }, (_, i) => {
        const received = 8 + ((i + ulb_id) % 4);
        return isDumpsite ? entry(14 - i, 0, 12) : entry(14 - i, received, received + (i % 2 ? 1 : -1));
      }),
    ];
  }),
);

const roundWeight = (weight: number) => Math.round(Number((weight * 100).toFixed(6))) / 100;
const sum = (rows: Weights[], key: 'gnrtd_wt' | 'prcsd_wt') =>
  roundWeight(rows.reduce((total, it) => total + (it[key] ?? 0), 0));
const sumUnprocessed = (rows: Weights[]) => roundWeight(sum(rows, 'gnrtd_wt') - sum(rows, 'prcsd_wt'));

/** Returns a town's unprocessed waste at a plant before a certain day. */
export const sumUnprocessedBefore = (plnt_id: number, ulb_id: number, date: string): number =>
  sumUnprocessed(
    weightEntries.filter((it) => it.plnt_id === plnt_id && it.ulb_id === ulb_id && it.date < date),
  );

/** Returns today's weights at a plant, by town. */
export function weightsByTown({ plnt_id }: Pick<PlantRecord, 'plnt_id'>): UlbWaste[] {
  return TOWNS_WITH_PLANTS.map((town) => {
    const today = weightEntries.filter(
      (it) => it.plnt_id === plnt_id && it.ulb_id === town.ulb_id && it.date === day(),
    );
    return {
      ...town,
      tdy_gnrtd_wt_ct: sum(today, 'gnrtd_wt'),
      tdy_prcsnd_wt_ct: sum(today, 'prcsd_wt'),
      unprcsd_wt: roundWeight(sumUnprocessedBefore(plnt_id, town.ulb_id, day()) + sumUnprocessed(today)),
    };
  });
}

export function sumTowns(rows: Partial<UlbWaste>[]) {
  const total = (key: 'tdy_gnrtd_wt_ct' | 'tdy_prcsnd_wt_ct' | 'unprcsd_wt') =>
    Math.round(rows.reduce((sum, row) => sum + row[key]!, 0) * 100) / 100;
  return {
    tdy_gnrtd_wt_ct: total('tdy_gnrtd_wt_ct'),
    tdy_prcsnd_wt_ct: total('tdy_prcsnd_wt_ct'),
    unprcsd_wt: total('unprcsd_wt'),
  };
}

/** Returns a plant as a row of a list, with the totals of all towns. */
export function toPlantRow(it: PlantDetails): PlantRecord {
  const figures = sumTowns(weightsByTown(it));
  const option = {
    wste_typ_nm: it.wste_typ_nm!,
    gnrtd_wt: figures.tdy_gnrtd_wt_ct,
    prcsnd_wt: figures.tdy_prcsnd_wt_ct,
    unprcsd_wt: figures.unprcsd_wt,
  };
  const dates = weightEntries.filter(({ plnt_id }) => plnt_id === it.plnt_id).map(({ date }) => date);
  return { ...it, ...figures, gntd_dt: reverseDate(dates.toSorted().at(-1) ?? ''), options: [option] };
}

export function weightsByDay(plnt_id: number, ulb_id?: number, wste_typ_id?: number): PlantDay[] {
  return Array.from({ length: 14 }, (_, ago) => {
    const date = day(ago);
    const untilThen = weightEntries.filter(
      (it) =>
        it.plnt_id === plnt_id &&
        it.date <= date &&
        (!ulb_id || it.ulb_id === ulb_id) &&
        (!wste_typ_id || it.wste_typ_id === wste_typ_id),
    );
    const onDay = untilThen.filter((it) => it.date === date);
    const sent = wste_typ_id && onDay.length === 1 ? onDay[0].unprcsd_wt : undefined;
    return {
      frmtd_dt: reverseDate(date),
      day_nm: day(ago, 'EEEE'),
      procsd_in: onDay.length ? 1 : 0,
      ulb_ct: new Set(onDay.map((it) => it.ulb_id)).size,
      gnrtd_wt: sum(onDay, 'gnrtd_wt'),
      prcsnd_wt: sum(onDay, 'prcsd_wt'),
      unprcsd_wt: Number(sent ?? sumUnprocessed(untilThen)),
    };
  });
}

/** Returns how much a plant has processed in each month of this year. */
export function weightsByMonth(plnt_id: number) {
  const now = new Date();
  const thisMonth = weightEntries.filter(
    (it) => it.plnt_id === plnt_id && it.date.startsWith(day().slice(0, 7)),
  );
  return Array.from({ length: now.getMonth() + 1 }, (_, month) => ({
    mnth_nm: format(new Date(now.getFullYear(), month, 1), 'MMMM'),
    prcsnd_wt: month < now.getMonth() ? 240 + ((month * 37) % 90) : sum(thisMonth, 'prcsd_wt'),
  }));
}
