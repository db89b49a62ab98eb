import { Look } from '@app/providers/api-service/look';
import { stands } from '@app/providers/records/judge';
import type { Sent } from '@app/providers/records/sent';
import { sharedBy } from '@app/town/record-form/shared-form';
import { UNASSESSED, closing } from './request-kinds';

const OPEN = { asmnt_chnge_ky: 7, undr_asmnt_sts_nm: 'Pending' };
const TO = { asmnt_id: '105', clse_nte_tx: 'Measured', undr_asmnt_sts_nm: 'Closed' };

it.each([
  ['Closed', undefined],
  ['CLOSED', undefined],
  ['Pending', false],
  ['Resolved', undefined],
  [undefined, undefined],
])(
  'a closing without a reply has arrived where the request is %s: %s',
  async (undr_asmnt_sts_nm, isThere) => {
    const shared = sharedBy(closing(UNASSESSED, OPEN) as Parameters<typeof sharedBy>[0], () => ({}));
    const rows = [{ ...OPEN, undr_asmnt_sts_nm }];
    const look = new Look(async () => ({ status: 200, data: rows }) as never);
    const sent = { to: TO, photos: [] } as object as Sent;
    expect(stands(shared, (await shared.read(look, sent))!, sent)).toBe(isThere);
  },
);
