import type { BwgHistoryEntry, BwgRecord } from '@app/pages/waste/bulk-generators/bulk-generators.records';
import type { DustbinLocation } from '@app/pages/waste/dustbins/dustbins.records';
import type { ParkRow } from '@app/pages/water-green/parks/parks.records';
import type { SwdHistoryRow, SwdPoint } from '@app/pages/water-green/storm-drains/storm-drains.records';
import type { WaterBodyRow } from '@app/pages/water-green/water-bodies/water-bodies.records';
import type { PublicWellRow } from '@app/pages/water-green/wells/wells.records';
import type { Api, Call } from '../api.ts';
import { dayWithMonthName } from '../days.ts';
import type { MenuEntry } from '../feature.ts';
import { createTable } from '../table.ts';

const formatYesNo = (answer: unknown) => (['1', 'true'].includes(String(answer)) ? 'Yes' : 'No');
const photo = (name: string) => `/uploads/${name}.svg`;

const GENERATOR_TYPES = ['Hotel', 'Function Hall', 'Market', 'Apartment Complex'].map((bwg_ctgry_nm, i) => ({
  bwg_ctgry_id: i + 1,
  bwg_ctgry_nm,
}));
const TECHNOLOGIES = ['Pit composting', 'Drum composter', 'Biogas'].map((tech_ctgry_nm, i) => ({
  tech_ctgry_id: i + 1,
  tech_ctgry_nm,
}));

const generators = createTable<BwgRecord>('bwg_id', [
  {
    bwg_nm: 'Hotel Godavari',
    bwg_ctgry_nm: 'Hotel',
    aprx_wght: 140,
    formatted_date: dayWithMonthName(40),
    ste_ur_tx: photo('garbage'),
    unt_url_tx: photo('drain'),
  },
  {
    bwg_nm: 'లక్ష్మీ కళ్యాణ మండపం',
    bwg_ctgry_nm: 'Function Hall',
    aprx_wght: 210,
    formatted_date: dayWithMonthName(21),
  },
  { bwg_nm: 'Old Market', bwg_ctgry_nm: 'Market', aprx_wght: 480, formatted_date: dayWithMonthName(9) },
  {
    bwg_nm: 'Lotus Residency',
    bwg_ctgry_nm: 'Apartment Complex',
    aprx_wght: 120,
    formatted_date: dayWithMonthName(2),
  },
]);
const compostHistory = new Map<unknown, BwgHistoryEntry[]>([
  [1001, [{ formatted_date: dayWithMonthName(10), bwg_prctse_onlne_cmpst: 'Yes', wst_prcsd: 60 }]],
]);

const bins = createTable<DustbinLocation>('dstn_lctn_id', [
  {
    lctn_nm: 'Bus Stand gate',
    formatted_date: dayWithMonthName(30),
    lng_img_url_tx: photo('garbage'),
    shrt_img_url_tx: photo('bin'),
    dst_bn_rmv_in: 0,
    dst_bn_rmv_in_status: 'No',
  },
  {
    lctn_nm: 'గాంధీ వీధి మూల',
    formatted_date: dayWithMonthName(80),
    lng_img_url_tx: photo('bin'),
    shrt_img_url_tx: photo('lost'),
    dst_bn_rmv_in: 1,
    dst_bn_rmv_in_status: 'Yes',
    bn_rmve_ln_url_tx: photo('street'),
    bn_rmv_shrt_url_tx: photo('street'),
    updt_dt: dayWithMonthName(12),
  },
  {
    lctn_nm: 'Lake Road school',
    formatted_date: dayWithMonthName(4),
    dst_bn_rmv_in: 0,
    dst_bn_rmv_in_status: 'No',
  },
]);

const drains = createTable<SwdPoint & SwdHistoryRow>('swd_id', [
  {
    lctn_nm: 'Temple Street culvert',
    i_ts: dayWithMonthName(35),
    is_swd_exists_in_txt: 'Yes',
    msh_nt_fx_in: 2,
    msh_nt_fx_in_txt: 'No',
    bfr_nt_fx_url_tx: photo('drain'),
  },
  {
    lctn_nm: 'Ring Road outlet',
    i_ts: dayWithMonthName(50),
    is_swd_exists_in_txt: 'Yes',
    msh_nt_fx_in: 1,
    msh_nt_fx_in_txt: 'Yes',
    aftr_nt_fx_url_tx: photo('drain'),
  },
]);

/** The earlier states of each dustbin and drain, newest first. */
const earlierStates = new Map<object, object[]>();
const historyOf = (record: object) => [record, ...(earlierStates.get(record) ?? [])];
function storeReport(record: object, newState: object) {
  earlierStates.set(record, [{ ...record }, ...(earlierStates.get(record) ?? [])]);
  Object.assign(record, newState);
}

