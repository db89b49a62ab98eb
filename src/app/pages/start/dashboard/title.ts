import { NAMES } from '@app/providers/names';
import { isRole } from '@app/providers/roles';
import type { User } from '@app/providers/api-service/session.records';

/** Returns the app's name or, for a plant operator, the plant's. */
export const titleFor = (user: User | undefined) =>
  (isRole('plantOperator', user?.roles) && user?.lst_nm) || NAMES.app;
