import { ComponentFixture, TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { expectNoRequests, requestOf, tap, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import { Role, Workplace } from '@app/providers/api-service/session.records';
import SvmAttendanceComponent from './svm-attendance.component';

describe('SvmAttendanceComponent', () => {
  let screen: ComponentFixture<SvmAttendanceComponent>;
  const text = () => (screen.nativeElement as HTMLElement).innerText;
  const find = (css: string) => [...screen.nativeElement.querySelectorAll(css)] as HTMLElement[];
  const tapRow = (name: string) => tap(() => find('button').find((it) => it.innerText.includes(name)));

  /** Opens the screen on 1 March, for a user in the area `lctn`. */
  const open = async (lctn: Workplace, roles?: Role) => {
    vi.useFakeTimers({ now: new Date('2024-03-01T08:00'), toFake: ['Date'] });
    TestBed.inject(Session).storePosition({ user: { usr_id: 1, lctn, roles } });
    screen = TestBed.createComponent(SvmAttendanceComponent);
    enterScreen(screen);
    await screen.whenStable();
  };
  /** Replies to a request, and returns the request's body. */
  const reply = (route: string, data: object) => {
    const request = requestOf(route, 'POST');
    request.flush({ status: 200, data });
    return request.data;
  };

  it('shows the staff of a secretariat after a tap on its row', async () => {
    await open({ lorq_dstrct_id: 907 });
    const Dt = '2024-02-29';
    reply('wf/svmattdnc', [{ scrtry_ttl: 18, scrtry_prsnt: 15, scrtry_absnt: 3 }]);
    expect(reply('wf/svmgrpattdnc', [{ ulb_id: 51, ulb_nm: 'Nandipura' }])).toEqual({ Dt });
    await tapRow('Nandipura');
    expect(text()).toContain('ULB wise Attendance');

    reply('wf/svmattdnc', []);
    const svm = { ulb_id: 51, svm_id: 503, svm_nm: 'Lake View-3', svm_qdrn_cd: '2100503', lorq_dstrct_id: 1 };
    expect(reply('wf/svmgrpattdnc', [svm])).toEqual({ ulb_id: 51, Dt });
    await tapRow('Lake View-3');
    expect(text()).toContain('Ward Secretariat wise Attendance');

    expect(reply('wf/svmattdnc', [])).toEqual({ ulb_id: 51, svm_id: 503, Dt });
    // The district's id comes from the user's record (907), not from the tapped row (1).
    expect(reply('wf/svmEmplys', { emp_dta: [{ EMP_NAME: 'Sita Rao' }] })).toEqual({
      svm_id: '2100503',
      dstrt_id: 907,
      Dt,
    });
    await until(() => expect(text()).toMatch(/Employee Attendance Details[^]*Sita Rao/));

    await tap(() => find('[name=refresh]')[0]);
    reply('wf/svmattdnc', []);
    expect(reply('wf/svmgrpattdnc', [])).toEqual({ Dt });
    expectNoRequests();
  });

  it('starts with the list of staff for users with a single secretariat', async () => {
    await open({ ulb_id: 51, svm_id: 503, svm_qdrn_cd: '2100503' });
    reply('wf/svmattdnc', []);
    expect(reply('wf/svmEmplys', { emp_dta: [] })).toMatchObject({ svm_id: '2100503' });
    expectNoRequests();
  });

  it('reloads the same town when a state officer taps "Refresh"', async () => {
    await open({ ulb_id: 51 }, { rle_id: 1, hrchy_id: 4 });
    const town = { ulb_id: 51, Dt: '2024-02-29' };
    expect(reply('wf/svmgrpattdnc', [])).toEqual(town);
    reply('wf/svmattdnc', []);
    await tap(() => find('[name=refresh]')[0]);
    expect(reply('wf/svmgrpattdnc', [])).toEqual(town);
  });
});
