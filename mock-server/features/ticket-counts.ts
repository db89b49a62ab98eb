/*
 * Turns tickets into the count figures that several screens and cards show, each in its own field
 * names. The handlers build a query from the path, the body and fixed values, pass it with the
 * user to `filterTickets`, and rename what `countByState` returns. Nothing is cached here: each
 * request counts again, and the handlers change no ticket.
 */
import type { AreaTicketCounts } from '@app/pages/grievances/tickets/grievances.records';
import type { OverallCounts } from '@app/pages/start/counts/home.records';
import type {
  ConstructionOptionCounts,
  GrievanceTile,
} from '@app/pages/start/dashboard/work-dashboard.records';
import type { TicketCounts } from '@app/town/tickets/tickets.records';
import { ALL_SECRETARIATS, ENGINEERING_DEPARTMENT, PLANNING_DEPARTMENT, TOWNS } from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import { day } from '../days.ts';
import type { Card, MenuEntry } from '../feature.ts';
import { SOURCES, filterTickets, countByState, createGrievanceFigures } from '../tickets.ts';

export const menu: MenuEntry[] = [
  {
    name: 'Grievances by Secretariat',
    address: '/app/tabs/grievances/Ulbsvms/List',
    group: 'Monitoring',
    visibleTo: ['commissioner'],
  },
];

const ESCALATED_LIST = 'app/tabs/grievances/Escalated';

export const cards: Card[] = [
  {
    department: ENGINEERING_DEPARTMENT,
    group: 'Street Lights',
    name: 'Street Light Grievances',
    visibleTo: ['engineer'],
    address: ESCALATED_LIST,
    key: 'Grievances',
    tckt_ctgry_id: 1205,
    createFigures: createGrievanceFigures,
  },
  {
    department: PLANNING_DEPARTMENT,
    group: 'Constructions',
    name: 'Unauthorised Constructions',
    visibleTo: ['commissioner'],
    address: ESCALATED_LIST,
    key: 'unauth_cnst',
    tckt_ctgry_id: 1203,
    hndlr_in: 1,
    // The category comes from the request body, not from the card's own `tckt_ctgry_id`.
    createFigures({ body: { tckt_ctgry_id }, me }): ConstructionOptionCounts[] {
      const { all, open, closed } = countByState(filterTickets({ public_in: 0, tckt_ctgry_id }, me));
      return [{ total: all, open, closed }];
    },
  },
];

const counts = ({ params: { pub, svm, dept, ctgry }, body, me }: Call): TicketCounts[] => {
  // The path wins over the body, because its values are spread last. A part that the route lacks
  // is undefined and still replaces a body value of the same name.
  const query = { ...body, public_in: pub, svm_id: svm, dept_id: dept, tckt_ctgry_id: ctgry };
  const { all, open, closed, reopened, escalated } = countByState(filterTickets(query, me));
  return [{ inprogress: open, closed, Esclated: escalated, reopned: reopened, total: all }];
};

/** Counts tickets by town, or by secretariat of the requested town. */
const countByArea = ({ body, me }: Call): AreaTicketCounts[] => {
  // Without a valid `ulb_id` no town matches, and the answer lists all towns instead of
  // secretariats.
  const town = TOWNS.find(({ ulb_id }) => ulb_id === Number(body.ulb_id));
  const secretariats = ALL_SECRETARIATS.filter(({ ulb_id }) => ulb_id === town?.ulb_id);
  // The town's fields are copied into each secretariat, so every row names its town too.
  const places = town ? secretariats.map(({ svm_id, svm_nm }) => ({ ...town, svm_id, svm_nm })) : TOWNS;
  return places.map((place) => {
    // `place` comes last in the query, so its ids override those in the body. Otherwise each row
    // could repeat the count of the one area that was asked for.
    const { all, open, closed, late } = countByState(filterTickets({ ...body, public_in: 1, ...place }, me));
    return { ...place, tckt_ct: all, opn_tkt_ct: open, cls_tkt_ct: closed, sla_tkt_ct: late };
  });
};

const countBySource = ({ body, me }: Call): GrievanceTile[] =>
  SOURCES.map((source) => {
    // The same order applies here: the source's own fields replace equal names in the body, which
    // keeps the tiles apart. Sources without tickets drop out at the end.
    const { all, open, closed, late, openLate } = countByState(
      filterTickets({ ...body, public_in: 1, ...source }, me),
    );
    // Late tickets split into open and closed ones: with 5 late and 2 of them open,
    // `cls_sla_tkt_ct` is 3.
    return {
      ...source,
      rcvd: all,
      inprgrs: open,
      clsd: closed,
      sla_tkt_ct: late,
      opn_sla_tkt_ct: openLate,
      cls_sla_tkt_ct: late - openLate,
    };
  }).filter(({ rcvd }) => rcvd);

const createTicketSummary = ({ body, me }: Call) => {
  const { all, open, closed } = countByState(filterTickets({ ...body, public_in: 1 }, me));
  return [{ rcvd: all, inprgrs: open, clsd: closed }];
};

/**
 * The argument is fixed when the route is registered: 1 for the complaints route, 0 for the
 * escalations route.
 */
const overall =
  (public_in: number) =>
  ({ me }: Call): OverallCounts[] => {
    const { open, closed, escalated } = countByState(filterTickets({ public_in }, me));
    // This second count supplies just `dy_opn_ct`, taken from `all`, so tickets closed since then
    // are included. The other three figures have no date limit.
    const today = countByState(filterTickets({ public_in, dtFrom: day() }, me));
    return [{ dy_opn_ct: today.all, tl_opn_ct: open, tl_clsd_ct: closed, tl_escld_ct: escalated }];
  };

export default (api: Api) =>
  api
    .post('admin/app/e-complaints/gettickets', countByArea)
    .get('open/ulbs', () => TOWNS)
    .post('admin/app/e-complaints/ticket/count/:type/:pub', counts)
    .post('admin/app/e-complaints/ticket/count/:type/:pub/:ctgry', counts)
    .get('admin/app/e-complaints/ticket/count/:type/:pub/:ctgry', counts)
    .post('admin/app/e-complaints/ticket/count/:type/:pub/:svm/:dept', counts)
    .post('support/grievances/cardData', countBySource)
    .post('support/grievances/grvncCrd', createTicketSummary)
    .get('admin/app/e-complaints/overall-counts/2', overall(1))
    .get('admin/app/escalations/overall-counts/2', overall(0));
