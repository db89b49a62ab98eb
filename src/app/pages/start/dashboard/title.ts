import { ORGANISATION_NAMES } from '@app/providers/names';
import { isRole } from '@app/providers/roles';
import type { User } from '@app/providers/api-service/session.records';

/** Returns the app's name. A plant's operator sees the name of the plant instead. */
export const titleFor = (user: User | undefined) =>
  (isRole('plantOperator', user?.roles) && user?.lst_nm) || ORGANISATION_NAMES.app;
