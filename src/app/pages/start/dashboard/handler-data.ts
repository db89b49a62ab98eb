import type { HandlerData } from './work-dashboard.records';

/**
 * Returns a reply's data if a card can show it: rows, or a record with `counts` or `resData`. Otherwise returns `[]`.
 */
export function handlerData(data: unknown): HandlerData {
  if (Array.isArray(data)) return data;
  const record = data as { counts?: unknown; resData?: unknown } | null | undefined;
  return record?.counts || record?.resData ? record : [];
}
