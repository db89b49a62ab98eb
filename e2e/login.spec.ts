import type { Page } from '@playwright/test';
import { enlargeTexts, findCutTexts } from './screen-checks.ts';
import { solveCaptcha, logIn, signIn } from './session.ts';
import type { AccountName } from './session.ts';
import { expect, test } from './test.ts';
import { readPhoneStorage } from './work.ts';

const DASHBOARD = '/app/tabs/tickets';

const FIRST_SCREENS: [AccountName, string][] = [
  ['secretary', DASHBOARD],
  ['commissioner', DASHBOARD],
  ['officer', '/pstn'],
  ['plant', '/wastemanagment/selectplant'],
  ['state', '/wastemanagment/state-home'],
];

for (const [name, address] of FIRST_SCREENS) {
  test(`the login opens ${address} for the account ${name}`, async ({ page }) => {
    await page.goto('/userlogin');
    await logIn(page, name);
    await expect(page).toHaveURL(address);
  });
}

const says = (page: Page, text: string) => expect(page.getByText(text).first()).toBeVisible();

/** Closes the alert with this text, not the previous one, which may still be visible. */
const closeAlert = (page: Page, text: string) =>
  page.getByRole('alertdialog').filter({ hasText: text }).getByRole('button', { name: 'Ok' }).click();

async function verify(page: Page, code: string) {
  await page.getByLabel('Digit 1 of 4').click();
  await page.keyboard.type(code);
  await page.getByRole('button', { name: 'Verify' }).click();
}

test('the login form fits on a phone with 320 x 568 pixels', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 568 });
  await page.goto('/userlogin');
  await expect(page.getByRole('button', { name: 'Employee login' })).toBeInViewport({ ratio: 1 });
});

test('long names on the login screen are not cut off with large text', async ({ page }) => {
  await page.goto('/userlogin');
  const names = page.locator('figcaption b');
  await expect(names).not.toHaveCount(0);
  await names.evaluateAll((all) => all.forEach((it) => (it.textContent = 'Sri Raghunandan Pellisetty')));
  await enlargeTexts(page, 200);
  expect(await findCutTexts(page)).toEqual([]);
});

test('the captcha stays light when the browser darkens pages', async ({ page }) => {
  await page.emulateMedia({ colorScheme: 'dark' });
  await page.goto('/userlogin');
  const captcha = page.getByAltText('Captcha');
  const light = await captcha.screenshot();
  const phone = await page.context().newCDPSession(page);
  await phone.send('Emulation.setAutoDarkModeOverride', { enabled: true });
  expect(light.equals(await captcha.screenshot())).toBe(true);
});

test('the captcha keeps its light background in high contrast mode', async ({ page }) => {
  await page.emulateMedia({ colorScheme: 'dark', forcedColors: 'active' });
  await page.goto('/userlogin');
  await expect(page.locator('.picture')).toHaveCSS('background-color', 'rgb(243, 245, 244)');
});

test('the captcha loads when the connection is back', async ({ page, context }) => {
  await page.goto('/userlogin');
  await expect(page.getByAltText('Captcha')).toBeVisible();
  await page.waitForLoadState('networkidle');
  await context.setOffline(true);
  await says(page, 'No Internet Connection');
  await page.getByRole('button', { name: 'New captcha' }).click();
  await expect(page.getByAltText('Captcha')).toHaveCount(0);
  await context.setOffline(false);
  await expect(page.getByAltText('Captcha')).toBeVisible();
});

test('a failed login shows the reason', async ({ page }) => {
  await page.goto('/userlogin');
  await page.getByRole('button', { name: 'Employee login' }).click();
  await says(page, 'Please enter valid captcha.');

  await page.getByPlaceholder('User name').fill('secretary');
  await page.getByRole('textbox', { name: 'Captcha' }).fill('99');
  await page.getByRole('button', { name: 'Employee login' }).click();
  await says(page, 'Wrong captcha. Please try again.');
  await expect(page.getByRole('textbox', { name: 'Captcha' })).toHaveValue('');

  await logIn(page, 'secretary', 'wrong');
  await says(page, 'Incorrect username or password.');

  await page.route('**/login', (route) => route.abort());
  await logIn(page, 'secretary');
  await says(page, 'Failed to login. Please contact the administrator.');
  await page.unroute('**/login');

  const refusal = { status: 500, message: 'This position is closed' };
  await page.route('**/Position/login', (route) => route.fulfill({ json: refusal }));
  await logIn(page, 'secretary');
  await says(page, refusal.message);
  await expect(page).toHaveURL('/userlogin');
  await page.unroute('**/Position/login');

  await logIn(page, 'secretary');
  await expect(page).toHaveURL(DASHBOARD);
});

