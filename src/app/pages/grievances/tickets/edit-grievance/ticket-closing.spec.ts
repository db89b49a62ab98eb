import type { Sent } from '@app/providers/forms/sent';
import { stands } from '@app/providers/forms/shared';
import { stateOf } from './ticket-closing';

const sent: Sent = { rte: '', body: {}, photos: [], to: { closed: true, reason: 4, remarks: 'Swept' } };
const asSent = { tckt_id: 7, tckt_stts_id: 3, rsn_id: 4, cmnt_tx: 'Swept' };

it.each([
  ['closed as it was sent', asSent, true],
  ['closed by a colleague for another reason', { ...asSent, rsn_id: 5 }, false],
  ['closed by a colleague with other remarks', { ...asSent, cmnt_tx: 'Not ours' }, false],
  ['still open', { ...asSent, tckt_stts_id: 2 }, false],
])('a closing without a reply has arrived only if the ticket is: %s', (_, ticket, arrived) => {
  expect(stands({ values: stateOf }, { ticket }, sent)).toBe(arrived);
});
