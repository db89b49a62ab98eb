import { GcRoad, SideEntry } from './trees.records';
import { adviceFor, lineColour, findFormError, totalsOf } from './walk';

it.each([
  ['lost', 'without a location', undefined, undefined],
  ['first', 'when no point is recorded yet', undefined, 5],
  ['close', '2.99 m from the last point', 2.99, 5],
  ['next', '3 m from the last point', 3, 5],
  ['next', '5 m from the last point with an accuracy of 30 m', 5, 30],
  ['past', '5.01 m from the last point', 5.01, 5],
  ['weak', 'with an accuracy of 30.1 m', 4, 30.1],
])('adviceFor() returns "%s" %s', (advice, _, away, accuracy) => {
  expect(adviceFor(away, accuracy)).toBe(advice);
});

it.each([
  [5, 'success'],
  [5.01, 'secondary'],
  [20, 'secondary'],
  [20.01, 'danger'],
])('lineColour() returns "$1" at $0 m from the last point', (away, colour) =>
  expect(lineColour(away)).toBe(colour),
);

describe('findFormError()', () => {
  const entry = (side: SideEntry['side'], value: number, img_url_tx: string | null = null) => ({
    drctn_in: 1,
    side,
    value,
    img_url_tx,
  });
  it.each([
    [
      'an error when neither start nor end of the road is selected',
      'Please select start or end of the road',
      [entry('left', 0)],
      true,
      0,
    ],
    [
      'an error when nothing is selected for a side',
      'Please select right side',
      [entry('left', 1), entry('right', 0)],
      false,
      0,
    ],
    [
      'an error when a tree has no photo',
      'Please upload image for right side',
      [entry('left', 1, 'a'), entry('right', 1)],
      true,
      1,
    ],
    [
      'no error when each tree has a photo',
      undefined,
      [entry('left', 2), entry('right', 3), entry('center', 1, 'a')],
      false,
      0,
    ],
  ])('returns %s', (_, fault, entries, isFirst, mark) =>
    expect(findFormError(entries, isFirst, mark)).toBe(fault),
  );
});

it('totalsOf() adds up the figures of all roads', () => {
  const road = {
    rd_lngth_ct: 1.25,
    trgtd_trees: 10,
    trs_plnted: 5,
    trs_nt_plnted: 2,
    not_fsble: 1,
  } as GcRoad;
  expect(totalsOf([road, { rd_lngth_ct: 0.5, trgtd_trees: 5, trs_to_be_plnted: 5 } as GcRoad])).toEqual({
    length: '1.75',
    target: 15,
    planted: { count: 5, percent: 33.33 },
    toPlant: { count: 2, percent: 13.33 },
    open: { count: 5, percent: 33.33 },
    notFeasible: { count: 1, percent: 6.67 },
  });
  expect(totalsOf([{ ...road, trgtd_trees: 0 }]).planted.percent).toBe(0);
});
