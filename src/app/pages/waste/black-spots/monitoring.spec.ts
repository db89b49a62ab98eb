import type { RunHistoryDay } from './black-spots.records';
import { marksOf, newPhotosOf } from './monitoring';

it('marks each day from the start to today, over the end of a month', () => {
  const days = ['2026-11-29', '2026-12-01', '2026-12-09'].map((dt) => ({
    dt,
    strt_dt: '2026-11-29T00:00:00',
  }));
  const marks = marksOf(days, '2026-12-02');
  expect(Object.entries(marks).map(([day, { label }]) => [day, label])).toEqual([
    ['2026-11-29', 'Completed'],
    ['2026-11-30', 'Pending'],
    ['2026-12-01', 'Completed'],
    ['2026-12-02', 'Pending'],
  ]);
  expect(marksOf(days, '2026-11-28')).toEqual({});
  expect(marksOf([], '2026-12-02')).toEqual({});
});

it.each([
  ['in place of the earlier ones', ['/new']],
  ['beside them', ['/old', '/new']],
])('knows the photos that it has sent %s', (_, stored) => {
  const images = stored.map((imge_url_tx) => ({ imge_url_tx }));
  const day = { attachments: [{ images }] } as RunHistoryDay;
  const { record } = newPhotosOf(day, '', { rte: '', body: {}, photos: ['/new'] });
  expect(record).toEqual({ attachments: [{ imge_url_tx: '/new' }] });
});
