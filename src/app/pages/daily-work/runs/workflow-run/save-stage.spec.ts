import { SentRequest } from '@app/providers/records/sent-request';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';
import { isSaved, missing, savingOf, timed } from './save-stage';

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

  it('sends each new photo with where and when it was taken, and what the server has as it came', () => {
    const stored = { imge_id: 5, imge_dscrn_tx: '/5.jpg', i_ts: '2026-12-24T05:00:00Z' };
    const taken = new Date();
    const at = { lat: 16.5, lng: 80.6, accuracy: 5, time: 0 };
    const saved = { ...stage, wflw_rn_stge_id: 3, images: [stored], notes: [{ wflw_rn_nte_tx: 'Swept' }] };
    const photos = [{ url: 'data:new', taken, at }];
    const added = { image: 'data:new', lat: 16.5, long: 80.6, i_ts: taken.toISOString(), imge_id: null };

    expect(savingOf(saved, task, { taken: photos, comment: '' })).toEqual([
      'wf/run/stage/3',
      { ...saved, images: [stored, added], comment: '' },
    ]);
    expect(savingOf(stage, task, { taken: photos, comment: 'Done' })).toEqual([
      'wf/user/workflow-run/stage',
      {
        stagDtls: { stge_id: 1, images: [added], comment: 'Done', notes: [{ wflw_rn_nte_tx: 'Done' }] },
        wfDtls: task,
        images: [added],
        comments: 'Done',
      },
    ]);
  });

  describe('after a lost reply', () => {
    const [early, late, theirs] = ['05:00', '05:05', '05:10'].map((time) => `2026-12-24T${time}:00.000Z`);
    const photo = (time: string) => ({ url: `data:${time}`, taken: new Date(time) });
    const stored = (i_ts: string, imge_id: number) => ({ imge_id, imge_dscrn_tx: `/${imge_id}.jpg`, i_ts });
    const [, body] = savingOf(stage, task, { taken: [photo(early)], comment: 'Swept' })!;
    const sent: SentRequest = { rte: 'wf/user/workflow-run/stage', body, photos: [] };
    const now = {
      ...stage,
      wflw_rn_stge_id: 3,
      images: [stored(early, 5), stored(theirs, 6)],
      notes: [{ wflw_rn_nte_tx: 'Swept' }],
    };

    const [, bare] = savingOf(stage, task, { taken: [photo(early)] })!;
    const sentBare: SentRequest = { ...sent, body: bare };

    it.each<[string, WorkflowStage, SentRequest, boolean | undefined]>([
      ['all of it', now, sent, true],
      ['nothing', stage, sent, false],
      ['all of it, with a time of its own', { ...now, images: [stored(theirs, 6)] }, sent, true],
      ['no photo', { ...now, images: [] }, sent, false],
      ['another comment', { ...now, notes: [{ wflw_rn_nte_tx: 'Washed' }] }, sent, false],
      ['the photo, sent without a comment', now, sentBare, true],
      ["a photo that may be a colleague's", { ...now, images: [stored(theirs, 6)] }, sentBare, undefined],
    ])('it knows whether the server has it: %s', (_, there, sent, isIt) => {
      expect(isSaved(there, sent)).toBe(isIt);
    });

    it('takes no earlier comment for the one that was sent', () => {
      const before = { ...now, images: [stored(theirs, 6)] };
      const [, body] = savingOf(before, task, { taken: [photo(early)], comment: 'Swept' })!;
      const since = { ...before, images: [...before.images, stored(late, 7)] };
      expect(isSaved(since, { ...sent, body })).toBe(false);
    });

    it("sends a photo again that may have been a colleague's", () => {
      const there = { ...now, images: [stored(theirs, 6)] };
      const [, again] = savingOf(there, task, { taken: [photo(early)] }, sentBare)!;
      expect(again).toMatchObject({ images: [stored(theirs, 6), { image: `data:${early}` }] });
    });

    it.each(['24-12-2026 05:30 PM', late])('stores no photo twice that the server has from %s', (time) => {
      const there = { ...now, images: [stored(time, 5)] };
      expect(savingOf(there, task, { taken: [photo(early)], comment: 'Swept' }, sent)).toBeUndefined();
      const [, changed] = savingOf(there, task, { taken: [photo(late)], comment: 'Swept' }, sent)!;
      expect(changed).toMatchObject({ images: [{ image: `data:${late}`, imge_id: null }] });
    });

    it('sends what was changed since, not what has arrived, and leaves what others have added', () => {
      expect(savingOf(now, task, { taken: [photo(early)], comment: 'Swept' }, sent)).toBeUndefined();
      const [path, changed] = savingOf(now, task, { taken: [photo(late)], comment: 'Washed' }, sent)!;
      expect(path).toBe('wf/run/stage/3');
      expect(changed).toMatchObject({
        images: [stored(theirs, 6), { image: `data:${late}`, imge_id: null }],
        notes: [{ wflw_rn_nte_tx: 'Swept' }, { wflw_rn_nte_tx: 'Washed' }],
      });
    });
  });

  it('has its two times without a tap', () => {
    const wants = { ...stage, strt_end_btn_in: 1 } as const;
    expect(missing(timed(wants, new Date(), []), { wflw_rn_id: 7 }, 0)).toBeUndefined();
  });
});
