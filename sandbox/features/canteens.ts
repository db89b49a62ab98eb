import type { CanteenOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import { SANITATION } from '../accounts.ts';
import type { Card } from '../feature.ts';
import { grievances } from '../tickets.ts';

export const cards: Card[] = [
  {
    department: SANITATION,
    group: 'Kavelo Canteen',
    name: 'Canteens',
    address: 'app/tabs/kavelo-canteen',
    key: 'kavelo_canteen',
    figures: ({ n }): CanteenOptionCounts[] => [
      { ttl_lctn_ct: n(3), ttl_cmp_lctn_ct: n(2), ttl_pndn_lctn_ct: n(3) - n(2) },
    ],
  },
  {
    department: SANITATION,
    group: 'Kavelo Canteen',
    name: 'Canteen Grievances',
    address: 'app/tabs/grievances/Escalated',
    key: 'Grievances',
    tckt_ctgry_id: 1204,
    figures: grievances,
  },
];
