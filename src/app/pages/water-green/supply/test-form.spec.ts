import { formatDate, localDay } from '@app/providers/days';
import { createWaterTestForm } from './test-form';
import type { WaterTestRow } from './water.records';

const tank = { entityType: 'tank', entityId: '7', name: () => undefined } as const;

it('createWaterTestForm() keeps the stored time when a water test is corrected', () => {
  const test: WaterTestRow = {
    ws_qlty_rn_id: 5,
    enty_id: 7,
    enty_typ_txt: 'tank',
    ph_vl_ct: 7,
    qlty_rn_ts: '2026-12-01 06:30:00',
    crtd_ts: '2026-12-01 06:31:00',
    img_url_txt: '/old',
  };
  const form = createWaterTestForm(tank, test);
  const [rte, body] = form.request(
    { ...form.record, ws_dvc_id: 2, phValue: '7.2', chlorineValue: '0.5' },
    { owner: {}, location: {} },
  );
  expect(rte).toBe('water-service/update/watertest');
  expect(body).toMatchObject({
    id: '5',
    phValue: 7.2,
    testDate: test.qlty_rn_ts,
    createdAt: test.crtd_ts,
    imageUrl: '/old',
  });
});

it('createWaterTestForm() sends the given day as the date of the water test', () => {
  const dayOf = (form = createWaterTestForm(tank)) => {
    const [, body] = form.request({ phValue: '7' }, { owner: {}, location: {} });
    return formatDate((body as { testDate: string }).testDate, 'server');
  };
  expect(dayOf()).toBe(localDay());
  expect(dayOf(createWaterTestForm(tank, undefined, localDay(1)))).toBe(localDay(1));
});

it('createWaterTestForm() keeps stored readings that are not numbers', () => {
  const test = {
    ws_qlty_rn_id: 5,
    enty_id: 7,
    ph_vl_ct: '7,2',
    chlrn_vl_ct: '<0.2',
  } as unknown as WaterTestRow;
  const form = createWaterTestForm(tank, test);
  const [, body] = form.request({ ...form.record, notes: 'Measured twice' }, { owner: {}, location: {} });
  expect(body).toMatchObject({ phValue: '7,2', chlorineValue: '<0.2', notes: 'Measured twice' });
});
