import { expect, test } from '@playwright/test';
import { signIn } from './session.ts';
import { press, takePhoto } from './work.ts';

const SIDES = ['Long-view Dir-1', 'Short-view Dir-1', 'Long-view Dir-2', 'Short-view Dir-2'];

test('a new black spot is recorded where the user stands, with its four photos', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/BlackSpotMonitoring');
  const total = page.getByRole('button', { name: /Master Blackspots/ });
  await expect(total).toHaveText(/^\s*\d/);
  const before = Number.parseInt((await total.textContent()) ?? '');
  await press(page, 'Add Blackspot');
  await press(page, 'Submit');
  await expect(page.getByText('Please Select Road Details')).toBeVisible();
  await page.getByRole('button', { name: /^Select Road/ }).click();
  await page.getByText('Lake Road', { exact: true }).click();
  await page.getByRole('button', { name: /^Select Category/ }).click();
  await page.getByText('Market Waste', { exact: true }).click();
  await page.getByText('Priority', { exact: true }).click();
  await page.getByLabel('Landmark').fill('Below the banyan tree');
  for (const side of SIDES) await takePhoto(page, side);
  await press(page, 'Submit');
  await press(page, 'OK');
  await expect(page.getByText('Below the banyan tree')).toBeVisible();
  await expect(total).toHaveText(new RegExp(`^\\s*${before + 1}`));
});

test('an inspection goes on after a look at the map and a restart; its photos can be replaced', async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/BlackSpotMonitoring');
  await page.getByRole('button', { name: /Pending$/ }).click();
  const card = page.locator('app-spot-card').filter({ hasText: 'Inspect' }).first();
  const code = (await card.locator('strong').textContent())!.split(' ')[0];
  const inspect = () =>
    page.locator('app-spot-card', { hasText: code }).getByRole('button', { name: 'Inspect' }).click();
  await inspect();
  const form = page.locator('app-inspection');
  await form.getByText('Not Cleaned', { exact: true }).click();
  await form.getByLabel('Remarks').fill('Bags again');
  for (const side of SIDES.slice(0, 2)) await takePhoto(page, side);
  await expect(form.getByText(/^Distance to the black spot/)).toBeVisible();
  await form.getByText("Click to check if you're in a blackspot area.").click();
  await expect(page.getByText(/^Distance: /)).toBeVisible();
  await press(page, 'CLOSE');
  await expect(page.locator('app-bsms-map')).toHaveCount(0);

  await page.reload();
  await page.getByRole('button', { name: /Pending$/ }).click();
  await inspect();
  await expect(form.locator('app-photo-preview')).toHaveCount(2);
  await press(page, 'Submit');
  await expect(page.getByText(/^Four images from four directions/)).toBeVisible();
  for (const side of SIDES.slice(2)) await takePhoto(page, side);
  await press(page, 'Submit');
  await expect(form).toHaveCount(0);
  await page.getByRole('button', { name: /Attended$/ }).click();
  await expect(page.locator('app-spot-card', { hasText: code })).toContainText('Bags again');

  await page.getByRole('button', { name: new RegExp(`^${code}`) }).click();
  const today = page.locator('app-month-calendar li', {
    hasText: new RegExp(`^\\s*${new Date().getDate()}\\D`),
  });
  await expect(today).toContainText('Completed');
  await press(page, 'Show Blackspot Monitoring History');
  const earlier = page.getByRole('button', { name: /^edit the photos of/ }).nth(1);
  await earlier.click();
  const replacing = page.locator('app-record-form');
  await press(page, 'save');
  await expect(replacing.getByText('Take at least one photo.')).toBeVisible();
  await takePhoto(page);
  await press(page, 'save');
  await expect(replacing).toHaveCount(0);
  await expect(page.getByText('Images Updated Successfully')).toBeVisible();
});
