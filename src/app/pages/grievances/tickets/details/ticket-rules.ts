import { isRole } from '@app/providers/roles';
import { sameId } from '@app/providers/compare';
import { User } from '@app/providers/api-service/session.records';
import { CLOSED_STATUS_ID } from '@app/town/tickets/shared-ticket';
import { TicketDetails } from '../grievances.records';

/** Ids of ticket sources. They decide whether this app can close or reopen a ticket. */
export const SOURCE_IDS = { app: 1000004, statePortal: 13, healthWorkers: 16, serviceLevel: 17 };

/** Returns what the user can do with the ticket besides commenting. */
export function findNextStep(
  ticket: TicketDetails | undefined,
  user: User | undefined,
): 'close' | 'reopen' | undefined {
  if (sameId(ticket?.clse_in, 1)) return canBeReopened(ticket!) ? 'reopen' : undefined;
  if (sameId(ticket?.clse_in, 0) && isResponsible(ticket!, user) && canBeClosed(ticket!)) return 'close';
  return undefined;
}

function canBeReopened(ticket: TicketDetails) {
  return (
    !sameId(ticket.tkt_srce_id, SOURCE_IDS.statePortal) &&
    !sameId(ticket.tckt_srce_id, SOURCE_IDS.healthWorkers)
  );
}

function canBeClosed({ tckt_stts_id, tckt_srce_id, anm_sts, qelm_sts }: TicketDetails) {
  if (sameId(tckt_stts_id, CLOSED_STATUS_ID)) return false;
  if (sameId(tckt_srce_id, SOURCE_IDS.healthWorkers))
    return (sameId(anm_sts, 0) || sameId(anm_sts, 2)) && sameId(qelm_sts, 0);
  return sameId(tckt_srce_id, SOURCE_IDS.app) || sameId(tckt_srce_id, SOURCE_IDS.serviceLevel);
}

/** Whether the user is responsible for the ticket. */
export function isResponsible(ticket: TicketDetails | undefined, user: User | undefined) {
  return (
    isRole('townCommissioner', user?.roles) ||
    isSamePerson(ticket?.support_user_id, user?.usr_id) ||
    isSamePerson(ticket?.crnt_escln_pstn_id, user?.pstn_id) ||
    isSamePerson(ticket?.pstn_id, user?.pstn_id)
  );
}

/** The id 0 stands for nobody. */
function isSamePerson(a: number | undefined, b: number | undefined) {
  return Number(a) > 0 && sameId(a, b);
}
