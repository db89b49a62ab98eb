import type { Page, Route } from '@playwright/test';
import { simulatePhone } from './phone.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { press, readPhoneStorage, takePhoto } from './work.ts';

/** Moves the phone to a point on the road, `metres` from its start. */
const walkTo = (page: Page, metres: number, accuracy = 5) =>
  page.context().setGeolocation({ latitude: 16.506 + metres / 111_195, longitude: 80.628, accuracy });

const choose = (page: Page, side: string, kind: string) =>
  page
    .getByRole('group', { name: side, exact: true })
    .getByRole('button', { name: kind, exact: true })
    .click();

test.use({ permissions: ['geolocation'] });

test('tree points can be recorded along a road', async ({ page }) => {
  await signIn(page, 'secretary');
  await walkTo(page, 0);
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /New Bypass/ }).click();
  const posted = () => page.waitForRequest(/greenCoverage\/add$/).then((it) => it.postDataJSON().data);
  const save = async () => {
    const post = posted();
    await press(page, 'Save');
    return post;
  };
  const entries = page.locator('app-add-gc .app-row');
  const surveyed = page.getByText('Surveyed', { exact: true }).locator('..');

  await expect(page.getByText('Record the first point')).toBeVisible();
  await press(page, 'Save');
  await expect(page.getByText('Please select start or end of the road')).toBeVisible();
  await press(page, 'Start of the road');
  await choose(page, 'Left', 'Tree');
  await choose(page, 'Right', 'No tree');
  await press(page, 'Save');
  await expect(page.getByText('Please upload image for left side')).toBeVisible();
  await takePhoto(page, 'Left');
  expect(await save()).toMatchObject({
    isStartEnd: 1,
    median: 0,
    acknwlgsts_in: null,
    submissionDataArray: [
      { drctn_in: 1, value: 1, side: 'left', img_url_tx: expect.stringContaining('/uploads/') },
      { drctn_in: 2, value: 2, side: 'right', img_url_tx: null },
    ],
  });
  await expect(surveyed).toContainText('1');

  // The app warns if a point is too close to the last one, but saves it.
  await walkTo(page, 2);
  await expect(page.getByText('2.0 m')).toBeVisible();
  await expect(page.getByText('Too close to the last point')).toBeVisible();
  await choose(page, 'Left', 'No tree');
  await choose(page, 'Right', 'Not feasible');
  expect((await save()).lat).toBeCloseTo(16.506 + 2 / 111_195, 6);
  await expect(surveyed).toContainText('2');

  await walkTo(page, 6, 45);
  await expect(page.getByText('Weak GPS')).toBeVisible();
  await page.getByText('The road has a median').click();
  await choose(page, 'Left', 'No tree');
  await choose(page, 'Right', 'No tree');
  await press(page, 'Save');
  await expect(page.getByText('Please select center side')).toBeVisible();
  await choose(page, 'Center', 'No tree');
  expect(await save()).toMatchObject({ median: 1, isStartEnd: null });
  await expect(surveyed).toContainText('3');

  await press(page, 'Add Comment');
  await page.getByLabel('Comment', { exact: true }).fill('The second tree leans.');
  await page.route(/comments\/add$/, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(page, 'Submit');
  await expect(page.getByText('Is this the one you sent?')).toBeVisible();
  await press(page, 'Yes');
  await expect(page.getByText('Comment added successfully')).toBeVisible();
  await press(page, 'View Comments');
  await expect(page.getByText('The second tree leans.')).toBeVisible();
  await press(page, 'Close');

  // The reply is lost, but the app sees that the tree is planted.
  await entries.first().click();
  await press(page, 'Add Plant');
  await takePhoto(page, 'Tap to Add Photo');
  await page.route(/trees\/update$/, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(page, 'Submit Update');
  await expect(page.getByText('Tree updated successfully')).toBeVisible();
  await expect(entries.first()).toContainText('Tree planted');
});

