import { ComponentFixture, TestBed } from '@angular/core/testing';
import { requestOf, requestsOf, tap, typeInto, until } from '@testing/server';
import {
  type StoredDay,
  type Weights,
  findError,
  restoreDecimals,
  calculateWasteLeftBeforeToday,
  createRequestBody as bodyOf,
  storedWeightsOf,
} from './weighing';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { DRAFT_PREFIX } from '@app/providers/forms/drafts';
import { Loadable } from '@app/providers/loadable';
import type { Values } from '@app/ui/fields/fields';
import type { WasteType } from './plants.records';
import { WeighingComponent } from './weighing.component';

const plant = { plnt_id: 7, plnt_ctgry_id: 1, plnt_type_id: 1, wste_typ_id: 2 };
const dumpsite = { ...plant, plnt_type_id: 11 };
const of = { date: '2026-12-24', plnt_id: 7, ulb_id: 5, wste_typ_id: 2 };
const day = (entered?: StoredDay['enteredWeights'], all = entered): StoredDay => ({
  id: of,
  previousWaste: 3,
  enteredTotals: all,
  enteredWeights: entered,
});
const types = new Loadable<WasteType[]>([]);
const SAME = { ...of, prv_unprcsd_wt: 3 };

it.each<[string, Values, Weights, Omit<Parameters<typeof bodyOf>[3], 'plant'>, object]>([
  [
    "today's weights",
    { collected: '4', processed: '1.5' },
    [null, null],
    {},
    { ...SAME, gnrtd_wt: 4, prcsd_wt: 1.5, unprcsd_wt: '5.50', plnt_type_id: 1 },
  ],
  [
    'the typed weight with the other one as stored',
    { processed: '6', collected: '' },
    [10, 8],
    {},
    { ...SAME, gnrtd_wt: 10, prcsd_wt: 6, unprcsd_wt: '7.00', plnt_type_id: 1 },
  ],
  [
    'only the typed weight when the form asks for the kind of waste',
    { collected: '4' },
    [null, null],
    { wasteTypes: types },
    { ...SAME, gnrtd_wt: 4, prcsd_wt: undefined, unprcsd_wt: 7, crnt_gnrtd_wt: null },
  ],
])('createRequestBody() sends %s', (_, typed, stored, more, body) => {
  expect(bodyOf(day(undefined, { gnrtd_wt: 10, prcsnd_wt: 8 }), typed, stored, { plant, ...more })).toEqual(
    body,
  );
});

// The server may count a dumpsite's whole heap (here 900) as received today.
const heap = { ulb_id: 5, ulb_nm: 'Nandipura', tdy_gnrtd_wt_ct: 900, unprcsd_wt: 900 };

it.each<[string, object, StoredDay['enteredWeights'], typeof plant, unknown]>([
  [
    "the town's figure when nothing is entered today",
    heap,
    { procsd_in: 0, gnrtd_wt: 0, unprcsd_wt: 0 },
    plant,
    900,
  ],
  [
    "the figure without today's weights when only the town's record has them",
    { tdy_gnrtd_wt_ct: '1,010.5', tdy_prcsnd_wt_ct: 8, unprcsd_wt: '1,005.50' },
    undefined,
    plant,
    3,
  ],
  [
    "the whole heap when only a dumpsite's town record has today's weights",
    { tdy_prcsnd_wt_ct: 12, unprcsd_wt: 888 },
    undefined,
    { ...plant, plnt_ctgry_id: 2 },
    900,
  ],
  ['undefined when nothing is known', { unprcsd_wt: null }, {}, plant, undefined],
  [
    'undefined when only the received weight is known',
    { unprcsd_wt: '' },
    { gnrtd_wt: 10 },
    plant,
    undefined,
  ],
  [
    "the figure without today's weights when they are entered",
    heap,
    { procsd_in: 1, gnrtd_wt: 10, prcsnd_wt: 12, unprcsd_wt: 898 },
    plant,
    900,
  ],
  [
    "the town's figure without today's weights when the day has no figure",
    heap,
    { gnrtd_wt: 10, prcsnd_wt: 12 },
    plant,
    902,
  ],
  [
    'the whole heap of a dumpsite when its weights are entered',
    heap,
    { gnrtd_wt: 900, prcsnd_wt: 12, unprcsd_wt: 888 },
    dumpsite,
    900,
  ],
  [
    'a number when the weights contain commas',
    { unprcsd_wt: '1,464.50' },
    { prcsnd_wt: '1,000' as never },
    plant,
    2464.5,
  ],
])('calculateWasteLeftBeforeToday() returns %s', (_, town, entered, its, left) => {
  expect(calculateWasteLeftBeforeToday({ ...heap, ...town }, entered, its)).toBe(left);
});

