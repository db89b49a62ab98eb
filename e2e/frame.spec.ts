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
