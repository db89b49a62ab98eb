import type { RunHistoryDay } from './black-spots.records';
import { createDayMarks, createPhotosForm } from './monitoring';

it('createDayMarks() marks each day from the first monitored one to today', () => {
  const days = ['2026-11-29', '2026-12-01', '2026-12-09'].map((dt) => ({
    dt,
    strt_dt: '2026-11-29T00:00:00',
  }));
  const marks = createDayMarks(days, '2026-12-02');
  expect(Object.entries(marks).map(([day, { label }]) => [day, label])).toEqual([
    ['2026-11-29', 'Completed'],
    ['2026-11-30', 'Pending'],
    ['2026-12-01', 'Completed'],
    ['2026-12-02', 'Pending'],
  ]);
  expect(createDayMarks(days, '2026-11-28')).toEqual({});
  expect(createDayMarks([], '2026-12-02')).toEqual({});
});

it.each([
  ['the sent photos when they have replaced the earlier ones', ['/new']],
  ['only the sent photos when the earlier ones are still stored', ['/old', '/new']],
])('createPhotosForm() contains %s', (_, stored) => {
  const images = stored.map((imge_url_tx) => ({ imge_url_tx }));
  const day = { attachments: [{ images }] } as RunHistoryDay;
  const { record } = createPhotosForm(day, '', { rte: '', body: {}, photos: ['/new'] });
  expect(record).toEqual({ attachments: [{ imge_url_tx: '/new' }] });
});
