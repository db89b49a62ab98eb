import { format } from 'date-fns/format';
import { subDays } from 'date-fns/subDays';
import type { BlackSpotOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import type {
  BlackSpotCardCounts,
  SpotCategory,
  SpotClass,
  SpotRow,
} from '@app/pages/waste/black-spots/black-spots.records';
import { SANITATION } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import type { Card, MenuEntry } from '../feature.ts';
import { ROADS } from '../roads.ts';

export const menu: MenuEntry[] = [
  { name: 'Black Spots', address: '/BlackSpotMonitoring', group: 'Monitoring' },
];

const PHOTO = '/uploads/garbage.svg';
const moment = (daysAgo = 0) => format(subDays(new Date(), daysAgo), 'dd MMM yyyy hh:mm a');

const CATEGORIES: SpotCategory[] = ['Garbage Point', 'Open Drain', 'Market Waste'].map((name, i) => ({
  blck_spt_ctgry_id: i + 1,
  blck_spt_ctgry_nm: name,
  blck_spt_rng: 30 + i * 10,
}));
const CLASSES: SpotClass[] = [
  { clsfctn_id: 1, clsfctn_nm: 'Priority' },
  { clsfctn_id: 2, clsfctn_nm: 'Normal' },
];
const LANDMARKS = ['Behind the vegetable market', 'Beside the old well', 'Opposite the bus stand'];

/** What was found on a day, so many days ago. */
interface Run {
  id: number;
  ago: number;
  clean: boolean;
  remarks?: string;
  photos: string[];
}

interface Spot {
  id: number;
  road: (typeof ROADS)[number];
  category: SpotCategory;
  kind: SpotClass;
  landmark: string;
  lat: number;
  lng: number;
  photos: { imge_id: number; imge_url_tx: string }[];
  /** days since it was recorded */
  age: number;
  state: 'approved' | 'waiting' | 'rejected';
  runs: Run[];
}

let nextPhoto = 7001;
let nextRun = 9001;
const stored = (urls: string[]) => urls.map((imge_url_tx) => ({ imge_id: nextPhoto++, imge_url_tx }));

/** Two spots on every other road, inspected on most days. */
const spots: Spot[] = ROADS.filter((_, i) => i % 2 === 0).flatMap((road, at) =>
  [0, 1].map((n): Spot => {
    const i = at * 2 + n;
    const days = Array.from({ length: 12 }, (_, ago) => ago).filter(
      (ago) => (ago + i) % 4 !== 1 && (ago || i % 3 === 1),
    );
    return {
      id: 3302 + i,
      road,
      category: CATEGORIES[i % 3],
      kind: CLASSES[i % 2],
      landmark: LANDMARKS[i % 3],
      lat: Number((16.5035 + (i % 7) * 0.0009).toFixed(6)),
      lng: Number((80.6255 + (i % 5) * 0.0011).toFixed(6)),
      photos: stored([PHOTO, PHOTO, PHOTO, PHOTO]),
      age: 12,
      state: i % 8 === 3 ? 'waiting' : i % 8 === 6 ? 'rejected' : 'approved',
      runs: days.map((ago) => ({
        id: nextRun++,
        ago,
        clean: (ago + i) % 3 > 0,
        photos: [PHOTO, PHOTO, PHOTO, PHOTO],
      })),
    };
  }),
);

const spotOf = ({ params, body }: Pick<Call, 'params' | 'body'>) => {
  const id = Number(params['id'] ?? body.blck_spt_id);
  const spot = spots.find((it) => it.id === id);
  if (!spot) throw new Refusal('This black spot is not known');
  return spot;
};
const today = (spot: Spot) => spot.runs.find(({ ago }) => !ago);

/** A square around the secretariat's streets. */
const WARD = `POLYGON((${['80.6245 16.5025', '80.6325 16.5025', '80.6325 16.5105', '80.6245 16.5105'].join(', ')}))`;

const KINDS: Record<string, (spot: Spot) => boolean> = {
  Active: (spot) => spot.state === 'approved',
  Green: (spot) => !!today(spot)?.clean,
  Attended: (spot) => !!today(spot),
  Pending: (spot) => spot.state === 'approved' && !today(spot),
  Rejected: (spot) => spot.state === 'rejected',
};

function rowsOf(spot: Spot): SpotRow[] {
  const run = today(spot);
  const { road, category, kind, state } = spot;
  const row: SpotRow = {
    blck_spt_id: spot.id,
    blck_spt_cd: `BS-${spot.id}`,
    blck_spt_ctgry_id: category.blck_spt_ctgry_id,
    blck_spt_ctgry_nm: category.blck_spt_ctgry_nm,
    rd_id: road.rd_id,
    rd_nm: road.rd_nm,
    lndmrk_tx: spot.landmark,
    lat: spot.lat,
    lng: spot.lng,
    blck_spt_rng: category.blck_spt_rng!,
    rds_ct: category.blck_spt_rng!,
    poly_fnce_tx: WARD,
    svm_id: road.svm_id,
    svm_nm: road.svm_nm,
    hndlr_tx: state === 'approved' ? 'Aprvd' : 'Pndng',
    dscn_tx: state === 'approved' ? '' : 'It can be inspected once its photos are approved.',
    showradio_in: 1,
    sbmt_in: run ? 1 : 0,
    blck_spt_clsfctn_id: kind.clsfctn_id,
    clsfctn_nm: kind.clsfctn_nm,
    blck_spt_qc_id: { waiting: 1, approved: 2, rejected: 3 }[state],
    qc_nm: { waiting: 'Pending', approved: 'Approved', rejected: 'Rejected' }[state],
    blck_rmks_nm: state === 'rejected' ? 'The photos are blurred' : undefined,
    rjct_in: state === 'rejected' ? 1 : 0,
    rjct_cmnt_txt: state === 'rejected' ? 'Take the photos again by daylight.' : undefined,
    count: spot.runs.length,
    crte_ts: moment(spot.age),
    crte_by: 'Lakshmi Devi',
    mble_ph: '9000000011',
    blck_spt_edt_in: 1,
    blck_spt_dlte_in: state === 'approved' ? 0 : 1,
  };
  if (!run) return [row];
  const found: Partial<SpotRow> = {
    sbmt_ts: moment(),
    cln_in: run.clean ? 1 : 0,
    blck_spt_sts_tx: run.clean ? 'Clean' : 'Not clean',
    rmrk_txt: run.remarks,
    aprv_sts: 'Pending',
    mstr_sts: 'Active',
    blck_spt_rn_id: run.id,
  };
  return run.photos.map((imge_url_tx) => ({ ...row, ...found, imge_url_tx }));
}

/** Those of a secretariat, or all that the user looks after. */
function chosen({ body, me }: Call): Spot[] {
  const { svm_id, rd_id = [], blck_spt_ctgry_id = [] } = body;
  const town = me.user.lctn?.ulb_id;
  return spots.filter(
    ({ road, category }) =>
      (svm_id ? road.svm_id === Number(svm_id) : !town || road.ulb_id === town) &&
      (!rd_id.length || rd_id.includes(road.rd_id)) &&
      (!blck_spt_ctgry_id.length || blck_spt_ctgry_id.includes(category.blck_spt_ctgry_id)),
  );
}

function counted(of: Spot[]): Required<BlackSpotCardCounts> {
  const count = (kind: string) => of.filter(KINDS[kind]).length;
  return {
    ttl_blck_spt_ct: of.length,
    blck_spt_ct: count('Active'),
    ttl_grn_blck_spt_ct: count('Green'),
    atnd_ct: count('Attended'),
    pndng_ct: count('Pending'),
    rjct_ct: count('Rejected'),
  };
}

export const cards: Card[] = [
  {
    department: SANITATION,
    group: 'Black Spots',
    name: 'Garbage Black Spots',
    address: '/BlackSpotMonitoring',
    key: 'blackspots',
    figures: (call): BlackSpotOptionCounts[] => [
      counted(chosen({ ...call, body: { svm_id: call.params['svm_id'] } })),
    ],
  },
];

export default (api: Api) =>
  api
    .post('blckspt/blackspot/roads/counts', (call) => [counted(chosen(call))])
    .post('blckspt/blackspot/list', (call) =>
      chosen(call)
        .filter(KINDS[call.body.slctCard] ?? (() => true))
        .flatMap(rowsOf),
    )
    .get('blckspt/blackspot/roads/list', ({ me }) =>
      ROADS.filter(({ svm_id }) => [undefined, svm_id].includes(me.user.lctn?.svm_id)),
    )
    .get('blckspt/blackspot/category/list', () => CATEGORIES)
    .get('blckspt/blackspot/Transction/inactive/:id', (call) => {
      spots.splice(spots.indexOf(spotOf(call)), 1);
    })
    .post('blckspt/get/dstnce', ({ body: { data, lat, lng } }) => [
      { dist: Math.round(Math.hypot((data.lat - lat) * 110_600, (data.lng - lng) * 106_700)) },
    ])
    .post('blckspt/blackspot/run/submit', (call) => {
      const { attachments, cln_sts, rmrk_txt: remarks } = call.body;
      const spot = spotOf(call);
      if (today(spot)) throw new Refusal('This black spot was inspected today already');
      const photos = attachments.map(({ imgurl }: { imgurl: string }) => imgurl);
      spot.runs.unshift({ id: nextRun++, ago: 0, clean: cln_sts !== '0', remarks, photos });
    });
