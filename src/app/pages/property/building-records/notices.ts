import { ConstructionRecord } from './tavrol.records';

export interface Notice {
  label: string;
  issueDate?: string;
  /** web address of the document; undefined if the server sends no valid one */
  url?: string;
}

/** Returns the notices that were served. The server sends "NO DATA" for a missing one. */
export function noticesOf(record: ConstructionRecord): Notice[] {
  return [
    { label: 'Notice-1:', url: record.notice1, issueDate: record.notice1_srvd_dt },
    { label: 'Notice-2:', url: record.notice2, issueDate: record.notice2_srvd_dt },
  ]
    .filter(({ url }) => url !== 'NO DATA')
    .map(({ label, url, issueDate }) => ({
      label,
      issueDate: issueDate === 'No data' ? undefined : issueDate,
      url: /^https?:\/\//i.test(url ?? '') ? url : undefined,
    }));
}
