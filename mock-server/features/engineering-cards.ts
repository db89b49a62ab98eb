import type { PotholeOptionSummary } from '@app/pages/start/dashboard/work-dashboard.records';
import { ENGINEERING } from '../accounts.ts';
import type { Card, FiguresCall } from '../feature.ts';
import { ROAD_TYPES, isRepaired, potholesOn, roadsOf } from '../roads.ts';
import { placesOf } from '../work.ts';

const DRAINS = 7;

function potholes({ me, params }: FiguresCall): PotholeOptionSummary {
  const roads = roadsOf(me, undefined, params['svm_id']);
  const resData = ROAD_TYPES.map(({ rd_typ_id, rd_typ_nm }) => {
    const all = potholesOn(roads.filter((road) => road.rd_typ_id === rd_typ_id));
    return { rd_typ_nm, total: all.length, completed: all.filter(isRepaired).length };
  }).filter(({ total }) => total);
  const all = potholesOn(roads);
  return { tot: all.length, cmp: all.filter(isRepaired).length, resData };
}

function drains({ me }: FiguresCall): PotholeOptionSummary {
  const places = placesOf(me).filter(({ fnce_ctgry_id }) => fnce_ctgry_id === DRAINS);
  const total = places.length;
  const completed = places.filter(({ Status }) => Status === 'Inactive').length;
  return { tot: total, cmp: completed, resData: [{ rd_typ_nm: 'Tar', total, completed }] };
}

const address = '/app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails';

export const cards: Card[] = [
  {
    department: ENGINEERING,
    group: 'Roads',
    name: 'Select Road for Road Survey',
    for: ['engineer', 'commissioner'],
    address,
    key: 'pthle_dta',
    fnce_ctgry_id: 15,
    figures: potholes,
  },
  {
    department: ENGINEERING,
    group: 'Street Works',
    name: 'Drain Repairs',
    for: ['engineer'],
    address,
    key: 'pthle_dta',
    fnce_ctgry_id: DRAINS,
    figures: drains,
  },
  {
    department: ENGINEERING,
    group: 'Street Works',
    name: 'Work Tickets',
    address: 'app/tabs/grievances/Escalated',
    key: 'tkt_dta',
    for: ['engineer'],
  },
  {
    department: ENGINEERING,
    group: 'Street Works',
    name: 'Geo coded locations',
    address: '/app/tabs/tickets/Location-Monitoring',
    key: 'fnce_dta',
    for: ['engineer'],
  },
];
