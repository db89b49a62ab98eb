import type { Area } from '@app/town/area-figures/area.records';
import type {
  AmenityCounts,
  InfraListRow,
  PotholeDataCard,
  PotholeDataRow,
  ProgrammeCounts,
  RoadDataGroup,
  RoadTypeRow,
} from '@app/pages/roads/assets/dashboards/dashboards.records';
import { TOWNS } from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import type { MenuEntry } from '../feature.ts';
import { ROAD_TYPES, isRepaired, potholesOn, roadsVisibleTo } from '../roads.ts';
import type { Road } from '../roads.ts';

export const menu: MenuEntry[] = [
  {
    name: 'Roads and Assets',
    address: '/kostelvimrodi',
    group: 'Roads',
    visibleTo: ['engineer', 'commissioner', 'state'],
  },
];

interface Asset {
  /** key of the total in the server's reply, such as `cen_med` */
  key?: string;
  unit?: 'pieces';
  /** how much of this asset a road has, in kilometres or pieces */
  amountOnRoad: (road: Road) => number;
}

const ASSETS: Record<string, Asset> = {
  medians: { key: 'cen_med', amountOnRoad: (road) => (road.rd_lngth_ct > 1 ? road.rd_lngth_ct * 0.3 : 0) },
  footpath: { key: 'ft_pth_lnth', amountOnRoad: (road) => road.rd_lngth_ct * 0.6 },
  drains: { key: 'drns_lnth', amountOnRoad: (road) => road.rd_lngth_ct * 1.7 },
  ugd: { key: 'udg_lnth', amountOnRoad: (road) => (road.rd_typ_id === 1 ? road.rd_lngth_ct * 0.8 : 0) },
  plantation: { amountOnRoad: (road) => road.rd_lngth_ct * 0.4 },
  streetlights: { key: 'lght_ct', unit: 'pieces', amountOnRoad: (road) => Math.round(road.rd_lngth_ct * 28) },
};

const isMunicipal = ({ owner }: Road) => owner === 'municipal';
const isNotMunicipal = (road: Road) => !isMunicipal(road);

const sum = (roads: Road[], valueOf: (road: Road) => number) =>
  Number(roads.reduce((all, road) => all + valueOf(road), 0).toFixed(3));
const sumKilometres = (roads: Road[]) => sum(roads, (road) => road.rd_lngth_ct);

/** Adds up a figure for all roads, for municipal roads, and for those of other owners. */
const sumByOwner = (roads: Road[], valueOf: (road: Road) => number) =>
  [roads, roads.filter(isMunicipal), roads.filter(isNotMunicipal)].map((group) => sum(group, valueOf));

function createPotholeCard(roads: Road[]): PotholeDataCard {
  const potholes = (of: Road[], repaired: boolean) =>
    potholesOn(of).filter((it) => isRepaired(it) === repaired).length;
  const [municipal, others] = [roads.filter(isMunicipal), roads.filter(isNotMunicipal)];
  return {
    tot_pthls: potholesOn(roads).length,
    m_cmplt: potholes(municipal, true),
    m_pndng: potholes(municipal, false),
    o_cmplt: potholes(others, true),
    o_pndng: potholes(others, false),
  };
}

function countRoadProgramme({ me }: Call): ProgrammeCounts {
  const roads = roadsVisibleTo(me);
  const byType = ['cc', 'bt', 'wbm', 'gravel'].map((key, i) => [
    key,
    sumKilometres(roads.filter((road) => isMunicipal(road) && road.rd_typ_id === i + 1)),
  ]);
  const byOwner = ['rb', 'nh', 'pr', 'others'].map((key) => [
    key,
    sumKilometres(roads.filter(({ owner }) => owner === key)),
  ]);
  const [total, municipal, others] = sumByOwner(roads, (road) => road.rd_lngth_ct);
  const assets = Object.values(ASSETS).flatMap(({ key, amountOnRoad }) => {
    const figures = sumByOwner(roads, amountOnRoad);
    return key ? ['', 'm', 'o'].map((of, i) => [of + key, figures[i]]) : [];
  });
  const lengths = { total, MUNCIPAL: municipal, other_dprt: others };
  return [
    [{ ...createPotholeCard(roads) }],
    [{ ...lengths, ...Object.fromEntries([...byType, ...byOwner]) }],
    [],
    [],
    [],
    [Object.fromEntries(assets)],
  ] as ProgrammeCounts;
}

