import { isSet, sameId } from '@app/providers/same';
import { CertifiedPothole, SurveyRoad } from './potholes.records';

export const uncertified = (potholes: readonly CertifiedPothole[]) =>
  potholes.filter(({ crtfy_in, crtfy_ts }) => !isSet(crtfy_in) || !crtfy_ts);

/** Whether any road's certificate has a new date. */
export const isCertifiedAgain = (before: readonly SurveyRoad[], now: readonly SurveyRoad[]) =>
  now.some(
    ({ rd_id, crtfyts }) =>
      crtfyts && !before.some((road) => sameId(road.rd_id, rd_id) && road.crtfyts === crtfyts),
  );
