import { FreshReader } from '@app/providers/api-service/fresh-reader';
import { hasChangeArrived } from '@app/providers/records/decide';
import type { SentRequest } from '@app/providers/records/sent-request';
import { sharedRecordOf } from '@app/town/record-form/shared-form';
import { UNASSESSED, createCloseRequestForm } from './request-kinds';

const OPEN = { asmnt_chnge_ky: 7, undr_asmnt_sts_nm: 'Pending' };
const TO = { asmnt_id: '105', clse_nte_tx: 'Measured', undr_asmnt_sts_nm: 'Closed' };

it.each([
  ['Closed', undefined],
  ['CLOSED', undefined],
  ['Pending', false],
  ['Resolved', undefined],
  [undefined, undefined],
])(
  "hasChangeArrived() after closing a property request returns $1 when the server's status is $0",
  async (undr_asmnt_sts_nm, isThere) => {
    const shared = sharedRecordOf(
      createCloseRequestForm(UNASSESSED, OPEN) as Parameters<typeof sharedRecordOf>[0],
      () => ({}),
    );
    const rows = [{ ...OPEN, undr_asmnt_sts_nm }];
    const reader = new FreshReader(async () => ({ status: 200, data: rows }) as never);
    const sent = { changedValues: TO, photos: [] } as object as SentRequest;
    expect(hasChangeArrived(shared, (await shared.reread(reader, sent))!, sent)).toBe(isThere);
  },
);
