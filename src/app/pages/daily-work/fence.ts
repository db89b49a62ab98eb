import { isSet } from '@app/providers/same';
import { Point, distance, pointOf } from '@app/providers/position/point';

/** A place of work, with the circle around it (its fence) in which some tasks require their photos to be taken. */
interface FencedPlace {
  lat?: number;
  lng?: number;
  /** radius of the fence in metres */
  fnce_rng_ct?: number | null;
}

/**
 * Returns an error message if no photo can be taken at `here`, because it is outside the place's fence, or because the
 * location of the place is unknown. Returns undefined if the task allows photos anywhere.
 */
export function outOfRange(
  here: Point,
  place: FencedPlace,
  { fnce_rng_in }: { fnce_rng_in?: unknown },
): string | undefined {
  const centre = pointOf(place);
  const isInside = centre && distance(centre, here) <= (place.fnce_rng_ct ?? NaN);
  return isSet(fnce_rng_in) && !isInside ? 'you are out of the range' : undefined;
}
