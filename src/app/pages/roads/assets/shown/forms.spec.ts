import { FreshReader } from '@app/providers/api-service/fresh-reader';
import { signal } from '@angular/core';
import type { Api } from '@app/providers/api-service/api';
import type { ParentRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { photoSlotsOf } from '@app/town/record-form/record-form';
import { Values } from '@app/ui/fields/fields';
import { DRAINS } from '../drains';
import { ASSET_KINDS } from '../kinds';
import { FOOTPATHS } from '../foot-paths';
import { MEDIANS } from '../medians';
import { PLANTATIONS } from '../plantation';
import { STREET_LIGHTS } from '../street-lights';
import { UNDERGROUND_DRAINS } from '../underground-drains';
import {
  createNewAssetForm,
  createEditAssetForm,
  createDeleteRequest,
  createCapitalWorkForm,
  createRepairForm,
  toAssetLabelRows,
} from './forms';
import { AssetKind, AssetContext, WorkTab } from './asset-kind';
import { Asset, Road, Work } from './asset.records';

const REQUEST_CONTEXT = { owner: {}, location: {} };
const ROAD: Road = { rd_id: 7, rd_nm: 'Market Street', count: 12, drn_type_id: null, mn_hls_ct: 90, lat: 17 };
const svm = { svm_id: 501, svm_nm: 'Lake View' };
const OPENED_ROW = {
  list: new Loadable<Asset[]>([]),
  listRequest: ['assets', {}],
  isSameRow: () => true,
} as const;
const CONTEXT = {
  optionLists: new Loadable({}),
  valuesForNextForm: signal({}),
  works: new Loadable<Work[]>([]),
  lastWorkTab: signal<WorkTab>('details'),
  api: { list: async () => [] } as unknown as Api,
  reload: () => undefined,
};

/** Coordinates of an asset's two ends: in its record (`ENDS`), and in the request to change it (`CHANGED_ENDS`). */
const ENDS = { strtlat: 16.1, strtlng: 80.1, endlat: 16.2, endlng: 80.2 };
const CHANGED_ENDS = { estrtlat: 16.1, estrtlng: 80.1, eendlat: 16.2, eendlng: 80.2 };
const MARKS = { strtlnd_mrk_txt: 'Gate', endlnd_mrk_txt: 'Well' };
const PHOTOS = { img_url_txt_intl: '/a.jpg', img_url_txt_fnl: '/b.jpg' };
const NEW_PHOTOS = { img_url_strt: '/a.jpg', img_url_end: '/b.jpg' };

const REPAIR = { cmnt_txt: 'Broken', intl_lng_img_url_tx: '/l.jpg', intl_shrt_img_url_tx: '/s.jpg' };
const STRETCH = { ...REPAIR, strt_lnd: 'Gate', end_lnd: '', lng_img_txt_end: '', shrt_img_txt_end: '' };

interface Case {
  /** the asset in the server's list. The test also enters its values for a new asset */
  asset: object;
  /** what the user enters for a capital work */
  work: object;
  /** expected request bodies, by route */
  sent: Record<string, object>;
}

const CASES = new Map<AssetKind, Case>([
  [
    DRAINS,
    {
      asset: {
        ...{ rd_drn_id: 9, drn_type_id: 2, count: 12, ...ENDS, ...PHOTOS },
        ...{ strt_lctn_nm: 'Gate', end_lctn_nm: 'Well', lngth_ct: '5', wdth_ct: '2', dpth_ct: '1' },
        ...{ lng_slp_in: '1', drn_strtng_frm_ths_rd: 0, prty_in: true },
      },
      work: { strt_lnd: 'Gate', lngth_ct: '5', wdth_ct: '2', dpth_ct: '1', lng_slp_in: true },
      sent: {
        'wrkMnt/add/drains': {
          ...{ drn_typeslctdid: 2, hs_ct: 12, rd_id: 7, svm_id: 501, infra_ctgry_id: 2 },
          ...{ ...ENDS, ...MARKS, ...NEW_PHOTOS, lngth_ct: '5', wdth_ct: '2', hght_ct: '1' },
          ...{ isinitOnr: 1, drnstrtin: 0, priorityin: 1 },
        },
        'wrkMnt/update/drains': {
          ...{ drn_id: 9, e_hsct: 12, e_drn_typeslctdid: 2, ...CHANGED_ENDS, ...MARKS, ...PHOTOS },
          ...{ e_lngth_ct: '5', e_wdth_ct: '2', e_hght_ct: '1' },
          ...{ e_isinitOnr: 1, e_drnstrtin: 0, e_priorityin: 1 },
        },
        'wrkMnt/delete/drains': { drn_id: 9 },
        'wrkMnt/work/drains': {
          ...{ rd_id: 7, infra_id: 9, infra_ctgry_id: 2, drn_typ: 2, drn_hse_ct: 12, ...REPAIR },
          ...{ lngth_ct: '5', wdth_ct: '2', hght_ct: '1', isinitOnr: '1', drnstrtin: 0, priorityin: true },
        },
        'wrkMnt/streetlight/addCapitalwork': {
          details: [
            {
              ...{ ...STRETCH, rd_id: ROAD, infra_ctgry_id: 2, hs_ct: '', lngth_ct: '5', wdth_ct: '2' },
              ...{ dpth_ct: '1', lng_slp_in: true, drn_strtng_frm_ths_rd: 'false', prty_in: 'false' },
            },
          ],
          ...{ drnstrtid: 0, lngslpid: 1, prty_inid: 0 },
        },
      },
    },
  ],
  [
    FOOTPATHS,
    {
      asset: {
        ...{ ftpth_id: 9, strt_lat: 16.1, strt_lng: 80.1, end_lat: 16.2, end_lng: 80.2 },
        ...{ intl_img_url_tx: '/a.jpg', fnl_img_url_tx: '/b.jpg' },
        ...{ strt_lctn_nm: 'Gate', end_lctn_nm: 'Well' },
        ...{ ftpht_lngth_ct: '5', ftpht_wdth_ct: '2', ftpht_hght_ct: '1' },
      },
      work: { strt_lnd: 'Gate', lngth: '5', wdth: '2', hgt: '1' },
      sent: {
        'wrkMnt/add/footpaths': {
          ...{ rd_id: 7, svm_id: 501, infra_ctgry_id: 4, ...ENDS, ...MARKS, ...NEW_PHOTOS },
          ...{ lngth: '5', wdth: '2', hgt: '1' },
        },
        'wrkMnt/update/footpaths': {
          ...{ ftpth_id: 9, ...CHANGED_ENDS, ...MARKS, ...PHOTOS },
          ...{ e_lngth_ct: '5', e_wdth_ct: '2', e_hght_ct: '1' },
        },
        'wrkMnt/delete/footpaths': { ftpth_id: 9 },
        'wrkMnt/work/footpaths': { rd_id: 7, infra_id: 9, infra_ctgry_id: 4, ...REPAIR },
        'wrkMnt/streetlight/addCapitalwork': {
          details: [{ ...STRETCH, rd_id: ROAD, infra_ctgry_id: 4, lngth: '5', wdth: '2', hgt: '1' }],
        },
      },
    },
  ],
  [
    MEDIANS,
    {
      asset: {
        ...{ mdn_id: 9, ...ENDS, ...PHOTOS, strt_lndmrk_nm: 'Gate', end_lnd_mrk_nm: 'Well' },
        ...{ lngth_ct: '5', wdth_ct: '2', hght_ct: '1' },
      },
      work: { strt_lnd: 'Gate', lngth: '5', wdth: '2', hgt: '1' },
      sent: {
        'wrkMnt/add/Medians': {
          ...{ rd_id: 7, svm_id: 501, infra_ctgry_id: 5, ...ENDS, ...MARKS, ...NEW_PHOTOS },
          ...{ lngth: '5', wdth: '2', hgt: '1' },
        },
        'wrkMnt/update/medians': {
          ...{ mdn_id: 9, ...CHANGED_ENDS, ...MARKS, ...PHOTOS },
          ...{ e_lngth_ct: '5', e_wdth_ct: '2', e_hght_ct: '1' },
        },
        'wrkMnt/delete/medians': { mdn_id: 9 },
        'wrkMnt/work/medians': { rd_id: 7, infra_id: 9, infra_ctgry_id: 5, ...REPAIR },
        'wrkMnt/streetlight/addCapitalwork': {
          details: [{ ...STRETCH, rd_id: ROAD, infra_ctgry_id: 5, lngth: '5', wdth: '2', hgt: '1' }],
        },
      },
    },
  ],
  [
    PLANTATIONS,
    {
      asset: {
        ...{ plnt_id: 9, plnt_nu: 'P-1', lnd_mrk_txt: 'Gate' },
        ...{ lat: 16.1, lng: 80.1, img_url_txt: '/a.jpg' },
      },
      work: { plnt_ct: '30', vrty_ct: '4', crpt_ct: '12' },
      sent: {
        'wrkMnt/add/plantation': {
          ...{ rd_id: 7, svm_id: 501, plnt_nu: 'P-1', lnd_mrk_txt: 'Gate' },
          ...{ lat: 16.1, lng: 80.1, img_url: '/a.jpg' },
        },
        'wrkMnt/update/plantation': {
          ...{ plnt_id: 9, plnt_nu: 'P-1', lnd_mrk_txt: 'Gate' },
          ...{ lat: 16.1, lng: 80.1, img_url_txt: '/a.jpg' },
        },
        'wrkMnt/delete/plantation': { plnt_id: 9 },
        'wrkMnt/work/plantation': { rd_id: 7, infra_id: 9, svm_id: 501, infra_ctgry_id: 7, ...REPAIR },
        'wrkMnt/streetlight/addCapitalwork': {
          details: [
            {
              ...{ ...REPAIR, rd_id: ROAD, infra_ctgry_id: 7 },
              ...{ plnt_ct: '30', vrty_ct: '4', crpt_ct: '12', cpcty: '' },
            },
          ],
        },
      },
    },
  ],
  [
    STREET_LIGHTS,
    {
      asset: {
        ...{ rd_strt_lght_id: 9, strt_lght_nu: 'S-1', lnd_mrk_txt: 'Gate', img_url_txt: '/a.jpg' },
        ...{ strt_lght_typ: 1, wtg: '', pstn_id: 3, cnctd_ccms: 2, jnctn: 2, wrkng: 1 },
      },
      work: { strt_lght_nu: '8', pl_ct: '8', lt_typ: 'Led', cpcty: '40' },
      sent: {
        'wrkMnt/add/streetlight': {
          ...{ rd_id: 7, svm_id: 501, infra_ctgry_id: 6, strt_lght_nu: 'S-1', lnd_mrk_txt: 'Gate' },
          ...{ lat: 16, lng: 80, img_url: '/a.jpg', strt_lght_typ: 1, strt_lght_watt: null },
          ...{ pstntype_id: 3, ccms_id: 2, jctn_id: 2, wrkng_typ: 1, strt_lght_pole: null },
          is_nw_lght_rqrd: 1,
        },
        'wrkMnt/update/streetlight': {
          ...{ rd_strt_lght_id: 9, strt_lght_nu: 'S-1', lnd_mrk_txt: 'Gate', img_url_txt: '/a.jpg' },
          ...{ lat: 16, lng: 80, strt_lght_typ: 1, strt_lght_watt: null },
          ...{ pstntype_id: 3, ccms_id: 2, jctn_id: 2, wrkng_typ: 1 },
        },
        'wrkMnt/delete/streetlight': { rd_strt_lght_id: 9 },
        'wrkMnt/work/streetlight': { rd_id: 7, infra_id: 9, infra_ctgry_id: 6, ...REPAIR },
        'wrkMnt/streetlight/addCapitalwork': {
          details: [
            {
              ...{ ...REPAIR, rd_id: ROAD, infra_ctgry_id: 6 },
              ...{ strt_lght_nu: '8', pl_ct: '8', lt_typ: 'Led', cpcty: '40' },
            },
          ],
        },
      },
    },
  ],
  [
    UNDERGROUND_DRAINS,
    {
      asset: {
        ...{ rd_drn_id: 9, drn_type_id: 3, count: 12, ...ENDS, ...PHOTOS },
        ...{ strt_lctn_nm: 'Gate', end_lctn_nm: 'Well', dia_of_pipe: '1', mn_hls_dpth: '2' },
        ...{ mn_hls_ct: '3', invrt_lvl_of_pipe: '4', lng_slp_in: 1 },
      },
      work: {
        ...{ strt_lnd: 'Gate', dia_of_pipe: '1', mn_hls_dpth: '2', mn_hls_ct: '3' },
        ...{ lng_slp_in: true, per_of_UG_rd: true },
      },
      sent: {
        'wrkMnt/add/ugd': {
          ...{ drn_typ_id: 3, hs_ct: 12, rd_id: 7, svm_id: 501, infra_ctgry_id: 3 },
          ...{ ...ENDS, ...MARKS, ...NEW_PHOTOS, dia_of_pipe: '1', mn_hls_dpth: '2', mn_hls_ct: '3' },
          ...{ invrt_lvl_of_pipe: '4', isinitOnr: 1, drnstrtin: 0, perUGinin: 0 },
        },
        'wrkMnt/update/ugd': {
          ...{ drn_id: 9, e_hsct: 12, ...CHANGED_ENDS, ...MARKS, ...PHOTOS, e_dia_of_pipe: '1' },
          ...{ e_mn_hls_dpth: '2', e_mn_hls_ct: '3', e_invrt_lvl_of_pipe: '4' },
          ...{ e_isinitOnr: 1, e_drnstrtin: 0, e_perUGinin: 0 },
        },
        'wrkMnt/delete/ugd': { drn_id: 9 },
        'wrkMnt/work/ugd': {
          ...{ rd_id: 7, infra_id: 9, infra_ctgry_id: 3, drn_typ: 3, drn_hse_ct: 12, ...REPAIR },
          ...{ dia_of_pipe: '1', mn_hls_dpth: '2', mn_hls_ct: '3', invrt_lvl_of_pipe: '4' },
          isinitOnr: 1,
        },
        'wrkMnt/streetlight/addCapitalwork': {
          details: [
            {
              ...{ ...STRETCH, rd_id: ROAD, infra_ctgry_id: 3, hs_ct: '', dia_of_pipe: '1' },
              ...{ mn_hls_dpth: '2', mn_hls_ct: '3', invrt_lvl_of_pipe: '' },
              ...{ lng_slp_in: true, drn_strtng_frm_ths_rd: 'false', per_of_UG_rd: true },
            },
          ],
          ...{ drnstrtid: 0, lngslpid: 1, per_of_UG_rdid: 1 },
        },
      },
    },
  ],
]);

/** Removes the values that the user doesn't enter, such as the asset's id. */
const userValuesOf = ({ fields, locations }: AssetKind, asset: object) => {
  const keys = [
    ...fields,
    ...locations.flatMap(({ photo, lat, lng }) => [photo, lat, lng].map((key) => ({ key }))),
  ];
  return Object.fromEntries(Object.entries(asset).filter(([name]) => keys.some(({ key }) => key === name)));
};

describe('forms for assets along the roads', () => {
  const kinds = ASSET_KINDS.map((config) => [config.title, config] as const);

  it.each(kinds)('send requests for %s with the keys that the server expects', (_, config) => {
    const { asset, work, sent } =
      CASES.get(config) ?? expect.fail(`CASES lacks ${config.title}: what goes out for them?`);
    const open: AssetContext = { assetKind: config, svm, ...CONTEXT };
    const entered = userValuesOf(config, asset);
    const requests = [
      createNewAssetForm(open, ROAD).request(entered, REQUEST_CONTEXT),
      createEditAssetForm(open, { ...asset }).request(entered, REQUEST_CONTEXT),
      createDeleteRequest(open, { ...asset }),
      createRepairForm(open, ROAD, { ...asset }, OPENED_ROW).request(REPAIR, REQUEST_CONTEXT),
      createCapitalWorkForm(open, () => [ROAD]).request({ ...work, ...REPAIR, rd_id: '7' }, REQUEST_CONTEXT),
    ];
    expect(JSON.parse(JSON.stringify(Object.fromEntries(requests)))).toEqual(sent);
  });

  it.each(kinds)('send all fields and photos of %s', (_, config) => {
    const open: AssetContext = { assetKind: config, svm, ...CONTEXT };
    for (const form of [createNewAssetForm(open, ROAD), createEditAssetForm(open, { [config.idKey]: 9 })]) {
      const bodyOf = (entered: Values) => JSON.stringify(form.request(entered, REQUEST_CONTEXT)[1]);
      const asked = [...form.fields!.map(({ key }) => key), ...photoSlotsOf(form).map(({ photo }) => photo)];
      // Finds fields that don't change the request.
      expect(asked.filter((key) => bodyOf({ [key]: 1 }) === bodyOf({ [key]: 0 }))).toEqual([]);
    }
  });

  it('take the location from a new photo only when the asset has none', () => {
    const { photos } = createEditAssetForm({ assetKind: MEDIANS, ...CONTEXT }, { ...ENDS, strtlat: null });
    expect(photos).toMatchObject([{ lat: 'strtlat', lng: 'strtlng' }, {}]);
    expect(photos).not.toMatchObject([{}, { lat: 'endlat' }]);
  });

  it('keep stored values that have no field', () => {
    const drain = { rd_drn_id: 9, per_of_UG_rd: 1 };
    const { request } = createEditAssetForm({ assetKind: UNDERGROUND_DRAINS, ...CONTEXT }, drain);
    expect(request({ ...drain, per_of_UG_rd: undefined }, REQUEST_CONTEXT)[1]).toMatchObject({
      e_perUGinin: 1,
    });
  });

  it('send a capital work only when its road is loaded', () => {
    const roads: Road[] = [];
    const { requiredList } = createCapitalWorkForm({ ...CONTEXT, assetKind: DRAINS, svm }, () => roads);
    const needed = requiredList!({ rd_id: '7' })!;
    expect(needed).toMatchObject({ mustBeFound: true });
    expect(needed.findValue()).toBeUndefined();
    roads.push(ROAD);
    expect(needed.findValue()).toBe(ROAD);
  });

  it('show the names of the options that are stored for a street light', () => {
    const light = {
      strt_lght_typ: 7,
      strt_lght_typ_nm: 'Solar',
      wrkng: 0,
      wrkng_nm: 'Not working',
      jnctn: 2,
      pstn_id: null,
      pstn_nm: 'Left side',
    };
    expect(toAssetLabelRows({ assetKind: STREET_LIGHTS, ...CONTEXT }, STREET_LIGHTS.fields, light)).toEqual(
      expect.arrayContaining([
        ['Type', 'Solar'],
        ['Position', 'Left side'],
        ['Working', 'Not working'],
        ['Junction', 'No'],
      ]),
    );
  });

  it('ask for the photo of a new street light before its number', () => {
    const { findIncompleteReason } = createNewAssetForm({ assetKind: STREET_LIGHTS, ...CONTEXT }, ROAD);
    const chosen = { pstn_id: 1, strt_lght_typ: 2, wrkng: 2, cnctd_ccms: 2, jnctn: 2 };
    expect(findIncompleteReason!({ ...chosen, jnctn: '' })).toBeUndefined();
    expect(findIncompleteReason!(chosen)).toBe('Upload Image');
    expect(findIncompleteReason!({ ...chosen, img_url_txt: '/a.jpg' })).toBeUndefined();
  });
});

const IN_WORK = { pthle_sts_nm: 'In Progress' };

it.each<[string, opened: Asset, now: Asset, outcome: string]>([
  ['is sent when the asset has no work yet', {}, {}, 'goes out'],
  ['is sent when the work status is unchanged', IN_WORK, IN_WORK, 'goes out'],
  [
    'is refused when a colleague has ordered a repair',
    {},
    IN_WORK,
    'The work status is now: In Progress. Nothing was sent this time.',
  ],
])('createRepairForm(): the request %s', async (_, opened, now, outcome) => {
  const parent = createRepairForm({ assetKind: MEDIANS, svm, ...CONTEXT }, ROAD, opened, OPENED_ROW)
    .parent as ParentRecord<Asset>;
  const reader = new FreshReader(async () => ({ status: 200, data: [now] }) as never);
  expect(parent.whyReadOnly!((await parent.reread(reader))!) ?? 'goes out').toBe(outcome);
});

it("createRepairForm() sends the asset's current length when it has changed since the form was opened", () => {
  const row = { ...OPENED_ROW, list: new Loadable<Asset[]>([]) };
  const { request } = createRepairForm({ assetKind: DRAINS, svm, ...CONTEXT }, ROAD, { lngth_ct: 5 }, row);
  row.list.setData([{ lngth_ct: 50 }]);
  expect(request(REPAIR, REQUEST_CONTEXT)[1]).toMatchObject({ lngth_ct: 50, rd_id: 7 });
});
