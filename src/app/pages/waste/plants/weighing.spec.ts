import { type DaySoFar, weighing } from './weighing';

const [WET, DRY] = [2, 1];
const types = [WET, DRY].map((wste_typ_id) => ({ wste_typ_id, wste_typ_nm: `${wste_typ_id}` }));
const ulbs = [{ ulb_id: 5, ulb_nm: 'Nandipura' }];
const plant = { plnt_id: 7, plnt_ctgry_id: 1, plnt_type_id: 1, wste_typ_id: WET };
const along = { at: {}, owner: {} };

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
    const entered = { ulb_id: 5, wste_typ_id, collected: '4', processed: '' };
    await form.follow!(entered);
    return { entered, rows: Object.fromEntries(form.about!(entered)) };
  };
  expect((await show(WET)).rows['This replaces']).toBe('10 collected, 8 processed');
  const { entered, rows } = await show(DRY);
  expect(rows).toEqual({ 'Previous waste': "3 MT's", Balance: "7 MT's" });

  // yesterday is corrected meanwhile
  stored[DRY] = { previous: 0, entered: {} };
  expect(await form.missing!(entered)).toBeUndefined();
  expect(form.request(entered, along)[1]).toMatchObject({
    wste_typ_id: DRY,
    gnrtd_wt: 4,
    prcsd_wt: null,
    prv_unprcsd_wt: 0,
    unprcsd_wt: 4,
    crnt_gnrtd_wt: null,
  });
});

it('says so when a day is too long ago to be listed, and sends nothing without a beginning', async () => {
  const days: DaySoFar[] = [];
  const form = weighing({ plant, ulbs, date: '2026-12-24', look: async () => days.at(-1) });
  const entered = { ulb_id: 5, collected: 'four', processed: '1' };
  expect(await form.missing!(entered)).toMatch('Nothing was sent');
  days.push({ previous: 3 });
  await form.missing!(entered);
  expect(Object.fromEntries(form.about!(entered))).toMatchObject({
    'This replaces': 'what was entered for this day, if anything',
    Balance: '–',
  });
});
