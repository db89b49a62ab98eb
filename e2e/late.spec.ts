import type { Page } from '@playwright/test';
import { expect, test } from './test.ts';
import { fillApartmentForm, openTask, press, readPhoneStorage } from './work.ts';

const slowDownPhotos = (page: Page) =>
  page.addInitScript(() => {
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (...message: unknown[]) {
      setTimeout(() => Reflect.apply(postMessage, this, message), 2500);
    };
  });

async function choosePhoto(page: Page) {
  const camera = page.waitForEvent('filechooser');
  await press(page, 'Add photo');
  const picture = { name: 'street.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await (await camera).setFiles(picture);
}

test('a slowly processed photo is added to the stage for which it was taken', async ({ page }) => {
  await slowDownPhotos(page);
  await openTask(page, 'Street Sweeping', 'Clock Tower');
  const photos = page.locator('app-photo-preview');
  await expect(page.getByRole('button', { name: /^\d? ?Back row/ })).toHaveAttribute('aria-expanded', 'true');
  await expect(photos).toHaveCount(0);
  await choosePhoto(page);

  await page.getByRole('button', { name: 'Front row Saved' }).click();
  await expect(page.getByRole('button', { name: 'Front row Saved' })).toHaveAttribute(
    'aria-expanded',
    'true',
  );
  const before = await photos.count();
  await expect.poll(() => readPhoneStorage(page)).toContain('data:image');
  await expect(photos).toHaveCount(before);
  await page.getByRole('button', { name: /Back row/ }).click();
  await expect(photos).toHaveCount(1);
});

test('a slowly processed photo is restored when the user comes back to the task', async ({ page }) => {
  await slowDownPhotos(page);
  await openTask(page, 'చెత్త కుండీలు', 'Fish Market Bins');
  await choosePhoto(page);
  await page.goBack();
  await page.getByText('Location - Fish Market Bins').click();
  await expect(page.locator('app-photo-preview')).toHaveCount(1);
});

test("adding an apartment asks first when the user's location is not found", async ({ page, context }) => {
  await context.setGeolocation(null);
  await fillApartmentForm(page);
  const bodies: { lat: number; lng: number }[] = [];
  page.on('request', (it) => {
    if (it.url().endsWith('/addAprtmnt') && it.method() === 'POST') bodies.push(it.postDataJSON().data);
  });
  await press(page, 'Submit');
  await expect(page.getByText('Send it without your location?')).toBeVisible();
  await press(page, 'Cancel');
  expect(bodies).toEqual([]);

  await context.setGeolocation({ latitude: 16.51, longitude: 80.63 });
  await press(page, 'Submit');
  await expect(page.getByText('Apartment Added Successfully')).toBeVisible();
  expect(bodies).toMatchObject([{ lat: 16.51, lng: 80.63 }]);
});
