import { User } from '@app/providers/api-service/session.records';
import { TicketDetails } from '../grievances.records';
import { findNextStep } from './ticket-rules';

const assignee: User = { usr_id: 11, pstn_id: 8001, roles: { rle_id: 31 } };
const stranger: User = { usr_id: 12, pstn_id: 8002, roles: { rle_id: 31 } };
const commissioner: User = { usr_id: 13, pstn_id: 8113, roles: { rle_id: 23 } };

const from = (source: number, more: Partial<TicketDetails> = {}): TicketDetails => ({
  tckt_id: 1,
  clse_in: 0,
  tckt_stts_id: 1,
  support_user_id: 11,
  tkt_srce_id: source,
  tckt_srce_id: source,
  ...more,
});
const closed = { clse_in: 1, tckt_stts_id: 3 };
const APP = 1000004;

const CASES: [what: string, ticket: TicketDetails | undefined, user: User | undefined, step?: string][] = [
  ['a ticket that is not loaded', undefined, commissioner],
  ['the assignee of a ticket from this app', from(APP), assignee, 'close'],
  ['a commissioner and a ticket from this app', from(APP), commissioner, 'close'],
  ['another user and a ticket from this app', from(APP), stranger],
  ["a ticket that is assigned to the user's position", from(APP, { pstn_id: 8002 }), stranger, 'close'],
  [
    "a ticket that is escalated to the user's position",
    from(APP, { crnt_escln_pstn_id: 8002 }),
    stranger,
    'close',
  ],
  ['ids that are sent as texts', { ...from(APP), pstn_id: '8002', clse_in: '0' } as never, stranger, 'close'],
  ['a ticket and a user without ids', from(APP, { support_user_id: undefined }), {} as User],
  ['a ticket and a user with the position 0', from(APP, { pstn_id: 0 }), { ...stranger, pstn_id: 0 }],
  ['an open ticket with the status "Closed"', from(APP, { tckt_stts_id: 3 }), commissioner],
  ['a ticket with a service level', from(17), assignee, 'close'],
  ['a ticket from the form for building works', from(15), commissioner],
  ['a ticket from the state portal', from(13), commissioner],
  ['a health ticket that everybody has finished', from(16, { anm_sts: 2, qelm_sts: 0 }), assignee, 'close'],
  [
    'a health ticket that the health workers still work on',
    from(16, { anm_sts: 1, qelm_sts: 0 }),
    commissioner,
  ],
  ['a health ticket that the department still works on', from(16, { anm_sts: 0, qelm_sts: 1 }), commissioner],
  ['a health ticket with an unknown state', from(16), commissioner],
  ['a closed ticket from this app', from(APP, closed), stranger, 'reopen'],
  ['a closed ticket from the form for building works', from(15, closed), stranger, 'reopen'],
  ['a closed ticket from the state portal', from(13, closed), commissioner],
  ['a closed health ticket', from(16, closed), commissioner],
];

describe('findNextStep()', () => {
  for (const [what, ticket, user, step] of CASES) {
    it(`returns ${step ? `"${step}"` : 'undefined'} for ${what}`, () =>
      expect(findNextStep(ticket, user)).toBe(step));
  }
});
