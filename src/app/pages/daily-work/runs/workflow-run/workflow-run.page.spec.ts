import { ComponentFixture, TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { expectNoRequests, requestOf, requestsOf, settle, tap, until } from '@testing/server';
import { Messages } from '@app/providers/messages';
import { Screens } from '@app/providers/screens/screens';
import { TaskParams } from '@app/pages/daily-work/work.records';
import WorkflowRunPage from './workflow-run.page';

const SAVE = 'wf/user/workflow-run/stage';
const RUNS = 'wf/fncs/tckt/runs/3';
const STAGES = 'wf/user/current/workflow-run/7/2026-12-24';
const OPTIONAL_STAGE = 3;

describe('WorkflowRunPage', () => {
  let screen: ComponentFixture<WorkflowRunPage>;
  const button = (text: string) => () =>
    [...document.querySelectorAll<HTMLElement>('ion-button, ion-alert button')].find(
      (it) => it.textContent.trim() === text,
    );
  const reply = (data?: unknown) => ({ status: 200, data });

  async function open(...saved: boolean[]) {
    const today_wrk_start_in = saved.length ? 1 : 0;
    const record: TaskParams = {
      wf: { wflw_id: 3, wflw_rn_id: 7, today_wrk_start_in, act_srtr_ts: '2026-12-24T08:00:00' },
      date: '24-12-2026',
    };
    await TestBed.inject(Screens).open('/run', record);
    screen = TestBed.createComponent(WorkflowRunPage);
    screen.autoDetectChanges();
    enterScreen(screen);
    await settle();
    if (saved.length) requestOf(STAGES).flush(reply(stagesOf(...saved)));
  }

  const timed = (stages: object[]) => stages.map((stage) => ({ ...stage, strt_end_btn_in: 1 }));
  const stagesOf = (...saved: boolean[]) =>
    saved.map((isSaved, i) => ({
      stge_id: i,
      wflw_rn_stge_id: isSaved ? 70 + i : null,
      stge_rqrd_in: i === OPTIONAL_STAGE ? 0 : 1,
    }));

  /** Saves the expanded stage. `saved`: for each stage, whether the server has it. */
  async function save(...saved: boolean[]) {
    await tap(button('Save'));
    await until(() => requestOf(RUNS).flush(reply([])));
    const stages = stagesOf(...saved).map((stage) => ({ ...stage, stge_id: `${stage.stge_id}` }));
    await until(() => requestOf(STAGES).flush(reply(stages)));
    return until(() => requestOf(SAVE, 'POST'));
  }

  const complete = () => until(() => requestOf('wf/7/complete'));

  it('stays open until the server has completed the run', async () => {
    const navigatedBack = vi.spyOn(TestBed.inject(Screens), 'navigateBack').mockResolvedValue(true);
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    await open(true, false, false);
    (await save(true, false, false)).flush({ status: 500, message: 'Photo not readable' });
    await until(() => expect(toast).toHaveBeenCalledWith('Photo not readable', 3000, expect.anything()));
    await settle();
    expectNoRequests();

    (await save(true, false, false)).flush(reply());
    await until(() => requestOf(STAGES).error());
    (await save(true, true, false)).flush(reply());
    (await complete()).flush({ status: 500 });
    await settle();
    expect(navigatedBack).not.toHaveBeenCalled();

    await tap(button('Complete'));
    (await complete()).flush(reply());
    await tap(button('OK'));
    await until(() => expect(navigatedBack).toHaveBeenCalled());
  });

  it('can complete a task without its optional stage', async () => {
    await open(true, true, true, false);
    await tap(button('Complete'));
    (await complete()).flush(reply());
    await until(() => expect(button('OK')()).toBeTruthy());
  });

  it('saves the expanded stage when its position in the list has changed', async () => {
    vi.useFakeTimers({ now: new Date('2026-12-24T08:00:00Z'), toFake: ['Date'] });
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    await open();
    requestOf('wf/stages/3/24-12-2026').flush(reply(timed(stagesOf(false, false))));
    const headings = () => screen.nativeElement.querySelectorAll('app-stages li > button');
    await tap(() => headings()[1]);
    await settle();
    vi.setSystemTime('2026-12-24T09:00:00Z');
    await tap(button('Save'));
    await settle();
    expect(toast).not.toHaveBeenCalled();

    const run = timed([{ stge_id: 9 }, ...stagesOf(true, false)]);
    requestOf(STAGES).flush(reply(run));
    await until(() => requestOf(RUNS).flush(reply([])));
    await until(() => requestOf(STAGES).flush(reply(run)));
    const { data } = await until(() => requestOf(SAVE, 'POST'));
    expect(data.stagDtls).toMatchObject({ stge_id: 1, act_strt_ts: '2026-12-24T08:00:00.000Z' });
  });

  it('shows a stage as saved when the server has stored it but the reply was lost', async () => {
    await open(false, false);
    (await save(false, false)).error();
    await until(() => requestOf(STAGES).error());
    await until(() => expect(document.querySelector('ion-toast')?.message).toContain('may be done already'));
    const heading = () => screen.nativeElement.querySelector('app-stages button') as HTMLElement;
    await tap(heading);
    await settle();
    await tap(heading);
    const answer = () => requestOf(STAGES).flush(reply(stagesOf(true, false)));
    await until(answer); // the app checks whether the stage was saved
    await until(answer);
    await until(() => expect(heading().textContent).toContain('Saved'));
  });

  it('sends nothing when the stage cannot be read again', async () => {
    await open(false);
    await tap(button('Save'));
    await until(() => requestOf(RUNS).error());
    await until(() => requestOf(STAGES).error());
    await until(() =>
      expect(document.querySelector('ion-toast')?.message).toContain('Not sent: the server did not answer'),
    );
    expectNoRequests();
  });

  it('still saves a stage when a colleague has completed the run', async () => {
    await open(false);
    await tap(button('Save'));
    const tasks = [{ wflw_id: 3, wflw_rn_id: 7, today_wrk_start_in: 1, today_wrk_end_in: 1 }];
    await until(() => requestOf(RUNS).flush(reply([{ frmtd_dt: '24-12-2026', tasks }])));
    await until(() => requestOf(STAGES).flush(reply([])));
    await until(() => requestOf(SAVE, 'POST'));
  });

  it('begins only one run when the user opens the same task twice', async () => {
    await open(false);
    const openAnew = async (wflw_id: number) => {
      await TestBed.inject(Screens).open('/place');
      await TestBed.inject(Screens).open('/run', { wf: { wflw_id, wflw_nm: `Task ${wflw_id}` } });
      enterScreen(screen);
      await screen.whenStable();
      expect(screen.nativeElement.textContent).toContain(`Task ${wflw_id}`);
      expect(button('Save')()).toBeUndefined();
    };
    const beginning = async (wflw_id: number) => {
      await until(() => requestOf(`wf/fncs/tckt/runs/${wflw_id}`).flush(reply([])));
      return until(() => requestOf('wf/user/workflow-run', 'POST'));
    };
    await openAnew(4);
    const begins = await beginning(4);
    await openAnew(5);
    (await beginning(5)).flush({ status: 500 });
    await openAnew(4);
    await until(() => requestOf('wf/fncs/tckt/runs/4').flush(reply([])));
    begins.flush(reply({ insertId: 8 }));
    await until(() =>
      expect(requestsOf(/current.workflow-run/).map(({ url }) => url)).toEqual([
        expect.stringContaining('workflow-run/8/'),
      ]),
    );
  });
});
