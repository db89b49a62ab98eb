import type { GateScanCounts, CollectionStaffCounts } from '@app/pages/start/counts/home.records';
import type { Api } from '../api.ts';
import type { MenuEntry } from '../feature.ts';

export const menu: MenuEntry[] = [{ name: 'Counts', address: '/app/tabs/home', group: 'Monitoring' }];

export default (api: Api) =>
  api
    .get('external/zelt/gates-scan', (): GateScanCounts[] => [
      { scnd_gts: 1804, tot_gts: 2310 },
      { scnd_gts: 2121, tot_gts: 2310 },
    ])
    .get('external/zelt/attendance', (): CollectionStaffCounts[] => [
      { pr_cnt: 41, tot_cnt: 46 },
      { pr_cnt: 44, tot_cnt: 46 },
    ]);
