import { TestBed } from '@angular/core/testing';
import { requestOf, until } from '@testing/server';
import type { TaskDay } from '@app/pages/daily-work/places/places.records';
import { Runs } from '@app/pages/daily-work/run';

it.each<[there: string, today: TaskDay['tasks'], begins: boolean]>([
  ['has begun', [{ wflw_id: 3, wflw_rn_id: 7 }], false],
  ['has not', [{ wflw_id: 3, wflw_rn_id: null }], true],
])('a run whose start got no reply, and %s at the server, goes on', async (_, tasks, begins) => {
  const [day, day_nm] = ['24-12-2026', 'Thursday'];
  const start = () => TestBed.inject(Runs).start(task, day);
  const task = { wflw_id: 3 };
  const lost = start();
  requestOf('wf/user/workflow-run', 'POST').error();
  expect(await lost).toBeUndefined();

  const run = start();
  const before = { frmtd_dt: '23-12-2026', day_nm, tasks: [{ wflw_id: 3, wflw_rn_id: 6 }] };
  const data: TaskDay[] = [before, { frmtd_dt: day, day_nm, tasks }];
  requestOf('wf/fncs/tckt/runs/3').flush({ status: 200, data });
  if (begins)
    await until(() =>
      requestOf('wf/user/workflow-run', 'POST').flush({ status: 200, data: { insertId: 7 } }),
    );
  expect(await run).toMatchObject({ wflw_id: 3, wflw_rn_id: 7 });
});
