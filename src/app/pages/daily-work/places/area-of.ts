import { Area } from './places.records';

/** Ward and secretariat; a line may break between them. */
export const areaOf = ({ wrd_nm, svm_nm }: Area) => [wrd_nm, svm_nm].filter(Boolean).join('/\u200b');
