import { expect, test } from '@playwright/test';
import { signIn } from './session.ts';
import { press } from './work.ts';

test("an operator enters a day's weights for two towns, and what is left is carried on", async ({ page }) => {
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  await page.getByRole('button', { name: /Nandipura Compost/ }).click();
  const form = page.locator('app-record-form');
  for (const town of ['Nandipura', 'Devanagar']) {
    await press(page, "update today's data");
    await form.getByText(town, { exact: true }).click();
    await form.getByLabel('Collected Today').fill('10,5');
    await form.getByLabel('Processed').fill('99');
    await press(page, 'SUBMIT');
    await expect(page.getByText('Not more can be processed')).toBeVisible();
    await form.getByLabel('Processed').fill('12');
    await expect(form.getByText("1.5 MT's")).toBeVisible();
    await press(page, 'SUBMIT');
    await expect(form).toHaveCount(0);
  }
  await expect(page.locator('app-wp-plant-home app-figure-cards')).toContainText("21 MT's");
  await expect(page.locator('app-wp-plant-home app-figure-cards')).toContainText("3 MT's");
  await press(page, "update today's data");
  await form.getByLabel('Collected Today').fill('10');
  await form.getByLabel('Processed').fill('10');
  await expect(form.getByText("3 MT's")).toHaveCount(2); // before the day, and after it
});

test('each open day of a monument keeps a weight of its own', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/monuments');
  await press(page, 'Old Fort');
  const open = page.getByRole('button', { name: /Enter the weight/ });
  const weight = page.getByLabel('Recieved Waste (in MTs)');
  await open.nth(0).click();
  await weight.fill('1.7');
  await press(page, 'save');
  await expect(open).toHaveCount(1);
  await open.click();
  await expect(weight).toHaveValue('');
  await weight.fill('2.9');
  await press(page, 'save');
  await expect(open).toHaveCount(0);
  await expect(page.locator('app-monument-days')).toContainText(/1\.7[^]*2\.9/);
});