test('the login opens when the session has expired', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.route('**/apiv1/**', (route) => route.fulfill({ status: 403, json: {} }));
  await page.goto(DASHBOARD);
  await says(page, 'Session expired. Please relogin app.');
  await expect(page).toHaveURL('/userlogin');
  await page.unroute('**/apiv1/**');
  await page.getByRole('button', { name: 'New captcha' }).click();
  await logIn(page, 'secretary');
  await expect(page).toHaveURL(DASHBOARD);
});

test('reopening the app does not skip the required password change', async ({ page }) => {
  const newcomer = `newcomer-${crypto.randomUUID()}` as const;
  await page.goto('/userlogin');
  await logIn(page, newcomer);
  await expect(page).toHaveURL('/login/updatepassword');
  for (const address of ['/', '/pstn', DASHBOARD]) {
    await page.goto(address);
    await expect(page).toHaveURL('/login/updatepassword');
  }
  await page.getByPlaceholder('Phone Number').fill('9000000016');
  await page.getByPlaceholder('New Password').fill('mango-tree');
  await page.getByPlaceholder('Confirm Password').fill('mango');
  await page.getByRole('button', { name: 'Submit' }).click();
  await says(page, 'Passwords do not match. Please try again.');
  await page.getByPlaceholder('Confirm Password').fill('mango-tree');
  await page.getByRole('button', { name: 'Submit' }).click();
  await says(page, 'Password Updated. Please login again with your new password');
  await logIn(page, newcomer, 'mango-tree');
  await expect(page).toHaveURL(DASHBOARD);

  await page.evaluate(() => localStorage.clear());
  await page.goto('/userlogin');
  await logIn(page, 'officer');
  await expect(page.getByText('Select Position (3)')).toBeVisible();
  await page.goto('/');
  await expect(page).toHaveURL('/pstn');
  await page.getByRole('radio').first().check();
  await page.getByRole('button', { name: 'Proceed' }).click();
  await expect(page).toHaveURL(DASHBOARD);
});

const backToLogin = (page: Page) => page.getByRole('link', { name: 'Back to Login' }).click();

for (const [left, name, said, leave] of [
  ['at the selection of a position', 'officer', 'Select Position (3)', backToLogin],
  ["with the phone's back button", 'officer', 'Select Position (3)', (page) => page.goBack()],
  ['at the password change', 'newcomer', 'UPDATE PASSWORD', backToLogin],
  ['after a failed login', 'secretary', 'Failed to login.', async () => undefined],
] satisfies [string, AccountName, string, (page: Page) => Promise<unknown>][])
  test(`the login is required again when the user has left it ${left}`, async ({ page }) => {
    await page.route('**/Position/login', (route) => route.abort());
    await page.goto('/forgetpasswrd');
    await backToLogin(page);
    await expect(page.locator('app-forgot-pwd')).toHaveCount(0);
    await logIn(page, name);
    await says(page, said);
    await leave(page);
    await expect(page.getByText(said)).toHaveCount(0);
    await page.goto('/');
    await expect(page).toHaveURL('/userlogin');
  });

test('"Switch Position" changes the position', async ({ page }) => {
  await page.goto('/userlogin');
  await logIn(page, 'officer');
  await page.getByRole('radio', { name: 'Station Road' }).check();
  await page.getByRole('button', { name: 'Proceed' }).click();
  const menu = page.locator('ion-menu');
  const change = async () => {
    await page.locator('ion-menu-button:visible').click();
    await menu.getByText('Switch Position(Role)').click();
  };
  await change();
  await expect(page.getByRole('radio', { name: 'In use' })).toBeChecked();
  await page.getByRole('link', { name: 'Back' }).click();
  await expect(page.locator('.here')).toContainText('Station Road-4');

  await change();
  await page.getByRole('radio', { name: 'Municipal Commissioner' }).check();
  await page.getByRole('button', { name: 'Proceed' }).click();
  await expect(page).toHaveURL(DASHBOARD);
  await expect(menu).toContainText('Role - Municipal Commissioner');
  await expect(page.getByText('Commissioner Field Visit')).toBeVisible();
});

