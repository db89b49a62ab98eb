import type { Page } from '@playwright/test';
import { ACCOUNTS } from '../sandbox/accounts.ts';
import { menuOf } from '../sandbox/menu.ts';

export type AccountName =
  'secretary' | 'officer' | 'commissioner' | 'state' | 'plant' | 'newcomer' | 'engineer';

const encoded = (record: unknown) => Buffer.from(JSON.stringify(record)).toString('base64');

/** Logs an account in without the login screen: the app starts as if it had been closed without a logout. */
export async function signIn(page: Page, name: AccountName) {
  const { token, record } = ACCOUNTS.find((account) => account.name === name)!;
  const session = {
    'x-access-token': token,
    UsrDtls: encoded(record),
    mnuDtls: encoded(await menuOf(record)),
    svmData: encoded(record.user.lctn!.svmData),
    pstnLgn: '1',
  };
  await page.addInitScript((entries) => {
    if (sessionStorage.getItem('signed-in')) return;
    sessionStorage.setItem('signed-in', '1');
    for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value);
  }, session);
}

/** Logs in on the login screen, and solves its captcha. */
export async function logIn(page: Page, name: AccountName | `newcomer-${string}`, password = 'demo1234') {
  await page.getByPlaceholder('User name').fill(name);
  await page.getByPlaceholder('Password').fill(password);
  await page.getByRole('textbox', { name: 'Captcha' }).fill(await captchaAnswer(page));
  await page.getByRole('button', { name: 'Employee login' }).click();
}

/** Returns the solution of the captcha: the sum of the two numbers in its picture. */
export async function captchaAnswer(page: Page) {
  const picture = await page.getByAltText('Captcha').getAttribute('src');
  const [, a, b] = atob(picture!.split(',')[1]).match(/(\d+) \+ (\d+)/)!;
  return String(Number(a) + Number(b));
}
