import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { enterScreen } from '@testing/screen';
import { requestOf, tap, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import { Modals } from '@app/ui/page/modals';
import PushNotificationsComponent from './push-notifications.component';

const SPOT = { blck_spt_id: 9, blck_spt_cd: 'BS-9', rd_nm: 'గాంధీ వీధి', qc_sts: 'Pending', blck_spt_dlte_in: 1 };

describe('PushNotificationsComponent', () => {
  const toasts = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const address = () => TestBed.inject(Router).url;

  async function tapNotification(item: object) {
    const fixture = TestBed.createComponent(PushNotificationsComponent);
    const element: HTMLElement = fixture.nativeElement;
    enterScreen(fixture);
    requestOf('alerts/push-notifications/all/0').flush({ status: 200, data: [{ ntfy_id: 12, ...item }] });
    await tap(() => element.querySelector('ion-card'));
  }

  const opened = (url: string) => until(() => expect(address()).toBe(url));
  const markedRead = async () => {
    const mark = await until(() => requestOf('alerts/push-notifications/status', 'POST'));
    expect(mark.body).toEqual({ data: { ntfy_id: 12 } });
  };

  it('opens the ticket when a notification names a ticket and a black spot', async () => {
    await tapNotification({ tckt_id: 4711, blck_spt_id: 9, lnch_pg_url: '/grievance/details?from=push' });
    await markedRead();
    await opened('/grievance/details?from=push&tckt_id=4711');
  });

  it('opens the black spot whose notification is tapped', async () => {
    await tapNotification({ blck_spt_id: 9, lnch_pg_url: '/BlackSpotMonitoring/bsms-smry' });
    await markedRead();
    requestOf('blckspt/blackspot/notifications/9').flush({ status: 200, data: [SPOT] });
    await opened('/BlackSpotMonitoring/bsms-smry');
    expect(TestBed.inject(Screens).recordOf('/BlackSpotMonitoring/bsms-smry')).toEqual({
      blck_spt_id: 9,
      blck_spt_cd: 'BS-9',
      rd_nm: 'గాంధీ వీధి',
      blck_spt_dlte_in: 1,
      aprv_sts: 'Pending',
    });
  });

  it('closes all modals before it opens a ticket', async () => {
    const closed = TestBed.inject(Modals).open(PushNotificationsComponent);
    const inbox = await until(() => requestOf('alerts/push-notifications/all/0'));
    inbox.flush({ status: 200, data: [] });
    await until(() => expect(document.querySelector('ion-modal.show-modal')).not.toBeNull());
    await tapNotification({ tckt_id: 5, lnch_pg_url: '/grievance/details' });
    await closed;
    await opened('/grievance/details?tckt_id=5');
  });

  it.each([
    ['no ticket', { lnch_pg_url: '/grievance/details' }, 'no ticket found'],
    ['no address', { tckt_id: 5, lnch_pg_url: null }, 'Not available yet'],
  ])('shows a message when the tapped notification has %s', async (_, item, message) => {
    await tapNotification(item);
    await until(() => expect(toasts()).toEqual([message]));
  });

  it('shows a message when the black spot no longer exists', async () => {
    await tapNotification({ blck_spt_id: 9, lnch_pg_url: '/BlackSpotMonitoring/bsms-smry' });
    (await until(() => requestOf('blckspt/blackspot/notifications/9'))).flush({ status: 200, data: [] });
    await until(() => expect(toasts()).toEqual(['This black spot no longer exists.']));
    expect(address()).toBe('/');
  });
});
