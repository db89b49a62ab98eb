/*
 * Computes household taxes from fixed rates instead of storing them. A request first selects
 * secretariats, then `taxesOf` gives each of them one property row and one water row, and `sumBy`
 * merges these rows by tax type, secretariat or town. The nine routes share three handlers, which
 * tell their variants apart by the path parameters present. No state changes between calls, so
 * equal requests get equal figures.
 */
import type {
  AssessmentTaxRow,
  HouseholdTaxRow,
  TaxAmounts,
  TaxTotalRow,
} from '@app/pages/property/taxes/taxes.records';
import { ALL_SECRETARIATS, PLANNING_DEPARTMENT } from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import type { Card } from '../feature.ts';

export const cards: Card[] = [
  {
    department: PLANNING_DEPARTMENT,
    group: 'Taxes',
    name: 'Sachivalayam Municipal Taxes',
    visibleTo: ['secretary', 'commissioner'],
    address: 'app/tabs/tax/svm',
    key: 'm_tax',
    // The arrow function delays the lookup: `sumTaxesByType` is a `const` declared further down,
    // and naming it directly here would throw while the module loads.
    createFigures: (call) => sumTaxesByType(call),
  },
  {
    department: PLANNING_DEPARTMENT,
    group: 'State Taxes',
    name: 'State Municipal Taxes',
    visibleTo: ['state'],
    address: 'app/tabs/tax/state',
    key: 'erp_tax',
  },
  {
    department: PLANNING_DEPARTMENT,
    group: 'Assessments',
    name: 'Un-Assessed',
    visibleTo: ['secretary'],
    address: '/planning/unassessed',
    key: 'unassessed_prprty',
  },
  {
    department: PLANNING_DEPARTMENT,
    group: 'Assessments',
    name: 'Under-Assessed',
    visibleTo: ['secretary'],
    address: '/planning/underassessed',
    key: 'underassessed_prprty',
  },
];

/** Property tax of a household in rupees. Water tax is a sixth of it, without penalties. */
const RATES: Required<TaxAmounts> = {
  crnt_yr_dmnd_ct: 1450,
  crnt_yr_clctn_ct: 930,
  arr_dmnd_ct: 420,
  arr_clctn_ct: 155,
  crnt_yr_pnlty_dmnd_ct: 61,
  crnt_yr_pnlty_clctn_ct: 18,
  arr_pnlty_dmnd_ct: 75,
  arr_pnlty_clctn_ct: 9,
};
const AMOUNT_KEYS = Object.keys(RATES) as (keyof TaxAmounts)[];
const PROPERTY_TAX = 1;
const WATER_TAX = 2;

/** Returns a secretariat's property and water tax. */
function taxesOf(svm: (typeof ALL_SECRETARIATS)[number], date?: string): HouseholdTaxRow[] {
  // The last digit of the id sets the size: an id ending in 1 gives 640 + 131 = 771 households.
  const ttl_hs_hld = 640 + (svm.svm_id % 10) * 131;
  // The last two characters of the date scale the collected amounts: "14" gives 0.5 + 14 / 70 =
  // 0.7, and "31" about 0.94. Without a date they count in full.
  const paid = date ? 0.5 + Number(date.slice(-2)) / 70 : 1;
  return [PROPERTY_TAX, WATER_TAX].map((tx_type_id) => {
    const amounts = AMOUNT_KEYS.map((key) => {
      // Water tax keeps the penalty keys with 0, so both rows have the same shape.
      if (tx_type_id === WATER_TAX && key.includes('pnlty')) return [key, 0];
      const share = key.endsWith('clctn_ct') ? paid : 1;
      // For 771 households, the current water demand is 771 * 1450 / 6 = 186325.
      return [key, Math.round((ttl_hs_hld * RATES[key] * share) / (tx_type_id === WATER_TAX ? 6 : 1))];
    });
    return { ...svm, ttl_hs_hld, tx_type_id, ...Object.fromEntries(amounts) };
  });
}

