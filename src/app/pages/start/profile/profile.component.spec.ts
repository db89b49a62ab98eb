import { ComponentFixture, TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { requestOf, requestsOf, settle, typeInto, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import { Modals } from '@app/ui/page/modals';
import { EditProfileComponent } from './edit-profile.component';
import ProfileComponent from './profile.component';
import { UserProfileRow } from './profile.records';

const ROW = { usr_id: 11, fst_nm: 'Lakshmi Devi', mble_ph: '9000000011', eml_tx: '' };

const buttonIn = (element: HTMLElement, text: string) =>
  [...element.querySelectorAll('ion-button')].find((it) => it.textContent.trim() === text);

it('ProfileComponent hides "Edit Profile" when the profile could not be loaded', async () => {
  const fixture = TestBed.createComponent(ProfileComponent);
  const button = (text: string) => buttonIn(fixture.nativeElement, text);
  enterScreen(fixture);
  requestOf('admin/web/user/profile').error();
  await settle();
  await fixture.whenStable();
  expect(button('Edit Profile')).toBeUndefined();
  button('Try Again')!.click();
  requestOf('admin/web/user/profile').flush({ status: 200, data: [ROW] });
  await until(() => expect(button('Edit Profile')).toBeTruthy());
});

it.each([
  ['has no profile of the user', { status: 200, data: [] }, { usr_id: 11, isNew: true }],
  ['sends the profile with status 202', { status: 202, data: [ROW] }, ROW],
])('ProfileComponent shows "Edit Profile" when the server %s', async (_, reply, profile) => {
  TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11, fst_nm: 'Lakshmi Devi' } });
  const open = vi.spyOn(TestBed.inject(Modals), 'open').mockResolvedValue(undefined as never);
  const fixture = TestBed.createComponent(ProfileComponent);
  enterScreen(fixture);
  requestOf('admin/web/user/profile').flush(reply);
  const button = () => buttonIn(fixture.nativeElement, 'Edit Profile');
  await until(() => expect(button()).toBeTruthy());
  expect(fixture.nativeElement.textContent).toContain('Lakshmi Devi');
  button()!.click();
  expect(open).toHaveBeenCalledWith(EditProfileComponent, { profile });
});

