import type { Monument, MonumentDay } from '@app/pages/waste/monuments/monuments.records';
import type { Api } from '../api.ts';
import { day, reverseDate } from '../days.ts';
import type { MenuEntry } from '../feature.ts';

const MONUMENTS: Monument[] = ['Old Fort', 'River Museum', 'బౌద్ధ స్తూపం'].map((mnmnt_nm, i) => ({
  mnmnt_id: i + 1,
  mnmnt_nm,
}));
/** The weights of waste that users have entered, by monument and day. */
const postedWeights = new Map<string, string>();

function lastDaysOf(id: number): MonumentDay[] {
  return Array.from({ length: 7 }, (_, ago) => {
    const dt = day(ago);
    const rcvd_wt =
      postedWeights.get(`${id} ${dt}`) ?? (ago > 1 && ago !== 4 ? (1.2 + ago / 10).toFixed(1) : undefined);
    const is_open = ago < 2 && !rcvd_wt;
    return {
      dt,
      frmtd_dt: reverseDate(dt),
      day_nm: day(ago, 'EEEE'),
      procsd_in: rcvd_wt ? 1 : 0,
      edit_in: is_open ? 1 : 0,
      rcvd_wt,
    };
  });
}

export const menu: MenuEntry[] = [
  {
    name: 'MONUMENTS LIST',
    address: '/monuments',
    group: 'Collection',
    visibleTo: ['secretary', 'commissioner'],
  },
];

export default (api: Api) =>
  api
    .get('admin/app/monuments/list', () => MONUMENTS)
    .post('admin/app/monuments/details', ({ body }) => lastDaysOf(body.mnmnt_id))
    .change('admin/app/monuments/save/details', ({ body }) => {
      postedWeights.set(`${body.mnmnt_id} ${body.entry_dt}`, body.rcvd_wt);
    });
