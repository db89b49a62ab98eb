import { ComponentFixture, TestBed } from '@angular/core/testing';
import { requestOf, requestsOf, tap, typeInto, until } from '@testing/server';
import { EscalateVehicleComponent } from './escalate-vehicle.component';

describe('EscalateVehicleComponent', () => {
  let form: ComponentFixture<EscalateVehicleComponent>;
  const closed = vi.fn();
  const find = (selector: string) => form.nativeElement.querySelector(selector);
  const answer = (users: object, assignees: object) => {
    requestOf('support/vehicle/Escalations/users/1287/2100501').flush(users);
    requestOf('support/employee', 'POST').flush(assignees);
  };

  beforeEach(() => {
    closed.mockClear();
    form = TestBed.createComponent(EscalateVehicleComponent);
    form.componentRef.setInput('vehicle', { asrt_nm: 'Tipper', svm_qdrns_cd: '2100501' });
    form.componentInstance.closed.subscribe(closed);
    form.autoDetectChanges();
  });

  const USERS = {
    status: 200,
    data: [{ lvl1_usr_id: 21, lvl1_usr: 'Farid', lvl3_usr_id: 21, lvl3_usr: 'Farid' }],
  };
  const ASSIGNEES = { status: 200, data: [{ tm_id: 3, usr_id: 8, usr_nm: 'Meera', svm_id: 501 }] };
  const CLOSED = "This vehicle can't be escalated now.";

  it('creates a ticket that is escalated to the selected user', async () => {
    answer(USERS, ASSIGNEES);
    await until(() => expect(find('ion-radio-group')).toBeTruthy());
    const submit = () => form.nativeElement.querySelectorAll('ion-button')[1];
    expect(submit().disabled).toBe(true);
    find('ion-radio-group').dispatchEvent(new CustomEvent('ionChange', { detail: { value: 1 } }));
    await form.whenStable();
    submit().click();
    expect(requestsOf('admin/web/e-complaints/tickets')).toEqual([]);
    typeInto(find('textarea'), 'Stopped with a full load');
    submit().click();
    const request = await until(() => requestOf('admin/web/e-complaints/tickets', 'POST'));
    expect(request.data).toEqual({
      attachments: [],
      lng_dscn_tx: 'Tipper: Stopped with a full load',
      sprt_tm_id: 3,
      sprt_usr_id: 8,
      sprt_usr_nm: 'Meera',
      tckt_ctgry_id: 1287,
      ctzn_in: '0',
      svm_id: 501,
      tckt_sb_ctgry_id: 1287,
      tckt_type_id: 2,
      tkt_srce_id: 15,
      escln_lvl: 3,
      escln_usr_id: '21',
    });
    request.flush({ status: 200, data: { insertId: 4711 } });
    await until(() =>
      expect(document.querySelector('ion-alert')?.message).toContain('4711 and escalated to Farid'),
    );
    expect(closed).not.toHaveBeenCalled();
    await tap(() => document.querySelector<HTMLElement>('ion-alert button'));
    await until(() => expect(closed).toHaveBeenCalledWith(true));
  });

  it.each([
    ['there is no user to escalate to', { status: 200, data: [{ lvl1_usr_id: 0 }] }, ASSIGNEES, CLOSED],
    ["the users can't be loaded", { status: 500, message: 'Holiday' }, ASSIGNEES, 'Holiday'],
    ['the ticket would have no assignee', USERS, { status: 200, data: [] }, CLOSED],
  ])('closes with a message when %s', async (_, users, assignees, reason) => {
    answer(users, assignees);
    await until(() => expect(closed).toHaveBeenCalledWith(false));
    const toasts = await until(() => {
      const found = [...document.querySelectorAll('ion-toast')];
      expect(found.length).toBeGreaterThan(0);
      return found;
    });
    expect(toasts.map(({ message }) => message)).toEqual([reason]);
  });
});
