import { ComponentFixture, TestBed } from '@angular/core/testing';
import { Session } from '../../providers/api-service/session';
import { requestOf, settle } from '../../../testing/server';
import { ProfileComponent } from './profile.component';

const ROW = { usr_id: 11, fst_nm: 'Lakshmi Devi', mble_ph: '9000000011', eml_tx: '' };

describe('ProfileComponent', () => {
  let fixture: ComponentFixture<ProfileComponent>;
  const sheet = () => document.querySelector<HTMLElement>('ion-modal')!;
  const button = (text: string) =>
    [...sheet().querySelectorAll('ion-button')].find((it) => it.textContent!.trim() === text);
  const isOpen = (text: string) => !!button(text) && !button(text)!.disabled;
  const type = (label: string, text: string) => {
    const box = sheet().querySelector<HTMLInputElement>(`input[aria-label="${label}"]`)!;
    box.value = text;
    box.dispatchEvent(new Event('input'));
    return fixture.whenStable();
  };
  const answer = async (rte: string, data: unknown, status = 200) => {
    requestOf(rte, 'POST').flush({ status, data });
    await settle();
    await fixture.whenStable();
  };
  const load = async () => {
    requestOf('admin/web/user/profile').flush({ status: 200, data: [ROW] });
    await settle();
    await fixture.whenStable();
  };

  beforeEach(async () => {
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11, fst_nm: 'Lakshmi' }, extra: 1 });
    fixture = TestBed.createComponent(ProfileComponent);
    await fixture.whenStable();
    fixture.nativeElement.querySelector('ion-content ion-button').click();
    await fixture.whenStable();
  });

  it('saves a changed phone number only after its code came back', async () => {
    expect(isOpen('UPDATE PROFILE')).toBe(false);
    await load();
    expect([isOpen('UPDATE PROFILE'), !!button('SEND OTP')]).toEqual([true, false]);

    await type('Phone Number', '900000007');
    expect([isOpen('UPDATE PROFILE'), isOpen('SEND OTP')]).toEqual([false, false]);
    await type('Phone Number', '9000000077');
    button('SEND OTP')!.click();
    await answer('auth2/ss/app/otp', { otpID: 5 });
    await type('OTP', '123');
    expect(isOpen('Verify')).toBe(false);
    await type('OTP', '1234');
    button('Verify')!.click();
    await answer('open/verify-otp', true);
    expect([isOpen('UPDATE PROFILE'), !!button('SEND OTP')]).toEqual([true, false]);

    await type('Phone Number', '9000000078');
    expect([isOpen('UPDATE PROFILE'), isOpen('SEND OTP'), !!button('Verify')]).toEqual([false, true, false]);
  });

  it('takes the loaded number back without a code, and keeps what was typed when a load arrives', async () => {
    await load();
    await type('Name', 'Lakshmi K');
    await type('Phone Number', '9000000077');
    expect(isOpen('UPDATE PROFILE')).toBe(false);
    await type('Phone Number', ROW.mble_ph);
    expect(isOpen('UPDATE PROFILE')).toBe(true);
    await type('Email (Optional)', '  ');

    button('UPDATE PROFILE')!.click();
    const request = requestOf('admin/app/user/profile', 'POST');
    expect(request.data).toEqual({ usrnm: 'Lakshmi K', mble_ph: ROW.mble_ph, usr_id: 11 });
    request.flush({ status: 200, data: {} });
    await settle();
    expect(TestBed.inject(Session).record()).toEqual({ user: { usr_id: 11, fst_nm: 'Lakshmi K' }, extra: 1 });
  });
});
