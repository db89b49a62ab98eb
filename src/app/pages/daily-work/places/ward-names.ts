import { WardNames } from './places.records';

/** Returns the names of ward and secretariat. The invisible character allows a line break between them. */
export const wardNames = ({ wrd_nm, svm_nm }: WardNames) => [wrd_nm, svm_nm].filter(Boolean).join('/\u200b');
