import type { Asset, Work, WorkStep } from '@app/pages/roads/assets/shown/asset.records';
import { ACCOUNTS } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import type { MenuEntry } from '../feature.ts';
import { createTable } from '../table.ts';
import { ROADS } from '../roads.ts';

/** A kind of asset along the roads. */
interface AssetKind {
  title: string;
  infra_ctgry_id: number;
  routeNames: [roads: string, add: string, own: string];
  /** key of the asset's id in a row, and in a request */
  id: [row: string, posted: string];
  /** keys of a row, each with its names in requests, such as `{ img_url_txt: ['img_url'] }` */
  requestKeys: Record<string, string[]>;
  createSample: (i: number) => object;
  /** figures that only this kind has */
  countExtraFigures?: (assets: Asset[], repairs: Work[]) => object;
}

const today = () => new Date().toLocaleDateString('en-GB').replaceAll('/', '-');

const sameId = (a: unknown, b: unknown) => String(a) === String(b);
const isDone = ({ wrk_sts_id }: Work) => wrk_sts_id === 10;

const PHOTO_REQUEST_KEYS = { img_url_txt: ['img_url'] };
const START_AND_END_REQUEST_KEYS = {
  strt_lctn_nm: ['strtlnd_mrk_txt'],
  end_lctn_nm: ['endlnd_mrk_txt'],
  img_url_txt_intl: ['img_url_strt'],
  img_url_txt_fnl: ['img_url_end'],
  strtlat: ['estrtlat'],
  strtlng: ['estrtlng'],
  endlat: ['eendlat'],
  endlng: ['eendlng'],
};

const createSampleSize = (i: number) => ({ lngth: 80 + i * 25, wdth: 1.5, hgt: 0.2 });

