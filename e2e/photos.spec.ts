import type { Page } from '@playwright/test';
import { simulatePhone } from './phone.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { readPhoneStorage } from './work.ts';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** Returns a random picture whose file is as large as a photo's. */
async function pictureOf(page: Page, width: number, height: number, type = 'image/jpeg'): Promise<Buffer> {
  const dataUrl = await page.evaluate(
    ([width, height, type]) => {
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const paper = canvas.getContext('2d')!;
      let seed = 1;
      const randomBelow = (limit: number) => (seed = (seed * 16807) % 2147483647) % limit;
      for (let i = 0; i < (width * height) / 150; i++) {
        paper.fillStyle = `hsl(${randomBelow(360)} 30% ${randomBelow(100)}% / 0.5)`;
        paper.fillRect(randomBelow(width), randomBelow(height), randomBelow(30), randomBelow(30));
      }
      return canvas.toDataURL(type, 0.95);
    },
    [width, height, type] as const,
  );
  return Buffer.from(dataUrl.split(',')[1], 'base64');
}

/** Adds Exif data that says how to rotate the photo. */
function heldUpright(jpeg: Buffer): Buffer {
  const exif = 'ffe100224578696600004d4d002a00000008000101120003000000010006000000000000';
  return Buffer.concat([jpeg.subarray(0, 2), Buffer.from(exif, 'hex'), jpeg.subarray(2)]);
}

async function attach(page: Page, buffer: Buffer) {
  await press(page, 'Add photo');
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'Attachments');
  await (await chooser).setFiles({ name: 'street.jpg', mimeType: 'image/jpeg', buffer });
}

const uploadedPhoto = async (page: Page) =>
  (await page.waitForRequest('**/support/upload/image')).postDataJSON().data.img as string;

async function open(page: Page) {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/grievances');
  await press(page, 'Create');
  await chooseCategory(page);
}

async function chooseCategory(page: Page) {
  await page.locator('app-select-category').getByText('Drain Blocked').click();
  await expect(page.getByRole('button', { name: 'Add photo' })).toBeVisible();
}

test('a grievance with a photo of 5 MB is sent on a slow network', async ({ page, context }) => {
  await open(page);
  await page.getByLabel('Name', { exact: true }).fill('పద్మ');
  await page.getByLabel('Address', { exact: true }).fill('14-2, Weavers Street');
  const photo = await pictureOf(page, 4000, 3000);
  expect(photo.length).toBeGreaterThan(5_000_000);

  const network = await context.newCDPSession(page);
  const bytes = 400_000 / 8;
  await network.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: bytes,
    uploadThroughput: bytes,
  });
  await attach(page, photo);
  const progress = page.getByRole('progressbar', { name: 'Uploading' });
  await expect(progress).toHaveAttribute('value', /^[1-9]/);
  await press(page, 'Submit');
  await expect(page.getByText(/Ticket id : \d+/)).toBeVisible({ timeout: 30_000 });
});

test('photos are uploaded as JPEG with at most 1600 pixels', async ({ page }) => {
  await open(page);
  const jpeg = await pictureOf(page, 2000, 1000);
  const files: [file: Buffer, size: number[]][] = [
    [jpeg, [1600, 800]],
    [heldUpright(jpeg), [800, 1600]],
    [await pictureOf(page, 300, 200, 'image/png'), [300, 200]],
  ];
  for (const [file, size] of files) {
    const upload = uploadedPhoto(page);
    await attach(page, file);
    const photo = await upload;
    expect(photo).toMatch(/^data:image\/jpeg;base64,/);
    const measured = await page.evaluate(async (src) => {
      const image = Object.assign(new Image(), { src });
      await image.decode();
      return [image.naturalWidth, image.naturalHeight];
    }, photo);
    expect(measured).toEqual(size);
  }
  await attach(page, Buffer.from('no picture'));
  await expect(page.getByText("This file can't be read as a picture.")).toBeVisible();
  await expect(page.locator('app-photo-preview')).toHaveCount(3);
});

for (const [source, message, photos] of [
  ['Open Camera', 'Your photo is kept.', 1],
  ['Attachments', 'Please add it again.', 0],
] as const)
  test(`a draft is restored when Android closes the app after a tap on "${source}"`, async ({ page }) => {
    await simulatePhone(page, `data:image/jpeg;base64,${(await pictureOf(page, 40, 30)).toString('base64')}`);
    await open(page);
    await page.getByLabel('Name', { exact: true }).fill('పద్మ');
    await press(page, 'Add photo');
    await press(page, source);
    // The draft is stored before Android closes the app.
    await expect.poll(() => readPhoneStorage(page)).toContain('keptAt');
    await page.goto('/');
    await expect(page.getByText(message)).toBeVisible();
    // The message must not cover the tab bar.
    await page.getByRole('tab', { name: 'Home' }).click({ trial: true, timeout: 5000 });
    await page.locator('ion-toast').getByRole('button', { name: 'Open' }).click();
    await chooseCategory(page);
    await expect(page.getByLabel('Name', { exact: true })).toHaveValue('పద్మ');
    await expect(page.getByRole('button', { name: /^Remove / })).toHaveCount(photos);
  });

