import { isSet, sameId } from '@app/providers/same';
import { CertifiedPothole, SurveyRoad } from './potholes.records';

/** Returns the potholes without a dated certificate. */
export const uncertified = (potholes: readonly CertifiedPothole[]) =>
  potholes.filter(({ crtfy_in, crtfy_ts }) => !isSet(crtfy_in) || !crtfy_ts);

/** Whether any road was certified since `before` was loaded. Misses a second certificate on the same day. */
export const isCertifiedAgain = (before: readonly SurveyRoad[], now: readonly SurveyRoad[]) =>
  now.some(
    ({ rd_id, crtfyts }) =>
      crtfyts && !before.some((road) => sameId(road.rd_id, rd_id) && road.crtfyts === crtfyts),
  );
