import type { HandlerData } from './work-dashboard.records';

/** Returns the data of a reply if a card can show it: rows, or a record with `counts` or `resData`. If not, `[]`. */
export function handlerData(data: unknown): HandlerData {
  if (Array.isArray(data)) return data;
  const record = data as { counts?: unknown; resData?: unknown } | null | undefined;
  return record?.counts || record?.resData ? record : [];
}
