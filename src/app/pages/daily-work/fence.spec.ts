import { distance } from '@app/providers/position/point';
import { outOfRange } from '@app/pages/daily-work/fence';

describe('the fence of a task', () => {
  const place = { lat: 17, lng: 80 };
  const here = { lat: 17.0004, lng: 80 };
  const metres = distance(place, here);
  const fenced = { fnce_rng_in: '1' };

  it.each<[string, Parameters<typeof outOfRange>, boolean]>([
    ['at its edge', [here, { ...place, fnce_rng_ct: metres }, fenced], true],
    ['a millimetre beyond', [here, { ...place, fnce_rng_ct: metres - 0.001 }, fenced], false],
    ['around a place that nobody knows', [here, { fnce_rng_ct: 1e9 }, fenced], false],
    ['without a reach', [place, { ...place, fnce_rng_ct: null }, fenced], false],
    ['that is off', [here, {}, { fnce_rng_in: 0 }], true],
  ])('%s', (_, [at, around, task], inside) => {
    expect(metres).toBeCloseTo(44.48, 2);
    expect(outOfRange(at, around, task)).toBe(inside ? undefined : 'you are out of the range');
  });
});
