import { User } from '@app/providers/api-service/session.records';
import { TicketDetails } from '../grievances.records';
import { nextStep } from './ticket-rules';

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
  ['no ticket', undefined, commissioner],
  ['raised in the app, assignee', from(APP), assignee, 'close'],
  ['raised in the app, commissioner', from(APP), commissioner, 'close'],
  ['raised in the app, somebody else', from(APP), stranger],
  ["at the user's position", from(APP, { pstn_id: 8002 }), stranger, 'close'],
  ["escalated to the user's position", from(APP, { crnt_escln_pstn_id: 8002 }), stranger, 'close'],
  ['ids as texts', { ...from(APP), pstn_id: '8002', clse_in: '0' } as never, stranger, 'close'],
  ['no ids on either side', from(APP, { support_user_id: undefined }), {} as User],
  ['ids of 0 on both sides', from(APP, { pstn_id: 0 }), { ...stranger, pstn_id: 0 }],
  ['status says closed already', from(APP, { tckt_stts_id: 3 }), commissioner],
  ['service level', from(17), assignee, 'close'],
  ['construction form', from(15), commissioner],
  ['state portal', from(13), commissioner],
  ['health workers, both sides done', from(16, { anm_sts: 2, qelm_sts: 0 }), assignee, 'close'],
  ['health workers at it', from(16, { anm_sts: 1, qelm_sts: 0 }), commissioner],
  ['department at it', from(16, { anm_sts: 0, qelm_sts: 1 }), commissioner],
  ['health workers, status unknown', from(16), commissioner],
  ['closed', from(APP, closed), stranger, 'reopen'],
  ['closed, construction form', from(15, closed), stranger, 'reopen'],
  ['closed, state portal', from(13, closed), commissioner],
  ['closed, health workers', from(16, closed), commissioner],
];

describe('nextStep', () => {
  for (const [what, ticket, user, step] of CASES) {
    it(`${what}: ${step ?? 'none'}`, () => expect(nextStep(ticket, user)).toBe(step));
  }
});