const countAmenities = ({ body }: Call): AmenityCounts => ({
  parks: { ttl_prk_cnt: body.svm_id ? 2 : 14 },
  waterBodies: { ttl_wtr_bdy_cnt: body.svm_id ? 1 : 6 },
  publicWells: { ttl_pblc_wl_cnt: body.svm_id ? 3 : 22 },
});

/** Returns a row for each town, or for each secretariat of the requested town. */
function createAreaRows<Row extends Area>(
  { body, me }: Call,
  rowOf: (roads: Road[]) => Row,
  sizeOf: (row: Row) => number,
  isIncluded: (road: Road) => boolean = () => true,
): Row[] {
  const inTown = Number(body.ulb_id);
  const roads = roadsVisibleTo(me, body.ulb_id ?? '', body.svm_id);
  const rows = [...Map.groupBy(roads, (road) => (inTown ? road.svm_id : road.ulb_id)).values()].map(
    (group) => {
      const [{ ulb_id, ulb_nm, svm_id, svm_nm }] = group;
      return { ulb_id, ulb_nm, ...(inTown && { svm_id, svm_nm }), ...rowOf(group.filter(isIncluded)) };
    },
  );
  const shown = body.show ? rows.filter(sizeOf) : rows;
  return body.sorting ? shown.toSorted((a, b) => sizeOf(b) - sizeOf(a)) : shown;
}

const countInfrastructure = (call: Call) => {
  const { unit, amountOnRoad } = ASSETS[call.body.rte];
  const keys = unit === 'pieces' ? ['tot_ct', 'm_ct', 'o_ct'] : ['tot_lngth', 'm_lngth', 'o_lngth'];
  const rowOf = (roads: Road[]): InfraListRow =>
    Object.fromEntries(sumByOwner(roads, amountOnRoad).map((figure, i) => [keys[i], figure]));
  return createAreaRows(call, rowOf, (row) => row.tot_lngth ?? row.tot_ct ?? 0);
};

const countPotholes = (call: Call) => {
  const rowOf = (roads: Road[]): PotholeDataRow => {
    const all = potholesOn(roads);
    const completed = all.filter(isRepaired).length;
    return { rd_ct: roads.length, pthle_ct: all.length, completed, pending: all.length - completed };
  };
  const card = createPotholeCard(roadsVisibleTo(call.me, call.body.ulb_id ?? ''));
  return [[card], createAreaRows(call, rowOf, (row) => Number(row.pthle_ct)), TOWNS];
};

const groupByRoadType = (roads: Road[]) =>
  ROAD_TYPES.flatMap(({ rd_typ_id, rd_typ_nm }) => {
    const group = roads.filter((road) => road.rd_typ_id === rd_typ_id);
    return group.length ? [{ rd_typ_nm, roads: group }] : [];
  });

const roads = (call: Call) => {
  const { road, ulb_id } = call.body;
  const isIncluded =
    { Municipal: isMunicipal, 'Other Department': isNotMunicipal }[road as string] ?? (() => true);
  const rowOf = (group: Road[]): RoadDataGroup => ({
    details: groupByRoadType(group).map(({ rd_typ_nm, roads }): RoadTypeRow => ({
      rd_typ_nm,
      rd_ct: roads.length,
      rd_lnth: sumKilometres(roads),
      pthle_ct: potholesOn(roads).length,
    })),
  });
  const lengths = groupByRoadType(roadsVisibleTo(call.me, ulb_id ?? '').filter(isIncluded)).map(
    ({ rd_typ_nm, roads }) => ({
      rd_typ_nm,
      total: sumKilometres(roads),
    }),
  );
  const countPotholes = ({ details }: RoadDataGroup) =>
    (details ?? []).reduce((all, { pthle_ct }) => all + Number(pthle_ct), 0);
  return { results: [lengths, [], TOWNS], groupres: createAreaRows(call, rowOf, countPotholes, isIncluded) };
};

export default (api: Api) =>
  api
    .post('wrkMnt/dashboard/counts', countRoadProgramme)
    .post('wrkMnt/counts/dashboard', countAmenities)
    .post('wrkMnt/app/infra/list', countInfrastructure)
    .post('admin/ulbLst', () => TOWNS)
    .post('wrkMnt/roads/data', countPotholes)
    .post('wrkMnt/roads/details', roads);
