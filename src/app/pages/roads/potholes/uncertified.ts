import { isFlagSet } from '@app/providers/compare';
import { PotholeCertification } from './potholes.records';

export const filterUncertified = (potholes: readonly PotholeCertification[]) =>
  potholes.filter(({ crtfy_in, crtfy_ts }) => !isFlagSet(crtfy_in) || !crtfy_ts);
