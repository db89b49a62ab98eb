import { WardNames } from './places.records';

/** Ward and secretariat; a line may break between them. */
export const wardNames = ({ wrd_nm, svm_nm }: WardNames) => [wrd_nm, svm_nm].filter(Boolean).join('/\u200b');