test('"Close" discards a half-written comment on trees', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /Lake Road/ }).click();
  const text = page.getByLabel('Comment', { exact: true });
  await press(page, 'Add Comment');
  await text.fill('The second tree leans.');
  await press(page, 'Close');
  await press(page, 'Add Comment');
  await expect(text).toHaveValue('');

  await text.fill('Two stumps');
  await page.route(/comments\/add$/, (route) => route.abort());
  await page.route(/comments\/list$/, (route) => route.abort());
  await press(page, 'Submit');
  await expect(page.getByText('But it may be done already.')).toBeVisible();
  await press(page, 'Close');
  await press(page, 'Add Comment');
  await expect(text).toHaveValue('Two stumps');
  await page.goto('/not-sent/userlogin');
  await expect(page.locator('app-not-sent section')).toContainText('Two stumps');
  await press(page, 'Open');
  await press(page, 'Add Comment');
  await expect(text).toHaveValue('Two stumps');
});

test('unsent comments of a state officer are listed with their secretariats', async ({ page }) => {
  await signIn(page, 'state');
  const names = ['Gandhi Nagar-1', 'Lake View-3'];
  for (const name of names) {
    await page.goto('/green-coverage');
    await page.getByRole('button', { name: /^Select ULB/ }).click();
    await press(page, 'Nandipura');
    await page.getByRole('button', { name: /^Select Sachivalayam/ }).click();
    await press(page, name);
    await page.locator('button.app-row').first().click();
    await press(page, 'Add Comment');
    await page.getByLabel('Comment', { exact: true }).fill(`Stumps in ${name}`);
    await expect.poll(() => readPhoneStorage(page)).toContain(name);
  }
  await page.goto('/not-sent/userlogin');
  for (const name of names)
    await expect(page.locator('app-not-sent').getByText(name, { exact: true })).toBeVisible();
});

test('a tree point is saved once after a lost reply', async ({ page }) => {
  await signIn(page, 'secretary');
  await walkTo(page, 40);
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /గాంధీ వీధి/ }).click();
  const surveyed = page.getByText('Surveyed', { exact: true }).locator('..');
  await expect(page.locator('app-add-gc .app-row').first()).toBeVisible();
  const before = parseInt(await surveyed.innerText());
  const left = page.getByRole('group', { name: 'Left', exact: true });
  const saved = page.getByText('Green coverage data added successfully');
  const loseReply = () =>
    page.route(/greenCoverage\/add$/, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  const enter = async () => {
    await choose(page, 'Left', 'No tree');
    await choose(page, 'Right', 'No tree');
  };

  await enter();
  await loseReply();
  await press(page, 'Save');
  await expect(page.getByText('Is this the one you sent?')).toBeVisible();
  await press(page, 'Yes');
  await expect(saved).toBeVisible();
  await press(page, 'Save');
  await expect(left.locator('[aria-pressed=true]')).toHaveCount(0);
  await expect(surveyed).toContainText(`${before + 1}`);
  await expect(saved).toBeVisible();

  // The user corrects a point that may be saved already.
  await walkTo(page, 44);
  await enter();
  await loseReply();
  await page.route(/trees\/list$/, (route) => route.abort(), { times: 2 });
  await press(page, 'Save');
  await expect(page.getByText('But it may be done already.')).toBeVisible();
  await choose(page, 'Left', 'Not feasible');
  await press(page, 'Save');
  await press(page, 'Yes');
  await expect(page.getByText('Saved already')).toBeVisible();
  await press(page, 'Cancel');
  await expect(surveyed).toContainText(`${before + 2}`);
});

