import type { CanteenOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import type { CanteenLocation, CanteenStage, PhotoPair } from '@app/pages/welfare/canteens/canteens.records';
import { SANITATION_DEPARTMENT, SECRETARIATS } from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import { day, dayWithMonthName } from '../days.ts';
import type { Card } from '../feature.ts';
import { createTable } from '../table.ts';
import { createGrievanceFigures } from '../tickets.ts';

const STAGES: Record<number, string> = {
  1: 'Site found',
  2: 'Design approved',
  3: 'Grounded (In Progress)',
  4: 'Completed',
};

const sites = createTable<CanteenLocation>(
  'lctn_id',
  ['Bus Stand', 'ప్రభుత్వ ఆసుపత్రి', 'Old Market', 'Lake Road', 'Station'].map((lctn_nm, i) => {
    const { svm_id, svm_nm } = SECRETARIATS[i % 2];
    const wrk_sts_id = [3, 3, 4, 2, 3][i];
    return {
      lctn_nm,
      lctn_cd: `KC-${11 + i}`,
      svm_id,
      svm_nm,
      ulb_nm: 'Nandipura',
      sts_nm: STAGES[wrk_sts_id],
      asgn_dt: dayWithMonthName(70),
      wrk_ctgr_id: 1,
      wrk_sts_id,
      lctn_wrk_ctgry_id: 800 + i,
      edit_in: i === 1 ? 0 : 1,
      imge_url_tx: i === 1 ? '/uploads/canteen.svg' : null,
      imge2_url_tx: i === 1 ? '/uploads/building.svg' : null,
      frd_in: wrk_sts_id < 4 ? 1 : 0,
      strt_dt: day(40),
      est_end_dt: day(-30),
      info_txt: 'Date of the next stage',
      dscn_tx: 'The stage is over when its work is done.',
      msg_txt: 'Send new photos of each site every week.',
      shw_msg_in: 1,
    };
  }),
);

/** The visits to each site, newest last. */
const visits = new Map<number, { daysAgo: number; pair: PhotoPair }[]>();
const createVisit = (
  outside: string,
  inside: string,
  daysAgo: number,
): { daysAgo: number; pair: PhotoPair } => ({
  daysAgo,
  pair: { imge_url_tx: outside, imge2_url_tx: inside, img_ts: `${day(daysAgo, 'dd-MM-yyyy')} 09:40 am` },
});
const visitsToSite = (id: number) => {
  if (!visits.has(id))
    visits.set(
      id,
      [12, 5].map((daysAgo) => createVisit('/uploads/canteen.svg', '/uploads/building.svg', daysAgo)),
    );
  return visits.get(id)!;
};

const countSitesByStatus = (rows: CanteenLocation[]): CanteenOptionCounts => {
  const done = rows.filter((it) => it.wrk_sts_id === 4).length;
  return { ttl_lctn_ct: rows.length, ttl_cmp_lctn_ct: done, ttl_pndn_lctn_ct: rows.length - done };
};

const findSite = ({ body }: Call) =>
  sites.rows.find((it) => it.lctn_wrk_ctgry_id === body.lctn_wrk_ctgry_id) as CanteenLocation;

function createStages({ body }: Call): CanteenStage[] {
  const site = sites.rows.find((it) => it.lctn_id === body.lctn_id) as CanteenLocation;
  const days = Map.groupBy(visitsToSite(site.lctn_id), ({ daysAgo }) => day(daysAgo, 'dd-MM-yyyy'));
  return Object.entries(STAGES).map(([id, sts_nm]) => ({
    wrk_sts_id: Number(id),
    crnt_wrk_sts_id: site.wrk_sts_id,
    sts_nm,
    strt_dt: Number(id) <= site.wrk_sts_id ? day(80 - Number(id) * 15) : null,
    end_dt: Number(id) < site.wrk_sts_id ? day(65 - Number(id) * 15) : null,
    attachments:
      id === '3' ? [...days].map(([img_dt, taken]) => ({ img_dt, images: taken.map((it) => it.pair) })) : [],
  }));
}

export const cards: Card[] = [
  {
    department: SANITATION_DEPARTMENT,
    group: 'Kavelo Canteen',
    name: 'Kavelo Canteens',
    visibleTo: ['commissioner'],
    address: 'app/tabs/kavelo-canteen',
    key: 'kavelo_canteen',
    createFigures: (call): CanteenOptionCounts[] => [countSitesByStatus(sites.list(call))],
  },
  {
    department: SANITATION_DEPARTMENT,
    group: 'Kavelo Canteen',
    name: 'Canteen Grievances',
    visibleTo: ['commissioner'],
    address: 'app/tabs/grievances/Escalated',
    key: 'Grievances',
    tckt_ctgry_id: 1204,
    createFigures: createGrievanceFigures,
  },
];

export default (api: Api) =>
  api
    .post('kavelocanteen/location/status/counts', (call) => [countSitesByStatus(sites.list(call))])
    .post('kavelocanteen/location/list', (call) =>
      sites
        .list(call)
        .filter(
          ({ wrk_sts_id }) => call.body.griddata === 1 || (wrk_sts_id === 4) === (call.body.griddata === 2),
        ),
    )
    .post('kavelocanteen/location/History', createStages)
    .change('kavelocanteen/location/submit', (call) => {
      const { imge_url_tx, imge2_url_tx, NWest_end_dt } = call.body;
      const site = findSite(call);
      visitsToSite(site.lctn_id).push(createVisit(imge_url_tx, imge2_url_tx, 0));
      Object.assign(site, { est_end_dt: NWest_end_dt, imge_url_tx, imge2_url_tx });
    })
    .change('kavelocanteen/location/forward/stage', (call) => {
      const site = findSite(call);
      const wrk_sts_id = Math.min(site.wrk_sts_id + 1, 4);
      Object.assign(site, { wrk_sts_id, sts_nm: STAGES[wrk_sts_id], frd_in: wrk_sts_id < 4 ? 1 : 0 });
    });
