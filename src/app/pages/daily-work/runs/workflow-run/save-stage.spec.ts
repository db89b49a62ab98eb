import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';
import { missing, restOf, savingOf, timed } from './save-stage';

const stage: WorkflowStage = { stge_id: 1 };
const task: WorkflowTask = { mx_img_ct: 2, wflw_rn_id: 7 };

describe('saving a stage', () => {
  it.each<[photos: number, WorkflowTask, WorkflowStage, says: RegExp | undefined]>([
    [1, { mx_img_ct: 2 }, stage, /upload images/],
    [2, { mx_img_ct: 2 }, { ...stage, strt_end_btn_in: 1 }, /start run/],
    [2, task, { ...stage, strt_end_btn_in: '1', act_strt_ts: '2026-12-24T08:00' }, /start . end stage/],
    [2, task, stage, undefined],
    [0, {}, { ...stage, wflw_rn_stge_id: 3, strt_end_btn_in: 1 }, undefined],
  ])('with %i photos of %o, %o: %s', (photos, task, stage, says) => {
    expect(missing(stage, task, photos) ?? '').toMatch(says ?? /^$/);
  });

  it('sends each new photo with where and when it was taken, and stored ones as they came', () => {
    const stored = { imge_id: 5, imge_dscrn_tx: '/5.jpg', i_ts: 'then' };
    const taken = new Date();
    const at = { lat: 16.5, lng: 80.6, accuracy: 5, time: 0 };
    const saved = { ...stage, wflw_rn_stge_id: 3, images: [stored], notes: [{ wflw_rn_nte_tx: 'Swept' }] };
    const photos = [{ url: '/5.jpg' }, { url: 'data:new', taken, at }];
    const added = { image: 'data:new', lat: 16.5, long: 80.6, i_ts: taken.toISOString(), imge_id: null };

    const [path, row] = savingOf(saved, task, photos, '');
    expect(path).toBe('wf/run/stage/3');
    expect(row).toEqual({ ...saved, images: [stored, added], comment: '' });
    expect(savingOf(stage, task, [photos[1]], 'Done')).toEqual([
      'wf/user/workflow-run/stage',
      {
        stagDtls: { stge_id: 1, images: [added], comment: 'Done', notes: [{ wflw_rn_nte_tx: 'Done' }] },
        wfDtls: task,
        images: [added],
        comments: 'Done',
      },
    ]);
  });

  it('after a lost reply sends what was changed since, not what arrived', () => {
    const [early, late] = [new Date('2026-12-24T08:00:00Z'), new Date('2026-12-24T08:05:00Z')];
    const arrived = { imge_id: 5, imge_dscrn_tx: '/5.jpg', i_ts: early.toISOString() };
    const known = { ...stage, wflw_rn_stge_id: 3, images: [arrived], notes: [{ wflw_rn_nte_tx: 'Swept' }] };
    const photo = { url: 'data:early', taken: early };
    expect(restOf(known, stage, task, [photo], 'Swept')).toBeUndefined();

    const [path, body] = restOf(known, stage, task, [photo, { url: 'data:late', taken: late }], 'Washed')!;
    expect(path).toBe('wf/run/stage/3');
    expect(body).toMatchObject({
      images: [arrived, { image: 'data:late', imge_id: null }],
      notes: [{ wflw_rn_nte_tx: 'Swept' }, { wflw_rn_nte_tx: 'Washed' }],
    });
  });

  it('has its two times without a tap', () => {
    const wants = { ...stage, strt_end_btn_in: 1 } as const;
    expect(missing(timed(wants, new Date(), []), { wflw_rn_id: 7 }, 0)).toBeUndefined();
  });
});
