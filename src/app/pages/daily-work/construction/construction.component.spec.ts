import { TestBed } from '@angular/core/testing';
import { requestOf, settle, until } from '@testing/server';
import { Screens } from '@app/providers/screens';
import { ConstructionComponent } from './construction.component';

const TICKET = 'admin/web/e-complaints/tickets';
const FORM = 'support/construction/form';

describe('ConstructionComponent', () => {
  const open = (tckt_ctgry_id: number) =>
    TestBed.inject(Screens).open('/works', { tckt_ctgry_id, tckt_sb_ctgry_id: tckt_ctgry_id * 10 + 1 });
  const answerEmployee = async () => {
    const request = await until(() => requestOf('support/employee', 'POST'));
    request.flush({ status: 200, data: [{ usr_id: 21 }] });
    await settle();
    return request.data.tckt_ctgry_id;
  };

  it('raises one ticket, however often its form could not be saved; the next site has its own', async () => {
    await open(106);
    const screen = TestBed.createComponent(ConstructionComponent);
    screen.autoDetectChanges();
    expect(await answerEmployee()).toBe(106);
    const submit = () => screen.nativeElement.querySelector('ion-button.app-next').click();

    submit();
    submit();
    const ticket = await until(() => requestOf(TICKET, 'POST'));
    expect(ticket.data).toMatchObject({ tckt_ctgry_id: 106, sprt_usr_id: 21, wrd_id: 1 });
    ticket.flush({ status: 200, data: { insertId: 7 } });
    (await until(() => requestOf(FORM, 'POST'))).flush({ status: 500 });
    await until(() => expect(screen.nativeElement.textContent).toContain('Ticket 7 is raised'));
    await settle();

    submit();
    const form = await until(() => requestOf(FORM, 'POST'));
    expect(form.data.tckt_id).toEqual({ insertId: 7 });
    form.flush({ status: 500 });
    await settle();

    await TestBed.inject(Screens).open('/category');
    await open(107);
    expect(await answerEmployee()).toBe(107);
    await until(() => expect(screen.nativeElement.textContent).not.toContain('Ticket 7'));
    submit();
    expect((await until(() => requestOf(TICKET, 'POST'))).data.tckt_ctgry_id).toBe(107);
  });
});
