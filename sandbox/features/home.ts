import { subDays } from 'date-fns/subDays';
import { format } from 'date-fns/format';
import type {
  AttendanceCount,
  GateDay,
  GateStaffDay,
  TaskDayCount,
} from '../../src/app/pages/home/home.records.ts';
import type { Api } from '../api.ts';
import type { MenuEntry } from '../feature.ts';

export const menu: MenuEntry[] = [{ name: 'Counts', address: '/app/tabs/home', group: 'Monitoring' }];

const TASKS = [
  [12, 12],
  [14, 11],
  [13, 13],
  [15, 9],
  [12, 10],
  [16, 15],
  [14, 5],
];

/** The user's last seven days; the last one is today. */
const taskDays = () =>
  TASKS.map(([Totalcount, Completedcount], i): TaskDayCount => {
    const day = subDays(new Date(), TASKS.length - 1 - i);
    return { Totalcount, Completedcount, frmtd_dt: format(day, 'dd MMM'), day_nm: format(day, 'EEEE') };
  });

export default (api: Api) =>
  api
    .get('wf/user/tasks/counts', taskDays)
    .post('kruv/attendnace/counts', (): AttendanceCount[] => [
      { tot_emp: 46, prsnt_ct: 41 },
      { tot_emp: 38, prsnt_ct: 35 },
    ])
    .get('external/zelt/gates-scan', (): GateDay[] => [
      { scnd_gts: 1804, tot_gts: 2310 },
      { scnd_gts: 2121, tot_gts: 2310 },
    ])
    .get('external/zelt/attendance', (): GateStaffDay[] => [
      { pr_cnt: 41, tot_cnt: 46 },
      { pr_cnt: 44, tot_cnt: 46 },
    ]);
