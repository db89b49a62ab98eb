import type { Page } from '@playwright/test';
import { enlargeTexts } from './screen-checks.ts';
import { logIn, signIn } from './session.ts';
import { expect, test } from './test.ts';
import { press, takePhoto } from './work.ts';

async function roomAbove(page: Page) {
  const header = await page.locator('ion-header').filter({ visible: true }).last().boundingBox();
  const message = await page.locator('ion-toast .toast-wrapper').boundingBox();
  return message!.y - header!.y - header!.height;
}

test('the success message stays visible when the list fails to reload', async ({ page }) => {
  let sent = 0;
  page.on('request', (it) => (sent += Number(it.url().endsWith('/rivo/add-bwg'))));
  const toast = page.locator('ion-toast');
  const choose = async (field: RegExp, option: string) => {
    await page.getByRole('button', { name: field }).click();
    await press(page, option);
  };
  await signIn(page, 'secretary');
  await page.goto('/bulkwaste/home');
  await page.getByRole('button', { name: 'Add' }).click();
  await page.getByLabel('Name of BWG').fill('Neem Tree Hotel');
  await choose(/Type of BWG/, 'Hotel');
  await page.getByRole('radio', { name: 'Yes' }).click();
  await choose(/Type of technology/, 'Biogas');

  const quantity = page.getByLabel('Approximate quantity');
  // `fill()` alone wouldn't wait until the list of options has closed.
  await quantity.click();
  await quantity.fill('1,200');
  await press(page, 'ADD BWG');
  await expect(quantity).toHaveValue('1200');
  await expect(toast).toContainText('Please upload site photo.');
  await expect(page.getByRole('button', { name: 'Photo of site' })).toBeInViewport();
  expect(sent).toBe(0);

  await takePhoto(page, 'Photo of site');
  await takePhoto(page, 'Photo of unit');
  await page.route(/rivo\/get-bwg$/, (route) => route.abort());
  await press(page, 'ADD BWG');
  await expect(toast).toContainText('BWG Added');
  await expect(page.locator('app-record-form')).toHaveCount(0);
  // The list can't be reloaded. That error must not replace the success message.
  await page.waitForTimeout(1000);
  await expect(toast).toContainText('BWG Added');
  await expect.poll(() => roomAbove(page)).toBeGreaterThanOrEqual(0);
});

test('a toast does not cover the header after a dialog has closed', async ({ page }) => {
  const form = page.locator('app-weighing');
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  await page.getByRole('button', { name: /Nandipura Compost/ }).click();
  await press(page, "Click here to update today's data");
  await page.route('**/wasteprocessing', (route) => route.fulfill({ json: { status: 200, data: {} } }));
  await form.getByLabel('Collected Today').fill('1');
  await form.getByLabel('Processed').fill('1');
  await press(page, 'SUBMIT');
  await expect(form).toHaveCount(0);
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  await expect.poll(() => roomAbove(page)).toBeGreaterThanOrEqual(0);
  await press(page, 'Back');
  await expect(page).toHaveURL('/wastemanagment/selectplant');
});

test('a long toast fits on the screen with large text', async ({ page }) => {
  const message =
    'The accounts of this town are being moved to another server until tomorrow morning. Please try again then.';
  await page.route('**/Position/login', (route) => route.fulfill({ json: { status: 500, message } }));
  await page.goto('/userlogin');
  await enlargeTexts(page, 200);
  await logIn(page, 'secretary');
  await expect(page.locator('ion-toast .toast-wrapper')).toBeInViewport({ ratio: 1 });
});
