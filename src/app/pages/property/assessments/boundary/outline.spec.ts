import { Point, distance } from '@app/providers/position/point';
import {
  areaOf,
  takesMoreLand,
  hasCrossingSides,
  isInside,
  plotsOverlap,
  perimeterOf,
  parseOutline,
  snapToWalls,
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

describe('plotsOverlap()', () => {
  it.each([
    ['a shared wall', false, HOUSE, box(20, 0, 40, 20)],
    ['a partly shared wall', false, HOUSE, box(20, 5, 40, 30)],
    ['a shared corner', false, HOUSE, box(20, 20, 40, 40)],
    ['a wall that is drawn 30 cm too far', false, HOUSE, box(19.7, 0, 40, 20)],
    ['plots far apart', false, HOUSE, box(60, 60, 80, 80)],
    ["a plot that fills a neighbour's yard", false, HOOK, box(5, 5, 20, 15)],
    ['a corner inside the other plot', true, HOUSE, box(15, 15, 40, 40)],
    ['a plot inside the other one', true, HOUSE, box(5, 5, 15, 15)],
    ['a plot inside the other one, along its wall', true, HOUSE, box(10, 0, 20, 20)],
    ['a copy of the plot', true, HOUSE, box(0, 0, 20, 20)],
    [
      'a copy that starts at another corner',
      true,
      HOUSE,
      [...HOUSE.slice(2), ...HOUSE.slice(0, 2)].reverse(),
    ],
    ['a strip across the plot', true, HOUSE, box(-10, 8, 30, 12)],
    ['a diagonal side across the plot', true, HOUSE, plot([-10, -10], [30, 30], [-10, 30])],
    ['a plot that covers the yard and a wall', true, HOOK, box(3, 5, 20, 15)],
  ])('for %s returns %s', (_, expected, a, b) => {
    expect(plotsOverlap(a, b)).toBe(expected);
    expect(plotsOverlap(b, a)).toBe(expected);
  });

  it("returns false for a plot whose corners have snapped to the neighbour's walls", () => {
    const slanted = plot([0, 0], [17.3, 4.1], [13.9, 22.7], [-3.2, 18.4]);
    for (const zoom of [16, 18, 20]) {
      const near = [at(18.1, 5), at(14.5, 22.1)].map((corner) => snapToWalls(corner, [slanted], zoom));
      expect(plotsOverlap([...near, at(40, 25), at(42, 3)], slanted)).toBe(false);
    }
  });
});

it.each([
  ["an outline outside the neighbour's plot", false, plot([0, 0], [30, 0], [25, 20], [0, 20]), HOUSE],
  ["an outline that takes less of the neighbour's plot than before", false, box(2, 0, 20, 20), HOUSE],
  ["an outline that takes more of the neighbour's plot than before", true, box(0, 0, 20, 25), HOUSE],
  ["a first outline that takes a part of the neighbour's plot", true, HOUSE, []],
])('takesMoreLand() for %s returns %s', (_, expected, drawn, onRecord) => {
  expect(takesMoreLand(drawn, box(-20, -10, 5, 40), onRecord)).toBe(expected);
});

it.each([
  ['a house around a yard', false, HOOK],
  ['a corner that was tapped twice', false, plot([0, 0], [20, 0], [20, 0], [20, 20], [0, 20])],
  ['corners tapped crosswise', true, plot([0, 0], [20, 20], [20, 0], [0, 20])],
  ['one side across another', true, plot([0, 0], [20, 0], [20, 20], [8, 20], [15, -5])],
  ['corners in a line', true, plot([0, 0], [10, 0], [20, 0])],
])('hasCrossingSides() for %s returns %s', (_, expected, corners) =>
  expect(hasCrossingSides(corners)).toBe(expected),
);

describe('snapToWalls()', () => {
  it.each([
    ['a point on the wall when the corner is near it', at(21.9, 10), at(20, 10)],
    ["the neighbour's corner when the corner is near it", at(21, 21), at(20, 20)],
    ['the same point when the wall is too far away', at(22.4, 10), at(22.4, 10)],
    ['a point on the wall when the corner is deep inside the plot', at(14, 10), at(20, 10)],
  ])('returns %s', (_, from, to) => {
    expect(distance(snapToWalls(from, [HOUSE], 20), to)).toBeLessThan(0.01);
  });

  it('returns the same point when there are no neighbours', () => {
    const corner = at(1, 1);
    expect(snapToWalls(corner, [], 20)).toBe(corner);
    expect(isInside(at(10, 10), HOUSE)).toBe(true);
    expect(isInside(at(20.2, 10), HOUSE)).toBe(false);
  });
});

it('areaOf() returns the area in square metres', () => {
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
])('parseOutline() returns an empty outline for the invalid value "%s"', (text) =>
  expect(parseOutline(text)).toEqual([]),
);