describe('EditProfileComponent', () => {
  let fixture: ComponentFixture<EditProfileComponent>;
  const button = (text: string) => buttonIn(fixture.nativeElement, text);
  const isOpen = (text: string) => !!button(text) && !button(text)!.disabled;
  const type = (label: string, text: string) => {
    const box: HTMLInputElement = fixture.nativeElement.querySelector(`input[aria-label="${label}"]`);
    typeInto(box, text);
    return fixture.whenStable();
  };
  const reply = async (rte: string, data: unknown) => {
    requestOf(rte, 'POST').flush({ status: 200, data });
    await settle();
    await fixture.whenStable();
  };

  beforeEach(async () => {
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11, fst_nm: 'Lakshmi' }, extra: 1 });
    fixture = TestBed.createComponent(EditProfileComponent);
    fixture.componentRef.setInput('profile', ROW);
    await fixture.whenStable();
  });

  it('disables saving until a changed phone number is verified', async () => {
    expect([isOpen('UPDATE PROFILE'), !!button('SEND OTP')]).toEqual([true, false]);

    await type('Phone Number', '900000007');
    expect([isOpen('UPDATE PROFILE'), isOpen('SEND OTP')]).toEqual([false, false]);
    await type('Phone Number', '9000000077');
    button('SEND OTP')!.click();
    await reply('auth2/ss/app/otp', { otpID: 5 });
    await type('OTP', '123');
    expect(isOpen('Verify')).toBe(false);
    await type('OTP', '1234');
    button('Verify')!.click();
    await reply('open/verify-otp', true);
    expect([isOpen('UPDATE PROFILE'), !!button('SEND OTP')]).toEqual([true, false]);

    await type('Phone Number', '9000000078');
    expect([isOpen('UPDATE PROFILE'), isOpen('SEND OTP'), !!button('Verify')]).toEqual([false, true, false]);
  });

  it.each([
    [
      'without deleting an e-mail address that was added on another device',
      { eml_tx: 'ward11@nandipura.example' },
    ],
    ['without an e-mail address when there is none', {}],
  ])('saves the name %s', async (_, added) => {
    await type('Name', 'Lakshmi K');
    fixture.nativeElement.querySelector('form').requestSubmit();
    const now = { ...ROW, mble_ph: '9000000055', ...added };
    requestOf('admin/web/user/profile').flush({ status: 200, data: [now] });
    const request = await until(() => requestOf('admin/app/user/profile', 'POST'));
    expect(request.data).toEqual({ usrnm: 'Lakshmi K', mble_ph: now.mble_ph, usr_id: 11, ...added });
    request.flush({ status: 200, data: {} });
    const record = { user: { usr_id: 11, fst_nm: 'Lakshmi K' }, extra: 1 };
    await until(() => expect(TestBed.inject(Session).account()).toEqual(record));
  });

  it('saves the name when the server has no profile of the user', async () => {
    await type('Name', 'Lakshmi K');
    fixture.nativeElement.querySelector('form').requestSubmit();
    requestOf('admin/web/user/profile').flush({ status: 200, data: [] });
    const { data } = await until(() => requestOf('admin/app/user/profile', 'POST'));
    expect(data).toEqual({ usrnm: 'Lakshmi K', mble_ph: ROW.mble_ph, usr_id: 11 });
  });

  it.each<[string, UserProfileRow, boolean]>([
    ['has no profile of the user', { usr_id: 11, isNew: true }, false],
    ['has stored an empty number', { usr_id: 11, fst_nm: '', mble_ph: '', eml_tx: 12 }, true],
  ])('isPhoneVerified is $2 when the server $0', async (_, profile, isVerified) => {
    fixture.componentRef.setInput('profile', profile);
    await fixture.whenStable();
    expect([isOpen('UPDATE PROFILE'), !!button('SEND OTP')]).toEqual([isVerified, !isVerified]);
    if (!isVerified) return;
    await type('Email (Optional)', 'lakshmi@nandipura.example');
    fixture.nativeElement.querySelector('form').requestSubmit();
    requestOf('admin/web/user/profile').flush({ status: 200, data: [profile] });
    const { data } = await until(() => requestOf('admin/app/user/profile', 'POST'));
    expect(data).toEqual({ usrnm: '', mble_ph: '', usr_id: 11, eml_tx: 'lakshmi@nandipura.example' });
  });

  it('shows an error when the changed e-mail address is invalid', async () => {
    await type('Email (Optional)', 'lakshmi gmail');
    fixture.nativeElement.querySelector('form').requestSubmit();
    await until(() => expect(fixture.nativeElement.textContent).toContain('Enter an e-mail address.'));
    expect(requestsOf('admin/web/user/profile')).toEqual([]);
    for (const phone of ['', '90000 00077, 90000 00078']) {
      await type('Phone Number', phone);
      expect([isOpen('UPDATE PROFILE'), isOpen('SEND OTP')]).toEqual([false, false]);
    }
  });

  it('stays open after a password change when the name has unsaved changes', async () => {
    const save = () => fixture.nativeElement.querySelector('form').requestSubmit();
    const close = vi.spyOn(TestBed.inject(Modals), 'close').mockResolvedValue(true);
    await type('Name', ' ');
    save();
    await until(() => expect(fixture.nativeElement.textContent).toContain('Please enter the name'));
    expect(requestsOf('admin/app/user/profile')).toEqual([]);

    await type('Name', 'Lakshmi K');
    button('Change Password')!.click();
    await fixture.whenStable();
    await type('Current Password', 'old');
    await type('New Password', 'Demo-12345');
    await type('Confirm Password', 'Demo-12345');
    save();
    (await until(() => requestOf('admin/app/user/change-password', 'POST'))).flush({ status: 200 });
    await until(() => expect(isOpen('UPDATE PROFILE')).toBe(true));
    expect(close).not.toHaveBeenCalled();
  });
});
