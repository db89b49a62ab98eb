import type { Page } from '@playwright/test';
import { ACCOUNTS } from '../mock-server/accounts.ts';
import { createMenu } from '../mock-server/menu.ts';

export type AccountName =
  'secretary' | 'officer' | 'commissioner' | 'state' | 'plant' | 'newcomer' | 'engineer';

const encodeRecord = (record: unknown) => Buffer.from(JSON.stringify(record)).toString('base64');

/** Logs in without the login screen, as if the user had never logged out. */
export async function signIn(page: Page, name: AccountName) {
  const { token, record } = ACCOUNTS.find((account) => account.name === name)!;
  const session = {
    'x-access-token': token,
    UsrDtls: encodeRecord(record),
    mnuDtls: encodeRecord(await createMenu(record)),
    svmData: encodeRecord(record.user.lctn!.svmData),
    pstnLgn: '1',
  };
  await page.addInitScript((entries) => {
    if (sessionStorage.getItem('signed-in')) return;
    sessionStorage.setItem('signed-in', '1');
    sessionStorage.setItem('login', '0');
    for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value);
  }, session);
}

export async function logIn(page: Page, name: AccountName | `newcomer-${string}`, password = 'demo1234') {
  await page.getByPlaceholder('User name').fill(name);
  await page.getByPlaceholder('Password').fill(password);
  await page.getByRole('textbox', { name: 'Captcha' }).fill(await solveCaptcha(page));
  await page.getByRole('button', { name: 'Employee login' }).click();
}

export async function solveCaptcha(page: Page) {
  const picture = await page.getByAltText('Captcha').getAttribute('src');
  const [, a, b] = atob(picture!.split(',')[1]).match(/(\d+) \+ (\d+)/)!;
  return String(Number(a) + Number(b));
}
