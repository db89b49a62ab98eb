import { formatDate } from '@app/providers/days';
import { FieldVisit } from './field-visits.records';

export interface VisitDay {
  /** date in the phone's time zone, as `2026-12-24` */
  day: string;
  visits: FieldVisit[];
}

export function groupVisitsByDay(visits: readonly FieldVisit[]): VisitDay[] {
  const timeOf = ({ date }: FieldVisit) => formatDate(date, 'order');
  const days = new Map<string, FieldVisit[]>();
  for (const visit of [...visits].sort((a, b) => timeOf(b).localeCompare(timeOf(a)))) {
    const day = formatDate(visit.date, 'server');
    days.set(day, [...(days.get(day) ?? []), visit]);
  }
  return [...days].map(([day, visits]) => ({ day, visits }));
}
