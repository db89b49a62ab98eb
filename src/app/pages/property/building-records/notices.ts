import { ConstructionRecord } from './tavrol.records';

export interface Notice {
  label: string;
  issued?: string;
  /** where it can be opened; another system names the address, so only web addresses are taken */
  url?: string;
}

/** The notices that were served. The two marks for nothing differ in their case. */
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
