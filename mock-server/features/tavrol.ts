/*
 * Builds seven sample construction records once, when the module loads, and answers each GET
 * request with that same array. The menu entry leads three roles to the screen.
 */
import type { ConstructionRecord } from '@app/pages/property/building-records/tavrol.records';
import type { Api } from '../api.ts';
import type { MenuEntry } from '../feature.ts';

export const menu: MenuEntry[] = [
  {
    name: 'TAVROL',
    address: '/app/tabs/tavrol',
    group: 'Monitoring',
    visibleTo: ['secretary', 'commissioner', 'state'],
  },
];

const OWNERS = ['Padma R.', 'వెంకట సత్యనారాయణ మూర్తి', 'Imran S.', 'Anita Joseph', 'కమల', 'Farida B.', 'Venkat L.'];
const VIOLATIONS = ['Residential, third floor added', 'Commercial complex', 'Compound wall over the drain'];

/**
 * The index drives the varied fields. `VIOLATIONS[i % 3]` relies on that list having three texts.
 */
const records = OWNERS.map((ownr_nm, i): ConstructionRecord => ({
  rcrd_id: 7101 + i,
  ownr_nm,
  strt_Dt: `${10 + i}-09-2026`,
  cnstrctn_typ: VIOLATIONS[i % 3],
  sts_nm: i % 3 === 2 ? 'Closed' : 'Open',
  lat: 16.505 + i / 500,
  lng: 80.62 + i / 700,
  img1_url: '/uploads/building.svg',
  img2_url: '/uploads/street.svg',
  notice1: i % 4 === 3 ? 'NO DATA' : 'https://records.example/notices/1.pdf',
  notice1_srvd_dt: `${12 + i}-10-2026`,
  notice2: i % 2 ? 'NO DATA' : 'https://records.example/notices/2.pdf',
  notice2_srvd_dt: 'No data',
}));
const closed = records.filter(({ sts_nm }) => sts_nm === 'Closed').length;
// The totals travel on the first record alone. Indexes 2 and 5 are closed, so it carries `open: 5`
// and `closed: 2`.
Object.assign(records[0], { open: records.length - closed, closed });

export default (api: Api) => api.get('auth2/admin/tavrolempdata', () => records);
