import { isSet, sameId } from '@app/providers/same';
import { CertifiedPothole, SurveyRoad } from './potholes.records';

/** The potholes that wait for their certificate: one without its time is none. */
export const uncertified = (potholes: readonly CertifiedPothole[]) =>
  potholes.filter(({ crtfy_in, crtfy_ts }) => !isSet(crtfy_in) || !crtfy_ts);

/** Whether the roads tell of another certificate than before: on the same day it may look the same. */
export const isCertifiedAgain = (before: readonly SurveyRoad[], now: readonly SurveyRoad[]) =>
  now.some(
    ({ rd_id, crtfyts }) =>
      crtfyts && !before.some((road) => sameId(road.rd_id, rd_id) && road.crtfyts === crtfyts),
  );