/** Returns the taxes of the requested secretariat or town. Default: the user's own. */
function findRequestedTaxes({ params, body, me }: Call) {
  // A town in the path switches off the default secretariat. Otherwise the user's own secretariat
  // would narrow a request for the whole town.
  const { svm_id = params['ulb_id'] ? undefined : me?.user.lctn?.svm_id, ulb_id = me?.user.lctn?.ulb_id } =
    params;
  // A missing or zero `svm_id` falls through to the town, and without a town all secretariats
  // match. Comparing as strings lets path text match numeric ids.
  return ALL_SECRETARIATS.filter((it) =>
    Number(svm_id) ? String(it.svm_id) === String(svm_id) : !ulb_id || String(it.ulb_id) === String(ulb_id),
  ).flatMap((it) => taxesOf(it, body?.date));
}

function sumBy<Row extends HouseholdTaxRow>(rows: Row[], by: (row: Row) => unknown): Row[] {
  return [...Map.groupBy(rows, by).values()].map((group) => {
    const sums = [...AMOUNT_KEYS, 'ttl_hs_hld' as const].map((key) => [
      key,
      group.reduce((sum, row) => sum + (row[key] ?? 0), 0),
    ]);
    // Fields other than the sums come from the group's first row, so a town row still shows its
    // first secretariat's details.
    return { ...group[0], ...Object.fromEntries(sums) };
  });
}

const sumTaxesByType = (call: Call): TaxTotalRow[] =>
  sumBy(findRequestedTaxes(call), (row) => row.tx_type_id);

/** Adds up each tax by secretariat; for the whole state, by town. */
function taxesByArea(call: Call): HouseholdTaxRow[] {
  // State level means no path parameters and a user without a town. The tax type is part of the
  // key, so property and water rows never merge.
  const isState = !Object.keys(call.params).length && !call.me?.user.lctn?.ulb_id;
  return sumBy(findRequestedTaxes(call), (row) => `${row.tx_type_id} ${isState ? row.ulb_id : row.svm_id}`);
}

function taxesByUsage(call: Call): AssessmentTaxRow[] {
  // Each list adds up to 1 and its position gives `prprty_typ_id`, so property tax yields four
  // rows and water tax two.
  const shares = { [PROPERTY_TAX]: [0.8, 0.14, 0.04, 0.02], [WATER_TAX]: [0.3, 0.7] };
  return sumTaxesByType(call).flatMap((total) =>
    shares[total.tx_type_id as 1 | 2].map((share, i) => {
      // Penalties stay out of demand and collection. For property tax without a date, `prcnt` is
      // about 1085 / 1870, so 58.
      const ttl_dmnd = Math.round((total.crnt_yr_dmnd_ct! + total.arr_dmnd_ct!) * share);
      const ttl_clctn = Math.round((total.crnt_yr_clctn_ct! + total.arr_clctn_ct!) * share);
      return {
        tx_type_id: total.tx_type_id,
        prprty_typ_id: i + 1,
        ttl_assmnt_ct: Math.round((total as HouseholdTaxRow).ttl_hs_hld! * share),
        ttl_dmnd,
        ttl_clctn,
        prcnt: Math.round((100 * ttl_clctn) / ttl_dmnd),
      };
    }),
  );
}

export default (api: Api) =>
  api
    .post('auth2/admin/total/tax', sumTaxesByType)
    .post('auth2/admin/totaltx/:svm_id', sumTaxesByType)
    .post('auth2/admin/totaltx/ulb/:ulb_id', sumTaxesByType)
    .post('auth2/admin/housetax/cnt', taxesByArea)
    .post('auth2/admin/housetax/cnt/:svm_id', taxesByArea)
    .post('auth2/admin/housetax/ulb/cnt/:ulb_id', taxesByArea)
    .post('auth2/admin/assmnt', taxesByUsage)
    .post('auth2/admin/assmnt/:svm_id', taxesByUsage)
    .post('auth2/admin/assmnt/ulb/:ulb_id', taxesByUsage);
