import { distance, pointOf } from './point';

describe('pointOf', () => {
  it.each([
    [
      { lat: 16.5, lng: 80.6 },
      { lat: 16.5, lng: 80.6 },
    ],
    [
      { lat: '16.5', lng: '-80.6' },
      { lat: 16.5, lng: -80.6 },
    ],
    [{ lat: 16.5 }, undefined],
    [{ lat: 16.5, lng: null }, undefined],
    [{ lat: 0, lng: '0' }, undefined],
    [{ lat: 'north', lng: 80.6 }, undefined],
    [{ lat: 165, lng: 80.6 }, undefined],
    [null, undefined],
  ])('reads %o', (record, place) => {
    expect(pointOf(record)).toEqual(place);
  });
});

describe('distance', () => {
  it.each([
    ['a degree along a meridian', [0, 0], [1, 0], 111_194.93],
    ['a street apart, east to west', [17, 80.001], [17, 80], 106.34],
    ['a fence apart, north to south', [17.0004, 80], [17, 80], 44.48],
    ['a step', [17, 80], [17.00001, 80], 1.11],
    ['the same point', [16.506, 80.628], [16.506, 80.628], 0],
    ['the other side of the earth', [0, 0], [0, 180], 20_015_086.8],
  ])('tells metres: %s', (_, [lat, lng], [toLat, toLng], metres) => {
    expect(distance({ lat, lng }, { lat: toLat, lng: toLng })).toBeCloseTo(metres, 1);
  });
});
