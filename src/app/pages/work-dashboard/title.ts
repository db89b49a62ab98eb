import { sameId } from '../../providers/api-service/same-id';
import type { User } from '../../providers/api-service/session.records';

const PLANT_OPERATOR = 1000012;

export const isPlantOperator = (user: User | undefined) => sameId(user?.roles?.rle_id, PLANT_OPERATOR);

/** A dashboard's title: a plant operator sees the plant's name. */
export const titleFor = (user: User | undefined) => (isPlantOperator(user) && user?.lst_nm) || 'OV Trelvo';
