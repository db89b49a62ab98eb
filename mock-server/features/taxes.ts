import type {
  AssessmentTaxRow,
  HouseholdTaxRow,
  TaxAmounts,
  TaxTotalRow,
} from '@app/pages/property/taxes/taxes.records';
import { ALL_SECRETARIATS, PLANNING } from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import type { Card } from '../feature.ts';

export const cards: Card[] = [
  {
    department: PLANNING,
    group: 'Taxes',
    name: 'Sachivalayam Municipal Taxes',
    for: ['secretary', 'commissioner'],
    address: 'app/tabs/tax/svm',
    key: 'm_tax',
    figures: (call) => totals(call),
  },
  {
    department: PLANNING,
    group: 'State Taxes',
    name: 'State Municipal Taxes',
    for: ['state'],
    address: 'app/tabs/tax/state',
    key: 'erp_tax',
  },
  {
    department: PLANNING,
    group: 'Assessments',
    name: 'Un-Assessed',
    for: ['secretary'],
    address: '/planning/unassessed',
    key: 'unassessed_prprty',
  },
  {
    department: PLANNING,
    group: 'Assessments',
    name: 'Under-Assessed',
    for: ['secretary'],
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
const AMOUNTS = Object.keys(RATES) as (keyof TaxAmounts)[];
const PROPERTY = 1;
const WATER = 2;

/** Returns a secretariat's property and water tax. */
function taxesOf(svm: (typeof ALL_SECRETARIATS)[number], date?: string): HouseholdTaxRow[] {
  const ttl_hs_hld = 640 + (svm.svm_id % 10) * 131;
  const paid = date ? 0.5 + Number(date.slice(-2)) / 70 : 1;
  return [PROPERTY, WATER].map((tx_type_id) => {
    const amounts = AMOUNTS.map((key) => {
      if (tx_type_id === WATER && key.includes('pnlty')) return [key, 0];
      const share = key.endsWith('clctn_ct') ? paid : 1;
      return [key, Math.round((ttl_hs_hld * RATES[key] * share) / (tx_type_id === WATER ? 6 : 1))];
    });
    return { ...svm, ttl_hs_hld, tx_type_id, ...Object.fromEntries(amounts) };
  });
}

/** Returns the taxes of the requested secretariat or town. Default: the user's own. */
function visible({ params, body, me }: Call) {
  const { svm_id = params['ulb_id'] ? undefined : me?.user.lctn?.svm_id, ulb_id = me?.user.lctn?.ulb_id } =
    params;
  return ALL_SECRETARIATS.filter((it) =>
    Number(svm_id) ? String(it.svm_id) === String(svm_id) : !ulb_id || String(it.ulb_id) === String(ulb_id),
  ).flatMap((it) => taxesOf(it, body?.date));
}

function summed<Row extends HouseholdTaxRow>(rows: Row[], by: (row: Row) => unknown): Row[] {
  return [...Map.groupBy(rows, by).values()].map((group) => {
    const sums = [...AMOUNTS, 'ttl_hs_hld' as const].map((key) => [
      key,
      group.reduce((sum, row) => sum + (row[key] ?? 0), 0),
    ]);
    return { ...group[0], ...Object.fromEntries(sums) };
  });
}

const totals = (call: Call): TaxTotalRow[] => summed(visible(call), (row) => row.tx_type_id);

/** Adds up each tax by secretariat; for the whole state, by town. */
function households(call: Call): HouseholdTaxRow[] {
  const isState = !Object.keys(call.params).length && !call.me?.user.lctn?.ulb_id;
  return summed(visible(call), (row) => `${row.tx_type_id} ${isState ? row.ulb_id : row.svm_id}`);
}

function types(call: Call): AssessmentTaxRow[] {
  const shares = { [PROPERTY]: [0.8, 0.14, 0.04, 0.02], [WATER]: [0.3, 0.7] };
  return totals(call).flatMap((total) =>
    shares[total.tx_type_id as 1 | 2].map((share, i) => {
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
    .post('auth2/admin/total/tax', totals)
    .post('auth2/admin/totaltx/:svm_id', totals)
    .post('auth2/admin/totaltx/ulb/:ulb_id', totals)
    .post('auth2/admin/housetax/cnt', households)
    .post('auth2/admin/housetax/cnt/:svm_id', households)
    .post('auth2/admin/housetax/ulb/cnt/:ulb_id', households)
    .post('auth2/admin/assmnt', types)
    .post('auth2/admin/assmnt/:svm_id', types)
    .post('auth2/admin/assmnt/ulb/:ulb_id', types);