test('the distance to a new tree point is measured from the last saved one', async ({ page }) => {
  await signIn(page, 'secretary');
  await walkTo(page, 120);
  await page.goto('/green-coverage');
  const points = /trees\/list$/;
  await page.route(points, (route) => route.abort());
  await page.getByRole('button', { name: /Lake Road/ }).click();
  await expect(page.getByText('The last point is not known yet')).toBeVisible();
  for (const side of ['Left', 'Right', 'Center']) await choose(page, side, 'No tree');
  await page.getByLabel('Remarks :').fill('Cables above');
  let sent = 0;
  page.on('request', (it) => (sent += Number(it.url().endsWith('greenCoverage/add'))));
  const asked = page.waitForRequest(points);
  await press(page, 'Save');
  await asked;
  await expect(page.getByText('Failed to get green coverage data')).toBeVisible();
  expect(sent).toBe(0);
  await page.unroute(points);
  await press(page, 'Try Again');
  await expect(page.getByText('Past the next point')).toBeVisible();

  // The app measures the distance from the new point, even if the list can't be reloaded.
  await page.route(points, (route) => route.abort());
  await press(page, 'Save');
  await expect(page.getByText('Too close to the last point')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Not feasible' }).first()).toBeInViewport();
});

test('the switch "The road has a median" stays off when the server refuses the change', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /గాంధీ వీధి/ }).click();
  await page.route(/median\/update$/, (route) => route.fulfill({ json: { status: 500 } }), { times: 1 });
  const median = page.getByRole('switch', { name: 'The road has a median' });
  await expect(median).not.toBeChecked();
  await page.getByText('The road has a median').click();
  await expect(page.getByText('Failed to update median')).toBeVisible();
  await expect(median).not.toBeChecked();
  await expect(page.getByRole('group', { name: 'Center' })).toHaveCount(0);

  // A second tap before the loading overlay appears must not undo the first one.
  await page.locator('ion-toggle').evaluate((it: HTMLElement) => [1, 2].forEach(() => it.click()));
  await expect(page.getByRole('group', { name: 'Center' })).toBeVisible();
  await page.route(/median\/update$/, (route) => route.abort(), { times: 1 });
  await page.getByText('The road has a median').click();
  await expect(page.getByText('Failed to update median')).toBeVisible();
  await expect(median).toBeChecked();
  await page.getByText('The road has a median').click();
  await expect(page.getByRole('group', { name: 'Center' })).toHaveCount(0);
});

test('the second tap of a double tap on "The road has a median" is ignored', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /గాంధీ వీధి/ }).click();
  await page.route(/median\/update$/, (route) => route.fulfill({ json: { status: 200 } }));
  const median = page.locator('ion-toggle');
  await median.scrollIntoViewIfNeeded();
  await page.waitForTimeout(1500); // the app ignores taps that follow too quickly
  const { x, y, width, height } = (await median.boundingBox())!;
  for (const pause of [150, 0]) {
    await page.touchscreen.tap(x + width / 2, y + height / 2);
    await page.waitForTimeout(pause);
  }
  await expect(page.getByRole('group', { name: 'Center' })).toBeVisible();
  const marks = page.getByRole('group', { name: 'Start or end' });
  await expect(marks.locator('[aria-pressed=true]')).toHaveCount(0);
});

test('a tree point keeps the location of the first tap on "Save"', async ({ page }) => {
  await page.addInitScript(() => {
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (...message: unknown[]) {
      setTimeout(() => Reflect.apply(postMessage, this, message), 1500);
    };
  });
  await signIn(page, 'secretary');
  await walkTo(page, 80);
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /Lake Road/ }).click();
  await expect(page.locator('app-add-gc .app-row').first()).toBeVisible();
  const lats: number[] = [];
  page.on('request', (it) => {
    if (it.url().endsWith('greenCoverage/add')) lats.push(it.postDataJSON().data.lat);
  });
  await choose(page, 'Left', 'Tree');
  for (const side of ['Right', 'Center']) await choose(page, side, 'No tree');
  const camera = page.waitForEvent('filechooser');
  await press(page, 'Left');
  const photo = { name: 'tree.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await (await camera).setFiles(photo);
  await page.route(/greenCoverage\/add$/, (route) => route.abort(), { times: 1 });
  await press(page, 'Save');
  await walkTo(page, 84);
  await expect(page.getByText('Error adding green coverage data')).toBeVisible();

  await press(page, 'Save');
  await expect(page.getByText('Green coverage data added successfully')).toBeVisible();
  expect(lats).toEqual([lats[0], lats[0]]);
  expect(lats[0]).toBeCloseTo(16.506 + 80 / 111_195, 6);
});

