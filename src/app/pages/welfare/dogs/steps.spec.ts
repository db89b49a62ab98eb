import type { DogStageRow } from './dogs.records';
import { Step, formOf, nextStep, withStep } from './steps';

const stage = (dg_stg_id: number, dg_sts: string, knl_sts?: string): DogStageRow => ({
  dg_stg_id,
  dg_sts,
  knl_sts,
});

it.each<[DogStageRow[], Step | undefined]>([
  [[], undefined],
  [[stage(1, 'completed')], undefined],
  [[stage(1, 'completed', 'pending')], { stage: 1, isKennel: true }],
  [[stage(1, 'completed', 'completed')], { stage: 2, isKennel: false }],
  [[stage(1, 'pending'), stage(1, 'completed', 'completed')], { stage: 2, isKennel: false }],
  [[stage(1, 'completed', 'completed'), stage(2, 'completed', 'pending')], { stage: 2, isKennel: true }],
  [[stage(1, 'completed', 'completed'), stage(2, 'completed', 'completed')], { stage: 3, isKennel: false }],
  [
    [stage(1, 'completed', 'completed'), stage(2, 'completed', 'completed'), stage(3, 'completed')],
    undefined,
  ],
])('%o leads to %o', (rows, step) => {
  expect(nextStep(rows)).toEqual(step);
  // A saved step must not be the next one to do.
  if (step) expect(nextStep(withStep(rows, step, {}))).not.toEqual(step);
});

it('ticks only the treatments that are on record', () => {
  const row = { ...stage(2, 'pending'), sterilized: '0' as never, vaccinated: '1' as never };
  const { record } = formOf(5, { stage: 2, isKennel: false }, row);
  expect(record).toEqual({ sterilized: false, vaccinated: true });
});

it.each([
  [true, true, '1,2'],
  [true, false, '1'],
  [false, true, '2'],
  [false, false, ''],
])('tells the treatment, and sends the remark of the server back', (sterilized, vaccinated, trtmnt_sts) => {
  const row = { ...stage(2, 'pending'), rmrk_tx: 'Calm' };
  const along = { owner: { pstn_id: 7 }, location: { lat: 16, lng: 80 } };
  const form = formOf(5, { stage: 2, isKennel: false }, row);
  expect(form.request({ imge_url_tx: '/a', sterilized, vaccinated }, along)).toEqual([
    'anmlbrth/updtdgsts',
    {
      dg_id: 5,
      dg_stg_id: 2,
      imge_url_tx: '/a',
      description: 'Calm',
      lat: 16,
      lng: 80,
      trtmnt_sts,
      pstn_id: 7,
    },
  ]);
});
