import { TestBed } from '@angular/core/testing';
import { requestOf } from '@testing/server';
import { DUVKApiService } from './duvkapi.service';
import { Session } from './session';

const month = { dt: '12', gte_id: 7, gte_hse_nu: '4-12' };
it.each<[string, (api: DUVKApiService) => unknown, rte: string, body: object]>([
  [
    'one day of the micro-pocket',
    (api) => api.getMpDashboardData({ date: '2026-12-24' }),
    'mpDashboard/scan/streetWiseGatesScans',
    { from_dt: '2026-12-24', to_dt: '2026-12-24', mp_id: 30000 },
  ],
  [
    'one gate and its month only',
    (api) => api.getMpMonthlyScan(month),
    'mcrpktGtsMnthlyScndNtscndDtls',
    { dt: '12', gte_id: 7 },
  ],
])('the collection system is sent %s, without an envelope', (_, send, rte, body) => {
  TestBed.inject(Session).store('x-access-token', 'old');
  send(TestBed.inject(DUVKApiService));
  const request = requestOf(rte, 'POST');
  // their server knows no session
  expect([request.headers['x-access-token'], request.body]).toEqual([undefined, body]);
});
