import { SentRequest } from '@app/providers/records/sent-request';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';
import { isStageSaved, findIncompleteReason, createSaveRequest, addTimes } from './save-stage';

const stage: WorkflowStage = { stge_id: 1 };
const task: WorkflowTask = { mx_img_ct: 2, wflw_rn_id: 7 };

describe('saving a stage', () => {
  it.each<[string, photos: number, WorkflowTask, WorkflowStage, message: RegExp | undefined]>([
    ['asks for photos when one is missing', 1, { mx_img_ct: 2 }, stage, /upload images/],
    [
      'asks to start the run when it has not begun',
      2,
      { mx_img_ct: 2 },
      { ...stage, strt_end_btn_in: 1 },
      /start run/,
    ],
    [
      'asks to end the stage when its end time is missing',
      2,
      task,
      { ...stage, strt_end_btn_in: '1', act_strt_ts: '2026-12-24T08:00' },
      /start . end stage/,
    ],
    ['returns undefined when nothing is missing', 2, task, stage, undefined],
    [
      'returns undefined when the stage was saved before',
      0,
      {},
      { ...stage, wflw_rn_stge_id: 3, strt_end_btn_in: 1 },
      undefined,
    ],
  ])('findIncompleteReason() %s', (_, photos, task, stage, message) => {
    expect(findIncompleteReason(stage, task, photos) ?? '').toMatch(message ?? /^$/);
  });

  it('createSaveRequest() adds the location and time of new photos', () => {
    const stored = { imge_id: 5, imge_dscrn_tx: '/5.jpg', i_ts: '2026-12-24T05:00:00Z' };
    const taken = new Date();
    const at = { lat: 16.5, lng: 80.6, accuracy: 5, time: 0 };
    const saved = { ...stage, wflw_rn_stge_id: 3, images: [stored], notes: [{ wflw_rn_nte_tx: 'Swept' }] };
    const photos = [{ url: 'data:new', taken, at }];
    const added = { image: 'data:new', lat: 16.5, long: 80.6, i_ts: taken.toISOString(), imge_id: null };

    expect(createSaveRequest(saved, task, { newPhotos: photos, comment: '' })).toEqual([
      'wf/run/stage/3',
      { ...saved, images: [stored, added], comment: '' },
    ]);
    expect(createSaveRequest(stage, task, { newPhotos: photos, comment: 'Done' })).toEqual([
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
    const [, body] = createSaveRequest(stage, task, { newPhotos: [photo(early)], comment: 'Swept' })!;
    const sent: SentRequest = { rte: 'wf/user/workflow-run/stage', body, photos: [] };
    const now = {
      ...stage,
      wflw_rn_stge_id: 3,
      images: [stored(early, 5), stored(theirs, 6)],
      notes: [{ wflw_rn_nte_tx: 'Swept' }],
    };

    const [, bare] = createSaveRequest(stage, task, { newPhotos: [photo(early)] })!;
    const sentBare: SentRequest = { ...sent, body: bare };

    it.each<[string, WorkflowStage, SentRequest, boolean | undefined]>([
      ['the sent photo and comment', now, sent, true],
      ['no saved stage', stage, sent, false],
      ['the sent photo with another time', { ...now, images: [stored(theirs, 6)] }, sent, true],
      ['only the sent comment', { ...now, images: [] }, sent, false],
      ['the sent photo and another comment', { ...now, notes: [{ wflw_rn_nte_tx: 'Washed' }] }, sent, false],
      ['the photo that was sent without a comment', now, sentBare, true],
      ["a photo that may be a colleague's", { ...now, images: [stored(theirs, 6)] }, sentBare, undefined],
    ])('isStageSaved() returns $3 when the server has %s', (_, there, sent, isIt) => {
      expect(isStageSaved(there, sent)).toBe(isIt);
    });

    it('isStageSaved() ignores an earlier comment with the same text', () => {
      const before = { ...now, images: [stored(theirs, 6)] };
      const [, body] = createSaveRequest(before, task, { newPhotos: [photo(early)], comment: 'Swept' })!;
      const since = { ...before, images: [...before.images, stored(late, 7)] };
      expect(isStageSaved(since, { ...sent, body })).toBe(false);
    });

    it("createSaveRequest() resends a photo when the stored one may be a colleague's", () => {
      const there = { ...now, images: [stored(theirs, 6)] };
      const [, again] = createSaveRequest(there, task, { newPhotos: [photo(early)] }, sentBare)!;
      expect(again).toMatchObject({ images: [stored(theirs, 6), { image: `data:${early}` }] });
    });

    it.each(['24-12-2026 05:30 PM', late])(
      'createSaveRequest() omits a photo that the server has stored with the time %s',
      (time) => {
        const there = { ...now, images: [stored(time, 5)] };
        expect(
          createSaveRequest(there, task, { newPhotos: [photo(early)], comment: 'Swept' }, sent),
        ).toBeUndefined();
        const [, changed] = createSaveRequest(
          there,
          task,
          { newPhotos: [photo(late)], comment: 'Swept' },
          sent,
        )!;
        expect(changed).toMatchObject({ images: [{ image: `data:${late}`, imge_id: null }] });
      },
    );

    it('createSaveRequest() returns only what the user has changed since the first request', () => {
      expect(
        createSaveRequest(now, task, { newPhotos: [photo(early)], comment: 'Swept' }, sent),
      ).toBeUndefined();
      const [path, changed] = createSaveRequest(
        now,
        task,
        { newPhotos: [photo(late)], comment: 'Washed' },
        sent,
      )!;
      expect(path).toBe('wf/run/stage/3');
      expect(changed).toMatchObject({
        images: [stored(theirs, 6), { image: `data:${late}`, imge_id: null }],
        notes: [{ wflw_rn_nte_tx: 'Swept' }, { wflw_rn_nte_tx: 'Washed' }],
      });
    });
  });

  it('addTimes() sets the start and end time of a stage', () => {
    const wants = { ...stage, strt_end_btn_in: 1 } as const;
    expect(findIncompleteReason(addTimes(wants, new Date(), []), { wflw_rn_id: 7 }, 0)).toBeUndefined();
  });
});
