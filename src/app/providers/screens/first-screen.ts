import { isRole } from '../roles';
import { isFlagSet } from '../compare';
import { Session } from '../api-service/session';

export const NEW_PASSWORD_ADDRESS = '/login/updatepassword';

/** Returns the address of the next login step, or of the role's first screen after the login. */
export function firstScreenAddress(session: Session): string {
  const user = session.user();
  if (!user) return '/userlogin';
  if (!session.isLoggedIn()) return isFlagSet(user.chnge_pwd_in) ? NEW_PASSWORD_ADDRESS : '/pstn';
  if (!session.hasPosition()) return '/app/tabs/grievances';
  if (user.roles?.app_mnu_home_pg) return user.roles.app_mnu_home_pg;
  if (isRole('plantOperator', user.roles)) return '/wastemanagment/selectplant';
  if (isRole('stateWasteOfficer', user.roles)) return '/wastemanagment/state-home';
  return '/app/tabs/tickets';
}
