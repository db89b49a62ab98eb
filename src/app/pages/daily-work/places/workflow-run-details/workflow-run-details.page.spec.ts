import { TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { requestOf, requestsOf, settle, tap, until } from '@testing/server';
import { Messages } from '@app/providers/messages';
import { Screens } from '@app/providers/screens/screens';
import { PlaceParams, PreviousReport } from '../places.records';
import WorkflowRunDetailsPage from './workflow-run-details.page';

describe('WorkflowRunDetailsPage', () => {
  async function open(Status: string) {
    const place = { wflw_blck_spt_ky: 9, wflw_id: 7, fnce_nm: 'Well Corner', Status };
    await TestBed.inject(Screens).open('/place', { place, kind: 3 } satisfies PlaceParams);
    const screen = TestBed.createComponent(WorkflowRunDetailsPage);
    screen.autoDetectChanges();
    enterScreen(screen);
    await settle();
    return screen.nativeElement as HTMLElement;
  }

  it('shows the photos and comments of previous reports', async () => {
    const screen = await open('Inactive');
    const images = ['/1.svg', '/2.svg', '', '/3.svg', '/4.svg'].map((imge_dscrn_tx) => ({ imge_dscrn_tx }));
    const data: PreviousReport[] = [
      { date: '24-12-2026', images, wflw_rn_nte_tx: 'Swept' },
      { date: '23-12-2026', wflw_rn_nte_tx: 'Closed for a feast' },
    ];
    requestOf('wf/fncs/ctgry/Previous/ticketsdtls/9').flush({ status: 200, data });
    await tap(() => screen.querySelector<HTMLElement>('ion-segment-button:last-child'));
    await until(() => expect(screen.querySelectorAll('section img')).toHaveLength(4));
    expect(screen.textContent).toMatch(/Swept.*Closed for a feast/s);
  });

  const close = (screen: HTMLElement) =>
    tap(() => screen.querySelector<HTMLElement>('.actions ion-button:last-child'));
  /** Tells the app that the place has this state now. */
  const isNow = async (state: 'Active' | 'Escalated' | 'Inactive') => {
    for (const [name, code] of Object.entries({ Active: 2, Escalated: 3, Inactive: 1 })) {
      const data = name === state ? [{ details: [{ wflw_blck_spt_ky: 9, Status: name }] }] : [];
      await until(() => requestOf(`wf/fncs/dtls/3/${code}`).flush({ status: 200, data }));
      if (name === state) return;
    }
  };

  it('leaves the screen only after the server has closed the work', async () => {
    const alerted = vi.spyOn(TestBed.inject(Messages), 'showAlert').mockResolvedValue();
    const navigatedBack = vi.spyOn(TestBed.inject(Screens), 'navigateBack').mockResolvedValue(true);
    const screen = await open(' Active ');
    await close(screen);
    await isNow('Active');
    await until(() => requestOf('wf/close/task/9').flush({ status: 500, message: 'Not yours' }));
    await settle();
    expect(alerted).not.toHaveBeenCalled();
    await close(screen);
    await isNow('Active');
    await until(() => requestOf('wf/close/task/9').flush({ status: 200, data: [] }));
    await until(() => expect(navigatedBack).toHaveBeenCalledWith('/app/tabs/tickets'));
    expect(alerted).toHaveBeenCalledWith('Alert', 'Task has been ended', 'ok');
  });

  it('asks before closing work that a colleague has escalated', async () => {
    const asked = vi.spyOn(TestBed.inject(Messages), 'confirm').mockResolvedValue(false);
    const screen = await open('Active');
    await close(screen);
    await isNow('Escalated');
    await until(() => expect(asked.mock.lastCall?.[1]).toBe('It is already escalated.'));
    await until(() => expect(screen.textContent).toMatch(/Status\s*Escalated/));
    expect(requestsOf('wf/close/task/9')).toEqual([]);
  });

  it('hides "Close Work" when a colleague has closed the work', async () => {
    const screen = await open('Active');
    await close(screen);
    await isNow('Inactive');
    await until(() => expect(screen.querySelector('.actions')).toBeNull());
    expect(document.querySelector('ion-toast')?.message).toContain('This work is already closed');
    expect(requestsOf('wf/close/task/9')).toEqual([]);
  });
});
