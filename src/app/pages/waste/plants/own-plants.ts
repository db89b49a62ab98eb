import { isRole } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import type { Session } from '@app/providers/api-service/session';

/** Where the plants are listed that a user looks after: an operator's own, else those of the town. */
export const ownPlants = ({ role, user }: Session): string =>
  isRole('plantOperator', role())
    ? route`admin/app/wasteprocessing/plant-list-by-user/${user()?.usr_id}`
    : 'admin/app/wasteprocessing/plants/list';

/** All that is known of a plant. */
export const plantOf = (plnt_id: number | undefined) =>
  route`admin/app//wasteprocessing/plant-details/${plnt_id}`;
