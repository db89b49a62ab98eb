import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, settle, tap, until } from '@testing/server';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Loadable } from '@app/providers/loadable';
import { EscalationLevel } from '@app/town/escalation-levels';
import { Modals } from '@app/ui/page/modals';
import { createSharedPlaceState } from '@app/pages/daily-work/place-states';
import { EscalateTaskComponent } from './escalate-task.component';

describe('EscalateTaskComponent', () => {
  it('escalates to level 1 by default', async () => {
    const closed = vi.spyOn(TestBed.inject(Modals), 'close').mockResolvedValue(true);
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    const users = new Loadable<EscalationLevel[]>([]);
    users.setData([{ id: 2, usr_id: 22, name: 'Farid' }]);
    const modal = TestBed.createComponent(EscalateTaskComponent);
    const place = { wflw_id: 7, wflw_blck_spt_ky: 9, fnce_nm: 'Well Corner' };
    const work = createSharedPlaceState(
      TestBed.inject(Api),
      () => ({ place, kind: 3 }),
      () => 'Active',
    );
    modal.componentRef.setInput('place', place);
    modal.componentRef.setInput('sharedPlaceState', work);
    modal.componentRef.setInput('users', users);
    modal.autoDetectChanges();
    const submit = () => tap(() => modal.nativeElement.querySelector('ion-footer ion-button'));

    await submit();
    expect(toast).toHaveBeenCalledWith('Please select whom to escalate to', 3000, { hasDismissButton: true });
    expectNoRequests();

    // Meera (user 21) is responsible for levels 1 and 3. Level 1 is selected by default.
    users.clear();
    users.reload = async () => users.setData([1, 3].map((id) => ({ id, usr_id: 21, name: 'Meera' })));
    const placesIn = (state: number, ...keys: number[]) => {
      const Status = state === 2 ? 'Active' : 'Escalated';
      const details = keys.map((wflw_blck_spt_ky) => ({ wflw_blck_spt_ky, Status }));
      return until(() => requestOf(`wf/fncs/dtls/3/${state}`).flush({ status: 200, data: [{ details }] }));
    };
    await submit();
    await placesIn(2, 8, 9);
    await until(() => requestOf('wf/Escalations/task/7/1/21').error());
    await placesIn(2, 8, 9);
    await settle();
    expect(closed).not.toHaveBeenCalled();

    await submit();
    await placesIn(2, 8);
    await placesIn(3, 9);
    await until(() =>
      expect(toast.mock.lastCall?.[0]).toMatch(/^It is already escalated. This may be done already/),
    );
    expectNoRequests();
    expect(closed).not.toHaveBeenCalled();

    // The user chooses another level, and escalates the place anyway.
    modal.componentInstance['selectedLevel'].set(3);
    vi.spyOn(TestBed.inject(Messages), 'confirm').mockResolvedValue(true);
    await submit();
    await placesIn(2, 8);
    await placesIn(3, 9);
    await until(() => requestOf('wf/Escalations/task/7/3/21').flush({ status: 200 }));
    await until(() => expect(closed).toHaveBeenCalledWith(true));
  });
});
