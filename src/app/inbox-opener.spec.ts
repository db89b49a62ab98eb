import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { settle, until } from '@testing/server';
import { InboxOpener } from './inbox-opener';
import { Session } from './providers/api-service/session';
import { LoadingOverlay } from './providers/loading-overlay';
import { DevicePush } from './providers/device/push';
import { Modals } from './ui/page/modals';

describe('InboxOpener', () => {
  const inboxes = () => document.querySelectorAll('ion-modal app-push-notifications').length;
  let receive: () => unknown;

  beforeEach(() => {
    const push = { onReceived: (act: () => unknown) => (receive = act), onTapped: () => undefined };
    TestBed.configureTestingModule({ providers: [{ provide: DevicePush, useValue: push }] });
    TestBed.inject(InboxOpener).openOnNotifications();
  });

  const login = (address: string) => {
    TestBed.inject(Session).storePosition({ user: { usr_id: 7 } });
    return TestBed.inject(Router).navigateByUrl(address);
  };

  it('opens the inbox tab when a notification arrives on another tab', async () => {
    await login('/app/tabs/tickets');
    receive();
    await until(() => expect(TestBed.inject(Router).url).toBe('/app/tabs/notifications'));
  });

  it('opens the inbox above a form after the loading overlay has closed', async () => {
    await login('/dustbin/add');
    // Loads the inbox's code in advance: from here on, only the loading overlay delays it.
    await import('./pages/start/notifications/push-notifications.component');
    const sending = TestBed.inject(LoadingOverlay).showDuring(() => new Promise(() => undefined));
    receive();
    await settle(1000);
    expect(inboxes()).toBe(0);
    TestBed.inject(LoadingOverlay).stopWaiting();
    await sending;
    await until(() => expect(inboxes()).toBe(1));
    const opening = vi.spyOn(TestBed.inject(Modals), 'open');
    receive();
    await until(() => expect(opening).toHaveBeenCalled());
    await opening.mock.results[0].value;
    expect(inboxes()).toBe(1);
    expect(TestBed.inject(Router).url).toBe('/dustbin/add');
  });
});
