import { NAMES } from '@app/providers/names';
import { isRole } from '@app/providers/roles';
import type { User } from '@app/providers/api-service/session.records';

/** A dashboard's title: a plant operator sees the plant's name. */
export const titleFor = (user: User | undefined) =>
  (isRole('plantOperator', user?.roles) && user?.lst_nm) || NAMES.app;
