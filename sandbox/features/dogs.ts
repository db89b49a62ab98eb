import type { AbcOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import { SANITATION } from '../accounts.ts';
import type { Card } from '../feature.ts';

export const cards: Card[] = [
  {
    department: SANITATION,
    group: 'Dogs',
    name: 'Dog Birth Control',
    address: '/dog-birth-control',
    key: 'abc',
    figures: ({ n }): AbcOptionCounts[] => [
      { strlzd_vcnated: n(120), no_strlzd_vcnated: n(74), strilized: n(120) - n(74) },
    ],
  },
];
