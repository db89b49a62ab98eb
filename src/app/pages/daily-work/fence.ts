import { isSet } from '@app/providers/same';
import { Point, distance, pointOf } from '@app/providers/position/point';

/** A place of work and how far its fence reaches, in metres. */
interface Fenced {
  lat?: number;
  lng?: number;
  fnce_rng_ct?: number | null;
}

/**
 * What to say where no photo may be taken: outside the fence, if the task has one. A place that isn't known
 * has no inside.
 */
export function outOfRange(
  here: Point,
  place: Fenced,
  { fnce_rng_in }: { fnce_rng_in?: unknown },
): string | undefined {
  const middle = pointOf(place);
  const isInside = middle && distance(middle, here) <= (place.fnce_rng_ct ?? NaN);
  return isSet(fnce_rng_in) && !isInside ? 'you are out of the range' : undefined;
}
