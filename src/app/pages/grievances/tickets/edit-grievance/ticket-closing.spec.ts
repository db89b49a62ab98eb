import type { SentRequest } from '@app/providers/records/sent-request';
import { hasChangeArrived } from '@app/providers/records/decide';
import { closingValuesOf } from './ticket-closing';

const sent: SentRequest = {
  rte: '',
  body: {},
  photos: [],
  changedValues: { closed: true, reason: 4, remarks: 'Swept' },
};
const asSent = { tckt_id: 7, clse_in: 1, rsn_id: 4, cmnt_tx: 'Swept' } as const;

it.each([
  ['saved when the ticket has the sent reason and remarks', asSent, true],
  ['not saved when the ticket has another reason', { ...asSent, rsn_id: 5 }, false],
  ['not saved when the ticket has other remarks', { ...asSent, cmnt_tx: 'Not ours' }, false],
  ['not saved while the ticket is open', { ...asSent, clse_in: 0 } as const, false],
])('closing a ticket counts as %s', (_, ticket, arrived) => {
  expect(hasChangeArrived({ values: closingValuesOf }, { ticket, storedTicket: ticket }, sent)).toBe(arrived);
});
