import { ConstructionRecord } from './tavrol.records';

export interface Notice {
  label: string;
  issued?: string;
  /** Web address of the document. Another system provides it, so anything but a web address is ignored. */
  url?: string;
}

/**
 * Returns the notices that were served. For a missing notice the server sends the address "NO DATA", for a missing date
 * "No data".
 */
export function noticesOf(record: ConstructionRecord): Notice[] {
  return [
    { label: 'Notice-1:', url: record.notice1, issued: record.notice1_srvd_dt },
    { label: 'Notice-2:', url: record.notice2, issued: record.notice2_srvd_dt },
  ]
    .filter(({ url }) => url !== 'NO DATA')
    .map(({ label, url, issued }) => ({
      label,
      issued: issued === 'No data' ? undefined : issued,
      url: /^https?:\/\//i.test(url ?? '') ? url : undefined,
    }));
}
