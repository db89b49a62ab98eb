import { TestBed } from '@angular/core/testing';
import { enter } from '@testing/screen';
import { requestOf, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import { TasksOf } from '@app/town/handed.records';
import { CategoryRunGroup } from '@app/pages/daily-work/work.records';
import { CategoryRunPage } from './category-run.page';

it('counts what is listed when nobody else has counted the day', async () => {
  const day = { frmtd_dt: '24-12-2026', day_nm: 'Thursday' };
  const tasks: TasksOf = { fnce_ctgry_id: 7, date: day.frmtd_dt, data: day };
  await TestBed.inject(Screens).open('/tasks', tasks);
  const screen = TestBed.createComponent(CategoryRunPage);
  const text = () => screen.nativeElement.textContent;
  screen.autoDetectChanges();
  enter(screen);
  expect(text()).not.toContain('Assigned');

  const [done, open] = [{ wflw_id: 1 }, { wflw_id: 2 }];
  const data: CategoryRunGroup[] = [{ details: [done, open], completed: [done], pending: [open] }];
  await until(() => requestOf('wf/Ctgry/runs/2026-12-24/7').flush({ status: 200, data }));
  requestOf('wf/user/tasks/counts/7/24-12-2026').error();
  await until(() => expect(text()).toMatch(/Assigned -2\s*Completed -1\s*Pending-1/));
});