test('a login in one tab logs out another user in the other tab', async ({ page, context }) => {
  const other = await context.newPage();
  await page.goto('/userlogin');
  await logIn(page, 'officer');
  await expect(page).toHaveURL('/pstn');
  await other.goto('/forgetpasswrd');
  await backToLogin(other);
  await page.reload();
  await expect(page.getByText('Select Position (3)')).toBeVisible();
  await logIn(other, 'secretary');
  await says(page, 'You were logged out in another tab.');
  await expect(other).toHaveURL(DASHBOARD);
  await expect(page).toHaveURL('/userlogin');

  await other.goto('/app/tabs/profile');
  await other.getByRole('button', { name: 'Edit Profile' }).click();
  await other.getByRole('textbox', { name: 'Name' }).fill('Lakshmi, half');
  await other.getByRole('button', { name: 'Close' }).click();
  await says(other, 'Discard what you entered?');
  await logIn(page, 'commissioner');
  await expect(page).toHaveURL(DASHBOARD);
  await expect(other).toHaveURL('/userlogin');
  await expect(other.locator('ion-alert, ion-modal')).toHaveCount(0);
  // The other tab's old requests must not end the new session.
  await other.waitForLoadState('networkidle');
  await page.reload();
  await expect(page).toHaveURL(DASHBOARD);
});

for (const [by, address, asked, begin] of [
  ['password', '/userlogin', '**/new/login', (page) => logIn(page, 'secretary')],
  ['code', '/otp?user=11&phonenumber=9000000011', '**/validate-otp', (page) => verify(page, '1234')],
] satisfies [string, string, string, (page: Page) => Promise<void>][])
  test(`a login by ${by} succeeds when another tab cancels its own login`, async ({ page, context }) => {
    await page.goto('/userlogin');
    await logIn(page, 'officer');
    await says(page, 'Select Position (3)');
    const other = await context.newPage();
    await other.route(asked, async (route) => {
      await backToLogin(page);
      await expect(page).toHaveURL('/userlogin');
      await route.continue();
    });
    await other.goto(address);
    await begin(other);
    await expect(other).toHaveURL(/\/app\/tabs/);
  });

test('a logout also logs out another tab where a login by code has failed', async ({ page, context }) => {
  await page.goto('/userlogin');
  await logIn(page, 'secretary');
  await expect(page).toHaveURL(DASHBOARD);
  const other = await context.newPage();
  await other.goto('/otp?user=13&phonenumber=9000000013');
  await verify(other, '9999');
  await says(other, 'Invalid OTP');
  await page.locator('ion-menu-button').first().click();
  await page.locator('ion-menu').getByText('Logout', { exact: true }).click();
  await expect(other).toHaveURL('/userlogin');
  expect(await other.evaluate(() => Object.keys(localStorage))).toEqual([]);
});

test('the next user sees nothing of the previous one after a logout', async ({ page }) => {
  await page.goto('/userlogin');
  await logIn(page, 'commissioner');
  await page.getByRole('button', { name: 'SVM:' }).click();
  await page.getByRole('button', { name: 'Lake View' }).click();
  await expect(page.getByRole('button', { name: 'SVM: Lake View-3' })).toBeVisible();
  const menu = page.locator('ion-menu');
  await page.locator('ion-menu-button').first().click();
  await expect(menu).toContainText('Meera Nair');
  await menu.getByText('Logout', { exact: true }).click();
  await expect(page).toHaveURL('/userlogin');
  expect(await page.evaluate(() => Object.keys(localStorage))).toEqual([]);

  await logIn(page, 'secretary');
  await expect(page.locator('.here')).toContainText('Gandhi Nagar-1');
  await page.locator('ion-menu-button').first().click();
  await expect(menu).toContainText('Lakshmi');
  await expect(menu).toContainText('Gandhi Nagar-1');
});

test('a user can log in with a mobile number and a one-time code', async ({ page }) => {
  await page.goto('/userlogin');
  await page.getByRole('button', { name: 'Login with Mobile Number?' }).click();
  await page.getByPlaceholder('Phone Number').fill('5000000013');
  await page.getByRole('button', { name: 'Send OTP' }).click();
  await says(page, 'Enter a valid 10-digit phone number.');
  await page.getByPlaceholder('Phone Number').fill('9000000013');
  await page.getByRole('button', { name: 'Send OTP' }).click();
  await expect(page.getByLabel('Digit 1 of 4')).toBeFocused();
  await page.keyboard.type('9999');
  await page.getByRole('button', { name: 'Submit' }).click();
  await says(page, 'Invalid OTP');
  await expect(page.getByLabel('Digit 1 of 4')).toBeFocused();
  await page.getByRole('button', { name: 'Resend' }).click();
  await says(page, 'OTP has been sent to mobile number');
  await expect(page.getByText('Invalid OTP')).toHaveCount(0);
  await expect(page.getByLabel('Digit 1 of 4')).toBeFocused();
  await page.keyboard.type('1234');
  await page.getByRole('button', { name: 'Submit' }).click();
  await expect(page).toHaveURL(DASHBOARD);
});

