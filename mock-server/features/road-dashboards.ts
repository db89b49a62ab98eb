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
  amountOn: (road: Road) => number;
}

const ASSETS: Record<string, Asset> = {
  medians: { key: 'cen_med', amountOn: (road) => (road.rd_lngth_ct > 1 ? road.rd_lngth_ct * 0.3 : 0) },
  footpath: { key: 'ft_pth_lnth', amountOn: (road) => road.rd_lngth_ct * 0.6 },
  drains: { key: 'drns_lnth', amountOn: (road) => road.rd_lngth_ct * 1.7 },
  ugd: { key: 'udg_lnth', amountOn: (road) => (road.rd_typ_id === 1 ? road.rd_lngth_ct * 0.8 : 0) },
  plantation: { amountOn: (road) => road.rd_lngth_ct * 0.4 },
  streetlights: { key: 'lght_ct', unit: 'pieces', amountOn: (road) => Math.round(road.rd_lngth_ct * 28) },
};

const isMunicipal = ({ owner }: Road) => owner === 'municipal';
const isNotMunicipal = (road: Road) => !isMunicipal(road);

const sum = (roads: Road[], of: (road: Road) => number) =>
  Number(roads.reduce((all, road) => all + of(road), 0).toFixed(3));
const kilometres = (roads: Road[]) => sum(roads, (road) => road.rd_lngth_ct);

/** Adds up a figure for all roads, for municipal roads, and for those of other owners. */
const sumByOwner = (roads: Road[], of: (road: Road) => number) =>
  [roads, roads.filter(isMunicipal), roads.filter(isNotMunicipal)].map((group) => sum(group, of));

function potholeCard(roads: Road[]): PotholeDataCard {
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

function roadProgramme({ me }: Call): ProgrammeCounts {
  const roads = roadsVisibleTo(me);
  const byType = ['cc', 'bt', 'wbm', 'gravel'].map((key, i) => [
    key,
    kilometres(roads.filter((road) => isMunicipal(road) && road.rd_typ_id === i + 1)),
  ]);
  const byOwner = ['rb', 'nh', 'pr', 'others'].map((key) => [
    key,
    kilometres(roads.filter(({ owner }) => owner === key)),
  ]);
  const [total, municipal, others] = sumByOwner(roads, (road) => road.rd_lngth_ct);
  const assets = Object.values(ASSETS).flatMap(({ key, amountOn }) => {
    const figures = sumByOwner(roads, amountOn);
    return key ? ['', 'm', 'o'].map((of, i) => [of + key, figures[i]]) : [];
  });
  const lengths = { total, MUNCIPAL: municipal, other_dprt: others };
  return [
    [{ ...potholeCard(roads) }],
    [{ ...lengths, ...Object.fromEntries([...byType, ...byOwner]) }],
    [],
    [],
    [],
    [Object.fromEntries(assets)],
  ] as ProgrammeCounts;
}

const amenities = ({ body }: Call): AmenityCounts => ({
  parks: { ttl_prk_cnt: body.svm_id ? 2 : 14 },
  waterBodies: { ttl_wtr_bdy_cnt: body.svm_id ? 1 : 6 },
  publicWells: { ttl_pblc_wl_cnt: body.svm_id ? 3 : 22 },
});

/** Returns a row for each town, or for each secretariat of the requested town. */
function areaRows<Row extends Area>(
  { body, me }: Call,
  rowOf: (roads: Road[]) => Row,
  sizeOf: (row: Row) => number,
  of: (road: Road) => boolean = () => true,
): Row[] {
  const inTown = Number(body.ulb_id);
  const roads = roadsVisibleTo(me, body.ulb_id ?? '', body.svm_id);
  const rows = [...Map.groupBy(roads, (road) => (inTown ? road.svm_id : road.ulb_id)).values()].map(
    (group) => {
      const [{ ulb_id, ulb_nm, svm_id, svm_nm }] = group;
      return { ulb_id, ulb_nm, ...(inTown && { svm_id, svm_nm }), ...rowOf(group.filter(of)) };
    },
  );
  const shown = body.show ? rows.filter(sizeOf) : rows;
  return body.sorting ? shown.toSorted((a, b) => sizeOf(b) - sizeOf(a)) : shown;
}

const infrastructure = (call: Call) => {
  const { unit, amountOn } = ASSETS[call.body.rte];
  const keys = unit === 'pieces' ? ['tot_ct', 'm_ct', 'o_ct'] : ['tot_lngth', 'm_lngth', 'o_lngth'];
  const rowOf = (roads: Road[]): InfraListRow =>
    Object.fromEntries(sumByOwner(roads, amountOn).map((figure, i) => [keys[i], figure]));
  return areaRows(call, rowOf, (row) => row.tot_lngth ?? row.tot_ct ?? 0);
};

const potholes = (call: Call) => {
  const rowOf = (roads: Road[]): PotholeDataRow => {
    const all = potholesOn(roads);
    const completed = all.filter(isRepaired).length;
    return { rd_ct: roads.length, pthle_ct: all.length, completed, pending: all.length - completed };
  };
  const card = potholeCard(roadsVisibleTo(call.me, call.body.ulb_id ?? ''));
  return [[card], areaRows(call, rowOf, (row) => Number(row.pthle_ct)), TOWNS];
};

const byType = (roads: Road[]) =>
  ROAD_TYPES.flatMap(({ rd_typ_id, rd_typ_nm }) => {
    const group = roads.filter((road) => road.rd_typ_id === rd_typ_id);
    return group.length ? [{ rd_typ_nm, roads: group }] : [];
  });

const roads = (call: Call) => {
  const { road, ulb_id } = call.body;
  const of = { Municipal: isMunicipal, 'Other Department': isNotMunicipal }[road as string] ?? (() => true);
  const rowOf = (group: Road[]): RoadDataGroup => ({
    details: byType(group).map(({ rd_typ_nm, roads }): RoadTypeRow => ({
      rd_typ_nm,
      rd_ct: roads.length,
      rd_lnth: kilometres(roads),
      pthle_ct: potholesOn(roads).length,
    })),
  });
  const lengths = byType(roadsVisibleTo(call.me, ulb_id ?? '').filter(of)).map(({ rd_typ_nm, roads }) => ({
    rd_typ_nm,
    total: kilometres(roads),
  }));
  const works = ({ details }: RoadDataGroup) =>
    (details ?? []).reduce((all, { pthle_ct }) => all + Number(pthle_ct), 0);
  return { results: [lengths, [], TOWNS], groupres: areaRows(call, rowOf, works, of) };
};

export default (api: Api) =>
  api
    .post('wrkMnt/dashboard/counts', roadProgramme)
    .post('wrkMnt/counts/dashboard', amenities)
    .post('wrkMnt/app/infra/list', infrastructure)
    .post('admin/ulbLst', () => TOWNS)
    .post('wrkMnt/roads/data', potholes)
    .post('wrkMnt/roads/details', roads);
