import type { DogStageRow } from './dogs.records';
import { DogStep, createStepForm, findNextStep, addSavedStep } from './steps';

const stage = (dg_stg_id: number, dg_sts: string, knl_sts?: string): DogStageRow => ({
  dg_stg_id,
  dg_sts,
  knl_sts,
});

it.each<[string, DogStageRow[], DogStep | undefined]>([
  ['no step when there are no stages', [], undefined],
  ['no step when the kennel photo has no status', [stage(1, 'completed')], undefined],
  [
    'the kennel photo of stage 1 when it is pending',
    [stage(1, 'completed', 'pending')],
    { stage: 1, isKennelPhoto: true },
  ],
  [
    'stage 2 when stage 1 is completed',
    [stage(1, 'completed', 'completed')],
    { stage: 2, isKennelPhoto: false },
  ],
  [
    'stage 2 when the last row of stage 1 is completed',
    [stage(1, 'pending'), stage(1, 'completed', 'completed')],
    { stage: 2, isKennelPhoto: false },
  ],
  [
    'the kennel photo of stage 2 when it is pending',
    [stage(1, 'completed', 'completed'), stage(2, 'completed', 'pending')],
    { stage: 2, isKennelPhoto: true },
  ],
  [
    'stage 3 when stage 2 is completed',
    [stage(1, 'completed', 'completed'), stage(2, 'completed', 'completed')],
    { stage: 3, isKennelPhoto: false },
  ],
  [
    'no step when the dog is released',
    [stage(1, 'completed', 'completed'), stage(2, 'completed', 'completed'), stage(3, 'completed')],
    undefined,
  ],
])('findNextStep() returns %s', (_, rows, step) => {
  expect(findNextStep(rows)).toEqual(step);
  // A saved step must not be the next one to do.
  if (step) expect(findNextStep(addSavedStep(rows, step, {}))).not.toEqual(step);
});

it('createStepForm() ticks only the stored treatments', () => {
  const row = { ...stage(2, 'pending'), sterilized: '0' as never, vaccinated: '1' as never };
  const { record } = createStepForm(5, { stage: 2, isKennelPhoto: false }, row);
  expect(record).toEqual({ sterilized: false, vaccinated: true });
});

it.each([
  [true, true, '1,2'],
  [true, false, '1'],
  [false, true, '2'],
  [false, false, ''],
])(
  'createStepForm() sends the treatment codes "$2" when sterilized is $0 and vaccinated is $1',
  (sterilized, vaccinated, trtmnt_sts) => {
    const row = { ...stage(2, 'pending'), rmrk_tx: 'Calm' };
    const along = { owner: { pstn_id: 7 }, location: { lat: 16, lng: 80 } };
    const form = createStepForm(5, { stage: 2, isKennelPhoto: false }, row);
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
  },
);
