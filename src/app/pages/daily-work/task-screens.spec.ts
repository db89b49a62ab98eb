import { taskScreenOf } from '@app/pages/daily-work/task-screens';
import { WorkflowTask } from '@app/pages/daily-work/work.records';

const PLANT = 'app/tabs/tickets/Location-Monitoring/category/wtp';

describe('taskScreenOf()', () => {
  it.each<[string, begun: string, ended: string, handler: string | null, screen: RegExp]>([
    ['the work screen when the task has not begun', '0', '0', '', /workRun$/],
    ['the work screen when the task has begun', '1', '0', null, /workRun$/],
    ["the task's own screen when it has one", '1', '0', PLANT, /category.wtp$/],
    ['the summary when the task is completed', '1', '1', PLANT, /runDetails$/],
  ])('returns %s', (_, today_wrk_start_in, today_wrk_end_in, hndlr_txt, screen) => {
    const [address] = taskScreenOf({ today_wrk_start_in, today_wrk_end_in, hndlr_txt }, {});
    expect(address).toMatch(screen);
  });

  it('fills in wflw_id and wflw_nm when the list calls them wfid and wfnm', () => {
    const task: WorkflowTask = { wfid: 7, wfnm: 'Market Street', wflw_id: undefined };
    const day = { frmtd_dt: '24-12-2026' };
    const named = { wflw_id: 7, wflw_nm: 'Market Street' };
    expect(taskScreenOf(task, day, '01-01-2026')[1]).toMatchObject({
      wf: named,
      date: '24-12-2026',
      ctgry: day,
    });
    expect(taskScreenOf(task, {}, '01-01-2026')[1]).toMatchObject({ wf: named, date: '01-01-2026' });
  });
});
