import { TicketBoard } from '@app/town/tickets/ticket-board';

export const createServiceTicketBoard = (query: () => object, failed: string) =>
  new TicketBoard({
    type: 3,
    cards: [1, 10, 8, 4],
    counts: () => ['admin/app/e-complaints/ticket/count/3', {}],
    list: 'admin/app/e-complaints/ticket',
    query: () => ({ CARD: '', ...query() }),
    failed,
    details: '/app/tabs/services/details',
  });