test('a forgotten password can be replaced after a one-time code', async ({ page }) => {
  await page.goto('/userlogin');
  await page.getByRole('link', { name: 'Unable to login?' }).click();
  const ask = async () => {
    await expect(page.locator('app-user-login')).toHaveCount(0);
    await page.getByPlaceholder('Phone Number').fill('9000000014');
    await page.getByRole('textbox', { name: 'Captcha' }).fill(await solveCaptcha(page));
    await page.getByRole('button', { name: 'Send OTP' }).click();
    await closeAlert(page, 'OTP sent to your registered Mobile Number XXXXXX0014');
    await page.getByLabel('Digit 1 of 4').click();
    await page.keyboard.type('1234');
  };
  await page.locator('app-forgot-pwd').getByPlaceholder('User name').fill('state');
  await ask();
  await page.getByPlaceholder('New Password').fill('demo1234');
  await page.getByRole('button', { name: 'Submit' }).click();
  await closeAlert(page, 'Password not matched.');
  await page.getByPlaceholder('Confirm Password').fill('demo1234');
  await page.getByRole('button', { name: 'Submit' }).click();
  await closeAlert(page, 'Password changed successfully .');
  await expect(page).toHaveURL('/userlogin');

  await page.getByRole('link', { name: 'Unable to login?' }).click();
  await page.getByRole('radio', { name: 'Username' }).check();
  await ask();
  await page.getByRole('button', { name: 'Submit' }).click();
  await says(page, 'User ID sent to your registered Mobile Number. Please sign in again');
  await expect(page).toHaveURL('/userlogin');
});

test('a login by mobile number opens only the grievances', async ({ page }) => {
  await page.goto('/login');
  await page.getByPlaceholder('Enter Mobile Number Here').fill('9000000011');
  await page.getByRole('button', { name: 'Generate OTP' }).click();
  await says(page, 'OTP has been sent to mobile number');
  await verify(page, '9999');
  await says(page, 'Invalid OTP');
  let codes = 0;
  page.on('request', (request) => request.url().endsWith('/ss/app/otp') && codes++);
  await page.getByRole('button', { name: 'RESEND' }).dblclick();
  await says(page, 'OTP has been sent to mobile number');
  await expect(page.getByText('Invalid OTP')).toHaveCount(0);
  expect(codes).toBe(1);
  await verify(page, '1234');
  await expect(page).toHaveURL('/app/tabs/grievances');

  const home = page.getByRole('tab', { name: 'Home' });
  await home.click();
  await page.getByRole('button', { name: 'Stay' }).click();
  await expect(page).toHaveURL('/app/tabs/grievances');
  await page.goto('/app/tabs/tickets');
  await expect(page).toHaveURL('/app/tabs/grievances');
  const ticket = page.locator('app-ticket-row button').first();
  const comment = page.getByLabel('Comment', { exact: true });
  await ticket.click();
  await comment.fill('Two lights work again');
  await expect.poll(() => readPhoneStorage(page)).toContain('Two lights work again');
  await page.goto('/app/tabs/grievances');
  await home.click();
  await says(page, 'Home needs your user name and password.');
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect(page).toHaveURL('/userlogin');
  await logIn(page, 'secretary');
  await page.getByRole('tab', { name: 'Grievances' }).click();
  await ticket.click();
  await expect(comment).toHaveValue('Two lights work again');
});

test('a login by code does not skip the required password change', async ({ page }) => {
  await page.goto('/otp?user=16&phonenumber=9000000016');
  await verify(page, '1234');
  await expect(page).toHaveURL('/login/updatepassword');
  await page.goto('/app/tabs/grievances');
  await expect(page).toHaveURL('/login/updatepassword');
});

test('dialogs close when the session expires', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/profile');
  const phone = page.getByRole('textbox', { name: 'Phone Number' });
  await page.getByRole('button', { name: 'Edit Profile' }).click();
  await phone.fill('9000000099');
  await page.route('**/ss/app/otp', (route) => route.fulfill({ status: 403, json: {} }));
  await page.getByRole('button', { name: 'SEND OTP' }).click();
  await says(page, 'Session expired. Please relogin app.');
  await expect(page).toHaveURL('/userlogin');
  await expect(page.locator('ion-alert, ion-modal')).toHaveCount(0);

  await logIn(page, 'secretary');
  await expect(page).toHaveURL(DASHBOARD);
  await page.goto('/app/tabs/profile');
  await page.getByRole('button', { name: 'Edit Profile' }).click();
  await expect(phone).toHaveValue('9000000099');
});
