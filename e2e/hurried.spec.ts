import type { Page } from '@playwright/test';
import { isChange } from './changes.ts';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';
import { expect, test } from './test.ts';

/** One button for each kind of thing that a tap can open. `tools/tap-twice.ts` tries all buttons. */
const OPENERS: [what: string, account: AccountName, address: string, opener: string, ...before: string[]][] =
  [
    ['dialog', 'secretary', '/footpath', 'Add footpath', 'Temple Street (Tar)'],
    ['alert', 'secretary', '/dustbin', 'Delete Bus Stand gate'],
    ['action sheet', 'secretary', '/assessments/apartments', 'Green Park Towers'],
    ['list of options', 'engineer', '/assesmentsmapping', '1-Assesment number'],
    ['screen', 'secretary', '/grievance/Category', 'Pothole'],
    ['expanded row', 'secretary', '/drains', 'Market Street (Cement)'],
  ];

/** Waits, because the app ignores taps that follow too soon. */
const pause = (page: Page) => page.waitForTimeout(1500);

async function centreOf(page: Page, name: string | RegExp) {
  const button = page.getByRole('button', { name }).filter({ visible: true }).first();
  await button.click({ trial: true });
  const box = (await button.boundingBox())!;
  return [box.x + box.width / 2, box.y + box.height / 2] as const;
}

/** Returns whether the second tap came so soon that the app must ignore it. */
async function tapTwice(page: Page, point: readonly [number, number], gap: number) {
  const start = Date.now();
  await page.touchscreen.tap(...point);
  await page.waitForTimeout(Math.max(0, start + gap - Date.now()));
  await page.touchscreen.tap(...point);
  return Date.now() - start < 780;
}

for (const [what, account, address, opener, ...before] of OPENERS) {
  test(`a double tap on "${opener}" at ${address} sends nothing from the ${what} that opens`, async ({
    page,
  }) => {
    const sent: string[] = [];
    await page.route('**/apiv1/**', (route) => {
      if (!isChange(route.request())) return route.fallback();
      sent.push(route.request().url());
      return route.abort(); // nothing is deleted, so that a retry finds the same records
    });
    await signIn(page, account);
    for (const gap of [200, 500]) {
      await expect(async () => {
        await page.goto(address);
        for (const name of before) {
          await centreOf(page, name);
          await pause(page); // figures that load late may move the button
          await page.touchscreen.tap(...(await centreOf(page, name)));
          await pause(page);
        }
        const point = await centreOf(page, opener);
        sent.length = 0;
        expect(await tapTwice(page, point, gap), 'fast enough').toBe(true);
      }).toPass();
      await page.waitForTimeout(700); // long enough for the second tap to open or send something
      const opened = page.locator('ion-alert, ion-action-sheet');
      if (opener.startsWith('Delete')) await expect(opened).toBeVisible();
      expect(sent).toEqual([]);
    }
  });
}

test('a double tap on "Save" saves only one stage of a task', async ({ page }) => {
  const record = { wf: { wflw_id: 5004, mx_img_ct: 0 }, date: '24-12-2020' };
  await page.setViewportSize({ width: 360, height: 560 });
  await page.addInitScript((state) => history.replaceState(state, ''), { record, login: 0 });
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets/Location-Monitoring/sanitary/workRun');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Saved. Next: Back row')).toBeVisible();
  await pause(page);
  await tapTwice(page, await centreOf(page, /^Save$/), 200);
  await expect(page.getByText('Saved. Next: Unloading bay')).toBeVisible();
  await page.waitForTimeout(700);
  await expect(page.getByRole('button', { name: 'Saved' })).toHaveCount(2);
});

test('a double tap on "Remove photo" removes only one photo', async ({ page }) => {
  await signIn(page, 'secretary');
  let id = 1001;
  await expect(async () => {
    await page.goto(`/assessments/edit/${id++}`);
    const point = await centreOf(page, 'Remove photo 1');
    const start = Date.now();
    await tapTwice(page, point, 250);
    expect(Date.now() - start, 'fast enough').toBeLessThan(700);
  }).toPass();
  await page.waitForTimeout(700);
  await expect(page.locator('app-photo-preview')).toHaveCount(1);
});

