import { isSet } from '@app/providers/same';
import { CertifiedPothole } from './potholes.records';

export const uncertified = (potholes: readonly CertifiedPothole[]) =>
  potholes.filter(({ crtfy_in, crtfy_ts }) => !isSet(crtfy_in) || !crtfy_ts);
