import type { PotholeOptionSummary } from '@app/pages/start/dashboard/work-dashboard.records';
import { ENGINEERING } from '../accounts.ts';
import type { Card, FiguresCall } from '../feature.ts';

const repairs = ({ n }: FiguresCall): PotholeOptionSummary => ({
  tot: n(38),
  cmp: n(26),
  resData: [
    { rd_typ_nm: 'Cement road', total: n(9), completed: n(8) },
    { rd_typ_nm: 'Tar road', total: n(24), completed: n(15) },
    { rd_typ_nm: 'మట్టి రోడ్డు', total: n(5), completed: n(3) },
  ],
});

const address = '/app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails';

export const cards: Card[] = [
  {
    department: ENGINEERING,
    group: 'Roads',
    name: 'Select Road for Road Survey',
    for: ['engineer', 'commissioner'],
    address,
    key: 'pthle_dta',
    fnce_ctgry_id: 15,
    figures: repairs,
  },
  {
    department: ENGINEERING,
    group: 'Street Works',
    name: 'Drain Repairs',
    for: ['engineer'],
    address,
    key: 'pthle_dta',
    fnce_ctgry_id: 7,
    figures: repairs,
  },
  {
    department: ENGINEERING,
    group: 'Street Works',
    name: 'Work Tickets',
    address: 'app/tabs/grievances/Escalated',
    key: 'tkt_dta',
    for: ['engineer'],
  },
  {
    department: ENGINEERING,
    group: 'Street Works',
    name: 'Geo coded locations',
    address: '/app/tabs/tickets/Location-Monitoring',
    key: 'fnce_dta',
    for: ['engineer'],
  },
];
