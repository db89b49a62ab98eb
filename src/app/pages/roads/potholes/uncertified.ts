import { isSet, sameId } from '@app/providers/same';
import { CertifiedPothole, SurveyRoad } from './potholes.records';

/** Returns the potholes that still have to be certified. A certificate without a date doesn't count. */
export const uncertified = (potholes: readonly CertifiedPothole[]) =>
  potholes.filter(({ crtfy_in, crtfy_ts }) => !isSet(crtfy_in) || !crtfy_ts);

/**
 * Whether any road was certified since `before` was loaded. A second certificate on the same day isn't noticed, because
 * roads only contain the date of the latest one.
 */
export const isCertifiedAgain = (before: readonly SurveyRoad[], now: readonly SurveyRoad[]) =>
  now.some(
    ({ rd_id, crtfyts }) =>
      crtfyts && !before.some((road) => sameId(road.rd_id, rd_id) && road.crtfyts === crtfyts),
  );
