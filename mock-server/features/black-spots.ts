import { differenceInCalendarDays } from 'date-fns/differenceInCalendarDays';
import { parseISO } from 'date-fns/parseISO';
import type { BlackSpotOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import type { BlackSpotNotice } from '@app/pages/start/notifications/notifications.records';
import type {
  BlackSpotCardCounts,
  BlackSpotDetail,
  MonitoredDay,
  RunHistoryDay,
  SpotCategory,
  SpotClassification,
  SpotRow,
} from '@app/pages/waste/black-spots/black-spots.records';
import type { SvmItem } from '@app/providers/api-service/session.records';
import { ALL_SECRETARIATS, SANITATION_DEPARTMENT } from '../accounts.ts';
import type { RoleName } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { day, dayWithMonthName } from '../days.ts';
import type { Card, MenuEntry } from '../feature.ts';
import { ROADS } from '../roads.ts';

const BLACK_SPOT_ROLES: RoleName[] = ['secretary', 'commissioner', 'state'];

export const menu: MenuEntry[] = [
  { name: 'Black Spots', address: '/BlackSpotMonitoring', group: 'Monitoring', visibleTo: BLACK_SPOT_ROLES },
  {
    name: 'Black Spot Counts',
    address: '/BlackSpotMonitoring/bsms-dtls',
    group: 'Monitoring',
    visibleTo: BLACK_SPOT_ROLES,
  },
];

const SAMPLE_PHOTO = '/uploads/garbage.svg';
const SIDES = ['Long-view Dir-1', 'Short-view Dir-1', 'Long-view Dir-2', 'Short-view Dir-2'];
const formatMoment = (daysAgo = 0) => day(daysAgo, 'dd MMM yyyy hh:mm a');

const CATEGORIES: SpotCategory[] = ['Garbage Point', 'Open Drain', 'Market Waste'].map((name, i) => ({
  blck_spt_ctgry_id: i + 1,
  blck_spt_ctgry_nm: name,
  blck_spt_rng: 30 + i * 10,
}));
const CLASSIFICATIONS: SpotClassification[] = [
  { clsfctn_id: 1, clsfctn_nm: 'Priority' },
  { clsfctn_id: 2, clsfctn_nm: 'Normal' },
];
const LANDMARKS = ['Behind the vegetable market', 'Beside the old well', 'Opposite the bus stand'];

/** An inspection of a black spot, `daysAgo` days ago. */
interface Inspection {
  id: number;
  daysAgo: number;
  isClean: boolean;
  remarks?: string;
  photos: string[];
}

interface Spot {
  id: number;
  road: (typeof ROADS)[number];
  category: SpotCategory;
  classification: SpotClassification;
  landmark: string;
  lat: number;
  lng: number;
  photos: { imge_id: number; imge_url_tx: string }[];
  /** days since the black spot was recorded */
  age: number;
  state: 'approved' | 'waiting' | 'rejected';
  /** newest first */
  inspections: Inspection[];
}

let nextPhotoId = 7001;
let nextInspectionId = 9001;
const addPhotoIds = (urls: string[]) => urls.map((imge_url_tx) => ({ imge_id: nextPhotoId++, imge_url_tx }));

/** Sample black spots: two on every other road, inspected on most days. */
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
      classification: CLASSIFICATIONS[i % 2],
      landmark: LANDMARKS[i % 3],
      lat: Number((16.5035 + (i % 7) * 0.0009).toFixed(6)),
      lng: Number((80.6255 + (i % 5) * 0.0011).toFixed(6)),
      photos: addPhotoIds(SIDES.map((_, side) => `${SAMPLE_PHOTO}?${i}-${side}`)),
      age: 12,
      state: i % 8 === 3 ? 'waiting' : i % 8 === 6 ? 'rejected' : 'approved',
      inspections: days.map((daysAgo) => ({
        id: nextInspectionId++,
        daysAgo,
        isClean: (daysAgo + i) % 3 > 0,
        photos: [SAMPLE_PHOTO, SAMPLE_PHOTO, SAMPLE_PHOTO, SAMPLE_PHOTO],
      })),
    };
  }),
);

