import type { ApartmentItem } from '@app/pages/property/apartments/apartments.records';
import type {
  CollectionStreet,
  GateCoverageCounts,
  GateDayCoverage,
  WasteSegregationEntry,
  WasteSegregationRow,
} from '@app/pages/waste/collection/collection.records';
import type { SvmSegregationOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import type { ClusterItem, GateItem } from '@app/town/doors/doors';
import { ALL_SECRETARIATS, SANITATION_DEPARTMENT, TOWNS, sampleSecretariat } from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import { day, reverseDate } from '../days.ts';
import type { Card, FiguresCall, MenuEntry } from '../feature.ts';
import { createTable } from '../table.ts';

/* Doors where waste is collected. The server calls them gates (`gte`). */

const CLUSTERS = ['Temple Side', 'Canal Side', 'బజారు వీధి', 'School Side'];
const STREETS = ['Temple Street', 'Canal Road', 'గాంధీ వీధి', 'Station Lane', 'Second Cross'];
const PEOPLE = ['Padma Rao', 'రమేష్ కుమార్', 'Yusuf Khan', 'Mary Joseph', 'లక్ష్మి దేవి', 'Anil Naidu', 'Sita Begum'];

const clustersOf = (svm_id: number): ClusterItem[] =>
  CLUSTERS.map((tu_nm, i) => ({ tu_id: svm_id * 10 + i, tu_nm }));

const doors = ALL_SECRETARIATS.flatMap(({ ulb_id, svm_id, svm_nm }) =>
  Array.from({ length: 200 + (svm_id % 10) * 24 }, (_, i) => {
    const door: GateItem & ClusterItem = {
      ...clustersOf(svm_id)[i % 4],
      svm_nm,
      gte_id: svm_id * 1000 + i,
      gte_cd: `HH${svm_id}${String(i + 1).padStart(4, '0')}`,
      gte_dr_nu: `${1 + (i % 9)}-${10 + i}`,
      cntct_nm: PEOPLE[(i * 3 + svm_id) % PEOPLE.length],
      cntct_mble_nu: `90001${String(svm_id + i).padStart(5, '0')}`,
      zelt_tge_nu: i % 3 ? String(400_000 + svm_id * 100 + i) : 'Not Mapped',
    };
    const aprtmnt_id = svm_id > 501 || i % 4 || i > 40 ? 0 : 1001;
    return { ...door, ulb_id, svm_id, aprtmnt_id, street: i % STREETS.length, isShop: i % 8 === 7 };
  }),
);
type Door = (typeof doors)[number];

const isScanned = ({ gte_id, zelt_tge_nu }: Door, day: Date) =>
  zelt_tge_nu !== 'Not Mapped' && (gte_id * 7 + day.getDate() * 5) % 8 > 0;

/** Whether a row belongs to a town and secretariat. Empty ids and 0 match every row. */
const isInArea =
  (ulb_id: unknown, svm_id: unknown) =>
  (row: { ulb_id: number; svm_id: number }): boolean =>
    (!Number(ulb_id) || row.ulb_id === Number(ulb_id)) && (!Number(svm_id) || row.svm_id === Number(svm_id));

function createCoverageFigures({ params, me }: FiguresCall): GateCoverageCounts[] {
  const all = doors.filter(isInArea(me.user.lctn?.ulb_id, params['svm_id']));
  const covered = all.filter((door) => isScanned(door, new Date()));
  const shops = (some: Door[]) => some.filter(({ isShop }) => isShop).length;
  return [
    {
      svm_nm: Number(params['svm_id']) ? all[0]?.svm_nm : me.user.lctn?.ulb_nm,
      tot_gtes: all.length,
      res_gts: all.length - shops(all),
      res_cvrd: covered.length - shops(covered),
      com_gts: shops(all),
      com_cvrd: shops(covered),
      ...(Number(params['svm_id']) && { streetWiseGates: groupByStreet(all) }),
    },
  ];
}

const groupByStreet = (all: readonly Door[]) =>
  STREETS.map((strt_nm, strt_id): CollectionStreet => {
    const gates = all.filter(({ street }) => street === strt_id);
    return {
      strt_id,
      strt_nm,
      gates: gates.map(({ gte_id, gte_dr_nu, isShop, zelt_tge_nu }) => ({
        gte_id,
        gte_hse_nu: gte_dr_nu,
        gte_ctgry_nm: isShop ? 'Commercial' : 'Residential',
        rfid_tge_nu: zelt_tge_nu,
        hse_hlds_ct: 1 + (gte_id % 3),
        ppltn_ct: 3 + (gte_id % 7),
      })),
    };
  });

/** Returns on which days of this month a door's tag was scanned. */
function listScansThisMonth({ gte_id }: { gte_id: number }): GateDayCoverage[] {
  const door = doors.find((it) => it.gte_id === gte_id)!;
  return Array.from({ length: new Date().getDate() }, (_, i) => {
    const day = new Date(new Date().setDate(i + 1));
    return { day_dt: String(i + 1), cvrd_sts_in: Number(isScanned(door, day)) };
  });
}

const apartments = createTable<ApartmentItem>(
  'aprtmnt_id',
  ['Lotus Residency', 'శ్రీ సాయి టవర్స్', 'Green Park Homes', 'River View', 'Palm Court'].map((aprtmnt_nm, i) => ({
    aprtmnt_nm,
    flrs_ct: 3 + i,
    flts_ct: (3 + i) * 4,
    tu_id: clustersOf(sampleSecretariat(i).svm_id)[i % 4].tu_id,
  })),
);

/** A tag has six digits. For any other, the reply is empty. */
function mapTag({ body }: Call<GateItem & { zelt_tag_nu: string }>) {
  if (!/^\d{6}$/.test(body.zelt_tag_nu)) return [];
  const door = doors.find(({ gte_id }) => gte_id === body.gte_id)!;
  door.zelt_tge_nu = body.zelt_tag_nu;
  return [door];
}

/* Household waste: how many households hand it over, and how many of them segregate it. */

const countHouseholds = (place: { ulb_id: number; svm_id: number }) =>
  ALL_SECRETARIATS.filter(isInArea(place.ulb_id, place.svm_id)).reduce(
    (sum, { svm_id }) => sum + 1290 + (svm_id % 10) * 85,
    0,
  );

/** Daily figures of household waste, newest first. Rows of a whole town have the `svm_id` 0. */
const segregationDays = [
  ...ALL_SECRETARIATS,
  ...TOWNS.map((town) => ({ ...town, svm_id: 0, svm_nm: '' })),
].flatMap(({ ulb_id, ulb_nm, svm_id, svm_nm }) =>
  Array.from({ length: 30 }, (_, i) => {
    const tot_hshlds_ct = countHouseholds({ ulb_id, svm_id });
    const clctd_hshlds_ct = Math.round(tot_hshlds_ct * (0.84 + ((i * 3 + svm_id) % 10) / 100));
    return {
      ...{ ulb_id, ulb_nm, svm_id, svm_nm, day: day(i + 1) },
      ...{ tot_hshlds_ct, clctd_hshlds_ct, sgrtd_hshlds_ct: Math.round(clctd_hshlds_ct * 0.72) },
    };
  }),
);
type SegregationDay = (typeof segregationDays)[number];

const findLatestDayOfAreas = (days: SegregationDay[]) =>
  [...Map.groupBy(days, ({ ulb_id, svm_id }) => `${ulb_id} ${svm_id}`).values()].map(([day]) => day);
const toDayRows = (days: SegregationDay[]) =>
  days.map((it): WasteSegregationRow => ({ ...it, clctn_dt: reverseDate(it.day) }));
const listLatestDayOfTowns = () =>
  findLatestDayOfAreas(segregationDays.filter(({ svm_id }) => !svm_id)).map((it): WasteSegregationRow => ({
    ...it,
    clctn_dt: it.ulb_nm,
  }));

function listSegregationDaysOfTown({ params }: Call) {
  const ulb_id = Number(params['ulb_id']);
  return ulb_id
    ? toDayRows(segregationDays.filter((it) => it.ulb_id === ulb_id && !it.svm_id))
    : listLatestDayOfTowns();
}

function listSegregationDaysOfSecretariat({ body: { ulb_id, svm_id }, me }: Call) {
  if (!Number(ulb_id) && !svm_id) return listLatestDayOfTowns();
  const days = segregationDays.filter((it) => it.svm_id && isInArea(ulb_id, svm_id)(it));
  return toDayRows(me.user.lctn?.svm_id ? days : findLatestDayOfAreas(days));
}

function saveSegregationEntry({ body, me }: Call<WasteSegregationEntry & { svm_id?: number }>) {
  const place = segregationDays.find(
    (it) => it.ulb_id === me.user.lctn?.ulb_id && it.svm_id === (body.svm_id ?? 0),
  )!;
  const counts = {
    tot_hshlds_ct: Number(body.tot_hse_ct),
    clctd_hshlds_ct: Number(body.cvrd_hse),
    sgrtd_hshlds_ct: Number(body.seg_hse),
  };
  const entered = segregationDays.find(
    (it) => it.day === body.dt && it.ulb_id === place.ulb_id && it.svm_id === place.svm_id,
  );
  if (entered) return Object.assign(entered, counts);
  segregationDays.unshift({ ...place, ...counts, day: body.dt });
  return segregationDays[0];
}

function createSegregationFigures({ params, me }: FiguresCall): SvmSegregationOptionCounts[] {
  const all = findLatestDayOfAreas(
    segregationDays.filter((it) => it.svm_id && isInArea(me.user.lctn?.ulb_id, params['svm_id'])(it)),
  );
  const sum = (key: 'tot_hshlds_ct' | 'clctd_hshlds_ct' | 'sgrtd_hshlds_ct') =>
    all.reduce((sum, day) => sum + day[key], 0);
  const [total, collected, segregated] = [
    sum('tot_hshlds_ct'),
    sum('clctd_hshlds_ct'),
    sum('sgrtd_hshlds_ct'),
  ];
  const collecting = all.filter((it) => it.clctd_hshlds_ct).length;
  const segregating = all.filter((it) => it.sgrtd_hshlds_ct).length;
  return [
    {
      tot_hshlds_ct: total,
      clctd_hshlds_ct: collected,
      unclctd_hshlds_ct: total - collected,
      sgrtd_hshlds_ct: segregated,
      unsgrtd_ct: total - segregated,
      svm_ct: all.length,
      clctd_hshlds_svm: collecting,
      unclctd_hshlds_svm: all.length - collecting,
      sgrtd_hshlds_svm: segregating,
      unsgrtd_hshlds_svm: all.length - segregating,
    },
  ];
}

export const menu: MenuEntry[] = [
  { name: 'Apartments', address: '/apartments/list', group: 'Collection', visibleTo: ['secretary'] },
  { name: 'ZELT Door to Door Mapping', address: '/zelt', group: 'Collection', visibleTo: ['secretary'] },
  {
    name: 'Ward Secretariats',
    address: '/app/tabs/d2dcollections/ward-sachivalyam',
    group: 'Collection',
    visibleTo: ['secretary', 'commissioner'],
  },
];

export const cards: Card[] = [
  {
    department: SANITATION_DEPARTMENT,
    group: 'Collection',
    name: 'Door to Door Collections',
    visibleTo: ['secretary'],
    address: 'app/tabs/d2dcollections',
    key: 'door_to_door_collection',
    createFigures: createCoverageFigures,
  },
  {
    department: SANITATION_DEPARTMENT,
    group: 'Segregation',
    name: 'D2D Collection & Segregation of Waste',
    visibleTo: ['state'],
    address: 'app/tabs/d2dcollections/svmhsehldWstSgrtn',
    key: 'svm_hsehld_wst_sgrtn',
    createFigures: createSegregationFigures,
  },
  {
    department: SANITATION_DEPARTMENT,
    group: 'Waste and Vehicles',
    name: 'Garbage Collection',
    visibleTo: ['commissioner'],
    address: 'app/tabs/d2dcollections/garbageDtls',
    key: 'door_to_door_collection',
    createFigures: createCoverageFigures,
  },
  {
    department: SANITATION_DEPARTMENT,
    group: 'Waste and Vehicles',
    name: 'Household Waste Segration',
    visibleTo: ['commissioner'],
    address: 'app/tabs/d2dcollections/hsehldWstSgrtn',
    key: 'hsehld_wst_sgrtn',
    createFigures: createSegregationFigures,
  },
];

export default (api: Api) =>
  api
    .get('kruv/d2d/wasteSegregation/:ulb_id', listSegregationDaysOfTown)
    .change('kruv/d2d/addHouseWstSeg', saveSegregationEntry)
    .post('kruv/d2d/svmwasteSegregation', listSegregationDaysOfSecretariat)
    .change('kruv/d2d/svmaddHouseWstSeg', saveSegregationEntry)
    .get('/sachivalayams/block/:svm_id', ({ params }) => clustersOf(Number(params['svm_id'])))
    .get('/zelt/apartments/:svm_id', apartments.list)
    .change('sachivalayams/aprtmnt/addAprtmnt', (call) => apartments.add(call, { tu_id: call.body.clstrid }))
    .get('zelt/gates/:tu_id/1', ({ params }) => doors.filter((it) => String(it.tu_id) === params['tu_id']))
    .get('zelt/gates/:id', ({ params }) => doors.filter((it) => String(it.aprtmnt_id) === params['id']))
    .change('/zelt/mapDoorsToApartments', ({ body }) => {
      for (const door of doors) if (body.doors.includes(door.gte_id)) door.aprtmnt_id = body.aprtmnt_id;
    })
    .change('/sachivalayams/zeltDoorMapping', mapTag)
    .registerScanRoute('mcrpktGtsMnthlyScndNtscndDtls', listScansThisMonth);
