import { isRole } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import type { Session } from '@app/providers/api-service/session';

/** Returns the route of the user's plants: an operator's own, or the town's. */
export const ownPlantsRoute = ({ role, user }: Session): string =>
  isRole('plantOperator', role())
    ? route`admin/app/wasteprocessing/plant-list-by-user/${user()?.usr_id}`
    : 'admin/app/wasteprocessing/plants/list';

export const plantRoute = (plnt_id: number | undefined) =>
  route`admin/app//wasteprocessing/plant-details/${plnt_id}`;
