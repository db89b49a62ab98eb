import { ComponentFixture, TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { expectNoRequests, requestOf, settle, tap, typeInto, until } from '@testing/server';
import { Messages } from '@app/providers/messages';
import { Screens } from '@app/providers/screens/screens';
import { TaskParams } from '@app/pages/daily-work/work.records';
import WTPPage from './wtp.page';

describe('WTPPage', () => {
  let screen: ComponentFixture<WTPPage>;
  const submit = () =>
    [...document.querySelectorAll<HTMLElement>('ion-button')].find((it) => it.textContent === 'Submit');
  const SHEET = 'wf/tasks/wtp/3/2026-12-24';
  const sheet = (valve?: string) => [{ parameters: [{ prmtr_nm: 'pH', dta_type_nm: 'Decimal', valve }] }];
  const write = (text: string) => {
    const box: HTMLInputElement = screen.nativeElement.querySelector('input');
    typeInto(box, text);
    return box;
  };

  beforeEach(async () => {
    const wf = { wflw_id: 3, wflw_nm: 'Hill Tank' };
    await TestBed.inject(Screens).open('/readings', { wf, date: '24-12-2026' } satisfies TaskParams);
    screen = TestBed.createComponent(WTPPage);
    screen.autoDetectChanges();
    enterScreen(screen);
  });

  it('does not resend saved readings when completing the run has failed', async () => {
    const navigatedBack = vi.spyOn(TestBed.inject(Screens), 'navigateBack').mockResolvedValue(true);
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast').mockReturnValue();
    const said = (text: string) => until(() => expect(toast.mock.lastCall?.[0]).toBe(text));
    const reread = () => until(() => requestOf('wf/fncs/tckt/runs/3').flush({ status: 200, data: [] }));
    await reread();
    await until(() => requestOf('wf/user/workflow-run', 'POST').flush({ status: 500, message: 'Not today' }));
    await said('Not today');
    await tap(() => screen.nativeElement.querySelector('app-load-state ion-button'));
    await reread();
    await until(() =>
      requestOf('wf/user/workflow-run', 'POST').flush({ status: 200, data: { insertId: 7 } }),
    );
    await until(() => requestOf(SHEET).flush({ status: 200, data: sheet() }));
    await until(() => expect(screen.nativeElement.querySelector('input')).not.toBeNull());
    expect(submit()).toBeUndefined();

    const box = write('7,,2');
    await settle();
    await tap(submit);
    await until(() => expect(document.activeElement).toBe(box));
    expectNoRequests();

    write('7.2');
    let stored = sheet();
    for (const [sent, run] of [[500], [200, 0], [undefined, 500], [undefined, 200]]) {
      await settle();
      await tap(submit);
      if (sent) {
        await until(() => requestOf(SHEET).flush({ status: 200, data: stored }));
        await until(() => {
          const submission = requestOf('wf/wtp/submit', 'POST');
          expect(submission.data).toMatchObject([
            { wflw_rn_id: 7, wflw_id: 3, date: '2026-12-24', parameters: [{ valve: '7.2' }] },
          ]);
          submission.flush({ status: sent });
        });
      }
      if (run !== undefined) {
        stored = sheet('7.2');
        if (!sent) await reread(); // the app checks whether the run is complete
        const report = await until(() => requestOf('wf/7/complete'));
        if (run) report.flush({ status: run });
        else report.error();
        if (!run) await reread();
      }
      await settle();
      expect(navigatedBack).toHaveBeenCalledTimes(run === 200 ? 1 : 0);
    }
    await said('Task completed successfully');
  });

  it('sends nothing when the form was deleted on the server', async () => {
    const days = [{ frmtd_dt: '24-12-2026', tasks: [{ wflw_id: 3, wflw_rn_id: 7 }] }];
    await until(() => requestOf('wf/fncs/tckt/runs/3').flush({ status: 200, data: days }));
    await until(() => requestOf(SHEET).flush({ status: 200, data: sheet() }));
    await until(() => expect(screen.nativeElement.querySelector('input')).not.toBeNull());
    write('7.2');
    await settle();
    await tap(submit);
    await until(() => requestOf(SHEET).flush({ status: 200, data: [] }));
    await until(() => expect(document.querySelector('ion-toast')?.message).toContain('already deleted'));
    expectNoRequests();
  });

  it('saves readings when the run failed to reload', async () => {
    const days = [{ frmtd_dt: '24-12-2026', tasks: [{ wflw_id: 3, wflw_rn_id: 7 }] }];
    await until(() => requestOf('wf/fncs/tckt/runs/3').flush({ status: 200, data: days }));
    await until(() => requestOf(SHEET).flush({ status: 200, data: sheet() }));
    await until(() => expect(screen.nativeElement.querySelector('input')).not.toBeNull());
    enterScreen(screen);
    await until(() => requestOf('wf/fncs/tckt/runs/3').error());
    await settle();
    write('7.2');
    await settle();
    await tap(submit);
    await until(() => requestOf(SHEET));
  });
});
