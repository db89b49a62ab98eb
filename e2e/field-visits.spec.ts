import { localDay } from '../src/app/providers/days.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { loseReply, selectDay, press, readPhoneStorage, takePhoto } from './work.ts';

test('a field visit is stored once after a lost reply', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/commisioners/field/visit');
  await expect(page.getByRole('button', { name: 'Submit Visit' })).toBeDisabled();
  for (let i = 0; i < 3; i++) await takePhoto(page);
  await page.getByLabel('Comments').fill('మార్కెట్ శుభ్రంగా ఉంది');
  await page.getByRole('checkbox', { name: 'Drains' }).click();
  await expect(page.getByText('Location available')).toBeVisible();
  let visits = 0;
  await page.route('**/sbmt-fld-vst', async (route) => {
    visits++;
    await route.fetch();
    await route.abort(); // the visit is stored, only the reply is lost
  });
  await page.route('**/get-fld-vst', (route) => route.abort(), { times: 1 });
  await press(page, 'Submit Visit');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await press(page, 'Submit Visit');
  await expect(page.getByText('Visit submitted successfully')).toBeVisible();
  await expect(page.getByText('0/5 images')).toBeVisible();
  expect(visits).toBe(1);
  await takePhoto(page);
  await page.getByLabel('Comments').fill('Next street');
  await expect.poll(() => readPhoneStorage(page)).toContain('Next street');
  await page.reload();
  await expect(page.getByText('What you entered is back.', { exact: true })).toBeVisible();
  await press(page, 'Submit Visit');
  await expect.poll(() => visits).toBe(2);
  await expect(page.getByLabel('Comments')).toHaveValue('');

  const today = page.locator('app-visit-history section').first();
  await today.getByRole('button', { name: 'View All (2)' }).click();
  await expect(today).toContainText('మార్కెట్ శుభ్రంగా ఉంది');
  await today.getByRole('button', { name: 'All 3 photos' }).click();
  await expect(page.locator('app-image-preview .strip img')).toHaveCount(3);
  await press(page, 'Close');
  await today.getByRole('button', { name: 'View Location' }).first().click();
  await expect(page.getByText('Latitude: 16.506, Longitude: 80.628')).toBeVisible();
  await expect(page.getByText('ULB: Nandipura')).toBeVisible();
  await press(page, 'Close');

  const yesterday = page.locator('app-visit-history section').nth(1);
  await yesterday.getByRole('button', { name: 'View All (3)' }).click();
  await expect(yesterday.locator('article')).toHaveCount(3);
  await yesterday.getByRole('button', { name: 'Show Less' }).click();
  await expect(yesterday.locator('article')).toHaveCount(1);

  await press(page, 'Mark as Unavailable');
  await page.getByLabel('Reason').fill('Election duty');
  await press(page, 'Submit');
  await expect(page.getByText('Unavilable marked successfully')).toBeVisible();
  await expect(today.getByRole('button', { name: 'Show Less' })).toBeVisible();
  await press(page, 'Mark as Unavailable');
  await expect(page.getByText('Election duty')).toBeVisible();
});

test('an absence corrected after a lost reply is marked again only after a question', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/commisioners/field/visit');
  await press(page, 'Mark as Unavailable');
  await page.getByLabel('Reason').fill('Flood');
  await expect(page.getByText('Meeting at the district office')).toBeVisible();
  await loseReply(page, '**/unavblesbmt');
  await page.route('**/get-unavble-vst', (route) => route.abort(), { times: 1 });
  await press(page, 'Submit');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await page.getByLabel('Reason').fill('Flood relief');
  await press(page, 'Submit');
  await expect(page.getByText('Save this as another one?')).toBeVisible();
});

test('a tap on a count of field visits lists the commissioners who are counted', async ({ page }) => {
  await signIn(page, 'state');
  await page.goto('/app/tabs/commisioners/field/visit/state-wise');
  await selectDay(page, localDay(1)); // today's figures may change during the test
  const rows = page.locator('app-area-table button.row');
  for (const [figure, count] of [
    ['9/3 Total ULBs/Zones', 12],
    ['9 Visited', 9],
    ['2 Not Visited', 2],
    ['2 Leave / Exception', 2],
    ['3 Before 6:30 AM', 3],
    ['4 After 6:30 AM', 4],
    ['2 After 10:00 AM', 2],
  ] as const) {
    await page.getByRole('button', { name: figure.replace('/Z', '/\u200bZ'), exact: true }).click();
    await expect(rows).toHaveCount(count);
  }
  await rows.first().click();
  await expect(page.getByText('ULB - Devanagar Zone 2')).toBeVisible();
  await expect(page.getByRole('button', { name: 'View All (2)' }).first()).toBeVisible();
  await page.locator('app-commisioner-ulb-wise').getByRole('button', { name: 'Back' }).click();
  await expect(rows).toHaveCount(2);
});