const findSpot = ({ params, body }: Pick<Call, 'params' | 'body'>) => {
  const id = Number(params['id'] ?? body.blck_spt_id);
  const spot = spots.find((it) => it.id === id);
  if (!spot) throw new Refusal('This black spot is not known');
  return spot;
};
const findInspection = (spot: Spot, daysAgo = 0) => spot.inspections.find((it) => it.daysAgo === daysAgo);

/** The boundary of each secretariat: a square around the sample black spots. */
const WARD_BOUNDARY = `POLYGON((${['80.6245 16.5025', '80.6325 16.5025', '80.6325 16.5105', '80.6245 16.5105'].join(', ')}))`;

const CARD_FILTERS: Record<string, (spot: Spot, daysAgo?: number) => boolean> = {
  Active: (spot) => spot.state === 'approved',
  Green: (spot, daysAgo) => !!findInspection(spot, daysAgo)?.isClean,
  Attended: (spot, daysAgo) => !!findInspection(spot, daysAgo),
  Pending: (spot, daysAgo) => spot.state === 'approved' && !findInspection(spot, daysAgo),
  Rejected: (spot) => spot.state === 'rejected',
};

function toRows(spot: Spot): SpotRow[] {
  const run = findInspection(spot);
  const { road, category, classification, state } = spot;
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
    poly_fnce_tx: WARD_BOUNDARY,
    svm_id: road.svm_id,
    svm_nm: road.svm_nm,
    hndlr_tx: state === 'approved' ? 'Aprvd' : 'Pndng',
    dscn_tx: state === 'approved' ? '' : 'It can be inspected once its photos are approved.',
    showradio_in: 1,
    sbmt_in: run ? 1 : 0,
    blck_spt_clsfctn_id: classification.clsfctn_id,
    clsfctn_nm: classification.clsfctn_nm,
    blck_spt_qc_id: { waiting: 1, approved: 2, rejected: 3 }[state],
    qc_nm: { waiting: 'Pending', approved: 'Approved', rejected: 'Rejected' }[state],
    blck_rmks_nm: state === 'rejected' ? 'The photos are blurred' : undefined,
    rjct_in: state === 'rejected' ? 1 : 0,
    rjct_cmnt_txt: state === 'rejected' ? 'Take the photos again by daylight.' : undefined,
    count: spot.inspections.length,
    crte_ts: formatMoment(spot.age),
    crte_by: 'Lakshmi Devi',
    mble_ph: '9000000011',
    blck_spt_edt_in: 1,
    blck_spt_dlte_in: state === 'approved' ? 0 : 1,
  };
  if (!run) return [row];
  const found: Partial<SpotRow> = {
    sbmt_ts: formatMoment(),
    grn_ts: run.isClean ? formatMoment() : null,
    cln_in: run.isClean ? 1 : 0,
    blck_spt_sts_tx: run.isClean ? 'Clean' : 'Not clean',
    rmrk_txt: run.remarks,
    aprv_sts: 'Pending',
    mstr_sts: 'Active',
    blck_spt_rn_id: run.id,
  };
  return run.photos.map((imge_url_tx) => ({ ...row, ...found, imge_url_tx }));
}

/** Returns these secretariats' black spots with unchecked photos. */
export const spotsWithUncheckedPhotos = (svms: readonly SvmItem[]): SpotRow[] =>
  spots
    .filter(({ state, road }) => state === 'waiting' && svms.some(({ svm_id }) => svm_id === road.svm_id))
    .map((spot) => toRows(spot)[0]);

function filterSpots({ body, me }: Call): Spot[] {
  const { svm_id, rd_id = [], blck_spt_ctgry_id = [] } = body;
  const town = me.user.lctn?.ulb_id;
  return spots.filter(
    ({ road, category }) =>
      (svm_id ? road.svm_id === Number(svm_id) : !town || road.ulb_id === town) &&
      (!rd_id.length || rd_id.includes(road.rd_id)) &&
      (!blck_spt_ctgry_id.length || blck_spt_ctgry_id.includes(category.blck_spt_ctgry_id)),
  );
}

function countByCard(found: Spot[], daysAgo = 0) {
  const count = (kind: string) => found.filter((spot) => CARD_FILTERS[kind](spot, daysAgo)).length;
  return {
    ttl_blck_spt_ct: found.length,
    blck_spt_ct: count('Active'),
    ttl_grn_blck_spt_ct: count('Green'),
    atnd_ct: count('Attended'),
    pndng_ct: count('Pending'),
    rjct_ct: count('Rejected'),
  };
}

