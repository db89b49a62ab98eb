import type { PotholeOptionSummary } from '@app/pages/start/dashboard/work-dashboard.records';
import { ENGINEERING_DEPARTMENT } from '../accounts.ts';
import type { Card, FiguresCall } from '../feature.ts';
import { ROAD_TYPES, isRepaired, potholesOn, roadsVisibleTo } from '../roads.ts';
import { placesVisibleTo } from '../work.ts';

const DRAINS_CATEGORY = 7;

function createPotholeFigures({ me, params }: FiguresCall): PotholeOptionSummary {
  const roads = roadsVisibleTo(me, undefined, params['svm_id']);
  const resData = ROAD_TYPES.map(({ rd_typ_id, rd_typ_nm }) => {
    const all = potholesOn(roads.filter((road) => road.rd_typ_id === rd_typ_id));
    return { rd_typ_nm, total: all.length, completed: all.filter(isRepaired).length };
  }).filter(({ total }) => total);
  const all = potholesOn(roads);
  return { tot: all.length, cmp: all.filter(isRepaired).length, resData };
}

function createDrainFigures({ me }: FiguresCall): PotholeOptionSummary {
  const places = placesVisibleTo(me).filter(({ fnce_ctgry_id }) => fnce_ctgry_id === DRAINS_CATEGORY);
  const total = places.length;
  const completed = places.filter(({ Status }) => Status === 'Inactive').length;
  return { tot: total, cmp: completed, resData: [{ rd_typ_nm: 'Tar', total, completed }] };
}

const address = '/app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails';

export const cards: Card[] = [
  {
    department: ENGINEERING_DEPARTMENT,
    group: 'Roads',
    name: 'Select Road for Road Survey',
    visibleTo: ['engineer', 'commissioner'],
    address,
    key: 'pthle_dta',
    fnce_ctgry_id: 15,
    createFigures: createPotholeFigures,
  },
  {
    department: ENGINEERING_DEPARTMENT,
    group: 'Street Works',
    name: 'Drain Repairs',
    visibleTo: ['engineer'],
    address,
    key: 'pthle_dta',
    fnce_ctgry_id: DRAINS_CATEGORY,
    createFigures: createDrainFigures,
  },
  {
    department: ENGINEERING_DEPARTMENT,
    group: 'Street Works',
    name: 'Work Tickets',
    address: 'app/tabs/grievances/Escalated',
    key: 'tkt_dta',
    visibleTo: ['engineer'],
  },
  {
    department: ENGINEERING_DEPARTMENT,
    group: 'Street Works',
    name: 'Geo coded locations',
    address: '/app/tabs/tickets/Location-Monitoring',
    key: 'fnce_dta',
    visibleTo: ['engineer'],
  },
];