it.each<[string, StoredDay, Weights, RegExp | undefined, object?]>([
  ['accepts weights that leave no waste', day({}), [10, 13], undefined],
  ['accepts weights in thousandths that leave no waste', day({}), [1.065, 4.065], undefined],
  ['refuses to process more than all waste', day({}), [10, 14], /^You can't process more/],
  [
    "accepts any weight when the form doesn't ask for the kind of waste",
    day({}),
    [10, 14],
    undefined,
    { wasteTypes: undefined },
  ],
  ['refuses a single weight when the stored weights are unknown', day(), [10, null], /^Enter both weights/],
  [
    'refuses to process more than all waste when the previous waste is "1,464.50"',
    { ...day({}), previousWaste: '1,464.50' },
    [1, 1466],
    /^You can't process more/,
  ],
  ['accepts any processed weight when nothing was received', day({}), [0, 12], undefined],
])('findError() %s', (_, its, weights, why, at) => {
  expect(findError(its, weights, { wasteTypes: types, ...at }) ?? '').toMatch(why ?? /^$/);
});

it.each<[string, object, typeof plant, Weights | undefined, Weights]>([
  ['nulls when nothing is entered', {}, plant, undefined, [null, null]],
  ['zeros when there was no waste', { procsd_in: 1, gnrtd_wt: 0 }, plant, undefined, [0, 0]],
  ['0 received when the plant receives no waste', { procsd_in: 0 }, dumpsite, undefined, [0, null]],
  [
    'the sent weights when the server has rounded them',
    { gnrtd_wt: 10, prcsnd_wt: 8.13 },
    plant,
    [10, 8.125],
    [10, 8.125],
  ],
  [
    'the stored weight when it has more decimals than the sent one',
    { gnrtd_wt: 10, prcsnd_wt: 4.01 },
    plant,
    [10, 4],
    [10, 4.01],
  ],
  [
    'the stored weights when the processed one differs',
    { gnrtd_wt: 10, prcsnd_wt: 8 },
    plant,
    [10, 8.125],
    [10, 8],
  ],
  [
    'the stored weights when the received one differs',
    { gnrtd_wt: 10, prcsnd_wt: 8.13 },
    plant,
    [11, 8.125],
    [10, 8.13],
  ],
  [
    'one weight when only one was entered',
    { procsd_in: 1, gnrtd_wt: 10, prcsnd_wt: 0 },
    plant,
    [10, null],
    [10, null],
  ],
  [
    'both weights when a colleague has added the other one',
    { procsd_in: 1, gnrtd_wt: 10, prcsnd_wt: 8 },
    plant,
    [10, null],
    [10, 8],
  ],
  [
    'numbers when the stored weights contain commas',
    { gnrtd_wt: '1,464.50', prcsnd_wt: '7.20' },
    plant,
    undefined,
    [1464.5, 7.2],
  ],
  [
    "a weight unchanged when it isn't a number",
    { gnrtd_wt: '12 MT', prcsnd_wt: 8 },
    plant,
    undefined,
    ['12 MT', 8],
  ],
])('restoreDecimals() returns %s', (_, entered, its, sent, stored) => {
  expect(restoreDecimals(sent, storedWeightsOf(day(entered), its))).toEqual(stored);
});

describe('WeighingComponent', () => {
  let screen: ComponentFixture<WeighingComponent>;
  let stored: Record<number, object>;
  const details = 'admin/app/wasteprocessing/details';
  const text = () => (screen.nativeElement as HTMLElement).textContent;
  const asked = () => document.querySelector('ion-alert')?.message;
  /** Replies to the requests for the chosen town's weights. */
  const read = async () => {
    (await until(() => requestOf(`${details}/2026-12-24`, 'POST'))).flush({
      status: 200,
      data: [{ unprcsd_wt: 3 }],
    });
    for (const it of requestsOf(details, 'POST'))
      it.flush({ status: 200, data: [{ frmtd_dt: '24-12-2026', procsd_in: 1, ...stored[it.data.ulb_id] }] });
  };
  const type = (label: string, weight: string) =>
    until(() => {
      const field = [...screen.nativeElement.querySelectorAll('app-field')].find((it) =>
        it.textContent.includes(label),
      );
      const input = field.querySelector('input');
      typeInto(input, weight);
    });
  const submit = () => screen.nativeElement.querySelector('ion-footer ion-button').click();

  beforeEach(async () => {
    stored = { 5: { gnrtd_wt: 10, prcsnd_wt: 8 }, 6: { gnrtd_wt: 1, prcsnd_wt: 1 } };
    screen = TestBed.createComponent(WeighingComponent);
    screen.componentRef.setInput('plant', plant);
    screen.componentRef.setInput('selectedDate', '2026-12-24');
    screen.componentRef.setInput('ulbs', [
      { ulb_id: 5, ulb_nm: 'Nandipura' },
      { ulb_id: 6, ulb_nm: 'Devanagar' },
    ]);
    screen.autoDetectChanges();
    await read();
    await until(() => expect(text()).toContain('10 collected, 8 processed'));
  });

  it("asks before it overwrites a colleague's weights", async () => {
    await type('Processed', '6');
    stored[5] = { gnrtd_wt: 12, prcsnd_wt: 8 };
    submit();
    submit();
    await read();
    await until(() =>
      expect(asked()).toBe('Theirs: 12 collected, 8 processed\n\nYours: 10 collected, 6 processed'),
    );
    expect(requestsOf('admin/app/wasteprocessing')).toEqual([]);
    await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
    const { data } = await until(() => requestOf('admin/app/wasteprocessing', 'POST'));
    expect(data).toMatchObject({ ulb_id: 5, gnrtd_wt: 10, prcsd_wt: 6, unprcsd_wt: '7.00' });
  });

  it('saves a correction of 0.005 without asking', async () => {
    await type('Processed', '8');
    await type('Processed', '8.005');
    await type('Collected', '11');
    submit();
    await read();
    const { data } = await until(() => requestOf('admin/app/wasteprocessing', 'POST'));
    expect(data).toMatchObject({ gnrtd_wt: 11, prcsd_wt: 8.005 });
  });

  it('restores the draft when the towns are in another order', async () => {
    TestBed.inject(Session).storePosition({ user: { usr_id: 11 } });
    await TestBed.inject(KeyValueStore).set(`${DRAFT_PREFIX}11//weights 7 2 5,6 2020-01-02/typed`, {
      processed: '6.5',
    });
    screen.destroy();
    screen = TestBed.createComponent(WeighingComponent);
    screen.componentRef.setInput('plant', plant);
    screen.componentRef.setInput('selectedDate', '2020-01-02');
    screen.componentRef.setInput('ulbs', [{ ulb_id: 6 }, { ulb_id: 5 }]);
    screen.autoDetectChanges();
    const entered = () => [...screen.nativeElement.querySelectorAll('input')].map(({ value }) => value);
    await until(() => expect(entered()).toContain('6.5'));
  });

  it('sends the typed weights for the newly selected town', async () => {
    await type('Processed', '1.5');
    await tap(() =>
      [...screen.nativeElement.querySelectorAll('ion-radio')].find((it) =>
        it.textContent.includes('Devanagar'),
      ),
    );
    await read();
    await until(() => expect(text()).toContain('1 collected, 1 processed'));
    submit();
    await read();
    const { data } = await until(() => requestOf('admin/app/wasteprocessing', 'POST'));
    expect(data).toMatchObject({ ulb_id: 6, gnrtd_wt: 1, prcsd_wt: 1.5, unprcsd_wt: '2.50' });
  });
});
