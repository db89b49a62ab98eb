import type { Sent } from '@app/providers/forms/sent';
import { isClosedSo } from './ticket-closing';

const sent: Sent = { rte: '', body: { selectedReason: '4', cmnt_tx: 'Swept' }, photos: [] };
const asSent = { tckt_id: 7, tckt_stts_id: 3, rsn_id: 4, cmnt_tx: 'Swept' };

it.each([
  ['closed as it was sent', [asSent], true],
  ['closed by a colleague for another reason', [{ ...asSent, rsn_id: 5 }], false],
  ['closed by a colleague with other remarks', [{ ...asSent, cmnt_tx: 'Not ours' }], false],
  ['still open', [{ ...asSent, tckt_stts_id: 2 }], false],
  ['not found', [], false],
])('a closing without a reply has arrived only if the ticket is: %s', (_, now, arrived) => {
  expect(isClosedSo(now, sent)).toBe(arrived);
});
