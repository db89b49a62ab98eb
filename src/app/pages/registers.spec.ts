import { listRoutes, loadScreens } from '@testing/routes';
import { routes } from '@app/app.routes';
import { photoSlotsOf } from '@app/town/record-form/record-form';
import type { RequestContext, RecordForm } from '@app/town/record-form/record-form';
import type { Register, ReportSettings } from '@app/town/register/register';
import type { Values } from '@app/ui/fields/fields';
import { GENERATORS, GENERATOR_REPORT, NEW_GENERATOR_FORM } from './waste/bulk-generators/bulk-generators';
import { BIN_REPORT, DUSTBINS, NEW_BIN_FORM } from './waste/dustbins/dustbins';
import { NEW_PARK_FORM, PARKS } from './water-green/parks/parks';
import { DRAIN_REPORT, NEW_DRAIN_FORM, STORM_DRAINS } from './water-green/storm-drains/storm-drains';
import { NEW_WATER_BODY_FORM, WATER_BODIES } from './water-green/water-bodies/water-bodies';
import { NEW_WELL_FORM, WELLS } from './water-green/wells/wells';

const owner = { svm_id: 501, ulb_id: 9, pstn_id: 77 };
const sample = { starttime: 't', time: 't', latitude: 16.5, longitude: 80.6, accuracy: 4 };
const along: RequestContext = { owner, location: { lat: 16.5, lng: 80.6 }, namedLocation: sample };

type Sent = readonly [rte: string, body?: object];
interface Kind {
  list: [Register<never>, ...Sent];
  add: [RecordForm, entered: Values, ...Sent];
  removal?: [row: object, rte: string];
  report?: [ReportSettings<never, never>, row: object, entered: Values, ...Sent];
}

const KINDS: Record<string, Kind> = {
  generators: {
    list: [GENERATORS, 'rivo/get-bwg', owner],
    add: [
      NEW_GENERATOR_FORM,
      { bwg_nm: 'Hotel', bwg_typ: 3, is_on_site_composting: 2, bwg_qty: '140' },
      'rivo/add-bwg',
      {
        bwg_nm: 'Hotel',
        bwg_typ: 3,
        is_on_site_composting: 2,
        bwg_qty: '140',
        sitePhoto: null,
        unitPhoto: null,
        tech_typ: null,
        currentLocation: sample,
        ...owner,
      },
    ],
    removal: [{ bwg_id: 5 }, 'rivo/inactive-bwg/5'],
    report: [
      GENERATOR_REPORT,
      { bwg_id: 5, bwg_nm: 'Hotel' },
      { is_on_site_composting: 2 },
      'rivo/update-bwg',
      { bwg_id: 5, bwg_nm: 'Hotel', is_on_site_composting: 2, bwg_qty: null, ...owner },
    ],
  },
  dustbins: {
    list: [DUSTBINS, 'rivo/get-dustbin', owner],
    add: [
      NEW_BIN_FORM,
      { bn_lctn: 'Gate', lng_view: '/a', shrt_view: '/b' },
      'rivo/add-dustbin',
      { currentLocation: sample, ...owner, lng_view: '/a', shrt_view: '/b', bn_lctn: 'Gate' },
    ],
    removal: [{ dstn_lctn_id: 5 }, 'rivo/inactive-dstbn/5'],
    report: [
      BIN_REPORT,
      { dstn_lctn_id: 5, lctn_nm: 'Gate' },
      { bn_rm_frm_lctn: 1, lng_img: '/a', shrt_img: '/b' },
      'rivo/update-dstbn-dta',
      { dstn_lctn_id: 5, lctn_nm: 'Gate', bn_rm_frm_lctn: 1, ...owner, lng_img: '/a', shrt_img: '/b' },
    ],
  },
  'storm drains': {
    list: [STORM_DRAINS, 'rivo/get-strm-water-drns', owner],
    add: [
      NEW_DRAIN_FORM,
      { is_swd_exists: 2 },
      'rivo/add-strm-water-drns',
      {
        is_swd_exists: 2,
        lctn_nm: null,
        msh_nt_fx_in: null,
        sitePhoto: null,
        currentLocation: sample,
        ...owner,
      },
    ],
    removal: [{ swd_id: 5 }, 'rivo/inactive-strm-water-drn/5'],
    report: [
      DRAIN_REPORT,
      { swd_id: 5, msh_nt_fx_in: '2' },
      { msh_nt_fx_in: 1, sitePhoto: '/a' },
      'rivo/update-strom-water/data/5',
      { msh_nt_fx_in: 1, swd_id: 5, sitePhoto: '/a' },
    ],
  },
  parks: {
    list: [PARKS, 'rivo/park/getParks/501'],
    add: [
      NEW_PARK_FORM,
      {
        prk_nm: 'Lake Park',
        developed_or_not: '1',
        area: '0.5',
        rfrbshmnt_in: '0',
        gym_eqpmnt_in: '1',
        ply_eqpmnt_in: '1',
        attachments: [{ imge_url_tx: '/a' }],
      },
      'rivo/park/addParks',
      {
        prk_nm: 'Lake Park',
        ...owner,
        location: sample,
        attachments: [{ imge_url_tx: '/a' }],
        rfrbshmnt_in: '0',
        gym_eqpmnt_in: '1',
        ply_eqpmnt_in: '1',
        rmrks: '',
        developed_or_not: '1',
        area: '0.5',
      },
    ],
  },
  wells: {
    list: [WELLS, 'rivo/public-well/getPublicWells/501'],
    add: [
      NEW_WELL_FORM,
      { name: 'Temple', depth: '12.5', src_wtr_usd_as: '2', attachments: [] },
      'rivo/public-well/addPublicWell',
      {
        public_wl_nm: 'Temple',
        location: sample,
        depth: 12.5,
        perimeter: '',
        src_wtr_usd_as: '2',
        attachments: [],
        remarks: '',
        ...owner,
      },
    ],
  },
  'water bodies': {
    list: [WATER_BODIES, 'rivo/water-body/getWaterBodies/501'],
    add: [
      NEW_WATER_BODY_FORM,
      {
        name: 'Cheruvu',
        wtr_bdy_jvtn: '0',
        area: '480',
        encroachments: '0',
        inlets: '2',
        outlets: '1',
        water_utility: 'Irrigation',
        attachments: [],
      },
      'rivo/water-body/addWaterBody',
      {
        water_body_nm: 'Cheruvu',
        ...owner,
        location: sample,
        wtr_bdy_jvtn: '0',
        area: 480,
        encroachments: '0',
        inlets: 2,
        outlets: 1,
        water_utility: 'Irrigation',
        attachments: [],
        remarks: '',
      },
    ],
  },
};

