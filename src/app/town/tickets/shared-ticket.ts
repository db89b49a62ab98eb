import { route } from '@app/providers/api-service/route';
import type { Shared, Under } from '@app/providers/records/shared';
import { isSet } from '@app/providers/same';
import { inHistory, reopenings } from './history';
import type { TicketHistoryGroup, TicketState } from './tickets.records';

/** The status of a closed ticket. Some open tickets have it, too: everything but closing is possible for them. */
export const CLOSED = 3;

export const isClosed = ({ clse_in }: TicketState) => isSet(clse_in);
export const ALREADY_CLOSED = 'This ticket is already closed. Nothing was sent this time.';

/** A ticket with its history. */
export interface TicketNow {
  ticket: TicketState;
  /** undefined until it is loaded */
  history?: readonly TicketHistoryGroup[];
}

/** The state that matters to a user who closes, escalates or re-opens the ticket. */
export const stateOf = ({ ticket, history }: TicketNow) => ({
  closed: isClosed(ticket),
  escalated: ticket.prsnt_escln_user ?? '',
  reopened: reopenings(history ?? []),
});

/** A ticket that colleagues also work on, as `Records` needs it. */
export interface SharedTicket extends Shared<TicketNow> {
  /** The ticket without its history. For comments, which can be added unless the ticket is closed. */
  open: Under<TicketState>;
}

/** Describes an open ticket to `Records`, for any change. `seen` returns the ticket as the user sees it. */
export function sharedTicket(id: () => number | string, seen: () => TicketNow | undefined): SharedTicket {
  const open: Under<TicketState> = {
    seen: () => seen()?.ticket,
    read: (look) => look.row(route`support/ticket/details/${id()}`, () => true, { or: seen()?.ticket }),
    whyNot: (ticket) => (isClosed(ticket) ? ALREADY_CLOSED : undefined),
  };
  return {
    open,
    seen: () => (seen()?.history ? seen() : undefined),
    read: async (look) => {
      const known = [...(seen()?.history ?? [])];
      const pendingHistory = look.list<TicketHistoryGroup>(inHistory(id()).rte, { or: known });
      const ticket = await open.read(look);
      const history = await pendingHistory;
      return ticket && history && { ticket, history };
    },
    whyNot: ({ ticket }) => open.whyNot!(ticket),
    values: stateOf,
    // These values are one unit: if a colleague has changed one of them, the user is asked about all.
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
  };
}
