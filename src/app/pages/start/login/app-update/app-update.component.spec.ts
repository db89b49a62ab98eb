import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import { VersionDetail } from '@app/providers/version-check';
import { DraftForm } from '@app/providers/forms/draft-form';
import { CurrentScreen } from '@app/providers/screens/current-screen';
import { Screens } from '@app/providers/screens/screens';
import AppUpdateComponent from './app-update.component';

describe('AppUpdateComponent', () => {
  async function open(data?: VersionDetail): Promise<HTMLElement> {
    const router = TestBed.inject(Router);
    router.resetConfig([
      { path: 'update', component: AppUpdateComponent },
      { path: '**', children: [] },
    ]);
    const { fixture } = await RouterTestingHarness.create();
    await TestBed.inject(Screens).open('/update', data);
    await fixture.whenStable();
    return fixture.nativeElement;
  }
  const buttons = (page: HTMLElement) =>
    [...page.querySelectorAll('ion-button')].map((it) => it.textContent.trim());

  it.each([
    [{}, [], 'Version :'],
    [{ shw_updt_btn_in: 0, shw_skp_btn_in: 0, vrsn_id: 7 }, [], 'Version :7'],
    [{ shw_updt_btn_in: '1', shw_skp_btn_in: 1, vrsn_id: '4.2' }, ['Update', 'Skip'], 'Version :4.2'],
  ])('shows the buttons that the server allows: $1', async (detail, offered, version) => {
    const page = await open(detail);
    expect(buttons(page)).toEqual(offered);
    expect(page.textContent).toContain(version);
  });

  it("removes scripts from the server's message", async () => {
    const page = await open({
      ntce_msg_tx: `<p onclick="x()">Faster <b>lists</b></p><script>x()</script><a href="javascript:x()">More</a>`,
    });
    expect(page.querySelector('b')?.textContent).toBe('lists');
    expect(page.querySelector('script, [onclick], [href^="javascript"]')).toBeNull();
  });

  it('returns to the unsaved form after "Skip"', async () => {
    const draftForm = { hasUnsavedChanges: () => true } as DraftForm;
    TestBed.inject(CurrentScreen).draftForm = () => draftForm;
    const page = await open({ shw_skp_btn_in: 1 });
    const back = vi.spyOn(TestBed.inject(Screens), 'pop').mockResolvedValue(true);
    page.querySelector('ion-button')!.click();
    expect(back).toHaveBeenCalled();
  });

  it.each([
    ['the dashboard', '1', '/app/tabs/tickets'],
    ['the start screen when no position is selected', '', '/'],
  ])('after "Skip", opens %s', async (_, pstnLgn, address) => {
    const page = await open({ shw_skp_btn_in: 1 });
    const session = TestBed.inject(Session);
    session.storeRecord('UsrDtls', { user: { usr_id: 7 } });
    session.store('pstnLgn', pstnLgn);
    page.querySelector('ion-button')!.click();
    await until(() => expect(TestBed.inject(Router).url).toBe(address));
  });
});
