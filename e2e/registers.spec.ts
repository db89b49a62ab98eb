import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, loseReply, press, takePhoto } from './work.ts';

test.use({ permissions: ['geolocation'], geolocation: { latitude: 16.506, longitude: 80.628 } });

test('a dustbin can be added, reported and deleted despite lost replies', async ({ page }) => {
  const name = 'Weavers Street corner';
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await press(page, 'Add');
  await page.getByLabel('Location of bin').fill(name);

  await takePhoto(page, 'Photo of the bin (Long view)');
  const refusal = { status: 500, message: 'The photo is too dark' };
  await page.route(/support\/upload\/image$/, (route) => route.fulfill({ json: refusal }), { times: 1 });
  await takePhoto(page, 'Photo of the bin (Short view)');
  await expect(page.getByText('The photo is too dark')).toBeVisible();
  await press(page, 'ADD BIN');
  await expect(page.getByText('A photo is not uploaded yet')).toBeVisible();
  await page.getByRole('button', { name: /Try again/ }).click();
  await expect(page.getByRole('button', { name: /^Not uploaded/ })).toBeHidden();
  const adding = /rivo\/add-dustbin$/;
  await page.route(adding, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await page.route(adding, (route) => route.abort(), { times: 1 });
  await press(page, 'ADD BIN');
  await expect(page.getByText('This could not be saved.')).toBeVisible();
  // This time, the bin is saved, and only the reply is lost.
  await press(page, 'ADD BIN');
  await expect(page.getByText('Dustbin Added successfully')).toBeVisible();

  const bin = page.locator('app-dustbin-home article', { hasText: name });
  await expect(bin).toHaveCount(1);
  await expect(bin).toContainText('Removed : No');
  await bin.getByRole('button', { name, exact: true }).click();
  const report = page.locator('app-dustbin-dtls');
  await report.getByText('Yes', { exact: true }).click();
  await press(page, 'Submit');
  await expect(page.getByText('Please upload both long and short view photos').first()).toBeVisible();
  for (const view of ['(Long view)', '(Short view)']) await takePhoto(page, view);
  // The reply is lost, but the app sees that the report is saved.
  await page.route(/rivo\/update-dstbn-dta$/, (route) => route.fetch().then(() => route.abort()), {
    times: 1,
  });
  await press(page, 'Submit');
  await expect(page.getByText('Data Added Successfully')).toBeVisible();
  await expect(report.getByText('Bin removed from location')).toBeVisible();
  await press(page, 'Back');

  await expect(bin).toContainText('Removed : Yes');
  await page.route(/rivo\/inactive-dstbn/, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await bin.getByRole('button', { name: `Delete ${name}` }).click();
  await press(page, 'Confirm');
  await expect(page.getByText('Deleted successfully')).toBeVisible();
  await expect(bin).toHaveCount(0);
  await expect(page.locator('app-dustbin-home h1')).toBeFocused();
});

test('a deleted dustbin disappears when the list fails to reload', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  const deletion = page.getByRole('button', { name: 'Delete Bus Stand gate' });
  await page.route(/rivo\/inactive-dstbn/, async (route) => {
    await page.route(/rivo\/get-dustbin$/, (it) => it.abort());
    await route.fulfill({ json: { status: 200 } });
  });
  await deletion.click();
  await press(page, 'Confirm');
  await expect(page.getByText('Deleted successfully')).toBeVisible();
  await expect(page.getByText('This may be out of date.')).toBeVisible();
  await expect(deletion).toHaveCount(0);
});

test('a drain report is sent once after a second tap', async ({ page }) => {
  let sent = 0;
  page.on('request', (request) => (sent += Number(request.url().includes('update-strom-water'))));
  await signIn(page, 'secretary');
  await page.goto('/strom-water-drains');
  await press(page, 'Temple Street culvert');
  await press(page, 'UPDATE SWD');
  await expect(page.getByText('Data Added Successfully')).toBeVisible();
  await press(page, 'UPDATE SWD');
  await page.waitForTimeout(1000); // time in which the second tap could send the report again
  expect(sent).toBe(1);
});

test('a drain report is sent once after a second tap on a slow phone', async ({ page }) => {
  let sent = 0;
  page.on('request', (request) => (sent += Number(request.url().includes('update-strom-water'))));
  await signIn(page, 'secretary');
  await page.goto('/strom-water-drains');
  await press(page, 'Temple Street culvert');
  await expect(page.getByRole('button', { name: 'UPDATE SWD' })).toBeVisible();
  await page.evaluate(() => {
    const observer = new MutationObserver(() => {
      if (!document.querySelector('ion-toast')) return;
      observer.disconnect();
      const end = performance.now() + 2000;
      while (performance.now() < end);
    });
    observer.observe(document.body, { childList: true, subtree: true });
  });
  const saved = page.waitForResponse(/update-strom-water/);
  await press(page, 'UPDATE SWD');
  await saved;
  await press(page, 'UPDATE SWD');
  await page.waitForTimeout(1000); // time in which the second tap could send the report again
  expect(sent).toBe(1);
});

test('a drain report shows its success message when the history fails to reload', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto('/strom-water-drains');
  await press(page, 'Temple Street culvert');
  await page.locator('app-fields').getByText('Yes', { exact: true }).click();
  await takePhoto(page, 'Capture Image');
  let isSaved = false;
  await page.route('**/update-strom-water/**', (route) => route.continue().then(() => (isSaved = true)));
  await page.route('**/get-strom-water-hstry/*', (route) => (isSaved ? route.abort() : route.continue()));
  await press(page, 'UPDATE SWD');
  await expect(page.getByText('Data Added Successfully')).toBeVisible();
  await expect(page.getByText('This may be out of date.')).toBeVisible();
  await expect(page.getByText('Master Image')).toBeVisible();
  await expect(page.getByText('Failed to Added data')).toHaveCount(0);
});

