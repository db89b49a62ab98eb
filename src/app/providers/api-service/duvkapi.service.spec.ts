import { TestBed } from '@angular/core/testing';
import { requestOf } from '@testing/server';
import { DUVKApiService } from './duvkapi.service';
import { Session } from './session';

const month = { dt: '12', gte_id: 7, gte_hse_nu: '4-12' };
const TOWN = 'old';
/** The server of the scans knows no session. */
const SCANS = undefined;

it.each<[string, (api: DUVKApiService) => unknown, token: string | undefined, rte: string, body?: object]>([
  ['the type before the tag', (api) => api.getTagInfo('T1', 2), TOWN, 'ops/tagGateInfo/2/T1'],
  ['what it is given', (api) => api.updateTag({ a: 1 }), TOWN, 'ops/updateTag', { a: 1 }],
  [
    'one day of the micro-pocket',
    (api) => api.getMpDashboardData({ date: '2026-12-24' }),
    SCANS,
    'mpDashboard/scan/streetWiseGatesScans',
    { from_dt: '2026-12-24', to_dt: '2026-12-24', mp_id: 30000 },
  ],
  [
    'one gate and its month only',
    (api) => api.getMpMonthlyScan(month),
    SCANS,
    'mcrpktGtsMnthlyScndNtscndDtls',
    { dt: '12', gte_id: 7 },
  ],
])('the collection system is sent %s, without an envelope', (_, send, token, rte, body) => {
  TestBed.inject(Session).store('x-access-token', TOWN);
  send(TestBed.inject(DUVKApiService));
  const request = requestOf(rte, body ? 'POST' : 'GET');
  expect([request.headers['x-access-token'], request.body]).toEqual([token, body]);
});
