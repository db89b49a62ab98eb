import { Point, distance } from '@app/providers/position/point';
import {
  areaOf,
  intrudes,
  isCrossed,
  isInside,
  overlap,
  perimeterOf,
  readOutline,
  snapped,
  wallsOf,
} from './outline';

/** Returns the point this many metres east and north of a fixed one. */
const at = (east: number, north: number): Point => ({
  lat: 16.5 + north / 111_195,
  lng: 80.6 + east / (111_195 * Math.cos((16.5 * Math.PI) / 180)),
});
const plot = (...corners: [number, number][]) => corners.map((corner) => at(...corner));
const box = (west: number, south: number, east: number, north: number) =>
  plot([west, south], [east, south], [east, north], [west, north]);

const HOUSE = box(0, 0, 20, 20);
/** A house around a yard that is open to the east. */
const HOOK = plot([0, 0], [20, 0], [20, 5], [5, 5], [5, 15], [20, 15], [20, 20], [0, 20]);

describe('overlap', () => {
  it.each([
    ['a shared wall', false, HOUSE, box(20, 0, 40, 20)],
    ['a part of a wall', false, HOUSE, box(20, 5, 40, 30)],
    ['a shared corner', false, HOUSE, box(20, 20, 40, 40)],
    ['a wall that is drawn a hand too far', false, HOUSE, box(19.7, 0, 40, 20)],
    ['far away', false, HOUSE, box(60, 60, 80, 80)],
    ['a yard filled to its walls', false, HOOK, box(5, 5, 20, 15)],
    ['a corner that reaches in', true, HOUSE, box(15, 15, 40, 40)],
    ['one within the other', true, HOUSE, box(5, 5, 15, 15)],
    ['one within the other, at its wall', true, HOUSE, box(10, 0, 20, 20)],
    ['a copy', true, HOUSE, box(0, 0, 20, 20)],
    ['a copy that begins elsewhere', true, HOUSE, [...HOUSE.slice(2), ...HOUSE.slice(0, 2)].reverse()],
    ['a strip across, no corner inside', true, HOUSE, box(-10, 8, 30, 12)],
    ['cut from corner to corner', true, HOUSE, plot([-10, -10], [30, 30], [-10, 30])],
    ['a yard built over', true, HOOK, box(3, 5, 20, 15)],
  ])('%s: %s', (_, expected, a, b) => {
    expect(overlap(a, b)).toBe(expected);
    expect(overlap(b, a)).toBe(expected);
  });

  it('never finds one in what was drawn along a neighbour', () => {
    const slanted = plot([0, 0], [17.3, 4.1], [13.9, 22.7], [-3.2, 18.4]);
    for (const zoom of [16, 18, 20]) {
      const near = [at(18.1, 5), at(14.5, 22.1)].map((corner) => snapped(corner, [slanted], zoom));
      expect(overlap([...near, at(40, 25), at(42, 3)], slanted)).toBe(false);
    }
  });
});

it.each([
  ['a corner moved elsewhere', false, plot([0, 0], [30, 0], [25, 20], [0, 20]), HOUSE],
  ['some of it given back', false, box(2, 0, 20, 20), HOUSE],
  ['more of it', true, box(0, 0, 20, 25), HOUSE],
  ['nothing taken before', true, HOUSE, []],
])('takes ground of a neighbour, %s: %s', (_, expected, drawn, onRecord) => {
  expect(intrudes(drawn, box(-20, -10, 5, 40), onRecord)).toBe(expected);
});

it.each([
  ['a yard', false, HOOK],
  ['a corner that was tapped twice', false, plot([0, 0], [20, 0], [20, 0], [20, 20], [0, 20])],
  ['corners tapped crosswise', true, plot([0, 0], [20, 20], [20, 0], [0, 20])],
  ['one side across another', true, plot([0, 0], [20, 0], [20, 20], [8, 20], [15, -5])],
  ['all in a line', true, plot([0, 0], [10, 0], [20, 0])],
])('is crossed, %s: %s', (_, expected, corners) => expect(isCrossed(corners)).toBe(expected));

describe('snapped', () => {
  it.each([
    ['near the wall', at(21.9, 10), at(20, 10)],
    ['near the corner', at(21, 21), at(20, 20)],
    ['a little too far', at(22.4, 10), at(22.4, 10)],
    ['inside, however deep', at(14, 10), at(20, 10)],
  ])('%s', (_, from, to) => {
    expect(distance(snapped(from, [HOUSE], 20), to)).toBeLessThan(0.01);
  });

  it('leaves a corner alone without neighbours', () => {
    const corner = at(1, 1);
    expect(snapped(corner, [], 20)).toBe(corner);
    expect(isInside(at(10, 10), HOUSE)).toBe(true);
    expect(isInside(at(20.2, 10), HOUSE)).toBe(false);
  });
});

it('measures a plot', () => {
  const points = (...pairs: number[][]) => pairs.map(([lat, lng]) => ({ lat, lng }));
  expect(areaOf(points([0, 0], [0, 0.0001], [0.0001, 0.0001], [0.0001, 0]))).toBe(123.92);
  expect(areaOf(points([0, 0], [0.001, 0.001], [0, 0.001], [0.001, 0]))).toBe(0);
  expect(wallsOf(plot([0, 0], [3, 0], [0, 4])).map(({ length }) => Math.round(length))).toEqual([3, 5, 4]);
  expect(perimeterOf(HOUSE)).toBeCloseTo(80, 1);
});

it.each([
  null,
  '',
  '{"a":1}',
  'odd',
  {},
  [[16, 80], 7, null],
  [
    [1, 2],
    [3, 4],
    ['', null],
  ],
  '[[1,2]',
  '[[1,2],[3,4]]',
  '[[1,2],[3,"4"],[5,6]]',
  '[1,2,3]',
])('reads no outline from %s', (text) => expect(readOutline(text)).toEqual([]));
