import { TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { expectNoRequests, requestOf, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import { TaskListParams } from '@app/town/screen-params.records';
import { CategoryRunGroup } from '@app/pages/daily-work/work.records';
import CategoryRunPage from './category-run.page';

let comeBack: () => void;

async function open(tasks: TaskListParams) {
  await TestBed.inject(Screens).open('/tasks', tasks);
  const screen = TestBed.createComponent(CategoryRunPage);
  screen.autoDetectChanges();
  comeBack = () => enterScreen(screen);
  comeBack();
  return screen.nativeElement as HTMLElement;
}

it('CategoryRunPage counts the listed tasks when the server has no counts for the day', async () => {
  const day = { frmtd_dt: '24-12-2026', day_nm: 'Thursday' };
  const tasks: TaskListParams = { fnce_ctgry_id: 7, date: day.frmtd_dt, data: day };
  const screen = await open(tasks);
  const text = () => screen.textContent;
  expect(text()).not.toContain('Assigned');

  const [done, pending] = [{ wflw_id: 1 }, { wflw_id: 2 }];
  const data: CategoryRunGroup[] = [{ details: [done, pending], completed: [done], pending: [pending] }];
  await until(() => requestOf('wf/Ctgry/runs/2026-12-24/7').flush({ status: 200, data }));
  requestOf('wf/user/tasks/counts/7/24-12-2026').error();
  await until(() => expect(text()).toMatch(/Assigned -2\s*Completed -1\s*Pending-1/));
});

describe('CategoryRunPage for all categories', () => {
  const data = { frmtd_dt: '24-12-2026', day_nm: 'Thursday', Totalcount: 13 };
  const tasksOf = (kind: number) => until(() => requestOf(`wf/Ctgry/runs/2026-12-24/${kind}`));
  const kinds = [
    { fnce_ctgry_id: 1, fnce_ctgry_nm: 'Sweeping' },
    { fnce_ctgry_id: 7, fnce_ctgry_nm: 'Drains' },
  ];
  const sweeping = [{ fnce_ctgry_nm: 'Sweeping', details: [{ wfid: 3, wfnm: 'Mill Road' }] }];

  it.each<[says: string, reply: object]>([
    ['is refused', { status: 500, message: 'No such category' }],
    ['is empty although the server counts tasks', { status: 200, data: [] }],
  ])('loads the tasks of each category separately when the list of all tasks %s', async (_, reply) => {
    const screen = await open({ date: data.frmtd_dt, data });
    (await tasksOf(0)).flush(reply);
    await until(() => requestOf('wf/fncs/ctgry').flush({ status: 200, data: kinds }));
    (await tasksOf(1)).flush({ status: 200, data: sweeping });
    (await tasksOf(7)).error();
    await until(() => expect(screen.textContent).toMatch(/Some tasks are missing: Drains\..*Mill Road/s));
  });

  it('keeps showing the tasks of a category when they fail to reload', async () => {
    const screen = await open({ date: data.frmtd_dt, data });
    const load = async (isAgain = false) => {
      (await tasksOf(0)).flush({ status: 500 });
      await until(() => requestOf('wf/fncs/ctgry').flush({ status: 200, data: kinds }));
      (await tasksOf(7)).flush({ status: 200, data: [{ fnce_ctgry_nm: 'Drains', details: [{ wfid: 4 }] }] });
      const request = await tasksOf(1);
      if (isAgain) request.error();
      else request.flush({ status: 200, data: sweeping });
    };
    await load();
    await until(() => expect(screen.textContent).toContain('Mill Road'));
    comeBack();
    await load(true);
    await until(() => expect(screen.textContent).toMatch(/may be out of date.*Mill Road/s));
  });

  it.each([
    ['number', 0],
    ['text', '0'],
  ])('shows no tasks when the server sends the count 0 as a %s', async (_, count) => {
    const screen = await open({ date: data.frmtd_dt, data: { ...data, Totalcount: count as number } });
    (await tasksOf(0)).flush({ status: 200, data: [] });
    requestOf('wf/user/tasks/counts').error();
    await until(() => expect(screen.textContent).toContain('No assigned tasks for this date'));
    expectNoRequests();
  });
});
