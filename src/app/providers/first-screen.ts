import { sameId } from './api-service/same-id';
import { User } from './api-service/session.records';

const PLANT_OPERATOR = 1000012;
const STATE_WASTE_OFFICER = 1000013;

/** Where a user's work starts. */
export function firstScreen({ roles }: User): string {
  if (roles?.app_mnu_home_pg) return roles.app_mnu_home_pg;
  if (sameId(roles?.rle_id, PLANT_OPERATOR)) return '/wastemanagment/selectplant';
  if (sameId(roles?.rle_id, STATE_WASTE_OFFICER)) return '/wastemanagment/state-home';
  return '/app/tabs/tickets';
}
