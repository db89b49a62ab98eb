import type { TaxOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import { PLANNING } from '../accounts.ts';
import type { Card, FiguresCall } from '../feature.ts';

const tax = ({ n }: FiguresCall, of: number): TaxOptionCounts => ({
  ttl_hs_hld: n(of),
  crnt_yr_dmnd_ct: n(of * 1450),
  crnt_yr_clctn_ct: n(of * 930),
  crnt_yr_pnlty_dmnd_ct: n(of * 61),
  crnt_yr_pnlty_clctn_ct: n(of * 18),
  arr_dmnd_ct: n(of * 420),
  arr_clctn_ct: n(of * 155),
  arr_pnlty_dmnd_ct: n(of * 75),
  arr_pnlty_clctn_ct: n(of * 9),
});

export const cards: Card[] = [
  {
    department: PLANNING,
    group: 'Taxes',
    name: 'Municipal Taxes',
    address: 'app/tabs/tax/svm',
    key: 'm_tax',
    figures: (call) => [tax(call, 1190), tax(call, 640)],
  },
  {
    department: PLANNING,
    group: 'State Taxes',
    name: 'ERP Taxes',
    address: 'app/tabs/tax/state',
    key: 'erp_tax',
  },
  {
    department: PLANNING,
    group: 'Assessments',
    name: 'Un-assessed Properties',
    address: '/planning/unassessed',
    key: 'unassessed_prprty',
  },
  {
    department: PLANNING,
    group: 'Assessments',
    name: 'Under-assessed Properties',
    address: '/planning/underassessed',
    key: 'underassessed_prprty',
  },
];
