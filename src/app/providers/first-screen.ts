import { isRole } from './api-service/roles';
import { User } from './api-service/session.records';

/** Where a user's work starts. */
export function firstScreen({ roles }: User): string {
  if (roles?.app_mnu_home_pg) return roles.app_mnu_home_pg;
  if (isRole('plantOperator', roles)) return '/wastemanagment/selectplant';
  if (isRole('stateWasteOfficer', roles)) return '/wastemanagment/state-home';
  return '/app/tabs/tickets';
}
