import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { isLegacyFlagSet } from '@app/providers/legacy-values';
import { Assessment, AssessmentRow, Id } from './assessments.records';

/** The server replies with the record, or with a list that only contains that record. */
export const assessmentRoute = (asmnt_id: Id) => route`assessments/details/${asmnt_id}`;
export type AssessmentReply = Assessment | Assessment[];
export const unwrapAssessment = (data: AssessmentReply | null) => [data].flat()[0] ?? null;
/** Returns the property as it is now; null if it was deleted, undefined if it can't be read. */
export async function rereadAssessment(
  reader: FreshReader,
  asmnt_id: Id,
): Promise<Assessment | null | undefined> {
  const data = await reader.get<AssessmentReply>(assessmentRoute(asmnt_id));
  return data && unwrapAssessment(data);
}
export const assessmentNumberOf = ({ asmnt_nu, asmnt_id }: AssessmentRow) => `${asmnt_nu || asmnt_id}`;
export const nameOf = ({ asmnt_nu, hs_nu, owners }: Assessment) =>
  `${asmnt_nu || ['–', hs_nu || owners?.[0]?.ownr_nm].filter(Boolean).join(' ')}`;

export const formatItemCount = ({ length }: readonly unknown[]) => (length ? ` · ${length} items` : '');

export type Status = 'Assessed' | 'Unassessed' | 'Underassessed';

export function statusOf({ undr_asd_in, unasd_in }: AssessmentRow): Status {
  if (isLegacyFlagSet(undr_asd_in)) return 'Underassessed';
  return isLegacyFlagSet(unasd_in) ? 'Unassessed' : 'Assessed';
}

export const toneOf = (row: AssessmentRow) => (statusOf(row) === 'Assessed' ? 'success' : 'warning');

/** A property with the text to search. */
interface SearchableAssessment {
  row: AssessmentRow;
  isAssessed: boolean;
  searchableText: string;
}

export function toSearchable(rows: readonly AssessmentRow[]): SearchableAssessment[] {
  return rows.map((row) => ({
    row,
    isAssessed: statusOf(row) === 'Assessed',
    searchableText: [row.asmnt_id, row.asmnt_nu, row.hh_id, row.asmnt_usg_nm]
      .map((it) => it || '')
      .join('\n')
      .toLowerCase(),
  }));
}

const { compare } = new Intl.Collator();

export const sortByNumber = (rows: readonly AssessmentRow[]) =>
  rows.toSorted((a, b) => compare(`${a.asmnt_nu ?? ''}`, `${b.asmnt_nu ?? ''}`));

export interface Filter {
  search: string;
  status: 'all' | 'assessed' | 'unassessed';
  usage: string;
}

export function filterAssessments(
  all: readonly SearchableAssessment[],
  { search, status, usage }: Filter,
): AssessmentRow[] {
  const searchedText = search.trim().toLowerCase();
  return all
    .filter(
      ({ row, searchableText }) =>
        // Properties that are taxed too low also count as assessed.
        (status === 'all' || sameId(row.unasd_in, status === 'assessed' ? 0 : 1)) &&
        (!usage || row.asmnt_usg_nm === usage) &&
        searchableText.includes(searchedText),
    )
    .map(({ row }) => row);
}

export function usagesOf(rows: readonly AssessmentRow[]): string[] {
  return [...new Set(rows.map((it) => it.asmnt_usg_nm ?? ''))].filter((it) => it.trim()).toSorted();
}
