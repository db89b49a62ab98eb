import { TestBed } from '@angular/core/testing';
import { Session } from '@app/providers/api-service/session';
import { requestOf } from '@testing/server';
import { DUVKApiService } from './duvkapi.service';

it("getMpMonthlyScan() sends only the gate's id and the month", () => {
  TestBed.inject(Session).store('x-access-token', 'old');
  const gate = { dt: '12', gte_id: 7, gte_hse_nu: '4-12' };
  TestBed.inject(DUVKApiService).getMpMonthlyScan(gate);
  const { headers, body } = requestOf('mcrpktGtsMnthlyScndNtscndDtls', 'POST');
  expect([headers['x-access-token'], body]).toEqual([undefined, { dt: '12', gte_id: 7 }]);
});