const ASSET_KINDS: AssetKind[] = [
  {
    title: 'Drains',
    infra_ctgry_id: 2,
    routeNames: ['drains', 'drains', 'drains'],
    id: ['rd_drn_id', 'drn_id'],
    requestKeys: {
      ...START_AND_END_REQUEST_KEYS,
      drn_type_id: ['drn_typeslctdid', 'e_drn_typeslctdid'],
      lngth_ct: ['e_lngth_ct'],
      wdth_ct: ['e_wdth_ct'],
      dpth_ct: ['hght_ct', 'e_hght_ct'],
      drn_strtng_frm_ths_rd: ['drnstrtin', 'e_drnstrtin'],
      lng_slp_in: ['isinitOnr', 'e_isinitOnr'],
      prty_in: ['priorityin', 'e_priorityin'],
      count: ['hs_ct'],
    },
    createSample: (i) => ({
      drn_typeslctdid: 1 + (i % 2),
      lngth_ct: 60 + i * 20,
      wdth_ct: 0.6,
      hght_ct: 0.9,
      drnstrtin: i % 2,
      isinitOnr: 1 - (i % 2),
      priorityin: i % 3 ? 0 : 1,
      hs_ct: 12 + i * 7,
    }),
    countExtraFigures(drains, repairs) {
      const count = (rows: object[], drn_type_id: number) =>
        rows.filter((row) => sameId((row as Asset)['drn_type_id'], drn_type_id)).length;
      const [done, going] = [repairs.filter(isDone), repairs.filter((work) => !isDone(work))];
      return {
        opn_ct: count(drains, 1),
        opn_p_wr_ct: count(going, 1),
        opn_c_wr_ct: count(done, 1),
        cvrd_ct: count(drains, 2),
        clsd_p_wr_ct: count(going, 2),
        clsd_c_wr_ct: count(done, 2),
        prty_ct: drains.filter((drain) => drain['prty_in']).length,
      };
    },
  },
  {
    title: 'Footpaths',
    infra_ctgry_id: 4,
    routeNames: ['footpath', 'footpaths', 'footpaths'],
    id: ['ftpth_id', 'ftpth_id'],
    requestKeys: {
      strt_lctn_nm: ['strtlnd_mrk_txt'],
      end_lctn_nm: ['endlnd_mrk_txt'],
      intl_img_url_tx: ['img_url_strt', 'img_url_txt_intl'],
      fnl_img_url_tx: ['img_url_end', 'img_url_txt_fnl'],
      strt_lat: ['strtlat', 'estrtlat'],
      strt_lng: ['strtlng', 'estrtlng'],
      end_lat: ['endlat', 'eendlat'],
      end_lng: ['endlng', 'eendlng'],
      ftpht_lngth_ct: ['lngth', 'e_lngth_ct'],
      ftpht_wdth_ct: ['wdth', 'e_wdth_ct'],
      ftpht_hght_ct: ['hgt', 'e_hght_ct'],
    },
    createSample: createSampleSize,
  },
  {
    title: 'Medians',
    infra_ctgry_id: 5,
    routeNames: ['medians', 'Medians', 'medians'],
    id: ['mdn_id', 'mdn_id'],
    requestKeys: {
      ...START_AND_END_REQUEST_KEYS,
      strt_lndmrk_nm: ['strtlnd_mrk_txt'],
      end_lnd_mrk_nm: ['endlnd_mrk_txt'],
      lngth_ct: ['lngth', 'e_lngth_ct'],
      wdth_ct: ['wdth', 'e_wdth_ct'],
      hght_ct: ['hgt', 'e_hght_ct'],
    },
    createSample: createSampleSize,
  },
  {
    title: 'Plantations',
    infra_ctgry_id: 7,
    routeNames: ['plantation', 'plantation', 'plantation'],
    id: ['plnt_id', 'plnt_id'],
    requestKeys: PHOTO_REQUEST_KEYS,
    createSample: (i) => (i % 4 ? { plnt_nu: `PL-${101 + i}` } : { cptl_wrk_in: 1, plnt_ct: 40 }),
  },
  {
    title: 'Street Lights',
    infra_ctgry_id: 6,
    routeNames: ['streetlights', 'streetlight', 'streetlight'],
    id: ['rd_strt_lght_id', 'rd_strt_lght_id'],
    requestKeys: {
      ...PHOTO_REQUEST_KEYS,
      wtg: ['strt_lght_watt'],
      pstn_id: ['pstntype_id'],
      cnctd_ccms: ['ccms_id'],
      jnctn: ['jctn_id'],
      wrkng: ['wrkng_typ'],
    },
    createSample: (i) => ({
      strt_lght_nu: `SL-${101 + i}`,
      strt_lght_typ: 1 + (i % 2),
      strt_lght_watt: 40 + (i % 3) * 10,
      pstntype_id: 1 + (i % 3),
      ccms_id: 1,
      jctn_id: 2,
      wrkng_typ: i % 4 ? 1 : 2,
    }),
    countExtraFigures(lights) {
      const wrkng = lights.filter((light) => sameId(light['wrkng'], 1)).length;
      return { vsbl_in: 1, wrkng, nt_wrkng: lights.length - wrkng };
    },
  },
  {
    title: 'Underground drains',
    infra_ctgry_id: 3,
    routeNames: ['ugd', 'ugd', 'ugd'],
    id: ['rd_drn_id', 'drn_id'],
    requestKeys: {
      ...START_AND_END_REQUEST_KEYS,
      dia_of_pipe: ['e_dia_of_pipe'],
      mn_hls_dpth: ['e_mn_hls_dpth'],
      mn_hls_ct: ['e_mn_hls_ct'],
      invrt_lvl_of_pipe: ['e_invrt_lvl_of_pipe'],
      per_of_UG_rd: ['perUGinin', 'e_perUGinin'],
      drn_strtng_frm_ths_rd: ['drnstrtin', 'e_drnstrtin'],
      lng_slp_in: ['isinitOnr', 'e_isinitOnr'],
      count: ['hs_ct'],
    },
    createSample: (i) => ({
      dia_of_pipe: 0.4,
      mn_hls_dpth: 1.8,
      mn_hls_ct: 4 + i,
      invrt_lvl_of_pipe: 2.1,
      per_of_UG_rd: 1,
      drnstrtin: i % 2,
      isinitOnr: 1,
      hs_ct: 12 + i * 7,
    }),
    countExtraFigures: (drains) => ({ udg_ct: drains.length }),
  },
];

const roadOf = (rd_id: unknown) => ROADS.find((road) => sameId(road.rd_id, rd_id))!;

function parseAsset({ requestKeys }: AssetKind, body: Record<string, unknown>): Partial<Asset> {
  const names = Object.entries(requestKeys).flatMap(([key, all]) => all.map((name) => [name, key] as const));
  return Object.fromEntries(names.flatMap(([name, key]) => (name in body ? [[key, body[name]]] : [])));
}

const LANDMARKS = ['Dr.no 4-12', 'Post office', 'హనుమాన్ గుడి', 'Water tank', 'School gate'];

/** Returns the location, landmarks and photos of a sample asset. */
function createSamplePlace(i: number) {
  const lat = 16.5035 + (i % 5) * 0.0012;
  const lng = 80.624 + (i % 7) * 0.0011;
  const landmark = LANDMARKS[i % 5];
  return {
    lat,
    lng,
    lnd_mrk_txt: landmark,
    img_url: '/uploads/light.svg',
    strtlat: lat,
    strtlng: lng,
    strtlnd_mrk_txt: landmark,
    img_url_strt: '/uploads/street.svg',
    endlat: lat + 0.0008,
    endlng: lng + 0.0006,
    endlnd_mrk_txt: LANDMARKS[(i + 2) % 5],
    img_url_end: '/uploads/drain.svg',
  };
}

