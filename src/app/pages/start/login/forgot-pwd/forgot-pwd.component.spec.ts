import { ComponentFixture, TestBed } from '@angular/core/testing';
import { requestOf, typeInto, until } from '@testing/server';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import ForgotPwdComponent from './forgot-pwd.component';

describe('ForgotPwdComponent', () => {
  const CAPTCHA = 'auth2/admin/login/captcha';
  let fixture: ComponentFixture<ForgotPwdComponent>;
  const text = () => fixture.nativeElement.textContent as string;
  const submit = () => fixture.nativeElement.querySelector('form').requestSubmit();

  async function fill(label: string, value: string) {
    const box: HTMLInputElement = fixture.nativeElement.querySelector(`input[aria-label="${label}"]`);
    typeInto(box, value);
    await fixture.whenStable();
  }

  beforeEach(async () => {
    fixture = TestBed.createComponent(ForgotPwdComponent);
    requestOf(CAPTCHA).flush({ status: 200, data: { cptch_id: 31, data: 'data:,' } });
    await fixture.whenStable();
  });

  async function askForCode(rte: string, body: object) {
    await fill('Phone Number', '9000000014');
    await fill('Captcha', '12');
    submit();
    const request = requestOf(rte, 'POST');
    expect(request.data).toEqual({
      phonenumber: '9000000014',
      captcha: '12',
      captchaID: 31,
      ...body,
    });
    request.flush({ status: 200, data: { otpID: 'o-1' } });
    await until(() => expect(text()).toContain('OTP sent to Mobile Number'));
  }

  it('sends the new password with the one-time code', async () => {
    await fill('User name', 'state');
    await askForCode('auth2/admin/forgot-password/send-otp', { username: 'state' });
    await fill('Digit 1 of 4', '1234');
    await fill('New Password', 'mango');
    await fill('Confirm Password', 'mango');
    submit();
    expect(requestOf('auth2/admin/forgot-password/validate-otp', 'POST').data).toEqual({
      username: 'state',
      password: 'mango',
      phonenumber: '9000000014',
      otpID: 'o-1',
      otp: '1234',
    });

    TestBed.inject(LoadingOverlay).stopWaiting();
    const message = 'It may have been changed: try to log in with it.';
    await until(() => expect(document.querySelector('ion-toast')?.message).toBe(message));
  });

  it('requests the user name with the one-time code', async () => {
    fixture.nativeElement.querySelectorAll('input[type=radio]')[1].click();
    requestOf(CAPTCHA).flush({ status: 200, data: { cptch_id: 31, data: 'data:,' } });
    await askForCode('auth2/admin/send-username', {});
    await fill('Digit 1 of 4', '1234');
    submit();
    expect(requestOf('auth2/admin/forgot-user/validate-otp', 'POST').data).toEqual({
      phonenumber: '9000000014',
      otpID: 'o-1',
      otp: '1234',
    });
  });

  it('clears the captcha answer when the server refuses it', async () => {
    await fill('User name', 'state');
    await fill('Phone Number', '9000000014');
    await fill('Captcha', '11');
    submit();
    requestOf('auth2/admin/forgot-password/send-otp', 'POST').flush({
      status: 400,
      message: 'Wrong captcha.',
    });
    const answer = fixture.nativeElement.querySelector('input[aria-label="Captcha"]');
    await until(() => expect(answer.value).toBe(''));
  });

  it('offers to resend the code after one minute', async () => {
    vi.useFakeTimers();
    await fill('User name', 'state');
    await askForCode('auth2/admin/forgot-password/send-otp', { username: 'state' });
    await vi.advanceTimersByTimeAsync(59_000);
    await fixture.whenStable();
    expect(text()).not.toContain('Your OTP has expired');
    await vi.advanceTimersByTimeAsync(1_000);
    await fixture.whenStable();
    expect(text()).toContain('Your OTP has expired. Please click resend to request for a new OTP');

    const resend = [...fixture.nativeElement.querySelectorAll('ion-button')].find((it) =>
      it.textContent.includes('Resend'),
    );
    resend.click();
    requestOf('auth2/admin/forgot-password/send-otp', 'POST').flush({ status: 200, data: { otpID: 'o-2' } });
    await until(() => expect(text()).not.toContain('Your OTP has expired'));
    await vi.advanceTimersByTimeAsync(59_000);
    await fixture.whenStable();
    expect(text()).toContain('OTP sent to Mobile Number');
    expect(text()).not.toContain('Your OTP has expired');
  });
});