const samplePoint = (i: number) => ({ lat: 16.506 + i / 800, lng: 80.628 - i / 900 });
const attachments = (...names: string[]) => names.map((name) => ({ imge_url_tx: photo(name) }));

const parks = createTable<ParkRow>('prk_id', [
  {
    prk_nm: 'Lake Park',
    prk_sts: 'Developed',
    area: 5200,
    rfrbshmnt_in: 'No',
    gym_eqpmnt_in: 'Yes',
    ply_eqpmnt_in: 'Yes',
    rmrks: 'Lamps at the gate are new',
    attachments: attachments('park', 'tree', 'light'),
    ...samplePoint(1),
  },
  {
    prk_nm: 'పిల్లల పార్క్',
    prk_sts: 'Undeveloped',
    rfrbshmnt_in: 'Yes',
    gym_eqpmnt_in: 'No',
    ply_eqpmnt_in: 'No',
    img_url_tx: photo('park'),
    ...samplePoint(2),
  },
]);
const wells = createTable<PublicWellRow>('pblc_wl_id', [
  {
    pblc_wl_nm: 'Temple well',
    dpth: 12,
    prmtr: 9.5,
    src_wtr_usd_as: 'Drinking',
    rmrks: 'Cover is broken',
    attachments: attachments('well'),
    ...samplePoint(3),
  },
  { pblc_wl_nm: 'Old Fort well', dpth: 18, prmtr: 11, src_wtr_usd_as: 'Irrigation', ...samplePoint(4) },
]);
const lakes = createTable<WaterBodyRow>('wtr_bdy_id', [
  {
    wtr_bdy_nm: 'Nandi Cheruvu',
    area: 48000,
    encroachments: 'No',
    inlt: 2,
    outlt: 1,
    wtr_utlty: 'Irrigation',
    wtr_bdy_jvtn: 'Yes',
    attachments: attachments('lake', 'drain'),
    ...samplePoint(5),
  },
]);

const parseLocation = ({ body }: Call) => ({ lat: body.location?.latitude, lng: body.location?.longitude });

export const menu: MenuEntry[] = [
  { name: 'BWG', address: '/bulkwaste/home', group: 'Collection', visibleTo: ['secretary'] },
  { name: 'DUSTBIN', address: '/dustbin', group: 'Collection', visibleTo: ['secretary'] },
  { name: 'Parks', address: '/parks', group: 'Registers', visibleTo: ['engineer'] },
  { name: 'Public Wells', address: '/public-wells', group: 'Registers', visibleTo: ['engineer'] },
  { name: 'Storm Water Drains', address: '/strom-water-drains', group: 'Registers', visibleTo: ['engineer'] },
  { name: 'Water Bodies', address: '/water-bodies', group: 'Registers', visibleTo: ['engineer'] },
];