const works = createTable<Work>('wrk_id', []);
const stepsByWorkId = new Map<unknown, WorkStep[]>();

const statusOf = ({ wrk_id }: Asset) => works.rows.find((work) => work.wrk_id === wrk_id)?.pthle_sts_nm;

function addStep({ me }: Call, wrk_id: unknown, step: WorkStep) {
  const entry = { fst_nm: me.user.fst_nm, chng_dt: today(), ...step };
  stepsByWorkId.set(wrk_id, [entry, ...(stepsByWorkId.get(wrk_id) ?? [])]);
}

function startWork(call: Call, kind: AssetKind, work: Partial<Work>) {
  const status = { wrk_sts_id: 9, pthle_sts_nm: 'In Progress', date: today() };
  const { infra_ctgry_id } = kind;
  const { wrk_id } = works.add(call, { ...status, infra_ctgry_id, ...work });
  works.rows[0].infra_rpr_wrk_id = wrk_id;
  addStep(call, wrk_id, {
    ky_nm: 'Work status',
    crntname: 'In Progress',
    lng_dscn_tx: call.body.cmnt_txt ?? work['cmnt_txt'],
  });
  return wrk_id;
}

function completeWork(work: Work, fnl_lng_img_url_tx: string, fnl_shrt_img_url_tx: string) {
  const status = { wrk_sts_id: 10, pthle_sts_nm: 'Repaired' };
  return Object.assign(work, { fnl_lng_img_url_tx, fnl_shrt_img_url_tx, ...status });
}

/** Registers the routes of one kind of asset, and adds its samples. */
function registerAssetKind(api: Api, kind: AssetKind) {
  const [id, posted] = kind.id;
  const [roads, add, own] = kind.routeNames;
  const samples = ROADS.flatMap(({ rd_id, rd_nm, svm_id }, at) =>
    Array.from({ length: (at + kind.infra_ctgry_id) % 4 }, (_, i) => {
      const body = { ...createSamplePlace(at + i), ...kind.createSample(at + i) };
      const photos = { intl_img_upld_ts: '2026-11-20T09:15:00', fnl_img_upld_ts: '2026-11-20T09:25:00' };
      const known = { rd_id, rd_nm, svm_id, fst_nm: 'Lakshmi Devi', i_ts: `${10 + i}-11-2026`, ...photos };
      return { ...body, ...parseAsset(kind, body), ...known, wrk_aprvd_in: i % 2 } as Asset;
    }),
  );
  const assets = createTable<Asset>(id, samples);
  const findAsset = (call: Call) => assets.findRow({ ...call, params: { [id]: String(call.body[posted]) } });

  function countFigures(filter: Record<string, unknown>) {
    const matchesFilter = (row: Record<string, unknown>) =>
      Object.entries(filter).every(([key, value]) => sameId(row[key], value));
    const repairs = works.rows.filter(
      (work) => matchesFilter(work) && work['infra_ctgry_id'] === kind.infra_ctgry_id,
    );
    const done = repairs.filter(isDone).length;
    const matchingAssets = assets.rows.filter(matchesFilter);
    return {
      st_ct: matchingAssets.length,
      p_wr_ct: repairs.length - done,
      c_wr_ct: done,
      ...kind.countExtraFigures?.(matchingAssets, repairs),
    };
  }

  api.post(`wrkMnt/roads/${roads}`, ({ body: { svm_id, wrap } }) =>
    ROADS.filter((road) => road.svm_id === svm_id)
      .map((road) => ({ ...road, ...countFigures({ rd_id: road.rd_id }) }))
      .filter(({ st_ct }) => wrap !== 2 || st_ct),
  );

  function repair(call: Call) {
    const asset = findAsset({ ...call, body: { [posted]: call.body.infra_id } });
    const { rd_id, rd_nm, svm_id, drn_type_id } = asset;
    const wrk_nm = `Repair, ${rd_nm}`;
    const { intl_lng_img_url_tx, intl_shrt_img_url_tx } = call.body;
    const photos = { intl_lng_img_url_tx, intl_shrt_img_url_tx };
    const work = { wrk_nm, rd_id, svm_id, drn_type_id, pt_ct: 1, cptl_wrk_in: 0, ...photos };
    const wrk_id = startWork(call, kind, work as Partial<Work>);
    asset['wrk_id'] = wrk_id;
  }
  // Samples: one repair in progress, and a completed one.
  const me = ACCOUNTS[0].record;
  for (const asset of assets.list({ params: {}, body: me.user.lctn, me, account: ACCOUNTS[0] }).slice(0, 2)) {
    const photos = { intl_lng_img_url_tx: '/uploads/road.svg', intl_shrt_img_url_tx: '/uploads/drain.svg' };
    const body = { infra_id: asset[id], cmnt_txt: 'Damaged by the rain', ...photos };
    repair({ params: {}, body, me, account: ACCOUNTS[0] });
  }
  completeWork(works.rows[0], '/uploads/road.svg', '/uploads/building.svg');

  api
    .change(`wrkMnt/add/${add}`, (call) => {
      const { rd_nm, svm_id } = roadOf(call.body.rd_id);
      const known = { rd_nm, svm_id, fst_nm: call.me.user.fst_nm, i_ts: today() };
      assets.add(call, { ...parseAsset(kind, call.body), ...known });
    })
    .change(
      `wrkMnt/update/${own}`,
      (call) => void Object.assign(findAsset(call), call.body, parseAsset(kind, call.body)),
    )
    .change(
      `wrkMnt/delete/${own}`,
      (call) => void assets.rows.splice(assets.rows.indexOf(findAsset(call)), 1),
    )
    .change(`wrkMnt/work/${own}`, (call) => void repair(call));
  return { kind, assets, countFigures };
}

