import type { CardData } from './work-dashboard.records';

/** Returns a reply's data, or `[]` if a card can't show it. */
export function toCardData(data: unknown): CardData {
  if (Array.isArray(data)) return data;
  const record = data as { counts?: unknown; resData?: unknown } | null | undefined;
  return record?.counts || record?.resData ? record : [];
}
