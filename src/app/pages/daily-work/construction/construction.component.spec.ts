import { ComponentFixture, TestBed } from '@angular/core/testing';
import { tapAlertButton, requestOf, requestsOf, settle, typeInto, until } from '@testing/server';
import { Messages } from '@app/providers/messages';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens/screens';
import ConstructionComponent from './construction.component';

const TICKET = 'admin/web/e-complaints/tickets';
const FORM = 'support/construction/form';

const OWN = { svm_id: 501, svm_nm: 'Gandhi Nagar-1' };

describe('ConstructionComponent', () => {
  let screen: ComponentFixture<ConstructionComponent>;
  const show = (lctn: object) => {
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11, lctn } });
    screen = TestBed.createComponent(ConstructionComponent);
    screen.autoDetectChanges();
  };
  const text = () => screen.nativeElement.textContent;
  const submit = () => screen.nativeElement.querySelector('ion-button.app-next').click();
  const type = (label: string, text: string) => {
    const box = screen.nativeElement.querySelector(`[aria-label="${label}"]`);
    typeInto(box, text);
  };
  const typeVillage = () => type('Village', 'Sagaram');
  const open = (tckt_ctgry_id: number) =>
    TestBed.inject(Screens).open('/works', { tckt_ctgry_id, tckt_sb_ctgry_id: tckt_ctgry_id * 10 + 1 });
  const answerEmployee = async () => {
    const request = await until(() => requestOf('support/employee', 'POST'));
    request.flush({ status: 200, data: [{ usr_id: 21 }] });
    await settle();
    return request.data.tckt_ctgry_id;
  };

  /** Submits the form, which creates ticket 7. Returns the request that saves the findings. */
  const raise = async () => {
    await open(106);
    show(OWN);
    await answerEmployee();
    typeVillage();
    submit();
    (await until(() => requestOf(TICKET, 'POST'))).flush({ status: 200, data: { insertId: 7 } });
    return until(() => requestOf(FORM, 'POST'));
  };

  it('reuses the created ticket when saving the findings has failed', async () => {
    await open(106);
    show(OWN);
    expect(await answerEmployee()).toBe(106);

    typeVillage();
    submit();
    submit();
    const ticket = await until(() => requestOf(TICKET, 'POST'));
    expect(ticket.data).toMatchObject({ tckt_ctgry_id: 106, sprt_usr_id: 21, svm_id: 501, wrd_id: 1 });
    ticket.flush({ status: 200, data: { insertId: 7 } });
    (await until(() => requestOf(FORM, 'POST'))).flush({ status: 500 });
    await until(() => expect(text()).toContain('Ticket 7 is raised'));
    await settle();

    submit();
    const form = await until(() => requestOf(FORM, 'POST'));
    expect(form.data.tckt_id).toEqual({ insertId: 7 });
    form.flush({ status: 500 });
    await settle();

    // The user describes another site in the same form.
    type('Survey Number', '88/1');
    submit();
    await tapAlertButton('No, another one');
    (await until(() => requestOf(TICKET, 'POST'))).flush({ status: 200, data: { insertId: 8 } });
    const other = await until(() => requestOf(FORM, 'POST'));
    expect(other.data).toMatchObject({ tckt_id: { insertId: 8 }, postdata: { Survey: '88/1' } });
    other.error();
    const details = await until(() => requestOf('support/construction/details/8'));
    details.flush({ status: 200, data: [{ srvy_nm: '88/1', ownr_nm: null }] });
    await tapAlertButton('ok');

    await TestBed.inject(Screens).open('/category');
    await open(107);
    expect(await answerEmployee()).toBe(107);
    await until(() => expect(text()).not.toContain('Ticket 7'));
    typeVillage();
    submit();
    expect((await until(() => requestOf(TICKET, 'POST'))).data.tckt_ctgry_id).toBe(107);
  });

  it('warns that the findings may already be saved when the reply is lost and the check finds only an empty row', async () => {
    (await raise()).error();
    const details = await until(() => requestOf('support/construction/details/7'));
    details.flush({ status: 200, data: [{ srvy_nm: null, ownr_nm: null }] });
    await until(() =>
      expect(document.querySelector('ion-toast')?.message).toContain('it may be done already'),
    );
  });

  it('restores the created ticket when the form is reopened', async () => {
    (await raise()).flush({ status: 500 });
    await until(() => expect(text()).toContain('Ticket 7 is raised'));
    const mayLeave = screen.componentInstance['draftForm'].confirmLeaving();
    await until(() => expect(document.querySelector('ion-alert')?.message).toContain('Ticket 7 is raised.'));
    await tapAlertButton('Keep');
    expect(await mayLeave).toBe(true);
    screen.destroy();

    show(OWN);
    await answerEmployee();
    await until(() => expect(text()).toContain('Ticket 7 is raised'));
    submit();
    expect((await until(() => requestOf(FORM, 'POST'))).data).toMatchObject({
      postdata: { Village: 'Sagaram' },
      tckt_id: { insertId: 7 },
    });
    expect(requestsOf(TICKET)).toEqual([]);
  });

  it('creates no ticket when the form is incomplete', async () => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    await open(106);
    show({ ulb_id: 51 });
    submit();
    expect(toast).toHaveBeenCalledWith('Nothing is entered yet: fill in the fields.', 4000);
    typeVillage();
    requestOf('open/wards').flush({ status: 200, data: [] });
    await settle();
    submit();
    await until(() => expect(text()).toContain('Please select the Sachivalayam'));
    expect(requestsOf(TICKET)).toEqual([]);
  });
});
