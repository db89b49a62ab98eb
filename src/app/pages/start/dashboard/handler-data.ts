import type { HandlerData } from './work-dashboard.records';

/** What a card takes for its figures: rows, or a record that has some; everything else counts as no rows. */
export function handlerData(data: unknown): HandlerData {
  if (Array.isArray(data)) return data;
  const record = data as { counts?: unknown; resData?: unknown } | null | undefined;
  return record?.counts || record?.resData ? record : [];
}
