import type { WasteTypeRow } from '@app/pages/start/dashboard/work-dashboard.records';
import { SANITATION } from '../accounts.ts';
import type { Card, FiguresCall, MenuEntry } from '../feature.ts';

export const menu: MenuEntry[] = [
  { name: 'Waste Plants', address: '/wastemanagment/selectplant', icon: 'business', for: ['plant'] },
  { name: 'Waste Plants', address: '/wastemanagment/state-home', icon: 'business', for: ['state'] },
];

const byType = ({ n }: FiguresCall): WasteTypeRow[] => [
  { wste_typ_id: 1, wste_typ_nm: 'Wet Waste', gnrtd_wt: n(13) + 0.5, prcsnd_wt: n(12), unprcsd_wt: 1.5 },
  { wste_typ_id: 2, wste_typ_nm: 'Dry Waste', gnrtd_wt: n(8), prcsnd_wt: n(6), unprcsd_wt: n(2) },
  { wste_typ_id: 4, wste_typ_nm: 'Liquid Waste', gnrtd_wt: n(21), prcsnd_wt: n(21), unprcsd_wt: 0 },
];

const PLANTS = 'app/tabs/wasteprocessing/selectplant';

export const cards: Card[] = [
  {
    department: SANITATION,
    group: 'Waste and Vehicles',
    name: 'Waste Processing',
    address: PLANTS,
    key: 'waste_prccessing',
    figures: byType,
  },
  {
    department: SANITATION,
    group: 'Plants',
    name: 'Waste Processing Plants',
    address: PLANTS,
    key: 'waste_prccessing',
    figures: byType,
  },
];
