import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, press, takePhoto } from './work.ts';

test("a dog's locations are on the map after its release", async ({ page }) => {
  await signIn(page, 'secretary');
  // The names of town and secretariat don't arrive. The forms must work without them.
  await page.route(/getlatlong$/, () => undefined);
  await page.goto('/dog-birth-control');
  const released = page.getByRole('button', { name: /Released$/ });
  await expect(released).toHaveText(/\d/);
  const before = Number.parseInt((await released.textContent()) ?? '');
  await released.click();
  await press(page, 'Add');
  await press(page, 'Submit');
  await expect(page.getByText('Please Select Gender').first()).toBeVisible();
  await page.getByLabel('Enter Tag Number').fill('T-900');
  await page.getByText('Female', { exact: true }).click();
  await takePhoto(page);
  await press(page, 'Submit');

  await page.getByRole('button', { name: /T-900/ }).click();
  const steps = [
    ['Upload kennel Image', 'Upload kennel Image', 'Submit Kennel Image'],
    ['Go on with stage 2', 'Upload Image', 'Submit'],
    ['Upload kennel Image', 'Upload kennel Image', 'Submit Kennel Image'],
    ['Go on with stage 3', 'Upload Image', 'Submit'],
  ];
  for (const [next, photo, send] of steps) {
    await press(page, next);
    const form = page.locator('app-record-form');
    await expect(form).toBeVisible();
    if (next.endsWith('2')) await form.getByText('Sterilized', { exact: true }).click();
    await takePhoto(page, photo);
    // The reply is lost, but the app sees that the stage is saved.
    await page.route(/anmlbrth\/updt/, (route) => route.fetch().then(() => route.abort()), { times: 1 });
    await press(page, send);
    await expect(form).toHaveCount(0);
  }
  await expect(page.getByText('COMPLETED', { exact: true })).toHaveCount(3);
  await page.getByText('Map', { exact: true }).click();
  for (const place of ['Captured Location', 'vaccinated Location', 'Released Location'])
    await expect(page.getByText(place)).toBeVisible();
  await press(page, 'Back');
  await expect(released).toHaveText(new RegExp(`^\\s*${before + 1}`));
});

test("a dog's kennel photo is not sent when a colleague has already saved one", async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/dog-birth-control');
  await page.getByRole('button', { name: /T-140/ }).click();
  await press(page, 'Upload kennel Image');
  await takePhoto(page, 'Upload kennel Image');
  const theirs = { knl_sts: 'completed', knl_img_url_tx: '/uploads/dog.svg' };
  await changeNextReply(page, '**/anmlbrth/getdgdtls/**', theirs);
  const sent: string[] = [];
  page.on('request', (it) => sent.push(it.url()));
  await press(page, 'Submit Kennel Image');
  await expect(page.getByText('This stage is already saved.')).toBeVisible();
  expect(sent.filter((url) => url.endsWith('updtknlimg'))).toEqual([]);
});
