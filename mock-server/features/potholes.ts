import type {
  PotholeDeclaration,
  PotholeRecord,
  RoadTypeCount,
  SurveyRoad,
  RoadOrWork,
} from '@app/pages/roads/potholes/potholes.records';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import type { MenuEntry } from '../feature.ts';
import { POTHOLES, ROADS, ROAD_TYPES, isRepaired, potholesOn, roadsVisibleTo } from '../roads.ts';
import type { Pothole, Road } from '../roads.ts';

export const menu: MenuEntry[] = [
  {
    name: 'Potholes Dashboard',
    address: '/potholes',
    group: 'Roads',
    visibleTo: ['engineer', 'commissioner', 'state'],
  },
];

const currentTime = () => new Date().toISOString();
const formatDay = (time: string) => new Date(time).toLocaleDateString('en-GB').replaceAll('/', '-');

const statusOf = (it: Pothole) => {
  if (it.d_in) return 'Deleted';
  if (isRepaired(it)) return 'Completed';
  if (it.aprve_in === null) return 'Reported';
  return it.aprve_in ? 'In Progress' : 'Rejected';
};

const withStatus = (it: Pothole): PotholeRecord => ({ ...it, pthle_sts_nm: statusOf(it) });

const findRoad = (rd_id: unknown): Road => {
  const road = ROADS.find((it) => it.rd_id === Number(rd_id));
  if (!road) throw new Refusal('This road is not known');
  return road;
};

function withPotholeCounts(road: Road): SurveyRoad {
  const potholes = potholesOn([road]);
  const count = (status: string) => potholes.filter((it) => statusOf(it) === status).length;
  const volume = potholes.reduce(
    (sum, it) => sum + (it.pthle_lngth_ct ?? 0) * (it.pthle_wdth_ct ?? 0) * (it.pthle_dpth_ct ?? 0),
    0,
  );
  const certified = potholes.length && potholes.every(({ crtfy_in }) => crtfy_in) && potholes[0].crtfy_ts;
  return {
    ...road,
    pthle_ct: potholes.length,
    cmp_ct: count('Completed'),
    rjct_ct: count('Rejected'),
    pnd_ct: potholes.length - count('Completed') - count('Rejected'),
    vol: Number(volume.toFixed(3)),
    crtfyts: certified ? formatDay(certified) : null,
  };
}

/** Whether somebody has recorded a road's potholes, or confirmed that it has none. */
const isSurveyed = (road: Road) => road.wrk_aprvd_in === 1 || potholesOn([road]).length > 0;

const findRequestedRoads = ({ me, body }: Call) => roadsVisibleTo(me, body.ulb_id, body.svm_id);

const works = (call: Call) =>
  findRequestedRoads(call).flatMap((road): RoadOrWork[] => {
    const potholes = potholesOn([road]);
    if (road.wrk_aprvd_in !== 1 || !potholes.length) return [];
    const work = { wrk_id: 70_000 + road.rd_id, wrk_nm: `Pothole repair, ${road.rd_nm}` };
    const isDone = potholes.every(isRepaired);
    const status = { pthle_sts_nm: isDone ? 'Completed' : 'In Progress', pt_ct: potholes.length };
    return [{ ...road, ...work, ...status, date: formatDay(potholes[0].pi_ts!) }];
  });

const countRoadTypes = (call: Call): RoadTypeCount[] => {
  const roads = findRequestedRoads(call).filter(isSurveyed);
  return ROAD_TYPES.map((type) => ({
    ...type,
    rd_ct: roads.filter(({ rd_typ_id }) => rd_typ_id === type.rd_typ_id).length,
  })).filter(({ rd_ct }) => rd_ct);
};

function addPothole(call: Call<PotholeDeclaration>) {
  const { lng_vw_img_txt, shrt_vw_img_txt, ...known } = call.body;
  if (!known.pthle_lngth_ct || !known.pthle_wdth_ct || !known.pthle_dpth_ct)
    throw new Refusal('Please enter length, width and depth');
  if (!lng_vw_img_txt || !shrt_vw_img_txt) throw new Refusal('Please take both photos');
  const photos = { intl_lng_img_url_tx: lng_vw_img_txt, intl_shrt_img_url_tx: shrt_vw_img_txt };
  const by = { fst_nm: call.me.user.fst_nm, pi_ts: currentTime(), intl_img_upld_ts: currentTime() };
  const state = { aprve_in: null, d_in: 0, crtfy_in: 0, crtfy_ts: null, fnl_img_upld_ts: null };
  const { rd_id } = findRoad(known.rd_id);
  POTHOLES.add({ ...call, body: {} }, { ...known, ...photos, ...by, ...state, rd_id });
}

function approve({ body }: Call) {
  const road = findRoad(body.rd_id);
  road.wrk_aprvd_in = 1;
  for (const it of potholesOn([road])) it.aprve_in ??= 1;
}

function certify({ body }: Call<{ pthle_id: Pothole[] }>) {
  for (const { pthle_id } of body.pthle_id) {
    const it = POTHOLES.rows.find((row) => row.pthle_id === pthle_id);
    if (it) Object.assign(it, { crtfy_in: 1, crtfy_ts: currentTime() });
  }
}

export default (api: Api) =>
  api
    .post('admin/app/roads/list', (call) =>
      findRequestedRoads(call)
        .filter(isSurveyed)
        .filter(({ rd_typ_id }) => !call.body.rd_typ_id || String(rd_typ_id) === call.body.rd_typ_id)
        .map(withPotholeCounts),
    )
    .post('admin/app/Allroads/list', (call) =>
      findRequestedRoads(call).map((road, i) => ({ sno: i + 1, ...road })),
    )
    .post('admin/app/roads/type/list', countRoadTypes)
    .post('wrkMnt/roads/works/list', (call) => ({ results: works(call) }))
    .post('admin/app/nocrtfy/pthlslist', (call) => potholesOn(findRequestedRoads(call)))
    .change('admin/app/crtfypthle', certify)
    .change('admin/app/addpothole', addPothole)
    .post('wrkMnt/roads/potholes/list', ({ body }) =>
      POTHOLES.rows.filter(({ rd_id }) => rd_id === Number(body.rd_id)).map(withStatus),
    )
    .change('wrkMnt/approve/road', approve)
    .change('wrkMnt/resubmit/pothole', (call) => void (POTHOLES.findRow(call).aprve_in = null))
    .changeByGet('admin/app/delete/potholes/:pthle_id', (call) => void (POTHOLES.findRow(call).d_in = 1))
    .change('admin/app/Updatepothole', (call) => void POTHOLES.change(call))
    .change('wrkMnt/Updatepothole', (call) => {
      const isFinal = Object.keys(call.body).some((key) => key.startsWith('fnl_'));
      POTHOLES.change(
        call,
        isFinal ? { fnl_img_upld_ts: currentTime() } : { intl_img_upld_ts: currentTime() },
      );
    });
