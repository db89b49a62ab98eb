import { isRole } from '@app/providers/roles';
import { sameId } from '@app/providers/same';
import { User } from '@app/providers/api-service/session.records';
import { CLOSED } from '@app/town/tickets/shared-ticket';
import { TicketDetails } from '../grievances.records';

/** Where a ticket came from decides who ends it. */
export const SOURCE = { app: 1000004, statePortal: 13, healthWorkers: 16, serviceLevel: 17 };

/** What this user may do with the ticket beside commenting on it. The server checks it again. */
export function nextStep(
  ticket: TicketDetails | undefined,
  user: User | undefined,
): 'close' | 'reopen' | undefined {
  if (sameId(ticket?.clse_in, 1)) return mayReopen(ticket!) ? 'reopen' : undefined;
  if (sameId(ticket?.clse_in, 0) && isInvolved(ticket!, user) && mayClose(ticket!)) return 'close';
  return undefined;
}

function mayReopen(ticket: TicketDetails) {
  return (
    !sameId(ticket.tkt_srce_id, SOURCE.statePortal) && !sameId(ticket.tckt_srce_id, SOURCE.healthWorkers)
  );
}

function mayClose({ tckt_stts_id, tckt_srce_id, anm_sts, qelm_sts }: TicketDetails) {
  if (sameId(tckt_stts_id, CLOSED)) return false;
  if (sameId(tckt_srce_id, SOURCE.healthWorkers))
    return (sameId(anm_sts, 0) || sameId(anm_sts, 2)) && sameId(qelm_sts, 0);
  return sameId(tckt_srce_id, SOURCE.app) || sameId(tckt_srce_id, SOURCE.serviceLevel);
}

/** Whether the ticket waits for this user: as its assignee, at its position, or as the commissioner. */
export function isInvolved(ticket: TicketDetails | undefined, user: User | undefined) {
  return (
    isRole('townCommissioner', user?.roles) ||
    isSomeone(ticket?.support_user_id, user?.usr_id) ||
    isSomeone(ticket?.crnt_escln_pstn_id, user?.pstn_id) ||
    isSomeone(ticket?.pstn_id, user?.pstn_id)
  );
}

/** Whether two ids name the same person or position; 0 is nobody. */
function isSomeone(a: number | undefined, b: number | undefined) {
  return Number(a) > 0 && sameId(a, b);
}
