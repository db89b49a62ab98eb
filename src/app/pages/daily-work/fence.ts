import { isFlagSet } from '@app/providers/compare';
import { Point, distance, pointOf } from '@app/providers/position/point';

/** Some tasks only allow photos inside the fence, a circle around the place of work. */
interface FencedPlace {
  lat?: number;
  lng?: number;
  /** radius of the fence in metres */
  fnce_rng_ct?: number | null;
}

/** Returns an error message if the task doesn't allow photos at `userPoint`. */
export function outOfRangeMessage(
  userPoint: Point,
  place: FencedPlace,
  { fnce_rng_in }: { fnce_rng_in?: unknown },
): string | undefined {
  const centre = pointOf(place);
  const isInside = centre && distance(centre, userPoint) <= (place.fnce_rng_ct ?? NaN);
  return isFlagSet(fnce_rng_in) && !isInside ? 'you are out of the range' : undefined;
}