function parseSpot({ body }: Pick<Call, 'body'>) {
  const road = ROADS.find(({ rd_id }) => rd_id === Number(body.rd_id));
  const category = CATEGORIES.find((it) => it.blck_spt_ctgry_id === Number(body.blck_spt_ctgry_id));
  const classification = CLASSIFICATIONS.find(
    ({ clsfctn_id }) => clsfctn_id === Number(body.blck_spt_clsfctn_id),
  );
  if (!road || !category || !classification)
    throw new Refusal('The road, category or classification is not known');
  const photos = addPhotoIds(body.attachments.map(({ imgData }: { imgData: string }) => imgData));
  return { road, category, classification, landmark: body.lnd_mrk, lat: body.lat, lng: body.lng, photos };
}

/** Counts the black spots on a certain day, by town or secretariat. */
function countByArea(call: Call, key: 'ulb_id' | 'svm_id') {
  const { ulb_id, date } = call.body;
  const daysAgo = differenceInCalendarDays(new Date(), parseISO(date));
  const known = spots.filter((spot) => spot.age >= daysAgo && (!ulb_id || spot.road.ulb_id === ulb_id));
  const areas = ALL_SECRETARIATS.filter((svm) => !ulb_id || svm.ulb_id === ulb_id);
  return [...Map.groupBy(areas, (svm) => svm[key]).values()].map(([{ svm_id, svm_nm, ulb_id, ulb_nm }]) => ({
    ...(key === 'svm_id' ? { svm_id, svm_nm } : { ulb_id, ulb_nm }),
    ...countByCard(
      known.filter(({ road }) => road[key] === (key === 'svm_id' ? svm_id : ulb_id)),
      daysAgo,
    ),
  }));
}

const COUNT_KEYS = [
  'ttl_blck_spt_ct',
  'blck_spt_ct',
  'ttl_grn_blck_spt_ct',
  'atnd_ct',
  'pndng_ct',
  'rjct_ct',
] as const;

/** Returns one row with the totals of all areas, or no row if there were no black spots. */
function sumAreaCounts(call: Call): BlackSpotCardCounts[] {
  const areas = countByArea(call, call.body.ulb_id ? 'svm_id' : 'ulb_id');
  if (!areas.some((area) => area.ttl_blck_spt_ct)) return [];
  const sums = COUNT_KEYS.map((key) => [key, areas.reduce((sum, area) => sum + area[key], 0)]);
  const ulb_atnd = areas.filter(({ atnd_ct }) => atnd_ct).length;
  return [{ ...Object.fromEntries(sums), ulb_atnd, nt_atnd_cnt: areas.length - ulb_atnd }];
}

export const cards: Card[] = [
  {
    department: SANITATION_DEPARTMENT,
    group: 'Black Spots',
    name: 'Black Spots',
    visibleTo: ['secretary', 'commissioner'],
    address: '/BlackSpotMonitoring',
    key: 'blackspots',
    createFigures: (call): BlackSpotOptionCounts[] => [
      countByCard(filterSpots({ ...call, body: { svm_id: call.params['svm_id'] } })),
    ],
  },
];