test('a drain can be reported when the server returns no history', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/strom-water-drains');
  await press(page, 'Temple Street culvert');
  await expect(page.getByRole('button', { name: 'UPDATE SWD' })).toBeVisible();
  const nothing = { status: 200, data: [] };
  await page.route('**/get-strom-water-hstry/*', (route) => route.fulfill({ json: nothing }), { times: 1 });
  await press(page, 'UPDATE SWD');
  await expect(page.getByText('Data Added Successfully')).toBeVisible();
});

test('a dustbin report that never arrived is not mistaken for an earlier one with the same values', async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await press(page, 'Bus Stand gate');
  const saved = page.getByText('Data Added Successfully');
  const report = async () => {
    await page.locator('app-fields').getByText('No', { exact: true }).click();
    await press(page, 'Submit');
  };
  await report();
  await expect(saved).toBeVisible();
  await expect(saved).toBeHidden();

  await page.route('**/update-dstbn-dta', (route) => route.abort(), { times: 1 });
  await report();
  await expect(page.getByText(/^Failed to Added data\. But it may be done already\./)).toBeVisible();
  await loseReply(page, '**/update-dstbn-dta');
  await press(page, 'Submit');
  await press(page, 'Send again');
  await expect(page.getByText('Is this the one you sent?')).toBeVisible();
  await press(page, 'Yes');
  await expect(saved).toBeVisible();
});

async function pick(page: Page, field: string, name: string) {
  await page.getByRole('button', { name: field }).click();
  await page.locator('app-choices').getByText(name).click();
  await expect(page.locator('app-choices')).toHaveCount(0);
}

test('a dustbin added by a commissioner is sent with the selected secretariat', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/dustbin/add');
  await pick(page, 'Select Sachivalayam', 'Lake View-3');
  await page.getByLabel('Location of bin').fill('Ferry steps');
  for (const view of ['(Long view)', '(Short view)']) await takePhoto(page, `Photo of the bin ${view}`);
  const sent = page.waitForRequest(/rivo\/add-dustbin$/);
  await press(page, 'ADD BIN');
  expect((await sent).postDataJSON().data).toMatchObject({ svm_id: 503, ulb_id: 51 });
  await expect(page.locator('app-dustbin-home')).toContainText('Ferry steps');
});

test('a report by a state officer is sent with the selected secretariat', async ({ page }) => {
  await signIn(page, 'state');
  await page.goto('/dustbin');
  await pick(page, 'Select ULB', 'Nandipura');
  await pick(page, 'Select Sachivalayam', 'Gandhi Nagar-1');
  await press(page, 'Bus Stand gate');
  await page.locator('app-dustbin-dtls').getByText('No', { exact: true }).click();
  const sent = page.waitForRequest(/rivo\/update-dstbn-dta$/);
  await press(page, 'Submit');
  expect((await sent).postDataJSON().data).toMatchObject({ svm_id: 501, ulb_id: 51 });
});

test('a park added by a state officer is scrolled into view', async ({ page }) => {
  await signIn(page, 'state');
  await page.goto('/parks');
  await expect(page.getByText('Choose one first')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Add', exact: true })).toHaveCount(0);
  await pick(page, 'Select ULB', 'Nandipura');
  await pick(page, 'Select Sachivalayam', 'Gandhi Nagar-1');
  await expect(page.getByText('Lake Park')).toBeVisible();
  await press(page, 'Search parks...');
  await page.getByRole('searchbox').fill('lake');

  await press(page, 'Add');
  const form = page.locator('app-record-form');
  await form.getByLabel('Park name').fill('Canal Garden');
  for (const answer of await form.getByText('No', { exact: true }).all()) await answer.click();
  await takePhoto(page);
  const sent = page.waitForRequest(/addParks$/);
  await press(page, 'Save Park');
  expect((await sent).postDataJSON().data).toMatchObject({ svm_id: 501, ulb_id: 51 });
  await expect(page.getByText('Canal Garden')).toBeInViewport();
});

test('fields that show only after "Yes" are emptied when the user selects "No"', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/strom-water-drains/add-strom-water');
  const answer = (it: string, nth = 0) => page.getByText(it, { exact: true }).nth(nth).click();
  await answer('Yes');
  await page.getByLabel('Name of the location').fill('Canal bridge');
  await answer('Yes', 1);
  await takePhoto(page, 'Capture Image');
  await answer('No');
  await answer('Yes');
  await expect(page.getByLabel('Name of the location')).toHaveValue('');
  await expect(page.locator('app-photo-preview')).toHaveCount(0);
});

test('a dustbin report is not sent when a colleague has already reported the dustbin as removed', async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await press(page, 'Bus Stand gate');
  await page.locator('app-dustbin-dtls').getByText('Yes', { exact: true }).click();
  for (const view of ['(Long view)', '(Short view)']) await takePhoto(page, view);
  const theirs = {
    dst_bn_rmv_in: 1,
    bn_rmve_ln_url_tx: '/uploads/a.svg',
    bn_rmv_shrt_url_tx: '/uploads/b.svg',
  };
  await changeNextReply(page, '**/rivo/get-dustbin', theirs);
  await press(page, 'Submit');
  await expect(page.getByText('This is already reported.')).toBeVisible();
});
