import { TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { tapAlertButton, expectNoRequests, requestOf, settle, tap, until } from '@testing/server';
import { Messages } from '@app/providers/messages';
import { Screens } from '@app/providers/screens/screens';
import { AssignmentParams, TaskAssignments, WorkflowAssignment } from '../places.records';
import AssignPagePage from './assign-page.page';

const DAILY = { schde_id: 1, schde_nm: 'Daily', from: '06:00' };
const DEVI = { usr_id: 11, name: 'Lakshmi Devi' };
const RAVI = { usr_id: 12, name: 'Ravi' };

describe('AssignPagePage', () => {
  const button = (text: string) => () =>
    [...document.querySelectorAll<HTMLElement>('ion-button')].find((it) => it.textContent.trim() === text);

  const schedules = () => until(() => requestOf('wf/workflows/schedule'));

  async function open(
    assigned: object,
    edit_in: AssignmentParams['edit_in'],
    isLate = false,
    isOneOfSeveral = false,
  ) {
    const data = { wflw_nm: 'Station Bins', wflw_id: 7, ...assigned };
    await TestBed.inject(Screens).open('/task', {
      data,
      edit_in,
      kind: 4,
      isOneOfSeveral,
    } satisfies AssignmentParams);
    const screen = TestBed.createComponent(AssignPagePage);
    screen.autoDetectChanges();
    enterScreen(screen);
    await settle();
    requestOf('wf/workflows/employes', 'POST').flush({ status: 200, data: [DEVI, RAVI] });
    if (isLate) return data;
    (await schedules()).flush({ status: 200, data: [DAILY] });
    if (edit_in) await tap(button('Edit'));
    await until(() => expect(screen.nativeElement.querySelectorAll('app-search-select')).toHaveLength(2));
    return data;
  }

  /** Before a save, the app reads the list again. Replies with a list of only this task. */
  const listed = (task: WorkflowAssignment, as: keyof TaskAssignments = 'Assigned') =>
    until(() => requestOf('wf/workflows/category/4').flush({ status: 200, data: { [as]: [task] } }));

  it.each<[press: string, assigned: object, edit_in: AssignmentParams['edit_in'], says: string]>([
    ['Assign', {}, 0, 'Please select schedule'],
    ['Assign', { schde_id: '1', usr_id: null }, 0, 'Please select employee '],
    ['update', { schde_id: 5, usr_id: 99 }, 1, 'Please select schedule or employee to update '],
  ])(
    'sends nothing after a tap on "%s" when the schedule or the employee is missing',
    async (press, assigned, edit_in, says) => {
      const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
      await open(assigned, edit_in);
      await tap(button(press));
      expect(toast).toHaveBeenCalledWith(says, 3000, { hasDismissButton: true });
      expectNoRequests();
    },
  );

  it.each<
    [press: string, assigned: object, edit_in: AssignmentParams['edit_in'], route: string, chosen: object]
  >([
    ['Assign', { schde_id: 1, usr_id: 11 }, 0, 'assign', { selctdSchdl: DAILY, selctdEmply: DEVI }],
    ['update', { schde_id: 0, usr_id: '11' }, 1, 'update', { selctdEmply: DEVI }],
  ])(
    'sends everything selected, with all its fields, after a tap on "%s"',
    async (press, assigned, edit_in, route, chosen) => {
      const left = vi.spyOn(TestBed.inject(Screens), 'navigateBack').mockResolvedValue(true);
      const data = await open(assigned, edit_in);
      await tap(button(press));
      await listed(data, edit_in ? 'Assigned' : 'Unassigned');
      const sent = await until(() => requestOf(`wf/workflows/${route}/employes`, 'POST'));
      expect(sent.data).toEqual({ data, ...chosen });
      sent.flush({ status: 200 });
      await until(() => expect(left).toHaveBeenCalled());
    },
  );

  it.each<[string, reply: object | undefined, sent: object | undefined]>([
    ['loads late', { status: 200, data: [DAILY] }, DAILY],
    ['is refused', { status: 500 }, { schde_id: 1, schde_nm: 'Daily' }],
    ['cannot be loaded', undefined, undefined],
  ])(
    'does not change the schedule of a task when the list of schedules %s',
    async (_, reply, selctdSchdl) => {
      const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
      const data = await open({ schde_id: 1, schde_nm: 'Daily', usr_id: 11 }, 1, true);
      await tap(button('Edit'));
      await tap(button('update'));
      const list = await schedules();
      if (reply) list.flush(reply);
      else list.error();
      if (selctdSchdl) {
        await listed(data);
        const sent = await until(() => requestOf('wf/workflows/update/employes', 'POST'));
        expect(sent.data).toEqual({ data, selctdSchdl, selctdEmply: DEVI });
      } else {
        await until(() =>
          expect(toast.mock.lastCall?.[0]).toMatch(/^Nothing was sent. The schedule could not/),
        );
        expectNoRequests();
      }
    },
  );

  it('saves the assignment when the server returns a text instead of the list of tasks', async () => {
    const data = await open({ schde_id: 1, usr_id: 11 }, 1);
    await tap(button('update'));
    await until(() => requestOf('wf/workflows/category/4').flush({ status: 200, data: 'No records found' }));
    const sent = await until(() => requestOf('wf/workflows/update/employes', 'POST'));
    expect(sent.data).toEqual({ data, selctdSchdl: DAILY, selctdEmply: DEVI });
  });

  describe('a task with two workers', () => {
    const [devis, ravis] = [
      { wflw_nm: 'Station Bins', wflw_id: 7, schde_id: 1, usr_id: 11 },
      { wflw_nm: 'Station Bins', wflw_id: 7, schde_id: 1, usr_id: 12 },
    ];
    const unassign = async (...now: WorkflowAssignment[]) => {
      await open(ravis, 1, false, true);
      await tap(button('Unassign'));
      const data = { Assigned: now };
      await until(() => requestOf('wf/workflows/category/4').flush({ status: 200, data }));
    };

    it('is unassigned only from the worker whose row was opened', async () => {
      await unassign(devis, ravis);
      await tapAlertButton('Confirm');
      const sent = await until(() => requestOf('wf/workflows/unassign/task', 'POST'));
      expect(sent.data).toEqual({ data: ravis });
    });

    it('is not changed when the opened row no longer exists', async () => {
      const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
      await unassign(devis);
      await until(() => expect(toast.mock.lastCall?.[0]).toMatch(/^Not sent.*Open it again/));
      expectNoRequests();
    });
  });

  it('keeps the employee that a colleague has assigned meanwhile', async () => {
    const data = await open({ schde_id: 1, usr_id: 11 }, 1);
    const now = { ...data, usr_id: 12, asgnd_usr: 'Ravi' };
    await tap(button('update'));
    await listed(now);
    const sent = await until(() => requestOf('wf/workflows/update/employes', 'POST'));
    expect(sent.data).toEqual({ data: now, selctdSchdl: DAILY, selctdEmply: RAVI });
    sent.flush({ status: 500 });

    await settle();
    await tap(button('Unassign'));
    await listed(data);
    await until(() =>
      expect(document.querySelector('ion-alert')?.message).toMatch(/^Press confirm.*\s+Assigned To: Lakshmi/),
    );
    await tapAlertButton('Cancel');
    await settle();
    expectNoRequests();
  });

  it('sends a new assignment when the reply to an earlier "Unassign" was lost', async () => {
    const left = vi.spyOn(TestBed.inject(Screens), 'navigateBack').mockResolvedValue(true);
    const data = await open({ schde_id: 1, usr_id: 11 }, 1);
    await tap(button('Unassign'));
    await listed(data);
    await tapAlertButton('Confirm');
    await until(() => requestOf('wf/workflows/unassign/task', 'POST').error());
    await until(() => requestOf('wf/workflows/category/4').error());

    await settle();
    await tap(button('update'));
    const unassigned = { ...data, usr_id: null };
    await listed(unassigned, 'Unassigned');
    const sent = await until(() => requestOf('wf/workflows/update/employes', 'POST'));
    expect(sent.data).toEqual({ data: unassigned, selctdSchdl: DAILY, selctdEmply: DEVI });
    sent.flush({ status: 200 });
    await until(() => expect(left).toHaveBeenCalled());
  });
});
