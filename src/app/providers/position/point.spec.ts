import { distance, pointOf } from './point';

describe('pointOf()', () => {
  it.each([
    ['a point for two numbers', { lat: 16.5, lng: 80.6 }, { lat: 16.5, lng: 80.6 }],
    ['a point for coordinates that are texts', { lat: '16.5', lng: '-80.6' }, { lat: 16.5, lng: -80.6 }],
    ['undefined when the longitude is missing', { lat: 16.5 }, undefined],
    ['undefined when the longitude is null', { lat: 16.5, lng: null }, undefined],
    ['undefined when both coordinates are 0', { lat: 0, lng: '0' }, undefined],
    ['undefined when the latitude is no number', { lat: 'north', lng: 80.6 }, undefined],
    ['undefined when the latitude is above 90', { lat: 165, lng: 80.6 }, undefined],
    ['undefined without a record', null, undefined],
  ])('returns %s', (_, record, place) => {
    expect(pointOf(record)).toEqual(place);
  });
});

describe('distance()', () => {
  it.each([
    ['111 km for one degree of latitude', [0, 0], [1, 0], 111_194.93],
    ['106 m between two points on the same latitude', [17, 80.001], [17, 80], 106.34],
    ['44 m between two points on the same longitude', [17.0004, 80], [17, 80], 44.48],
    ['1 m for a hundred-thousandth of a degree', [17, 80], [17.00001, 80], 1.11],
    ['0 m for the same point twice', [16.506, 80.628], [16.506, 80.628], 0],
    ['20,015 km to the other side of the earth', [0, 0], [0, 180], 20_015_086.8],
  ])('returns %s', (_, [lat, lng], [toLat, toLng], metres) => {
    expect(distance({ lat, lng }, { lat: toLat, lng: toLng })).toBeCloseTo(metres, 1);
  });
});
