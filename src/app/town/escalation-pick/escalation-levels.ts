import { sameId } from '../../providers/api-service/same-id';
import { EscalationUsers } from '../tickets/tickets.records';

/** Who something is escalated to. */
export interface EscalationChoice {
  /** 1 to 3 */
  level: number;
  id: number | string;
  name: string;
}

/** The levels that have a user. */
export function escalationLevels(users: EscalationUsers | null | undefined): EscalationChoice[] {
  if (!users) return [];
  const levels = [
    { level: 1, id: users.lvl1_usr_id, name: users.lvl1_usr ?? '' },
    { level: 2, id: users.lvl2_usr_id, name: users.lvl2_usr ?? '' },
    { level: 3, id: users.lvl3_usr_id, name: users.lvl3_usr ?? '' },
  ];
  return levels.filter((it): it is EscalationChoice => !!it.id && !sameId(it.id, 0));
}

/** Who is escalated to at a level. Someone who stands at two is escalated to at the higher one. */
export function escalationTo(
  users: EscalationUsers | null | undefined,
  picked: number | undefined,
): EscalationChoice | undefined {
  const levels = escalationLevels(users);
  const id = levels.find(({ level }) => level === picked)?.id;
  return levels.findLast((it) => sameId(it.id, id));
}