export default (api: Api) =>
  api
    .post('blckspt/blackspot/roads/counts', (call) => [countByCard(filterSpots(call))])
    .post('blckspt/blackspot/roads/counts/state', sumAreaCounts)
    .post('blckspt/blackspot/ulbs/counts', (call) => countByArea(call, 'ulb_id'))
    .post('blckspt/blackspot/svms/counts', (call) => countByArea(call, 'svm_id'))
    .post('blckspt/blackspot/list', (call) => {
      const found = filterSpots(call);
      return (call.body.slctCard === 'Rejected' ? found.filter(CARD_FILTERS['Rejected']) : found).flatMap(
        toRows,
      );
    })
    .get('blckspt/blackspot/notifications/:id', (call): BlackSpotNotice[] => {
      const row = toRows(findSpot(call))[0];
      return [{ ...row, qc_sts: row.qc_nm }];
    })
    .get('blckspt/blackspot/roads/list', ({ me }) =>
      ROADS.filter(({ svm_id }) => [undefined, svm_id].includes(me.user.lctn?.svm_id)),
    )
    .get('blckspt/blackspot/category/list', () => CATEGORIES)
    .changeByGet('blckspt/blackspot/Transction/inactive/:id', (call) => {
      spots.splice(spots.indexOf(findSpot(call)), 1);
    })
    .post('blckspt/get/dstnce', ({ body: { data, lat, lng } }) => [
      { dist: Math.round(Math.hypot((data.lat - lat) * 110_600, (data.lng - lng) * 106_700)) },
    ])
    .change('blckspt/blackspot/run/submit', (call) => {
      const { attachments, cln_sts, rmrk_txt: remarks } = call.body;
      const spot = findSpot(call);
      if (findInspection(spot)) throw new Refusal('This black spot was inspected today already');
      const photos = attachments.map(({ imgurl }: { imgurl: string }) => imgurl);
      spot.inspections.unshift({
        id: nextInspectionId++,
        daysAgo: 0,
        isClean: cln_sts !== '0',
        remarks,
        photos,
      });
    })
    .get('blckspt/blackspot/roads/list/:svm_id', ({ params }) =>
      ROADS.filter(({ svm_id }) => svm_id === Number(params['svm_id'])),
    )
    .get('blckspt/blackspot/classification/list', () => CLASSIFICATIONS)
    .get('blckspt/blackspot/wrdbndry/list/:svm_id', () => [{ poly_fnce_tx: WARD_BOUNDARY }])
    .get('blckspt/blackspot/details/:id', (call): BlackSpotDetail[] => {
      const { road, category, classification, landmark, lat, lng, photos } = findSpot(call);
      return [
        {
          rd_id: road.rd_id,
          rd_nm: road.rd_nm,
          blck_spt_ctgry_id: category.blck_spt_ctgry_id,
          blck_spt_ctgry_nm: category.blck_spt_ctgry_nm,
          blck_spt_clsfctn_id: classification.clsfctn_id,
          lndmrk_tx: landmark,
          lat,
          lng,
          attachments: photos,
        },
      ];
    })
    .change('blckspt/add/blackspot', ({ body }) => {
      const id = Math.max(...spots.map((it) => it.id)) + 1;
      spots.push({ id, age: 0, state: 'waiting', inspections: [], ...parseSpot({ body }) });
    })
    .change('blckspt/update/blackspot', (call) => {
      Object.assign(findSpot(call), parseSpot(call));
    })
    .post('blckspt/blackspot/getdts', (call): MonitoredDay[] => {
      const { age, inspections } = findSpot(call);
      return inspections.map(({ daysAgo }) => ({ dt: day(daysAgo), strt_dt: day(age) }));
    })
    .post('blckspt/bsmw/imges', (call) =>
      findSpot(call).photos.map(({ imge_url_tx }, i) => ({ imge_url_tx, side_txt: SIDES[i] })),
    )
    .post('blckspt/bsmw/dtcunts', (call) => {
      const { age, inspections } = findSpot(call);
      return [{ count: inspections.length, dy_ct: age + 1 }];
    })
    .post('blckspt/blackspot/imges', (call): RunHistoryDay[] => {
      const spot = findSpot(call);
      return spot.inspections.map(({ id, daysAgo, photos }) => ({
        dt: dayWithMonthName(daysAgo),
        blck_spt_id: spot.id,
        blck_spt_rn_id: id,
        edt_in: daysAgo < 4 ? 1 : 0,
        aprv_in: daysAgo < 4 ? 0 : 1,
        attachments: [
          {
            img_ts: formatMoment(daysAgo),
            aprvl_sts_txt: daysAgo < 4 ? null : 'Approved',
            aprvl_dt: daysAgo < 4 ? undefined : dayWithMonthName(daysAgo - 1),
            images: photos.map((imge_url_tx) => ({ imge_url_tx })),
          },
        ],
      }));
    })
    .change('blckspt/blackspot/update/run/images', (call) => {
      const run = findSpot(call).inspections.find(({ id }) => id === call.body.blck_spt_rn_id);
      if (!run) throw new Refusal('This inspection is not known');
      run.photos = call.body.attachments.map((it: { imge_url_tx: string }) => it.imge_url_tx);
    });
