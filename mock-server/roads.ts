import type { PotholeRecord, SurveyRoad } from '@app/pages/roads/potholes/potholes.records';
import type { UserRecord } from '@app/providers/api-service/session.records';
import { ALL_SECRETARIATS } from './accounts.ts';
import { createTable } from './table.ts';

export interface Road extends SurveyRoad {
  rd_typ_id: number;
  rd_lngth_ct: number;
  svm_id: number;
  svm_nm: string;
  ulb_id: number;
  ulb_nm: string;
  /** number of houses connected to the road's drains */
  count: number;
  /** `rb`: owned by the state, `nh`: by the nation, `pr`: by a village council */
  owner: 'municipal' | 'rb' | 'nh' | 'pr' | 'others';
}

export const ROAD_TYPES = ['Cement', 'Tar', 'WBM', 'Gravel'].map((rd_typ_nm, i) => ({
  rd_typ_id: i + 1,
  rd_typ_nm,
}));

const OWNERS = {
  municipal: 'Municipal',
  rb: 'State Roads',
  nh: 'National Highways',
  pr: 'Village Council',
  others: 'Port Authority',
};

const SAMPLE_STREETS: [name: string, type: number, km: number, owner?: Road['owner']][] = [
  ['Market Street', 0, 1.24],
  ['Temple Street', 1, 0.86],
  ['కూరగాయల బజారు', 0, 0.412],
  ['Lake Road', 3, 2.35],
  ['Weavers Street', 1, 0.67],
  ['Station Approach', 0, 1.1, 'rb'],
  ['Canal Bund Road', 2, 1.905],
  ['Ring Road', 1, 3.48, 'nh'],
];

export const ROADS = ALL_SECRETARIATS.flatMap(({ svm_id, svm_nm, ulb_id, ulb_nm }, at) =>
  SAMPLE_STREETS.map(([rd_nm, type, km, owner = 'municipal'], i): Road => ({
    rd_id: 301 + at * 10 + i,
    rd_nm,
    ...ROAD_TYPES[type],
    rd_lngth_ct: Number((km * (1 + at / 10)).toFixed(3)),
    owner,
    rd_blng: OWNERS[owner],
    ...{ svm_id, svm_nm, ulb_id, ulb_nm },
    wrk_aprvd_in: i % 4 === 1 ? 1 : 0,
    count: 12 + i * 7,
  })),
);

export interface Pothole extends PotholeRecord {
  rd_id: number;
  wrk_id?: number | null;
  crtfy_in: number;
  crtfy_ts: string | null;
}

const timeDaysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();

/** Returns how many sample potholes a road has. `roadIndex`: its index in `ROADS`. */
const countSamplePotholes = (roadIndex: number) =>
  [3 - Math.floor(roadIndex / 8), 4, 0, 2, 0, 2][roadIndex % 8] ?? 0;

const samplePotholes = ROADS.flatMap((road, at) =>
  Array.from({ length: countSamplePotholes(at) }, (_, i) => {
    const isApproved = road.wrk_aprvd_in === 1;
    const isRepaired = isApproved && i < 2;
    const isRejected = isApproved && i === 3;
    return {
      rd_id: road.rd_id,
      svm_id: road.svm_id,
      aprve_in: isRejected ? 0 : isApproved ? 1 : null,
      d_in: 0,
      pthle_lngth_ct: [0.6, 0.95, 1.3, 1.65][i],
      pthle_wdth_ct: [0.4, 0.6, 0.8][at % 3],
      pthle_dpth_ct: [0.1, 0.15, 0.2, 0.25][i],
      fst_nm: 'Suresh Varma',
      pi_ts: timeDaysAgo(30 - (at % 8) - i),
      lat: Number((16.5035 + (at % 8) * 0.0007 + i * 0.0002).toFixed(6)),
      lng: Number((80.6255 + (at % 5) * 0.0009).toFixed(6)),
      intl_lng_img_url_tx: '/uploads/road.svg',
      intl_shrt_img_url_tx: '/uploads/road.svg',
      intl_img_upld_ts: timeDaysAgo(30 - (at % 8) - i),
      fnl_lng_img_url_tx: isRepaired ? '/uploads/road.svg' : null,
      fnl_shrt_img_url_tx: isRepaired ? '/uploads/road.svg' : null,
      fnl_img_upld_ts: isRepaired ? timeDaysAgo(5) : null,
      crtfy_in: isApproved ? 1 : 0,
      crtfy_ts: isApproved ? timeDaysAgo(20) : null,
    };
  }),
);

export const POTHOLES = createTable<Pothole>('pthle_id', samplePotholes);

export const isRepaired = (it: Pothole) => !!it.fnl_lng_img_url_tx && !!it.fnl_shrt_img_url_tx;

export const potholesOn = (roads: readonly Road[]) =>
  POTHOLES.rows.filter((it) => !it.d_in && roads.some(({ rd_id }) => rd_id === it.rd_id));

/** The roads of a town or secretariat. Default: the user's own. An empty `ulb_id` stands for all towns. */
export function roadsVisibleTo({ user }: UserRecord, ulb_id?: unknown, svm_id?: unknown): Road[] {
  const ulb = ulb_id ?? user.lctn?.ulb_id;
  const svm = svm_id ?? (ulb_id ? undefined : user.lctn?.svm_id);
  return ROADS.filter((it) => (!ulb || it.ulb_id === Number(ulb)) && (!svm || it.svm_id === Number(svm)));
}
