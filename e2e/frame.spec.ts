import { expect, test } from '@playwright/test';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';

const FIRST_SCREENS: [account: AccountName | '-', address: string][] = [
  ['-', '/userlogin'],
  ['secretary', '/app/tabs/tickets'],
  ['plant', '/wastemanagment/selectplant'],
  ['state', '/wastemanagment/state-home'],
];

for (const [account, address] of FIRST_SCREENS) {
  test(`the app opens at ${address} for ${account}`, async ({ page }) => {
    if (account !== '-') await signIn(page, account);
    await page.goto('/');
    await expect(page).toHaveURL(address);
  });
}

test('a closed app never skips the choice of a position', async ({ page }) => {
  await signIn(page, 'officer');
  await page.addInitScript(() => localStorage.removeItem('pstnLgn'));
  for (const address of ['/', '/app/tabs/notifications']) {
    await page.goto(address);
    await expect(page).toHaveURL('/userlogin');
  }
});

test('logout leaves nothing of the user', async ({ page }) => {
  await signIn(page, 'officer');
  await page.goto('/app/tabs/notifications');
  await page.locator('ion-menu-button').click();
  await expect(page.getByText('Switch Position(Role)')).toBeVisible();
  await page.getByText('Logout', { exact: true }).click();

  await expect(page).toHaveURL('/userlogin');
  await expect(page.locator('ion-menu')).toHaveCount(0);
  expect(await page.evaluate(() => localStorage.length)).toBe(0);
  await page.goBack();
  await expect(page).toHaveURL('/userlogin');
  await page.getByLabel('User name').fill('secretary');
});

test('a lost connection is told, and its return', async ({ page, context }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/notifications');
  await page.waitForLoadState('networkidle');
  await context.setOffline(true);
  await expect(page.getByText('No Internet Connection')).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByText('Internet connection is back!')).toBeVisible();
  await expect(page.getByText('No Internet Connection')).toBeHidden();
});
