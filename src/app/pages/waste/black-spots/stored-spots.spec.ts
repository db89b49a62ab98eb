import { TestBed } from '@angular/core/testing';
import { requestOf, until } from '@testing/server';
import { Api } from '@app/providers/api-service/api';
import type { Spot, SpotRow } from './black-spots.records';
import { StoredSpots, detailsRoute } from './stored-spots';

it.each<[string, Partial<SpotRow>, RegExp | undefined, RegExp | undefined]>([
  [
    'only an inspection when the spot waits for approval',
    { hndlr_tx: 'Pndng', blck_spt_dlte_in: 1, dscn_tx: 'Wait for it' },
    undefined,
    /^Wait for it/,
  ],
  [
    'only the deletion when the spot is approved',
    { hndlr_tx: 'Aprvd', blck_spt_dlte_in: 0 },
    /can't be deleted any more/,
    undefined,
  ],
  [
    'the deletion and an inspection when the spot is already inspected',
    { hndlr_tx: 'Aprvd', sbmt_in: 1 },
    /can't be deleted any more/,
    /already inspected today/,
  ],
])('StoredSpots refuses %s', async (_, its, deletes, inspects) => {
  const spots = TestBed.inject(StoredSpots);
  const spot = { blck_spt_id: 7, rd_id: 1, svm_id: 501 } as Spot;
  const reading = spots.recordToDelete(spot).reread(TestBed.inject(Api).createFreshReader());
  const request = await until(() => requestOf('blckspt/blackspot/list', 'POST'));
  expect(request.data).toMatchObject({ svm_id: 501, rd_id: [] });
  request.flush({ status: 200, data: [{ blck_spt_id: 6 }, { blck_spt_id: 7, rd_id: 2, ...its }] });
  const now = (await reading)!;
  const said = [
    spots.recordToDelete(spot).whyReadOnly!(now),
    spots.createInspectionOptions(spot).parent.whyReadOnly!(now),
  ];
  for (const [i, why] of [deletes, inspects].entries()) expect(said[i] ?? '').toMatch(why ?? /^$/);
});

it.each<[string, Record<string, number[]>, found: number | undefined]>([
  ['from the list of all spots', { Total: [7] }, 7],
  ['from the list of rejected spots', { Total: [6], Rejected: [7] }, 7],
  ['as deleted when no list contains it', { Total: [6], Rejected: [] }, undefined],
])('StoredSpots rereads a rejected spot %s', async (_, lists, found) => {
  const spot = { blck_spt_id: 7, svm_id: 501 } as Spot;
  const reading = TestBed.inject(StoredSpots)
    .recordToDelete(spot)
    .reread(TestBed.inject(Api).createFreshReader());
  for (const [slctCard, ids] of Object.entries(lists)) {
    const request = await until(() => requestOf('blckspt/blackspot/list', 'POST'));
    expect(request.data).toMatchObject({ slctCard });
    request.flush({ status: 200, data: ids.map((blck_spt_id) => ({ blck_spt_id })) });
  }
  expect((await reading)?.blck_spt_id).toBe(found);
});

it('arrivalCheckForNewSpot() ignores an older spot with the same photo', async () => {
  const arrivalCheck = TestBed.inject(StoredSpots).arrivalCheckForNewSpot(501);
  const spots = [7, 8].map((blck_spt_id) => ({ blck_spt_id, lndmrk_tx: 'Well' }));
  const answerWith = async (data: object[]) =>
    (await until(() => requestOf('blckspt/blackspot/list', 'POST'))).flush({ status: 200, data });
  const existingIds = arrivalCheck.existingIds!();
  await answerWith(spots.slice(0, 1));
  const before = await existingIds;
  const find = () =>
    arrivalCheck.run({ rte: '', body: { lnd_mrk: 'Well' }, photos: ['/uploads/7.jpg'], existingIds: before });
  const missing = find();
  await answerWith(spots.slice(0, 1));
  expect(await missing).toBe(false);
  const found = find();
  await answerWith(spots);
  const details = await until(() => requestOf(detailsRoute(8)));
  details.flush({ status: 200, data: [{ url: '/uploads/7.jpg' }] });
  expect(await found).toEqual({ data: undefined });
});
