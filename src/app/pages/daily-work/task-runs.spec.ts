import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import { Messages } from '@app/providers/messages';
import { Cancelled } from '@app/providers/cancelled';
import type { TaskDay } from '@app/pages/daily-work/places/places.records';
import { Runs } from '@app/pages/daily-work/task-runs';
import { TaskParams } from '@app/pages/daily-work/work.records';

const [day, day_nm] = ['24-12-2026', 'Thursday'];
const listRoute = 'wf/fncs/tckt/runs/3';
const task: TaskParams = { wf: { wflw_id: 3 }, date: day, ctgry: { listRoute } };
const start = () => TestBed.inject(Runs).start(task, day);

async function reread(tasks: TaskDay['tasks']) {
  const before = { frmtd_dt: '23-12-2026', day_nm, tasks: [{ wflw_id: 3, wflw_rn_id: 6 }] };
  const data: TaskDay[] = [before, { frmtd_dt: day, day_nm, tasks }];
  await until(() => requestOf(listRoute).flush({ status: 200, data }));
}

const complete = (run: number) => until(() => requestOf(`wf/${run}/complete`).flush({ status: 200 }));

const begin = (insertId: number) =>
  until(() => requestOf('wf/user/workflow-run', 'POST').flush({ status: 200, data: { insertId } }));

it.each<[there: string, today: TaskDay['tasks'], begins: boolean]>([
  ['returns the run that is already running', [{ wflw_id: 3, wflw_rn_id: 7 }], false],
  [
    'returns the running run when the office has changed its schedule',
    [{ wflw_id: 3, wflw_rn_id: 7, schde_nm: '14:00 to 17:00' }],
    false,
  ],
  [
    'begins a run when only other schedules have one',
    ['06:00 to 10:00', '14:00 to 17:00'].map((schde_nm, i) => ({ wflw_id: 3, wflw_rn_id: i + 5, schde_nm })),
    true,
  ],
  [
    'begins a run when the earlier one is complete',
    [{ wflw_id: 3, wflw_rn_id: 5, today_wrk_end_in: 1 }],
    true,
  ],
  ['begins a run when the task has none', [{ wflw_id: 3, wflw_rn_id: null }], true],
])('Runs.start() %s', async (_, tasks, begins) => {
  const run = start();
  await reread(tasks);
  if (begins) await begin(7);
  const begun = await run;
  expect(begun).toMatchObject({ wflw_id: 3, wflw_rn_id: 7 });
  // Drafts are named after the schedule.
  expect(begun!.schde_nm).toBe(task.wf.schde_nm);
});

it("Runs.start() returns the run of the task's own schedule after a lost reply", async () => {
  const [morning, afternoon] = ['06:00 to 10:00', '14:00 to 17:00'].map((schde_nm) => ({
    wflw_id: 3,
    schde_nm,
  }));
  const startOf = (wf: typeof morning) => TestBed.inject(Runs).start({ ...task, wf }, day);
  const first = startOf(morning);
  await reread([morning, afternoon]);
  await begin(7);
  expect(await first).toMatchObject({ wflw_rn_id: 7 });

  const second = startOf(afternoon);
  await reread([{ ...morning, wflw_rn_id: 7 }, afternoon]);
  await until(() => requestOf('wf/user/workflow-run', 'POST').error());
  await reread([
    { ...morning, wflw_rn_id: 7 },
    { ...afternoon, wflw_rn_id: 8 },
  ]);
  expect(await second).toMatchObject({ wflw_rn_id: 8 });
});

it('Runs.start() returns the running run when the list of tasks has no dates', async () => {
  const run = start();
  const data = [{ frmtd_dt: null, details: [{ wflw_id: null, wfid: 3, wflw_rn_id: 7 }] }];
  await until(() => requestOf(listRoute).flush({ status: 200, data }));
  expect(await run).toMatchObject({ wflw_id: 3, wflw_rn_id: 7 });
});

