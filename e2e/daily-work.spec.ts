import type { Page } from '@playwright/test';
import { PLACES } from '../mock-server/work.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import {
  sendAsColleague,
  openTaskFromDashboard,
  openTask,
  press,
  storeWithoutReply,
  takePhoto,
} from './work.ts';

const countDrafts = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const opening = indexedDB.open('keyval-store');
        opening.onsuccess = () => {
          const keys = opening.result.transaction('keyval').objectStore('keyval').getAllKeys();
          keys.onsuccess = () =>
            resolve(keys.result.filter((key) => /^entry\/.*\/\w+$/.test(String(key))).length);
        };
      }),
  );

test('a task is completed when all its stages are saved', async ({ page }) => {
  await openTask(page, 'Street Sweeping', 'Market Street');
  await press(page, 'Save');
  await expect(page.getByText('Please upload images to save the stage')).toBeVisible();
  await takePhoto(page);
  await page.getByLabel('Comments').fill('చెత్త తీసేశాం');
  await press(page, 'Save');
  await expect(page.getByText('Saved. Next: South side')).toBeVisible();
  await expect(page.getByRole('button', { name: 'South side' })).toBeFocused();

  const north = page.getByRole('button', { name: 'North side' });
  await north.click();
  await expect(north).toHaveAttribute('aria-expanded', 'true');
  await page.getByLabel('Comments').fill('One more heap');
  await page.getByRole('button', { name: 'South side' }).click();
  await expect(north).toContainText('Not saved yet');
  await takePhoto(page);
  await press(page, 'Save');
  await expect(page.getByLabel('Comments')).toHaveValue('One more heap');
  await press(page, 'Save');
  await expect(page.getByText('Task Successfully Completed')).toBeVisible();
  await press(page, 'OK');

  const today = page.locator('app-workflow-list ion-card').first();
  await expect(today).toContainText(
    /Street Sweeping\s*Total points\s*4\s*Task completed\s*2\s*Task Pending\s*2/,
  );
  await today.getByRole('button').click();
  await page.getByText('Location - Market Street').click();
  await expect(page.getByText('Comments: చెత్త తీసేశాం')).toBeVisible();
  await expect(page.locator('app-photo-strip img')).toHaveCount(2);
});

test("a task's stage is saved once after a lost reply", async ({ page }) => {
  await openTask(page, 'Street Sweeping', 'కూరగాయల బజారు');
  await expect(page.getByRole('button', { name: 'Front row Saved' })).toBeVisible();
  await takePhoto(page);
  await page.getByLabel('Comments').fill('Half of it');

  await expect.poll(() => countDrafts(page)).toBe(2);
  await page.reload(); // the phone closes the app, and the user reopens it
  await expect(page.getByText('What you entered is back.')).toBeVisible();
  await expect(page.getByLabel('Comments')).toHaveValue('Half of it');
  await takePhoto(page);

  let saves = 0;
  await page.route('**/workflow-run/stage', async (route) => {
    saves++;
    await route.fetch();
    // The app checks whether the stage was saved, but that request fails.
    await page.route('**/current/workflow-run/**', (it) => it.abort(), { times: 1 });
    await route.abort();
  });
  await press(page, 'Save');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await expect(page.locator('app-photo-preview')).toHaveCount(2);

  await press(page, 'Save');
  await expect(page.getByText('Saved. Next: Unloading bay')).toBeVisible();
  expect(saves).toBe(1);
  await page.getByRole('button', { name: 'Back row Saved' }).click();
  await expect(page.locator('app-photo-preview')).toHaveCount(2);
  await expect(page.getByLabel('Comments')).toHaveValue('');
});

test("a task's stage does not show a new photo twice when the app was closed during the save", async ({
  page,
}) => {
  await openTask(page, 'చెత్త కుండీలు', 'School Corner Bins');
  await takePhoto(page);
  await page.getByLabel('Comments').fill('Emptied');
  const stored = storeWithoutReply(page, '**/workflow-run/stage');
  await press(page, 'Save');
  await stored;
  await page.reload();
  await expect(page.getByText('What you sent last was saved.')).toBeVisible();
  await expect(page.locator('app-photo-preview')).toHaveCount(1);
  await expect(page.getByLabel('Comments')).toHaveValue('');
});

test("a task's draft is restored when another secretariat is selected", async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/tickets');
  await openTaskFromDashboard(page, 'Street Sweeping', 'Clock Tower');
  await page.getByLabel('Comments').fill('Begun');
  await expect.poll(() => countDrafts(page)).toBe(1);
  await page.goto('/app/tabs/tickets');
  await page.getByRole('button', { name: 'SVM:' }).click();
  await page.getByRole('button', { name: 'Lake View' }).click();
  await openTaskFromDashboard(page, 'Street Sweeping', 'Clock Tower');
  await expect(page.getByLabel('Comments')).toHaveValue('Begun');
});

test('the task list keeps its filter when the user goes back', async ({ page }) => {
  const readings = page.getByLabel('Operator on duty');
  const pending = page.locator('app-category-run ion-segment-button', { hasText: 'Pending' });
  await openTask(page, 'Water Plants', 'Nandipura Water Works');
  await expect(readings).toBeVisible();
  await page.goBack();
  await pending.click();
  await press(page, 'Water Plants (1)');
  await page.getByText('Location - Nandipura Water Works').click();
  await expect(readings).toBeVisible();
  await page.goBack();
  await expect(page.getByText('Location - Nandipura Water Works')).toBeVisible();
  await expect(pending).toHaveClass(/segment-button-checked/);
});

test("a task's draft can still be sent when a colleague has completed the task", async ({ page }) => {
  const shown = page.waitForRequest('**/wf/user/current/workflow-run/**');
  await openTask(page, 'Community Toilets', 'Rice Mill Toilets');
  const [, run] = (await shown).url().split('/workflow-run/');
  await page.getByLabel('Comments').fill('Tap broken');
  await takePhoto(page);
  await sendAsColleague(page, `wf/${Number.parseInt(run)}/complete`);

  await page.goto('/app/tabs/tickets');
  await openTaskFromDashboard(page, 'Community Toilets', 'Rice Mill Toilets');
  await expect(page.getByText('before all that you entered was sent')).toBeVisible();
  await press(page, 'Show it');
  await expect(page.getByLabel('Comments')).toHaveValue('Tap broken');
  await press(page, 'Save');
  await press(page, 'OK');
  await expect(page.getByRole('heading', { name: 'Your assigned tasks' })).toBeVisible();
  await page.goto('/app/tabs/tickets');
  await openTaskFromDashboard(page, 'Community Toilets', 'Rice Mill Toilets');
  await expect(page.getByText('Comments: Tap broken')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Show it' })).toHaveCount(0);
});

test('"Add photo" shows a message when the user is outside the geofence', async ({ page, context }) => {
  const { lat, lng } = PLACES.find(({ name }) => name === 'Potters Colony Toilets')!;
  await openTask(page, 'Community Toilets', 'Potters Colony Toilets');
  await press(page, 'Add photo');
  await expect(page.getByText('you are out of the range')).toBeVisible();

  await context.setGeolocation({ latitude: lat, longitude: lng });
  await takePhoto(page);
  await press(page, 'Save');
  await expect(page.getByText('Task details are saved')).toBeVisible();
});
