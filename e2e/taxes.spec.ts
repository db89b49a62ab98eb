import { expect, test } from '@playwright/test';
import { signIn } from './session.ts';
import { press } from './work.ts';

test('the state looks into a town and its secretariat, and at another day', async ({ page }) => {
  await signIn(page, 'state');
  await page.goto('/app/tabs/tax/state');
  await page.getByText('Nandipura').click();
  await expect(page.getByRole('heading', { name: 'ULB Municipal Taxes' })).toBeVisible();
  await page.getByText('Gandhi Nagar-1').click();
  await expect(page.getByRole('heading', { name: 'Sachivalayam Municipal Taxes' })).toBeVisible();

  const paid = page.locator('app-tax-dashboard app-label-rows').last();
  await expect(paid).toContainText('Current Year Demand / Current Year Collection');
  const before = await paid.innerText();
  await page.getByText('Water Tax').last().click();
  await expect(paid).not.toHaveText(before);
  await expect(paid).not.toContainText('Penalty');

  await press(page, 'Back');
  await expect(page.getByRole('heading', { name: 'ULB Municipal Taxes' })).toBeVisible();
});
