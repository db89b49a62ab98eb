import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, press, takePhoto } from './work.ts';

test("a canteen's new photos are shown in its timeline", async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto('/app/tabs/kavelo-canteen');
  const form = page.locator('app-record-form');
  await press(page, 'Bus Stand');
  await press(page, 'Station');
  await press(page, 'Submit photos');
  await press(page, 'Submit');
  await expect(form.getByText('Please select exterior image')).toBeVisible();
  await takePhoto(page, 'Exterior Image');
  await takePhoto(page, 'Interior Image');
  const loseReply = (to: RegExp) =>
    page.route(to, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await loseReply(/location\/submit$/);
  await press(page, 'Submit');
  await expect(form).toHaveCount(0);

  await press(page, 'show timeline');
  const today = page.getByRole('button', { name: String(new Date().getDate()), exact: true });
  await expect(today).toHaveAttribute('aria-pressed', 'true');
  await expect(page.locator('app-location-details app-photo-strip img')).toHaveCount(2);
  await press(page, 'History');
  await expect(page.locator('ion-modal img')).toHaveCount(6);
  await press(page, 'Close');
  await press(page, 'Back');

  await press(page, 'Forward to next stage');
  await loseReply(/forward\/stage$/);
  await press(page, 'Forward');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await press(page, 'Forward');
  await expect(
    page.getByText('This canteen is now in another stage. This may be done already'),
  ).toBeVisible();
  await press(page, 'Close');
  await press(page, 'show timeline');
  await expect(page.locator('li', { hasText: 'Current Stage' })).toContainText('Stage : Completed');
});

test('forwarding a canteen sends nothing when a colleague has already forwarded it', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto('/app/tabs/kavelo-canteen');
  await press(page, 'Forward to next stage');
  await changeNextReply(page, '**/location/list', { wrk_sts_id: 4 });
  let sent = 0;
  page.on('request', (it) => (sent += Number(it.url().endsWith('forward/stage'))));
  await press(page, 'Forward');
  await expect(page.getByText('This canteen is now in another stage.')).toBeVisible();
  expect(sent).toBe(0);
});

test("updating a canteen keeps a colleague's new photo", async ({ page }) => {
  const list = '**/kavelocanteen/location/list';
  const [imge_url_tx, imge2_url_tx] = ['/uploads/canteen.svg', '/uploads/building.svg'];
  await signIn(page, 'engineer');
  await changeNextReply(page, list, { imge_url_tx, imge2_url_tx });
  await page.goto('/app/tabs/kavelo-canteen');
  await press(page, 'Submit photos');
  await takePhoto(page, 'Interior Image', page.locator('app-photo-field'));
  await changeNextReply(page, list, { imge_url_tx: '/uploads/road.svg', imge2_url_tx });
  const sent = page.waitForRequest(/location\/submit$/);
  await press(page, 'Submit');
  const { data } = (await sent).postDataJSON();
  expect([data.imge_url_tx, data.imge2_url_tx]).toEqual([
    '/uploads/road.svg',
    expect.not.stringMatching(/svg$/),
  ]);
});
