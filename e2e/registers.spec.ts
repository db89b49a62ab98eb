import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { press, takePhoto } from './work.ts';

test.use({ permissions: ['geolocation'], geolocation: { latitude: 16.506, longitude: 80.628 } });

test('a dustbin is added over a bad connection, reported as removed, and deleted', async ({ page }) => {
  const name = 'Weavers Street corner';
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await press(page, 'Add');
  await page.getByLabel('Location of bin').fill(name);

  // the server refuses the second photo, and the connection breaks as the bin is sent
  await takePhoto(page, 'Photo of the bin (Long view)');
  const refusal = { status: 500, message: 'The photo is too dark' };
  await page.route(/support\/upload\/image$/, (route) => route.fulfill({ json: refusal }), { times: 1 });
  await takePhoto(page, 'Photo of the bin (Short view)');
  await expect(page.getByText('The photo is too dark')).toBeVisible();
  await press(page, 'ADD BIN');
  await expect(page.getByText('A photo is not uploaded yet')).toBeVisible();
  await page.getByRole('button', { name: /Try again/ }).click();
  await expect(page.getByText('Not uploaded')).toBeHidden();
  const adding = /rivo\/add-dustbin$/;
  await page.route(adding, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await page.route(adding, (route) => route.abort(), { times: 1 });
  await press(page, 'ADD BIN');
  await expect(page.getByText('This could not be saved.')).toBeVisible();
  // now it arrives, and only the reply is lost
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
  // the reply is lost: the screen asks how the bin is now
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
});

test('a report that stays on screen is sent once, however soon it is tapped again', async ({ page }) => {
  let sent = 0;
  page.on('request', (request) => (sent += Number(request.url().includes('update-strom-water'))));
  await signIn(page, 'secretary');
  await page.goto('/strom-water-drains');
  await press(page, 'Temple Street culvert');
  await press(page, 'UPDATE SWD');
  await expect(page.getByText('Data Added Successfully')).toBeVisible();
  await press(page, 'UPDATE SWD');
  await page.waitForTimeout(1000);
  expect(sent).toBe(1);
});