test('the login form keeps the user name after a double tap on "Employee login"', async ({ page }) => {
  await page.goto('/userlogin');
  const name = page.getByPlaceholder('User name');
  await name.fill('secretary');
  await expect(async () => {
    expect(await tapTwice(page, await centreOf(page, 'Employee login'), 200)).toBe(true);
  }).toPass();
  await expect(page.getByText('Please enter valid captcha.')).toBeVisible();
  await expect(name).toHaveValue('secretary');
  await pause(page);

  await tapTwice(page, await centreOf(page, 'Login with Mobile Number?'), 200);
  await expect(page.getByPlaceholder('Phone Number')).toBeVisible();
  await page.waitForTimeout(700);
  await expect(page.locator('ion-modal')).toHaveCount(0);

  await page.goto('/userlogin');
  const link = page.getByRole('link', { name: 'Unable to login?' });
  const box = (await link.boundingBox())!;
  await tapTwice(page, [box.x + box.width / 2, box.y + box.height / 2], 400);
  await page.waitForTimeout(700);
  await expect(page).toHaveURL('/forgetpasswrd');
});

test('a button can be tapped 0.7 s after the dialog above it has closed', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/parks');
  await page.getByRole('button', { name: 'Add' }).click();
  const point = await centreOf(page, 'Close');
  await page.touchscreen.tap(...point);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.waitForTimeout(700); // the time that users need to notice the button
  const refreshed = page.waitForRequest(/getParks/);
  await page.touchscreen.tap(...point);
  await refreshed;
});

test('a double tap on "Remove" removes only one owner', async ({ page }) => {
  await signIn(page, 'secretary');
  const owners = page.getByRole('region', { name: /^Owner \d/ });
  const numberOf = (row: number) => owners.nth(row).getByLabel('Aadhaar Number');
  let number = 1018;
  await expect(async () => {
    // Each retry uses another property, which has no draft yet.
    await page.goto(`/assessments/edit/${number++}`);
    for (const row of [1, 2, 3]) {
      await page.getByRole('button', { name: 'Add Owner' }).click();
      await numberOf(row).fill(`${row}`);
      await pause(page);
    }
    const point = await centreOf(page, /^Remove$/);
    expect(await tapTwice(page, point, 500), 'fast enough').toBe(true);
  }).toPass();
  await pause(page);
  await expect(owners).toHaveCount(3);
  await expect(numberOf(1)).toHaveValue('2');
});

test('"Back" goes back two screens after two quick taps', async ({ page }) => {
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  await page.getByRole('button', { name: /Nandipura Compost/ }).click();
  await page.getByRole('button', { name: 'Click here to update Plant Details.' }).click();
  await expect(page.locator('app-wp-plant-home')).toBeHidden();
  await pause(page);
  const point = await centreOf(page, 'Back');
  await page.touchscreen.tap(...point);
  const isUncovered = ([x, y]: typeof point) => document.elementFromPoint(x, y)?.closest('app-wp-plant-home');
  await page.waitForFunction(isUncovered, point, { polling: 20 });
  await page.touchscreen.tap(...point);
  await expect(page).toHaveURL('/wastemanagment/selectplant');
});

test('a button can be tapped right after the toast above it has closed', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/tickets');
  await page.getByRole('button', { name: /^Attendance/ }).click();
  await page.getByRole('button', { name: /Station Road-4/ }).click();
  await page.locator('ion-segment-button', { hasText: 'Not Attended' }).click();
  await page.getByRole('button', { name: 'week off', exact: true }).first().click();
  await page.getByRole('button', { name: 'ok', exact: true }).click();
  await expect(page.getByText('Week off approved')).toBeVisible();
  const point = await centreOf(page, 'Dismiss');
  await page.touchscreen.tap(...point);
  await expect(page.locator('ion-toast')).toHaveCount(0);
  await page.touchscreen.tap(...point);
  await expect(page.locator('ion-datetime')).toBeVisible();
});

test('a button ignores a tap right after a late reply has moved it', async ({ page }) => {
  const all = page.getByRole('button', { name: /^Under ABC/ });
  await signIn(page, 'commissioner');
  await expect(async () => {
    let reply!: () => void;
    const held = new Promise<void>((done) => (reply = done));
    await page.route('**/crd-dtls*', (route) => held.then(() => route.continue()), { times: 1 });
    await page.goto('/dog-birth-control');
    await expect(page.getByText('Vendor:')).toHaveCount(0);
    const point = await centreOf(page, /^Captured/);
    reply();
    const moved = await page.waitForFunction(
      ([x, y]) => /Under ABC/.test(document.elementFromPoint(x, y)?.textContent ?? '') && performance.now(),
      point,
    );
    await page.touchscreen.tap(...point);
    const since = await moved.evaluate((then) => performance.now() - Number(then));
    expect(since, 'fast enough').toBeLessThan(250);
    await pause(page);
    await expect(all).toHaveAttribute('aria-pressed', 'false', { timeout: 1000 });
  }).toPass();
  await all.tap();
  await expect(all).toHaveAttribute('aria-pressed', 'true');
});
