import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';
import { missing, savingOf } from './save-stage';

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
});
