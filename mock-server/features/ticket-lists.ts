/*
 * Lists tickets grouped by category and searches them by number or phone. Both list routes share
 * one handler, which ignores the type in the path.
 */
import type { Api, Call } from '../api.ts';
import type { MenuEntry } from '../feature.ts';
import { CATEGORIES, SOURCES, filterTickets, tickets } from '../tickets.ts';
import type { StoredTicket } from '../tickets.ts';

export const menu: MenuEntry[] = [{ name: 'Grievances', address: '/app/tabs/grievances', icon: 'ticket' }];

/** Returns 1 for open tickets that are late: lists show them first. */
const urgencyOf = ({ clse_in, sla_brcd_in }: StoredTicket) => (!clse_in && sla_brcd_in ? 1 : 0);

const groupByCategory = ({ body, me }: Call) => {
  // Sorting is stable, so within late and other tickets the order from `filterTickets` remains.
  const rows = filterTickets(body, me).sort((a, b) => urgencyOf(b) - urgencyOf(a));
  // The set keeps first appearances: known categories come first in their fixed order, then names
  // found just on tickets. Categories without tickets are dropped below.
  const names = new Set([...CATEGORIES, ...rows].map(({ tckt_ctgry_nm }) => tckt_ctgry_nm));
  return [...names]
    .map((name) => ({
      tckt_ctgry_nm: name,
      details: rows.filter((it) => it.tckt_ctgry_nm === name).map(({ history, ...row }) => row),
    }))
    .filter(({ details }) => details.length);
};

/**
 * Search needs a ticket number or a phone number; an empty body finds nothing.
 */
export default (api: Api) =>
  api
    .post('admin/app/e-complaints/gettickets/:type', groupByCategory)
    .post('admin/app/e-complaints/ticket', groupByCategory)
    .get('open/grievances/ticket/categories/sub-categories/:pub', ({ params }) =>
      CATEGORIES.filter(({ public_in }) => public_in === Number(params['pub'])),
    )
    .get('open/grievances/ticket/source', () => SOURCES)
    .post('support/grievances/search', ({ body }) =>
      tickets.filter(
        ({ tckt_id, ctzn_ph }) =>
          (body.tckt_id && tckt_id === Number(body.tckt_id)) || (body.ctzn_ph && ctzn_ph === body.ctzn_ph),
      ),
    );
