import { isValid } from 'date-fns/isValid';
import { isRole } from '@app/providers/roles';

/** One commissioner's field visits on one day. */
export interface CommissionerVisitRow {
  rle_id: number;
  visits: number;
  /** why the commissioner is away, such as "On leave" */
  exception?: string | null;
  /** date and time of the first visit */
  fst_v_ts?: string | null;
}

/** The figures about commissioners' visits, in display order. */
const VISIT_CLASSES = [
  'all',
  'visited',
  'notVisited',
  'exception',
  'beforeEarly',
  'afterEarly',
  'afterLate',
] as const;

type VisitClass = (typeof VISIT_CLASSES)[number];

const CLASS_LABELS: Record<VisitClass, string> = {
  all: 'Total ULBs/\u200bZones',
  visited: 'Visited',
  notVisited: 'Not Visited',
  exception: 'Leave / Exception',
  beforeEarly: 'Before 6:30 AM',
  afterEarly: 'After 6:30 AM',
  afterLate: 'After 10:00 AM',
};

export function visitClassesOf(row: CommissionerVisitRow, isAway = !!row.exception): VisitClass[] {
  const classes: VisitClass[] = ['all'];
  if (row.visits > 0) classes.push('visited');
  else if (!isAway) classes.push('notVisited');
  if (isAway) classes.push('exception');
  const firstVisit = new Date(row.fst_v_ts?.replace(' ', 'T') ?? '');
  if (isValid(firstVisit)) classes.push(classifyByTime(firstVisit));
  return classes;
}

export function createVisitFigures<Row extends CommissionerVisitRow>(
  rows: readonly Row[],
  classesOf = (row: Row) => visitClassesOf(row),
): { visitClass: VisitClass; label: string; value: number | string }[] {
  const classes = rows.flatMap(classesOf);
  const count = (role: Parameters<typeof isRole>[0]) => rows.filter((row) => isRole(role, row)).length;
  const commissioners = `${count('townCommissioner')}/${count('zonalCommissioner')}`;
  return VISIT_CLASSES.map((visitClass) => ({
    visitClass,
    label: CLASS_LABELS[visitClass],
    value: visitClass === 'all' ? commissioners : classes.filter((one) => one === visitClass).length,
  }));
}

function classifyByTime(firstVisit: Date): VisitClass {
  const minutes = firstVisit.getHours() * 60 + firstVisit.getMinutes();
  if (minutes < 6.5 * 60) return 'beforeEarly';
  return minutes < 10 * 60 ? 'afterEarly' : 'afterLate';
}
