import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { enterScreen } from '@testing/screen';
import { expectNoRequests, requestOf, tap, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import EmployeattendanceComponent from './employeattendance.component';

describe('EmployeattendanceComponent', () => {
  const open = async (record?: object) => {
    TestBed.inject(Router).initialNavigation();
    await TestBed.inject(Screens).open('/selfie', record);
    const screen = TestBed.createComponent(EmployeattendanceComponent);
    screen.autoDetectChanges();
    enterScreen(screen);
    const find = (css: string) => [...screen.nativeElement.querySelectorAll(css)] as HTMLElement[];
    /** Returns for each tile whether it shows a saved photo. An unsaved one has a button "Save". */
    const photos = () =>
      find('.tiles > div').map((it) => !!it.querySelector('img') && !it.textContent.includes('Save'));
    return { find, photos };
  };

  it('shows the photos and attendance of the selected employee', async () => {
    vi.useFakeTimers({ now: new Date('2026-12-05T08:00'), toFake: ['Date'] });
    const { find, photos } = await open({ frmr_dtls: { emple_id: 7 } });
    requestOf('admin/app/employee/daily-attendance/7').flush({
      status: 200,
      data: {
        atndnce: ['2026-12-01'],
        leaves: ['2026-12-02T00:00:00'],
        today: { chk_in_img_url_tx: '/in.jpg', chk_out_img_url_tx: '' },
      },
    });
    await until(() => expect(photos()).toEqual([true, false]));
    const [, first, second, third] = find('li').map((it) => it.textContent);
    expect([first, second, third]).toEqual([
      expect.stringContaining('Attended'),
      expect.stringContaining('Leave'),
      expect.not.stringMatching(/Attended|Leave/),
    ]);

    await tap(() => find('.tiles [color=danger]')[0]);
    await until(() => expect(photos()).toEqual([false, false]));
    expectNoRequests();
  });

  it('sends no request when the menu has opened the screen', async () => {
    const { photos } = await open();
    await until(() => expect(photos()).toEqual([false, false]));
    expectNoRequests();
  });
});
