import type { SentRequest } from '@app/providers/records/sent-request';
import { isApplied } from '@app/providers/records/decide';
import { closingOf } from './ticket-closing';

const sent: SentRequest = {
  rte: '',
  body: {},
  photos: [],
  changedValues: { closed: true, reason: 4, remarks: 'Swept' },
};
const asSent = { tckt_id: 7, clse_in: 1, rsn_id: 4, cmnt_tx: 'Swept' } as const;

it.each([
  ['closed as it was sent', asSent, true],
  ['closed by a colleague for another reason', { ...asSent, rsn_id: 5 }, false],
  ['closed by a colleague with other remarks', { ...asSent, cmnt_tx: 'Not ours' }, false],
  ['still open', { ...asSent, clse_in: 0 } as const, false],
])('a closing without a reply has arrived only if the ticket is: %s', (_, ticket, arrived) => {
  expect(isApplied({ values: closingOf }, { ticket, stored: ticket }, sent)).toBe(arrived);
});
