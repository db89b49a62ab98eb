import { route } from '@app/providers/api-service/route';
import type { Shared, Under } from '@app/providers/records/shared';
import { isSet } from '@app/providers/same';
import { inHistory, reopenings } from './history';
import type { TicketHistoryGroup, TicketState } from './tickets.records';

/** The status of a closed ticket. An open one may have it, too: that can't be closed, but takes everything else. */
export const CLOSED = 3;

export const isClosed = ({ clse_in }: TicketState) => isSet(clse_in);
export const ALREADY_CLOSED = 'This ticket is already closed. Nothing was sent this time.';

/** A ticket with its history. */
export interface TicketNow {
  ticket: TicketState;
  /** undefined until the user has seen all of it */
  history?: readonly TicketHistoryGroup[];
}

/** What whoever closes, escalates or re-opens a ticket should know of it. */
export const stateOf = ({ ticket, history }: TicketNow) => ({
  closed: isClosed(ticket),
  escalated: ticket.prsnt_escln_user ?? '',
  reopened: reopenings(history ?? []),
});

export interface SharedTicket extends Shared<TicketNow> {
  /** What a comment is added to: the ticket alone, whatever was done about it. */
  open: Under<TicketState>;
}

/** An open ticket, for whatever is done to it. `seen`: as the user knows it. */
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
      const its = look.list<TicketHistoryGroup>(inHistory(id()).rte, { or: known });
      const ticket = await open.read(look);
      const history = await its;
      return ticket && history && { ticket, history };
    },
    whyNot: ({ ticket }) => open.whyNot!(ticket),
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
  };
}
