import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { requestOf, settle, until } from '../../../../testing/server';
import { ConstructionComponent } from './construction.component';

const TICKET = 'admin/web/e-complaints/tickets';
const FORM = 'support/construction/form';

describe('ConstructionComponent', () => {
  it('raises one ticket, however often its form could not be saved', async () => {
    const val = { tckt_ctgry_id: 106, tckt_sb_ctgry_id: 1061 };
    vi.spyOn(TestBed.inject(Location), 'getState').mockReturnValue({ val });
    const screen = TestBed.createComponent(ConstructionComponent);
    await screen.whenStable();
    requestOf('support/employee', 'POST').flush({ status: 200, data: [{ usr_id: 21 }] });
    const submit = () => screen.nativeElement.querySelector('ion-content > ion-button').click();

    submit();
    const ticket = await until(() => requestOf(TICKET, 'POST'));
    expect(ticket.data).toMatchObject({ tckt_ctgry_id: 106, sprt_usr_id: 21, wrd_id: 1 });
    ticket.flush({ status: 200, data: { insertId: 7 } });
    (await until(() => requestOf(FORM, 'POST'))).error();
    await settle();

    submit();
    const form = await until(() => requestOf(FORM, 'POST'));
    expect(form.data.tckt_id).toEqual({ insertId: 7 });
    form.flush({ status: 200 });
    await until(() => expect(document.querySelector('ion-alert')?.message).toBe('Ticket id : 7'));
  });
});
