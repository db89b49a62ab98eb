import type { BlackSpotOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import { SANITATION } from '../accounts.ts';
import type { Card, MenuEntry } from '../feature.ts';

export const menu: MenuEntry[] = [
  { name: 'Black Spots', address: '/BlackSpotMonitoring', group: 'Monitoring' },
];

export const cards: Card[] = [
  {
    department: SANITATION,
    group: 'Black Spots',
    name: 'Garbage Black Spots',
    address: '/BlackSpotMonitoring',
    key: 'blackspots',
    figures: ({ n }): BlackSpotOptionCounts[] => [
      { ttl_blck_spt_ct: n(14), ttl_grn_blck_spt_ct: n(9), blck_spt_ct: n(14) - n(9) },
    ],
  },
];