export default (api: Api) =>
  api
    .get('rivo/get-bwg-type', () => GENERATOR_TYPES)
    .get('rivo/get-tech-type', () => TECHNOLOGIES)
    .post('rivo/get-bwg', generators.list)
    .change('rivo/add-bwg', (call) => {
      const { bwg_typ, bwg_qty, sitePhoto, unitPhoto, is_on_site_composting } = call.body;
      const { bwg_id } = generators.add(call, {
        bwg_ctgry_nm: GENERATOR_TYPES.find((it) => it.bwg_ctgry_id === bwg_typ)?.bwg_ctgry_nm,
        aprx_wght: bwg_qty,
        formatted_date: dayWithMonthName(),
        ste_ur_tx: sitePhoto?.url,
        unt_url_tx: unitPhoto?.url,
      });
      const bwg_prctse_onlne_cmpst = formatYesNo(is_on_site_composting);
      compostHistory.set(bwg_id, [{ formatted_date: dayWithMonthName(), bwg_prctse_onlne_cmpst }]);
    })
    .get('rivo/get-hstry/:bwg_id', ({ params }) => compostHistory.get(Number(params['bwg_id'])) ?? [])
    .change('rivo/update-bwg', ({ body }) => {
      const { bwg_id, is_on_site_composting, bwg_qty: wst_prcsd } = body;
      const historyEntry = {
        formatted_date: dayWithMonthName(),
        bwg_prctse_onlne_cmpst: formatYesNo(is_on_site_composting),
        wst_prcsd,
      };
      compostHistory.set(bwg_id, [historyEntry, ...(compostHistory.get(bwg_id) ?? [])]);
    })
    .delete('rivo/inactive-bwg/:bwg_id', generators.delete)

    .post('rivo/get-dustbin', bins.list)
    .change('rivo/add-dustbin', (call) => {
      const { bn_lctn: lctn_nm, lng_view: lng_img_url_tx, shrt_view: shrt_img_url_tx } = call.body;
      const known = { lctn_nm, lng_img_url_tx, shrt_img_url_tx, formatted_date: dayWithMonthName() };
      bins.add(call, { ...known, dst_bn_rmv_in: 0, dst_bn_rmv_in_status: 'No' });
    })
    .get('rivo/get-dstbn-hstry/:dstn_lctn_id', (call) => historyOf(bins.findRow(call)))
    .change('rivo/update-dstbn-dta', (call) => {
      const { bn_rm_frm_lctn: answer, lng_img: bn_rmve_ln_url_tx, shrt_img: bn_rmv_shrt_url_tx } = call.body;
      const removed = { dst_bn_rmv_in: 1, dst_bn_rmv_in_status: 'Yes', updt_dt: dayWithMonthName() };
      storeReport(
        bins.findRow(call),
        answer === 1 ? { ...removed, bn_rmve_ln_url_tx, bn_rmv_shrt_url_tx } : { dst_bn_rmv_in: answer },
      );
    })
    .delete('rivo/inactive-dstbn/:dstn_lctn_id', bins.delete)

    .post('rivo/get-strm-water-drns', drains.list)
    .change('rivo/add-strm-water-drns', (call) => {
      const { is_swd_exists, msh_nt_fx_in, sitePhoto } = call.body;
      const at = msh_nt_fx_in === 1 ? 'aftr_nt_fx_url_tx' : 'bfr_nt_fx_url_tx';
      const said = {
        is_swd_exists_in_txt: formatYesNo(is_swd_exists),
        msh_nt_fx_in_txt: formatYesNo(msh_nt_fx_in),
      };
      drains.add(call, { ...said, i_ts: dayWithMonthName(), [at]: sitePhoto });
    })
    .get('rivo/get-strom-water-hstry/:swd_id', (call) => historyOf(drains.findRow(call)))
    .change('rivo/update-strom-water/data/:swd_id', (call) => {
      const { msh_nt_fx_in, sitePhoto } = call.body;
      const at = msh_nt_fx_in === 1 ? 'aftr_nt_fx_url_tx' : 'bfr_nt_fx_url_tx';
      const drain = drains.findRow(call);
      const now = { msh_nt_fx_in, msh_nt_fx_in_txt: formatYesNo(msh_nt_fx_in), [at]: sitePhoto ?? drain[at] };
      storeReport(drain, now);
    })
    .delete('rivo/inactive-strm-water-drn/:swd_id', drains.delete)

    .get('rivo/park/getParks/:svm_id', parks.list)
    .change('rivo/park/addParks', (call) => {
      const { rfrbshmnt_in, gym_eqpmnt_in, ply_eqpmnt_in, developed_or_not } = call.body;
      parks.add(call, {
        prk_sts: developed_or_not === '1' ? 'Developed' : 'Undeveloped',
        rfrbshmnt_in: formatYesNo(rfrbshmnt_in),
        gym_eqpmnt_in: formatYesNo(gym_eqpmnt_in),
        ply_eqpmnt_in: formatYesNo(ply_eqpmnt_in),
        ...parseLocation(call),
      });
    })
    .get('rivo/public-well/getPublicWells/:svm_id', wells.list)
    .change('rivo/public-well/addPublicWell', (call) => {
      const { public_wl_nm: pblc_wl_nm, depth: dpth, perimeter: prmtr, src_wtr_usd_as, remarks } = call.body;
      const use = src_wtr_usd_as && (src_wtr_usd_as === '1' ? 'Irrigation' : 'Drinking');
      wells.add(call, {
        pblc_wl_nm,
        dpth,
        prmtr,
        src_wtr_usd_as: use,
        rmrks: remarks,
        ...parseLocation(call),
      });
    })
    .get('rivo/water-body/getWaterBodies/:svm_id', lakes.list)
    .change('rivo/water-body/addWaterBody', (call) => {
      const { water_body_nm, inlets, outlets, water_utility, remarks } = call.body;
      lakes.add(call, {
        wtr_bdy_nm: water_body_nm,
        inlt: inlets,
        outlt: outlets,
        wtr_utlty: water_utility,
        rmrks: remarks,
        encroachments: formatYesNo(call.body.encroachments),
        wtr_bdy_jvtn: formatYesNo(call.body.wtr_bdy_jvtn),
        ...parseLocation(call),
      });
    });
