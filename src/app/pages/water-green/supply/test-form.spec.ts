import { testForm } from './test-form';
import type { WaterTestRow } from './water.records';

it('leaves a corrected test on the day of its measurement', () => {
  const test: WaterTestRow = {
    ws_qlty_rn_id: 5,
    enty_id: 7,
    enty_typ_txt: 'tank',
    ph_vl_ct: 7,
    qlty_rn_ts: '2026-12-01T06:30:00.000Z',
    crtd_ts: '2026-12-01T06:31:00.000Z',
    img_url_txt: '/old',
  };
  const form = testForm({ entityType: 'tank', entityId: '7' }, test);
  const [rte, body] = form.request(
    { ws_dvc_id: 2, phValue: '7.2', chlorineValue: '0.5' },
    { owner: {}, at: {} },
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
