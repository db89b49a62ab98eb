import { ComponentFixture, TestBed } from '@angular/core/testing';
import { requestOf, requestsOf, settle, tap, typeInto, until } from '@testing/server';
import { TicketWithHistory, createSharedTicket } from '@app/town/tickets/shared-ticket';
import { Modals } from '@app/ui/page/modals';
import { EditGrievanceComponent } from './edit-grievance.component';

const TICKET = 'admin/web/e-complaints/ticket/7';
const REOPENED = { atchmnts: [{ ky_nm: 'Status', prvsname: 'Closed', crntname: 'Re-opened' }] };

describe('EditGrievanceComponent', () => {
  let screen: ComponentFixture<EditGrievanceComponent>;
  const update = () => screen.nativeElement.querySelector('ion-footer ion-button').click();
  const load = async (data: object[]) =>
    (await until(() => requestOf('admin/web/e-complaints/tickets/7/2'))).flush({ status: 200, data });
  /** Before a save, the app reads the ticket again. Replies with `ticket`. */
  const replyToReread = async (ticket?: object, history: object[] = []) => {
    const data = ticket ? [ticket] : [];
    await load(data);
    requestOf('support/ticket/details/7').flush({ status: 200, data });
    requestOf('open/grievances/ticket/7/history/grouped').flush({ status: 200, data: history });
  };
  const expectToast = (text: string) =>
    until(() => expect(document.querySelector('ion-toast')?.message).toContain(text));

  let seen: TicketWithHistory;

  beforeEach(() => {
    seen = { ticket: { tckt_id: 7 }, history: [] };
    vi.spyOn(TestBed.inject(Modals), 'close').mockResolvedValue(true);
    screen = TestBed.createComponent(EditGrievanceComponent);
    screen.componentRef.setInput('details', { tckt_id: 7, tckt_sb_ctgry_nm: 'Pothole' });
    const shared = createSharedTicket(
      () => 7,
      () => seen,
    );
    screen.componentRef.setInput('sharedTicket', shared);
    screen.autoDetectChanges();
    requestOf('admin/web/e-complaints/ticket/closure-reasons').flush({ status: 200, data: [] });
  });

  it('closes the ticket with the entered remarks', async () => {
    const stored = {
      ...{ tckt_id: 7, tckt_ctgry_id: 0, tckt_sb_ctgry_id: 1051, rsn_id: 2, cmnt_tx: 'Seen' },
      ...{ addr_tx: '4-7, Old Mill Lane', tckt_srce_id: 17 },
    };
    await load([stored]);
    await screen.whenStable();
    const remarks = screen.nativeElement.querySelector('textarea');
    expect(remarks.value).toBe('Seen');
    typeInto(remarks, 'Filled');

    const changed = { ...stored, lvl3_usr_id: 22 };
    update();
    await replyToReread(changed);
    (await until(() => requestOf(TICKET, 'PUT'))).error();
    await replyToReread(changed);
    await expectToast('Failed to update ticket');
    expect(TestBed.inject(Modals).close).not.toHaveBeenCalled();

    update();
    await replyToReread(changed);
    const request = await until(() => requestOf(TICKET, 'PUT'));
    expect(request.data).toMatchObject({
      tckt_stts_id: 3,
      tckt_ctgry_id: 1051,
      selectedReason: 2,
      lvl3_usr_id: 22,
      cmnt_tx: 'Filled',
      addrs_tx: stored.addr_tx,
      tkt_srce_id: 17,
      attachments: [],
    });
    request.flush({ status: 200 });
    await until(() => expect(TestBed.inject(Modals).close).toHaveBeenCalledWith({ close_in: 1 }));

    // A second tap, while the form is closing, sends no request.
    update();
    await settle();
    expect(requestsOf('admin/web/e-complaints/tickets/7/2')).toEqual([]);
  });

  it.each<[string, object | undefined, string]>([
    ['was closed by a colleague', { tckt_id: 7, clse_in: 1 }, 'already closed'],
    ['has the status "Closed"', { tckt_id: 7, clse_in: 0, tckt_stts_id: 3 }, 'already closed'],
    ['was deleted', undefined, 'already deleted'],
  ])('sends nothing when the ticket %s', async (_, now, text) => {
    await load([{ tckt_id: 7 }]);
    await screen.whenStable();
    update();
    await replyToReread(now);
    await expectToast(text);
    expect(requestsOf(TICKET)).toEqual([]);
  });

  it('asks before closing a ticket that a colleague has escalated', async () => {
    seen = { ...seen, history: [REOPENED] };
    await load([{ tckt_id: 7 }]);
    await screen.whenStable();
    update();
    const escalated = { tckt_id: 7, tckt_sts_nm: 'Escalated', prsnt_escln_user: 'Meera' };
    await replyToReread(escalated, [REOPENED, { crntname: 'Closed' }, REOPENED]);
    const question = () => document.querySelector('ion-alert')?.message;
    await until(() => expect(question()).toBe('It was escalated to Meera. It was closed and re-opened.'));
    await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
    await until(() => requestOf(TICKET, 'PUT'));
  });

  it('closes the ticket without a question when its history was not loaded yet', async () => {
    seen = { ticket: { tckt_id: 7 } };
    await load([{ tckt_id: 7 }]);
    await screen.whenStable();
    update();
    await replyToReread({ tckt_id: 7, clse_in: 0 }, [REOPENED]);
    await until(() => requestOf(TICKET, 'PUT'));
  });

  it('hides "Update" until the ticket is loaded', async () => {
    requestOf('admin/web/e-complaints/tickets/7/2').error();
    await until(() => expect(screen.nativeElement.textContent).toContain('Try Again'));
    expect(screen.nativeElement.querySelector('ion-footer')).toBeNull();
  });

  it.each([
    ['refuses to send the ticket', { status: 500 }],
    ['sends no ticket', { status: 200, data: [] }],
  ])('closes the ticket with the values from the previous screen when the server %s', async (_, reply) => {
    const replyTo = async (rte: string, data: object) => (await until(() => requestOf(rte))).flush(data);
    await replyTo('admin/web/e-complaints/tickets/7/2', reply);
    await until(() => expect(screen.nativeElement.querySelector('ion-footer')).toBeTruthy());
    update();
    await replyTo('admin/web/e-complaints/tickets/7/2', reply);
    for (const rte of ['support/ticket/details/7', 'open/grievances/ticket/7/history/grouped'])
      await replyTo(rte, 'data' in reply ? { status: 200, data: [{ tckt_id: 7 }] } : reply);
    expect((await until(() => requestOf(TICKET, 'PUT'))).data).toMatchObject({ tckt_id: 7, tckt_stts_id: 3 });
  });
});
