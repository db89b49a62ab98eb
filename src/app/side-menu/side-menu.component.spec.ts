import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { requestOf, settle, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import { SideMenuComponent } from './side-menu.component';

beforeEach(() => document.body.insertAdjacentHTML('beforeend', '<div id="screen"></div>'));
afterEach(() => document.getElementById('screen')!.remove());

describe('SideMenuComponent', () => {
  let text: () => string;
  let tap: (label: string) => Promise<void>;
  let chosen: () => string[];

  beforeEach(async () => {
    const session = TestBed.inject(Session);
    session.store('x-access-token', 'a.b.c');
    session.storeRecord('mnuDtls', [
      { mnu_itm_id: 1, mnu_itm_nm: 'Home', mnu_itm_url_tx: '/app/tabs/tickets' },
      {
        prnt_mnu_itm_id: 10,
        prnt_mnu_itm_nm: 'పర్యవేక్షణ',
        children: [{ mnu_itm_id: 11, mnu_itm_nm: 'Counts', mnu_itm_url_tx: '/app/tabs/home' }],
      },
      {
        mnu_itm_id: 20,
        mnu_itm_nm: 'Parks',
        mnu_itm_url_tx: '/parks',
        prnt_mnu_itm_id: 21,
        prnt_mnu_itm_nm: 'Green',
      },
      { mnu_itm_id: 5, mnu_itm_nm: 'Leave', mnu_itm_url_tx: 'login' },
      { mnu_itm_id: 6, mnu_itm_nm: 'Start over', mnu_itm_url_tx: 'LogoutWhenServerErr' },
      { id: 1, nm: 'Neither' },
    ]);
    session.storeRecord('UsrDtls', {
      user: { usr_id: 7, fst_nm: 'Anu', lctn: { ulb_nm: 'Nandipura', svm_nm: 'పాత బస్తీ' } },
      PstnsList: [{ pstn_id: 1 }],
    });

    const fixture = TestBed.createComponent(SideMenuComponent);
    const element: HTMLElement = fixture.nativeElement;
    await fixture.whenStable();
    const items = () => [...element.querySelectorAll<HTMLElement>('ion-item, .group')];
    text = () =>
      items()
        .map((it) => it.textContent.trim())
        .join(', ');
    chosen = () =>
      items()
        .filter((it) => it.classList.contains('chosen'))
        .map((it) => it.textContent.trim());
    tap = async (label) => {
      items()
        .find((it) => it.textContent.trim() === label)!
        .click();
      await fixture.whenStable();
    };
  });

  it('lists the entries that the server sends', () => {
    expect(text()).toBe('Home, పర్యవేక్షణ, Parks, Green, Leave, Start over, Support, Logout');
  });

  it('opens the screen of a tapped entry in a group', async () => {
    await tap('పర్యవేక్షణ');
    expect(text()).toContain('పర్యవేక్షణ, Counts');
    await tap('Counts');
    await until(() => expect(TestBed.inject(Router).url).toBe('/app/tabs/home'));
    expect(text()).not.toContain('Counts');
    await tap('పర్యవేక్షణ');
    expect(chosen()).toEqual(['Counts']);
  });

  it('ignores a tap on an entry when the menu closes before it is fully open', async () => {
    const menu = document.querySelector('ion-menu')!;
    menu.dispatchEvent(new Event('ionWillOpen'));
    await tap('Logout');
    menu.dispatchEvent(new Event('ionDidClose'));
    await settle();
    expect(localStorage.length).toBeGreaterThan(0);
    await tap('Home');
    await until(() => expect(TestBed.inject(Router).url).toBe('/app/tabs/tickets'));
  });

  it.each([
    ['Leave', '/userlogin'],
    ['Start over', '/login'],
    ['Logout', '/userlogin'],
  ])('ends the session after a tap on "%s"', async (label, address) => {
    await tap(label);
    await until(() => expect(TestBed.inject(Router).url).toBe(address));
    expect(localStorage.length).toBe(0);
  });
});

describe('SideMenuComponent without a stored menu', () => {
  const sent = [{ mnu_itm_id: 1, mnu_itm_nm: 'Parks' }];
  let session: Session;
  const start = () => {
    TestBed.createComponent(SideMenuComponent).detectChanges();
    return requestOf('auth2/admin/app/menu');
  };

  beforeEach(() => {
    session = TestBed.inject(Session);
    session.storePosition({ user: { usr_id: 7 } });
  });

  it('requests the menu at each start until the server returns entries', async () => {
    start().error();
    start().flush({ status: 200, data: [] });
    await settle();
    expect(session.menu()).toBeUndefined();
    start().flush({ status: 200, data: sent });
    await until(() => expect(session.menu()).toEqual(sent));
  });

  it('does not store a menu that arrives after logout', async () => {
    const request = start();
    session.clear();
    request.flush({ status: 200, data: sent });
    await settle();
    expect(localStorage.length).toBe(0);
  });
});
