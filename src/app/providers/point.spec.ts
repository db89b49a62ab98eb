import { pointOf } from './point';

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
