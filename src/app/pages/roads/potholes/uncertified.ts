import { isSet } from '@app/providers/same';
import { CertifiedPothole } from './potholes.records';

/** The potholes that wait for their certificate: one without its time is none. */
export const uncertified = (potholes: readonly CertifiedPothole[]) =>
  potholes.filter(({ crtfy_in, crtfy_ts }) => !isSet(crtfy_in) || !crtfy_ts);