const findAssetKind = (all: ReturnType<typeof registerAssetKind>[], { body }: Call) => {
  const found = all.find(({ kind }) => kind.infra_ctgry_id === body.infra_ctgry_id);
  if (!found) throw new Refusal('There is no such kind of asset');
  return found;
};

export const menu: MenuEntry[] = ASSET_KINDS.map(({ title, routeNames }) => ({
  name: title,
  address: `/kostelvimrodi/${routeNames[0]}`,
  group: 'Roads',
  visibleTo: ['engineer'],
}));

export default (api: Api) => {
  const all = ASSET_KINDS.map((kind) => registerAssetKind(api, kind));
  api
    .get('wrkmnt/drns/typs', () =>
      ['Open drain', 'Covered drain'].map((drn_typ_nm, i) => ({ drn_type_id: i + 1, drn_typ_nm })),
    )
    .get('wrkMnt/streetlight/get/streetlight/position', () =>
      ['Left side', 'Right side', 'Median'].map((pstn_nm, i) => ({ pstn_id: i + 1, pstn_nm })),
    )
    .post('wrkMnt/infra/card', (call) => {
      const { svm_id } = call.body;
      const { assets, countFigures } = findAssetKind(all, call);
      const rd_ct = ROADS.filter((road) => road.svm_id === svm_id).length;
      const drn_rd_ct = new Set(assets.list(call).map(({ rd_id }) => rd_id)).size;
      return [{ rd_ct, drn_rd_ct, ...countFigures({ svm_id }) }];
    })
    .post('wrkMnt/infra/work', (call) => works.list(call, ['svm_id', 'infra_ctgry_id']))
    .post('wrkMnt/roads/streetlight/details', (call) =>
      findAssetKind(all, call)
        .assets.list(call, ['svm_id', 'rd_id', 'wrk_id'])
        .map((asset) => ({ ...asset, pthle_sts_nm: statusOf(asset) })),
    )
    .post('wrkMnt/work/stage/history', ({ body }) => stepsByWorkId.get(body.wrk_id) ?? [])
    .change('wrkMnt/work/add/cmnt', (call) => {
      const { wrk_id, cmnt_txt, atcht_url_tx } = call.body;
      addStep(call, wrk_id, { ky_nm: 'Comment', lng_dscn_tx: cmnt_txt, atcht_url_tx });
    })
    .change('wrkMnt/strtlght/updtimg', (call) => {
      const { infrrprwrkid, item, [`${item}lngimg`]: long, [`${item}shrtimg`]: short } = call.body;
      const work = works.findRow({ ...call, params: { wrk_id: infrrprwrkid } });
      if (item === 'intl')
        return void Object.assign(work, { intl_lng_img_url_tx: long, intl_shrt_img_url_tx: short });
      completeWork(work, long, short);
      return addStep(call, work.wrk_id, {
        ky_nm: 'Work status',
        prvsname: 'In Progress',
        crntname: 'Repaired',
      });
    })
    .change('wrkMnt/tckt', (call) => addStep(call, call.body.wrkid, { ky_nm: 'Photos updated' }))
    .change('wrkMnt/streetlight/addCapitalwork', (call) => {
      const [work] = call.body.details;
      const { rd_id, rd_nm, svm_id } = work.rd_id;
      const wrk_nm = `Capital work, ${rd_nm}`;
      const planned = { ...work, wrk_nm, rd_id, svm_id, cptl_wrk_in: 1, pt_ct: 0 };
      startWork(call, findAssetKind(all, { ...call, body: work }).kind, planned);
    });
};
