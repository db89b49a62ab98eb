import { distance } from '@app/providers/position/point';
import { outOfRangeMessage } from '@app/pages/daily-work/fence';

describe('outOfRangeMessage()', () => {
  const place = { lat: 17, lng: 80 };
  const here = { lat: 17.0004, lng: 80 };
  const metres = distance(place, here);
  const fenced = { fnce_rng_in: '1' };

  it.each<[string, Parameters<typeof outOfRangeMessage>, boolean]>([
    ['no message at the edge of the fence', [here, { ...place, fnce_rng_ct: metres }, fenced], true],
    [
      'a message a millimetre outside the fence',
      [here, { ...place, fnce_rng_ct: metres - 0.001 }, fenced],
      false,
    ],
    ['a message when the location of the place is unknown', [here, { fnce_rng_ct: 1e9 }, fenced], false],
    ['a message when the fence has no radius', [place, { ...place, fnce_rng_ct: null }, fenced], false],
    ['no message when the task has no fence', [here, {}, { fnce_rng_in: 0 }], true],
  ])('returns %s', (_, [at, around, task], inside) => {
    expect(metres).toBeCloseTo(44.48, 2);
    expect(outOfRangeMessage(at, around, task)).toBe(inside ? undefined : 'you are out of the range');
  });
});
