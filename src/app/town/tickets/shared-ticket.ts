import type { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import type { Shared } from '@app/providers/forms/shared';
import { isSet, sameId } from '@app/providers/same';
import { inHistory, reopenings } from './history';
import type { TicketHistoryGroup, TicketState } from './tickets.records';

/** The status of a closed ticket. */
export const CLOSED = 3;

/** A ticket with its history. */
export interface TicketNow {
  ticket: TicketState;
  /** undefined if the user hasn't seen it */
  history?: readonly TicketHistoryGroup[];
}

export const isClosed = ({ ticket: { clse_in, tckt_stts_id } }: TicketNow) =>
  isSet(clse_in) || sameId(tckt_stts_id, CLOSED);

/** What whoever closes, escalates or re-opens a ticket should know of it. */
export const stateOf = (now: TicketNow) => ({
  closed: isClosed(now),
  escalated: now.ticket.tckt_sts_nm === 'Escalated' ? now.ticket.prsnt_escln_user : '',
  reopened: reopenings(now.history ?? []),
});

/** An open ticket, for whatever is done to it. `seen`: as the user knows it. */
export const sharedTicket = (
  ask: Ask,
  id: () => number | string,
  seen: () => TicketNow | undefined,
): Shared<TicketNow> => ({
  seen,
  read: async () => {
    const history = ask.list<TicketHistoryGroup>(inHistory(id()).rte, { quiet: true });
    const tickets = await ask.list<TicketState>(route`support/ticket/details/${id()}`, { quiet: true });
    const [ticket, its] = [tickets?.at(0), await history];
    return tickets && its && (ticket ? { ticket, history: its } : null);
  },
  whyNot: (now) => (isClosed(now) ? 'This ticket was closed meanwhile.' : undefined),
  values: stateOf,
  // All at once: who changes how a ticket is answers for that.
  together: [['closed', 'escalated', 'reopened', 'remarks', 'reason', 'photos', 'level']],
  words: (keys, { closed, escalated, remarks }) =>
    [
      keys.includes('escalated') &&
        (escalated ? `It was escalated to ${escalated as string}.` : 'It is not escalated any more.'),
      keys.includes('reopened') &&
        (closed ? 'It was re-opened and closed again.' : 'It was closed and re-opened.'),
      keys.includes('remarks') && `Remarks: ${(remarks as string) || '–'}`,
    ]
      .filter(Boolean)
      .join(' '),
});
