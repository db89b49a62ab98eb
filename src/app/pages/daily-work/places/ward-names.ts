import { WardNames } from './places.records';

/** The invisible character allows a line break between the two names. */
export const formatWardNames = ({ wrd_nm, svm_nm }: WardNames) =>
  [wrd_nm, svm_nm].filter(Boolean).join('/\u200b');