it.each(Object.entries(KINDS))(
  'forms and lists of %s use the routes and keys that the server expects',
  (_, kind) => {
    const [register, ...listed] = kind.list;
    expect(register.list(owner)).toEqual(listed);
    const [form, entered, ...added] = kind.add;
    expect(form.request(entered, along)).toEqual(added);
    if (kind.removal) expect(register.deleteRoute!(kind.removal[0] as never)).toBe(kind.removal[1]);
    if (!kind.report) return;
    const [report, row, answer, ...reported] = kind.report;
    expect(report.form(row as never).request(answer, along)).toEqual(reported);
  },
);

async function registersAndForms() {
  const fieldsOfScreens = (await loadScreens(await listRoutes(routes))).flatMap(([, Screen]): unknown[] => {
    try {
      return Object.values(new Screen());
    } catch {
      // Skip screens that inject services.
      return [];
    }
  });
  const withKeys = <T extends object>(...keys: (keyof T & string)[]) =>
    new Set(fieldsOfScreens.filter((it): it is T => it instanceof Object && keys.every((key) => key in it)));
  const registers = [...withKeys<Register<never>>('list', 'lines')];
  const forms = [
    ...registers.flatMap(({ add }) => (typeof add === 'string' ? [] : add())),
    ...withKeys<RecordForm>('request', 'fields'),
    ...[...withKeys<ReportSettings<object>>('history', 'form')].map(({ form }) => form({})),
  ];
  return { registers, forms };
}

it('every field of a register form is part of its request', async () => {
  const { registers, forms } = await registersAndForms();
  const tested = new Set(Object.values(KINDS).map(({ list: [register] }) => register));
  for (const register of registers)
    if (!tested.has(register))
      expect.fail(`KINDS lacks ${register.title}: what does the server hear of them?`);
  expect(registers).toHaveLength(tested.size);
  const ignoredFields = forms.flatMap((form) => {
    const bodyOf = (entered: Values) => JSON.stringify(form.request(entered, along)[1]);
    const album = form.photos && 'limit' in form.photos ? [form.photos.key] : [];
    const keys = [
      ...form.fields!.map(({ key }) => key),
      ...photoSlotsOf(form).map(({ photo }) => photo),
      ...album,
    ];
    return keys
      .filter((key) => bodyOf({ [key]: 1 }) === bodyOf({ [key]: 0 }))
      .map((key) => `${form.name}: ${key}`);
  });
  expect(ignoredFields).toEqual([]);
});

const park = {
  developed_or_not: '1',
  prk_nm: 'Lake Park',
  rfrbshmnt_in: '0',
  gym_eqpmnt_in: '1',
  ply_eqpmnt_in: '1',
};
const attachments = [{ imge_url_tx: '/a' }];
it.each<[string, Values, string | undefined]>([
  ['an error text when there is no photo', { ...park, attachments: [] }, 'Please fill all Mandatory fields'],
  [
    'an error text when the name is blank',
    { ...park, attachments, prk_nm: ' ' },
    'Please fill all Mandatory fields',
  ],
  ['an error text when the area is 0', { ...park, attachments, area: '0' }, 'Please fill area'],
  ['undefined when the area is 0.5', { ...park, attachments, area: '0.5' }, undefined],
  [
    'undefined when an undeveloped park has no area',
    { ...park, attachments, developed_or_not: '0' },
    undefined,
  ],
])('NEW_PARK_FORM.findIncompleteReason() returns %s', (_, entered, missing) => {
  expect(NEW_PARK_FORM.findIncompleteReason!(entered)).toBe(missing);
});

it.each([
  ['5,200', 1],
  ['2.5 acres', 1],
  [0, 0],
  ['', 0],
  [null, 0],
])('for the area %j, PARKS.lines() returns %i lines with the label "Area:"', (area, lines) => {
  expect(PARKS.lines({ prk_nm: 'Lake Park', area }).filter(([label]) => label === 'Area:')).toHaveLength(
    lines,
  );
});

it('the form for a new dustbin sends `pstn_id: null` when the user has no position', () => {
  const [, body] = NEW_BIN_FORM.request({}, { ...along, owner: { svm_id: 501, ulb_id: 0 } });
  expect(body).toMatchObject({ svm_id: 501, ulb_id: null, pstn_id: null });
});
