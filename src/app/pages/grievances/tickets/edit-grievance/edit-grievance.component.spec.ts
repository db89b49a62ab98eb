import { ComponentFixture, TestBed } from '@angular/core/testing';
import { requestOf, requestsOf, settle, tap, until } from '@testing/server';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { keptEntries } from '@app/providers/forms/kept-entries';
import { Modals } from '@app/ui/page/modals';
import { EditGrievanceComponent } from './edit-grievance.component';

const TICKET = 'admin/web/e-complaints/ticket/7';

describe('EditGrievanceComponent', () => {
  let screen: ComponentFixture<EditGrievanceComponent>;
  const update = async () => {
    screen.nativeElement.querySelector('ion-footer ion-button').click();
    await settle();
  };
  /** It is looked for, and isn't closed. */
  const look = async () =>
    (await until(() => requestOf('admin/web/e-complaints/tickets/7/2'))).flush({
      status: 200,
      data: [{ tckt_stts_id: 1 }],
    });
  /** As it is now: a colleague has escalated it. */
  const read = async (ticket: object) =>
    (await until(() => requestOf('admin/web/e-complaints/tickets/7/2'))).flush({
      status: 200,
      data: [ticket],
    });

  const open = () => {
    screen = TestBed.createComponent(EditGrievanceComponent);
    screen.componentRef.setInput('details', { tckt_id: 7, tckt_sb_ctgry_nm: 'Pothole' });
    screen.autoDetectChanges();
    requestOf('admin/web/e-complaints/ticket/closure-reasons').flush({ status: 200, data: [] });
  };

  beforeEach(() => {
    vi.spyOn(TestBed.inject(Modals), 'close').mockResolvedValue(true);
    open();
  });

  it('closes the ticket as it is stored, with what was entered, and keeps that when sending fails', async () => {
    const stored = { tckt_id: 7, tckt_ctgry_id: 0, tckt_sb_ctgry_id: 1051, rsn_id: 2, cmnt_tx: 'Seen' };
    requestOf('admin/web/e-complaints/tickets/7/2').flush({ status: 200, data: [stored] });
    await screen.whenStable();
    const remarks = screen.nativeElement.querySelector('textarea');
    expect(remarks.value).toBe('Seen');
    remarks.value = 'Filled';
    remarks.dispatchEvent(new Event('input'));

    const escalated = { ...stored, lvl3_usr_id: 22 };
    await update();
    await read(escalated);
    (await until(() => requestOf(TICKET, 'PUT'))).error();
    await look();
    await settle();
    expect(TestBed.inject(Modals).close).not.toHaveBeenCalled();

    await update();
    await read(escalated);
    await settle();
    await look();
    const request = await until(() => requestOf(TICKET, 'PUT'));
    expect(request.data).toMatchObject({
      tckt_stts_id: 3,
      tckt_ctgry_id: 1051,
      selectedReason: 2,
      lvl3_usr_id: 22,
      cmnt_tx: 'Filled',
      attachments: [],
    });
    request.flush({ status: 200 });
    await settle();
    expect(TestBed.inject(Modals).close).toHaveBeenCalledWith({ close_in: 1 });

    // A second tap, while the form is about to go, asks and tells nothing.
    await update();
    expect(requestsOf('admin/web/e-complaints/tickets/7/2')).toEqual([]);
  });

  it('says that a colleague has closed it meanwhile, before anything is sent', async () => {
    await read({ tckt_id: 7, clse_in: 0 });
    await screen.whenStable();
    await update();
    await read({ tckt_id: 7, clse_in: 1 });
    await until(() => expect(screen.nativeElement.textContent).toContain('was closed meanwhile'));
    expect(requestsOf(TICKET)).toEqual([]);
  });

  it('says that the ticket is gone', async () => {
    await read({ tckt_id: 7 });
    await screen.whenStable();
    await update();
    (await until(() => requestOf('admin/web/e-complaints/tickets/7/2'))).flush({ status: 200, data: [] });
    await until(() => expect(document.querySelector('ion-toast')?.message).toContain('deleted meanwhile'));
    expect(requestsOf(TICKET)).toEqual([]);
  });

  it('asks once before it closes a ticket that was closed and re-opened meanwhile', async () => {
    const reopened = { atchmnts: [{ ky_nm: 'Status', prvsname: 'Closed', crntname: 'Re-opened' }] };
    screen.componentRef.setInput('history', [reopened]);
    await read({ tckt_id: 7 });
    await screen.whenStable();
    const updateNow = async () => {
      await update();
      await read({ tckt_id: 7 });
      const history = await until(() => requestOf('open/grievances/ticket/7/history/grouped'));
      history.flush({ status: 200, data: [reopened, { crntname: 'Closed' }, reopened] });
    };
    await updateNow();
    await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
    (await until(() => requestOf(TICKET, 'PUT'))).flush({ status: 500 });
    await settle();
    await updateNow();
    await until(() => requestOf(TICKET, 'PUT'));
  });

  it('says when the ticket has another status than when the user began', async () => {
    const show = async (tckt_sts_nm: string) => {
      screen.componentRef.setInput('details', { tckt_id: 7, tckt_sts_nm });
      await read({ tckt_id: 7 });
      await screen.whenStable();
    };
    await show('Assigned');
    const remarks = screen.nativeElement.querySelector('textarea');
    remarks.value = 'Filled';
    remarks.dispatchEvent(new Event('input'));
    const store = TestBed.inject(KeyValueStore);
    await until(async () => expect(`${await keptEntries(store)}`).toContain('remarks'));
    screen.destroy();
    open();
    await show('Re-opened');
    await until(() => expect(screen.nativeElement.textContent).toContain('when the ticket was Assigned'));
  });

  it('has nothing to send until the stored form has come', async () => {
    requestOf('admin/web/e-complaints/tickets/7/2').error();
    await until(() => expect(screen.nativeElement.textContent).toContain('Try Again'));
    expect(screen.nativeElement.querySelector('ion-footer')).toBeNull();
  });
});
