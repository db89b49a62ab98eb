import { isSet, sameId } from '@app/providers/same';
import { CertifiedPothole, SurveyRoad } from './potholes.records';

/** Returns the potholes that aren't certified yet, or whose certificate has no date. */
export const uncertified = (potholes: readonly CertifiedPothole[]) =>
  potholes.filter(({ crtfy_in, crtfy_ts }) => !isSet(crtfy_in) || !crtfy_ts);

/** Whether any road has a new certificate: one with another date than in `before`. */
export const isCertifiedAgain = (before: readonly SurveyRoad[], now: readonly SurveyRoad[]) =>
  now.some(
    ({ rd_id, crtfyts }) =>
      crtfyts && !before.some((road) => sameId(road.rd_id, rd_id) && road.crtfyts === crtfyts),
  );
