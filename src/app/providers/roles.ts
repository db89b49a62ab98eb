import { sameId } from './compare';
import { Role } from './api-service/session.records';

/** The server's ids of the roles for which some screens differ. */
const ROLE_IDS = {
  sanitationOfficer: 5,
  /** declares and repairs a secretariat's potholes */
  wardEngineer: 15,
  /** responsible for a secretariat's workers */
  attendanceKeeper: 20,
  townCommissioner: 23,
  plantOperator: 1000012,
  stateWasteOfficer: 1000013,
  zonalCommissioner: 5000004,
} as const;

/** The server's ids for the area that a role is responsible for. */
const LEVEL_IDS = { secretariat: 1, town: 2, district: 3, state: 4 } as const;

export const isRole = (name: keyof typeof ROLE_IDS, role: Pick<Role, 'rle_id'> | undefined) =>
  sameId(role?.rle_id, ROLE_IDS[name]);

export const hasLevel = (level: keyof typeof LEVEL_IDS, role: Pick<Role, 'hrchy_id'> | undefined) =>
  sameId(role?.hrchy_id, LEVEL_IDS[level]);