test('a photo that failed to load can still be opened', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/public-wells');
  await expect(page.getByAltText('No photo')).toHaveAttribute('src', /^data:/);
  await press(page, 'Photos of Temple well');
  await expect(page.getByText('Image Preview')).toBeVisible();
});

test.describe('the Android camera', () => {
  const street = async (page: Page) => ({
    name: 'street.jpg',
    mimeType: 'image/jpeg',
    buffer: await pictureOf(page, 40, 30),
  });

  test.beforeEach(async ({ page }) => {
    await page.goto('/');
    await simulatePhone(page, `data:image/jpeg;base64,${(await pictureOf(page, 40, 30)).toString('base64')}`);
    await open(page);
    await page.getByLabel('Name', { exact: true }).fill('పద్మ');
    await page.getByLabel('Address', { exact: true }).fill('14-2, Weavers Street');
    await press(page, 'Add photo');
  });

  test('the camera opens once after a double tap', async ({ page }) => {
    let opened = 0;
    page.on('filechooser', () => opened++);
    const camera = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: 'Open Camera' }).dblclick();
    await (await camera).setFiles(await street(page));
    await expect(page.locator('app-photo-preview')).toHaveCount(1);
    await press(page, 'Submit');
    await expect(page.getByText(/Ticket id : \d+/)).toBeVisible();
    expect(opened).toBe(1);
  });

  test('a form can be sent when the gallery was closed without a photo', async ({ page }) => {
    const gallery = page.waitForEvent('filechooser');
    await press(page, 'Attachments');
    await gallery;
    await page.getByLabel('Close').click();
    await press(page, 'Submit');
    await press(page, 'Stop waiting');
    await expect(page.getByText('Not sent: no photo came.')).toBeVisible();
    await press(page, 'Submit');
    await expect(page.getByText(/Ticket id : \d+/)).toBeVisible();
  });

  test('the bottom sheet "Add photo" still works after a short drag', async ({ page }) => {
    const heading = page.getByRole('heading', { name: 'Add photo' });
    const finger = await page.context().newCDPSession(page);
    for (const by of [-30, 60]) {
      await heading.hover();
      const { x, y } = (await heading.boundingBox())!;
      const places = [y, y + by / 2, y + by].map((y) => [{ x, y }]);
      for (const [i, touchPoints] of [...places, []].entries()) {
        const type = i === 0 ? 'touchStart' : i < places.length ? 'touchMove' : 'touchEnd';
        await finger.send('Input.dispatchTouchEvent', { type, touchPoints });
        await page.evaluate(() => new Promise(requestAnimationFrame));
      }
    }
    const gallery = page.waitForEvent('filechooser');
    await press(page, 'Attachments');
    await (await gallery).setFiles(await street(page));
    await expect(page.locator('app-photo-preview')).toHaveCount(1);
  });

  test("a photo's thumbnail is used when the web view can't read the photo", async ({ page }) => {
    const gallery = page.waitForEvent('filechooser');
    await press(page, 'Attachments');
    await (await gallery).setFiles({ ...(await street(page)), buffer: Buffer.from('a newer format') });
    await expect(page.locator('app-photo-preview')).toHaveCount(1);
  });
});

test('adding a photo offers "Reload" when an app update has removed the old code', async ({ page }) => {
  await open(page);
  await page.route('**/worker-*.js', (route) => route.fulfill({ status: 404 }));
  await attach(page, await pictureOf(page, 40, 30));
  await expect(page.getByText('The photo could not be read. Please reload the app.')).toBeVisible();
  await Promise.all([page.waitForEvent('load'), press(page, 'Reload')]);
});

test('a photo is restored when the phone closes the app right after the photo appears', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto('/app/tabs/kavelo-canteen');
  await press(page, 'Submit photos');
  const phone = await page.context().newCDPSession(page);
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  await page.evaluate(() => {
    const closeOnceShown = new MutationObserver(() => {
      if (!document.querySelector('app-photo-preview')) return;
      closeOnceShown.disconnect();
      location.replace(`${location.pathname}?again`);
    });
    closeOnceShown.observe(document.body, { childList: true, subtree: true });
  });
  const camera = page.waitForEvent('filechooser');
  await press(page, 'Exterior Image');
  const photo = { name: 'street.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await (await camera).setFiles(photo);
  await page.waitForURL(/again/);
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await press(page, 'Submit photos');
  await expect(page.locator('app-photo-preview')).toHaveCount(1);
});
