import { Seen } from '@app/providers/forms/seen';
import type { OpenForm } from '@app/town/record-form/record-form';
import type { Values } from '@app/ui/fields/fields';
import { type DaySoFar, weighing } from './weighing';

const [WET, DRY] = [2, 1];
const types = [WET, DRY].map((wste_typ_id) => ({ wste_typ_id, wste_typ_nm: `${wste_typ_id}` }));
const ulbs = [{ ulb_id: 5, ulb_nm: 'Nandipura' }];
const plant = { plnt_id: 7, plnt_ctgry_id: 1, plnt_type_id: 1, wste_typ_id: WET };
const along = { at: {}, owner: {} };

/** What stands among the fields and below them. */
const rowsOf = ({ among, result }: OpenForm, entered: Values) =>
  Object.fromEntries([...among!.rows(entered), ...result!(entered)]);

it('replaces only the same kind of waste, after what was left the evening before', async () => {
  const stored: Record<number, DaySoFar> = {
    [WET]: { previous: 3, entered: { gnrtd_wt: 10, prcsnd_wt: 8 } },
    [DRY]: { previous: 3, entered: {} },
  };
  const listed = { frmtd_dt: '24-12-2026', day_nm: 'Thursday', procsd_in: 1, gnrtd_wt: 10, prcsnd_wt: 8 };
  const form = weighing({
    plant,
    ulbs,
    date: '2026-12-24',
    types,
    listed,
    look: async (_, kind) => stored[kind as number],
  });
  expect(form.record).toEqual({ ulb_id: 5 });

  const show = async (wste_typ_id: number) => {
    const entered = { ulb_id: 5, wste_typ_id, collected: '4' };
    await form.follow!(entered);
    return { entered, rows: rowsOf(form, entered) };
  };
  expect((await show(WET)).rows['This replaces']).toBe('10 collected, 8 processed');
  const { entered, rows } = await show(DRY);
  expect(rows).toEqual({
    date: '24-12-2026',
    'This replaces': 'nothing',
    'Previous Unprocessed waste (in MTs )': 3,
    'Unprocessed waste (in MTs )': 7,
  });

  // yesterday is corrected meanwhile
  stored[DRY] = { previous: 0, entered: {} };
  expect(await form.refused!(entered)).toBeUndefined();
  expect(form.request(entered, along)[1]).toMatchObject({
    wste_typ_id: DRY,
    gnrtd_wt: 4,
    prcsd_wt: undefined,
    prv_unprcsd_wt: 0,
    unprcsd_wt: 4,
    crnt_gnrtd_wt: null,
  });
});

it('tells what a colleague has entered since the weights were typed, also when these come back later', async () => {
  const entered = { ulb_id: 5, collected: '4', processed: '1' };
  let entering: DaySoFar['entered'] = { gnrtd_wt: 10, prcsnd_wt: 8 };
  const open = async (kept?: unknown) => {
    const look = async () => ({ previous: 3, entered: entering });
    const form = weighing({ plant, ulbs, date: '2026-12-24', look });
    await form.follow!(entered);
    const { name, stored } = form.replaces!(entered);
    const seen = new Seen(
      () => ({ [name]: stored }),
      () => [name],
    );
    seen.restore(kept);
    return { seen, send: () => form.refused!(entered, undefined, seen) };
  };
  const kept = (await open()).seen.held();
  entering = { gnrtd_wt: 12, prcsnd_wt: 8 };
  const { send } = await open(kept);
  expect(await send()).toMatch('Entered meanwhile: 12 collected, 8 processed.');
  expect(await send()).toBeUndefined();
});

it('leaves a weight that nobody typed as it is by now, and checks what will be sent', async () => {
  const days: (DaySoFar | undefined)[] = [{ previous: 3, entered: { gnrtd_wt: 10, prcsnd_wt: 8 } }];
  const form = weighing({ plant, ulbs, date: '2026-12-24', look: async () => days.at(-1) });
  const correct = async (typed: object) => {
    const entered = { ulb_id: 5, collected: '', processed: '', ...typed };
    const why = await form.refused!(entered);
    return why ?? form.request(entered, along)[1];
  };
  await form.follow!({ ulb_id: 5 });
  expect(await correct({ collected: '4' })).toMatch('Not more can be processed');
  expect(await correct({ processed: '6' })).toMatchObject({ gnrtd_wt: 10, prcsd_wt: 6, unprcsd_wt: '7.00' });
  days.push(undefined);
  expect(await correct({ processed: '6' })).toMatch('could not be loaded');
});

it.each<[string, DaySoFar | undefined, number, unknown]>([
  ['is there', { previous: 3, entered: { gnrtd_wt: 10, prcsnd_wt: 8 } }, 8, { data: undefined }],
  [
    'has fewer decimals',
    { previous: 3, entered: { gnrtd_wt: 10, prcsnd_wt: 8.13 } },
    8.125,
    { data: undefined },
  ],
  ['is not there', { previous: 3, entered: { gnrtd_wt: 10, prcsnd_wt: 7 } }, 8, false],
  ["can't be told from nothing", { previous: 3, entered: {} }, 0, undefined],
  ['is too long ago to be listed', { previous: 3 }, 8, undefined],
  ["can't be read", undefined, 8, undefined],
])('looks for a day that %s', async (_, day, prcsd_wt, found) => {
  const { look } = weighing({ plant, ulbs, date: '2026-12-24', look: async () => day });
  const sent = { rte: '', body: { ulb_id: 5, gnrtd_wt: prcsd_wt && 10, prcsd_wt }, photos: [] };
  expect(await look!(undefined as never).find(sent)).toEqual(found);
});

it('says so when a day is too long ago to be listed, and sends nothing without a beginning', async () => {
  const days: DaySoFar[] = [];
  const form = weighing({ plant, ulbs, date: '2026-12-24', look: async () => days.at(-1) });
  const entered = { ulb_id: 5, collected: 'four', processed: '1' };
  expect(await form.refused!(entered)).toMatch('could not be loaded');
  days.push({ previous: 3 });
  await form.refused!(entered);
  expect(rowsOf(form, entered)).toMatchObject({
    'This replaces': 'what was entered for this day, if anything',
    Balance: '–',
  });
});