test('a vertical swipe on the map scrolls the page', async ({ browser }) => {
  const page = await browser.newPage({ hasTouch: true, viewport: { width: 360, height: 740 } });
  await signIn(page, 'secretary');
  await walkTo(page, 0);
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /Lake Road/ }).click();
  const map = page.getByRole('region', { name: 'Location Data' });
  await expect(map.locator('.leaflet-tile').first()).toBeVisible();
  const touch = await page.context().newCDPSession(page);
  const swipe = async (right: number, down: number) => {
    const { x, y, height } = (await map.boundingBox())!;
    const at = (part: number) => [{ x: x + 150 + right * part, y: y + height / 2 + down * part }];
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
    for (const part of [0.3, 0.6, 1]) {
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(part) });
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };
  const follow = page.getByRole('button', { name: 'Follow me' });
  const { y } = (await map.boundingBox())!;
  await swipe(80, 10);
  await follow.click();
  await expect(follow).toBeHidden();
  await swipe(0, -80);
  await expect.poll(async () => (await map.boundingBox())!.y).toBeLessThan(y - 20);
  await expect(follow).toBeHidden();
  await page.close();
});

test('a new tree photo replaces the one that was saved without a reply', async ({ page }) => {
  const record = { cvrge_id: 61011, tree_in: 2, road: { rd_id: 6101, svm_id: 501 } };
  await page.addInitScript((state) => history.replaceState(state, ''), { record, login: 0 });
  await signIn(page, 'secretary');
  // The server might send `tree_in` as text instead of a number.
  await page.route(/trees\/list$/, async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replace(/("tree_in":)(\d)/g, '$1"$2"');
    await route.fulfill({ response, body });
  });
  await page.goto('/green-coverage/details');
  await press(page, 'Add Plant');
  await takePhoto(page, 'Tap to Add Photo');
  const storeUnheard = async (route: Route) => {
    await route.fetch();
    await page.route(/trees\/list$/, (route) => route.abort(), { times: 1 });
    await route.abort();
  };
  await page.route(/trees\/update$/, storeUnheard, { times: 1 });
  await press(page, 'Submit Update');
  await expect(page.getByText('But it may be done already.')).toBeVisible();
  await page.getByRole('button', { name: /^Remove/ }).click();
  await expect(page.locator('app-photo-preview')).toHaveCount(0);
  await takePhoto(page, 'Tap to Add Photo');
  await press(page, 'Submit Update');
  await expect(page.getByText('Tree updated successfully')).toBeVisible();
});

test('a tree point is saved when the lists of points and roads fail to load', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/green-coverage');
  const road = page.locator('app-gc-home').getByRole('button', { name: /Lake Road/ });
  await expect(road).toBeVisible();
  const refusal = { status: 500, message: 'Busy' };
  await page.route(/greenCoverage\/trees\/list/, (route) => route.fulfill({ json: refusal }));
  await page.route(/greenCoverage\/roads\/list/, (route) => route.abort());
  await road.click();
  for (const side of ['Left', 'Right', 'Center']) await choose(page, side, 'No tree');
  await press(page, 'Save');
  await expect(page.getByText('Green coverage data added successfully')).toBeVisible();
});

test('the list of tree points changes when another road is opened', async ({ page }) => {
  await simulatePhone(page);
  await signIn(page, 'secretary');
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /Lake Road/ }).click();
  await choose(page, 'Left', 'Tree');
  await page.locator('app-photo-field').getByRole('button', { name: 'Left' }).click();
  // Android closes the app while the camera is open.
  await expect.poll(() => readPhoneStorage(page)).toContain('keptAt');
  await page.goto('/green-coverage');
  await page.getByRole('button', { name: /గాంధీ వీధి/ }).click();
  const latest = page.locator('app-add-gc .app-row').first();
  await expect(latest).toContainText('గాంధీ వీధి');
  await press(page, 'Open');
  await expect(latest).toContainText('Lake Road');

  // The draft still belongs to the road where it was begun.
  await page.goto('/not-sent/userlogin');
  await press(page, 'Open');
  await expect(latest).toContainText('Lake Road');
});
