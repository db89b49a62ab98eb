import { route } from '@app/providers/api-service/route';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { isFlagSet } from '@app/providers/compare';
import { historyListOf, countReopenings } from './history';
import type { TicketHistoryGroup, TicketState } from './tickets.records';

/**
 * Id of the status "Closed". Some open tickets have it, too: users can comment on them and escalate them, but
 * not close them. To find out whether a ticket is closed, call `isClosed()`.
 */
export const CLOSED_STATUS_ID = 3;

export const isClosed = ({ clse_in }: TicketState) => isFlagSet(clse_in);
export const ALREADY_CLOSED_MESSAGE = 'This ticket is already closed. Nothing was sent this time.';

export interface TicketWithHistory {
  ticket: TicketState;
  /** undefined until the history is loaded */
  history?: readonly TicketHistoryGroup[];
}

/** Returns the values that a colleague may have changed. */
export const sharedValuesOf = ({ ticket, history }: TicketWithHistory) => ({
  closed: isClosed(ticket),
  escalated: ticket.prsnt_escln_user ?? '',
  reopened: countReopenings(history ?? []),
});

/** Lets `Records` notice what a colleague has changed in a ticket. `seenTicket` returns the ticket on the screen. */
export function createSharedTicket(
  id: () => number | string,
  seenTicket: () => TicketWithHistory | undefined,
): SharedRecord<TicketWithHistory> {
  return {
    seenVersion: () => (seenTicket()?.history ? seenTicket() : undefined),
    reread: async (reader) => {
      const known = [...(seenTicket()?.history ?? [])];
      const pendingHistory = reader.list<TicketHistoryGroup>(historyListOf(id()).rte, { fallback: known });
      const rte = route`support/ticket/details/${id()}`;
      const ticket = await reader.row<TicketState>(rte, () => true, { fallback: seenTicket()?.ticket });
      const history = await pendingHistory;
      return ticket && history && { ticket, history };
    },
    whyReadOnly: ({ ticket }) => (isClosed(ticket) ? ALREADY_CLOSED_MESSAGE : undefined),
    values: sharedValuesOf,
    // These count as one value: if a colleague escalates the ticket, the user is asked before closing it.
    valueGroups: [['closed', 'escalated', 'reopened', 'remarks', 'reason', 'photos', 'level']],
    describe: (keys, { closed, escalated, remarks }) =>
      [
        keys.includes('escalated') &&
          (escalated ? `It was escalated to ${escalated as string}.` : 'It is not escalated any more.'),
        keys.includes('reopened') &&
          (closed ? 'It was re-opened and closed again.' : 'It was closed and re-opened.'),
        keys.includes('remarks') && `Remarks: ${(remarks as string) || '–'}`,
      ]
        .filter(Boolean)
        .join(' '),
  };
}
