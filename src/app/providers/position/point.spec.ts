import { distance, pointOf } from './point';

describe('pointOf', () => {
  it.each([
    ['a valid record', { lat: 16.5, lng: 80.6 }, { lat: 16.5, lng: 80.6 }],
    ['coordinates that are texts', { lat: '16.5', lng: '-80.6' }, { lat: 16.5, lng: -80.6 }],
    ['a missing longitude', { lat: 16.5 }, undefined],
    ['a longitude of null', { lat: 16.5, lng: null }, undefined],
    ['zeros', { lat: 0, lng: '0' }, undefined],
    ['a latitude that is no number', { lat: 'north', lng: 80.6 }, undefined],
    ['a latitude above 90', { lat: 165, lng: 80.6 }, undefined],
    ['no record', null, undefined],
  ])('returns a point only for valid coordinates: %s', (_, record, place) => {
    expect(pointOf(record)).toEqual(place);
  });
});

describe('distance', () => {
  it.each([
    ['one degree of latitude', [0, 0], [1, 0], 111_194.93],
    ['106 m from east to west', [17, 80.001], [17, 80], 106.34],
    ['44 m from north to south', [17.0004, 80], [17, 80], 44.48],
    ['1 m', [17, 80], [17.00001, 80], 1.11],
    ['the same point', [16.506, 80.628], [16.506, 80.628], 0],
    ['the other side of the earth', [0, 0], [0, 180], 20_015_086.8],
  ])('returns the metres between two points: %s', (_, [lat, lng], [toLat, toLng], metres) => {
    expect(distance({ lat, lng }, { lat: toLat, lng: toLng })).toBeCloseTo(metres, 1);
  });
});