it('Runs.start() reads the list that is named in a draft of an earlier app version', async () => {
  const listed = 'wf/Ctgry/runs/2026-12-24/1';
  const run = TestBed.inject(Runs).start({ ...task, ctgry: { listed } }, day);
  const data = [{ details: [{ wflw_id: 3, wflw_rn_id: 7 }] }];
  await until(() => requestOf(listed).flush({ status: 200, data }));
  expect(await run).toMatchObject({ wflw_rn_id: 7 });
});

it('Runs.start() opens the summary when a colleague has completed the task', async () => {
  const opened = vi.spyOn(TestBed.inject(Screens), 'open').mockResolvedValue(true);
  const run = start();
  const done = { wflw_id: 3, wflw_rn_id: 5, today_wrk_start_in: 1, today_wrk_end_in: 1 } as const;
  await reread([done]);
  expect(await run).toBeUndefined();
  expectNoRequests();
  const [address, record] = opened.mock.lastCall!;
  expect(address).toMatch(/runDetails$/);
  expect(record).toMatchObject({ data: done });
});

it('Runs.complete() sends one request after a double tap', async () => {
  const first = start();
  await reread([]);
  await begin(7);
  const run = (await first)!;
  const taps = Promise.allSettled([1, 2].map(() => TestBed.inject(Runs).complete(task, run)));
  await complete(7);
  expect(await taps).toMatchObject([{ value: true }, { reason: expect.any(Cancelled) }]);
  expectNoRequests();

  const next = start();
  await reread([{ wflw_id: 3, wflw_rn_id: 7, today_wrk_end_in: 1 }]);
  await begin(8);
  expect(await next).toMatchObject({ wflw_rn_id: 8 });
});

it('Runs.complete() completes a run again after the office has reopened it', async () => {
  const begun = { ...task, wf: { wflw_id: 3, wflw_rn_id: 7 } };
  for (let times = 0; times < 2; times++) {
    const run = (await TestBed.inject(Runs).start(begun, day))!;
    const completes = TestBed.inject(Runs).complete(begun, run);
    await complete(7);
    expect(await completes).toBe(true);
  }
});

it('Runs.start() returns undefined after 30 seconds without a reply', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const first = start();
  await reread([]);
  const request = await until(() => requestOf('wf/user/workflow-run', 'POST'));

  const of = { wf: { wflw_id: 4, wflw_rn_id: 9 } };
  const other = (await TestBed.inject(Runs).start(of, day))!;
  const completes = TestBed.inject(Runs).complete(of, other);
  await complete(9);
  expect(await completes).toBe(true);

  vi.advanceTimersByTime(30_000);
  expect(await first).toBeUndefined();
  const again = start();
  await reread([]);
  expectNoRequests();
  request.flush({ status: 200, data: { insertId: 7 } });
  expect(await again).toMatchObject({ wflw_rn_id: 7 });
});

it('Runs.start() returns the run that the server has stored when the reply was lost', async () => {
  const run = start();
  await reread([]);
  await until(() => requestOf('wf/user/workflow-run', 'POST').error());
  await reread([{ wflw_id: 3, wflw_rn_id: 7 }]);
  expect(await run).toMatchObject({ wflw_rn_id: 7 });
});

describe('when the server refuses the list of tasks', () => {
  const refuse = (status: number) =>
    until(() => requestOf(listRoute).flush({ message: 'Not yours' }, { status }));

  it.each([500, 403])('Runs.start() still begins a run after status %i', async (status) => {
    const asked = vi.spyOn(TestBed.inject(Messages), 'confirm').mockResolvedValue(true);
    const lost = start();
    await refuse(status);
    await until(() => requestOf('wf/user/workflow-run', 'POST').error());
    await refuse(status);
    expect(await lost).toBeUndefined();

    // The first request may have arrived, so the app asks before sending another.
    const again = start();
    await refuse(status);
    await refuse(status);
    await begin(7);
    expect(asked).toHaveBeenCalledOnce();
    const completes = TestBed.inject(Runs).complete(task, (await again)!);
    await complete(7);
    expect(await completes).toBe(true);
  });
});
