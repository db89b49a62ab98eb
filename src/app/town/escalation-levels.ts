import { sameId } from '@app/providers/compare';
import { EscalationUsers } from './tickets/tickets.records';

/** An escalation level, with the user who receives the ticket or task. */
export interface EscalationLevel {
  /** the level, from 1 to 3 */
  id: number;
  name: string;
  usr_id: number | string;
}

export function toEscalationLevels(rows: EscalationUsers[] | null): EscalationLevel[] {
  const users = rows?.at(0);
  const levels = [
    { id: 1, name: users?.lvl1_usr ?? '', usr_id: users?.lvl1_usr_id },
    { id: 2, name: users?.lvl2_usr ?? '', usr_id: users?.lvl2_usr_id },
    { id: 3, name: users?.lvl3_usr ?? '', usr_id: users?.lvl3_usr_id },
  ];
  return levels.filter((it): it is EscalationLevel => !!it.usr_id && !sameId(it.usr_id, 0));
}

/** Returns the highest level of the user who has the selected one. */
export function highestLevelOfSelectedUser(
  levels: EscalationLevel[],
  selectedLevelId: number | string,
): EscalationLevel | undefined {
  const usr_id = levels.find(({ id }) => sameId(id, selectedLevelId))?.usr_id;
  return levels.findLast((it) => sameId(it.usr_id, usr_id));
}
