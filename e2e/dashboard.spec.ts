import type { Page } from '@playwright/test';
import { simulatePhone } from './phone.ts';
import type { AccountName } from './session.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';

const HOME = '/app/tabs/tickets';
const cards = (page: Page) => page.locator('app-category-card');

async function choose(page: Page, label: 'Department' | 'SVM', option: string) {
  await page.getByRole('button', { name: `${label}:` }).click();
  await page.getByRole('button', { name: option }).click();
}

/** Labels on the cards of each account. Together, they cover every kind of card. */
const KINDS: [AccountName, ...string[]][] = [
  ['secretary', 'Close', 'Week off', 'Apartment', 'Master Blackspots', 'Total Households for Property Tax'],
  [
    'commissioner',
    ...[
      'Volunteers attendance',
      'Weekoff',
      'Total gates',
      'Waste Segregated Households',
      'Distance Traveled',
    ],
    ...['Waste Received at Plant', 'Total Stray Dogs', 'Total canteens', 'Level 1 escalations'],
    'Reported / Identified',
  ],
  ['state', 'Total employees', "No.of WS's", 'Quantity Received at Plant', 'Integration in progress'],
  ['engineer', 'Reported / Identified', 'Level 1 escalations', 'Integration in progress'],
];

for (const [account, ...labels] of KINDS) {
  test(`the dashboard shows figures on all cards for the account ${account}`, async ({ page }) => {
    await signIn(page, account);
    await page.setViewportSize({ width: 360, height: 9000 }); // a screen so high that all cards load at once
    await page.goto(HOME);
    for (const label of labels) await expect(cards(page).getByText(label).first()).toBeAttached();
    await expect(page.locator('[aria-busy=true]')).toHaveCount(0);
    await expect(page.getByText('Could not be loaded')).toHaveCount(0);
  });
}

/** Cards, with the address that a tap on their figures opens. */
const OPENED: [AccountName, Record<string, string>][] = [
  [
    'secretary',
    {
      Attendance: 'attendance',
      'Door to Door Collections': 'd2dcollections',
      'Black Spots': '/BlackSpotMonitoring',
      'Sachivalayam Municipal Taxes': 'tax/svm',
    },
  ],
  [
    'commissioner',
    {
      'Secretariat Attendance': 'attendance/svmattendance',
      Attendance: 'attendance',
      'Garbage Collection': 'd2dcollections/garbageDtls',
      'Household Waste Segration': 'd2dcollections/hsehldWstSgrtn',
      'Vehicle Details': 'vehicles/vehicleDetails',
      'ABC & ARV ACTIVITIES': '/dog-birth-control',
      'Canteen Grievances': 'grievances/Escalated',
      'Unauthorised Constructions': 'grievances/Escalated',
    },
  ],
  [
    'engineer',
    {
      'Select Road for Road Survey': '/potholes/PotholesDetails',
      'Street Light Grievances': 'grievances/Escalated',
    },
  ],
  [
    'state',
    {
      'Attendance of Secretariats': 'attendance/svmattendanceDtls',
      'D2D Collection & Segregation of Waste': 'd2dcollections/svmhsehldWstSgrtn',
      'Select Processing Plant': 'wasteprocessing/selectplant',
      'State Municipal Taxes': 'tax/state',
    },
  ],
];

for (const [account, addresses] of OPENED) {
  test(`figures on dashboard cards open the right screens for the account ${account}`, async ({ page }) => {
    await signIn(page, account);
    await page.goto(HOME);
    for (const [name, address] of Object.entries(addresses)) {
      const title = page.getByRole('heading', { name, exact: true });
      const figures = page.locator('app-option-card', { has: title }).locator('strong, .text');
      const screen = new URL(address, 'http://_/app/tabs/').pathname;
      // While the cards still move, a tap may hit the wrong one, so try again.
      await expect(async () => {
        if (!page.url().endsWith(HOME)) await page.goto(HOME);
        await figures.first().scrollIntoViewIfNeeded({ timeout: 5000 });
        await figures.first().click({ force: true, timeout: 1000 });
        await expect(page).toHaveURL(screen, { timeout: 5000 });
      }).toPass();
      await page.goBack();
      await expect(page).toHaveURL(HOME);
    }
  });
}

test('dashboard figures reload when another secretariat is selected', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto(HOME);
  const reported = cards(page).filter({ hasText: 'Road Survey' }).locator('strong').first();

  await choose(page, 'Department', 'Engineering');
  await expect(cards(page).first()).toContainText('Road Survey');
  await expect(reported).toHaveText('11');
  await choose(page, 'SVM', 'Lake View');
  await expect(reported).toHaveText('9');
});

test('the dashboard requests the figures of each card once on a slow connection', async ({ page }) => {
  const asked: string[] = [];
  const options = Array.from({ length: 60 }, (_, i) => ({
    wrk_grp_nm: `Group ${i}`,
    options: [{ optn_nm: `Spots ${i}`, hndlr_tx: 'blackspots', ov_url_tx: 'none' }],
  }));
  await page.route('**/categories/list/**', (route) =>
    route.fulfill({ json: { status: 200, data: options } }),
  );
  const connection = Promise.withResolvers<void>();
  await page.route('**/fechdata/**', async (route) => {
    asked.push(route.request().postDataJSON().data.optn_nm);
    if (asked.length > 4) await connection.promise;
    const data = [{ ttl_blck_spt_ct: asked.length }];
    await route.fulfill({ json: { status: 200, data } }).catch(() => undefined);
  });
  await signIn(page, 'secretary');
  await page.goto(HOME);

  await expect(cards(page).first().locator('strong').first()).toHaveText(/\d/);
  await expect(page.locator('app-loading')).toHaveCount(0);
  await page.getByRole('button', { name: 'Search' }).click();
  await page.getByRole('searchbox').fill('spots 59');
  await expect(cards(page)).toHaveCount(1);
  expect(asked.length).toBeLessThan(60);
  connection.resolve();
  await expect(cards(page).locator('[aria-busy=true]')).toHaveCount(0);
  expect(asked).toEqual(options.map((category) => category.options[0].optn_nm));
});

test('"Open Tickets" on a dashboard card opens the tickets of that category', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto(HOME);
  await page.getByRole('button', { name: 'Search' }).click();
  await page.getByRole('searchbox').fill('canteen grievances');
  await page.getByRole('button', { name: /Open Tickets/ }).click();
  await expect(page.getByRole('heading', { name: /^Canteen Grievances \(\d+\)$/ })).toHaveCount(1);
});

test('the selected secretariat stays selected after a reload', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto(HOME);
  await choose(page, 'SVM', 'Lake View');
  await cards(page).getByRole('button', { name: 'Black Spots' }).click();
  await expect(page.locator('app-bsms-home')).toContainText('WS - Lake View');
  await expect(page.getByRole('button', { name: 'Add Blackspot' })).toBeVisible();
  await page.reload();
  await expect(page.locator('app-bsms-home')).toContainText('WS - Lake View');
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(HOME);
});

const pressBack = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));

test("Android's back button asks before it closes the app", async ({ page }) => {
  await simulatePhone(page);
  await signIn(page, 'commissioner');
  await page.goto(HOME);
  await page.getByRole('button', { name: 'SVM:' }).click();
  await page.getByRole('button', { name: 'Lake View' }).click();
  await page.getByRole('tab', { name: 'Notifications' }).click();
  await expect(page).toHaveURL('/app/tabs/notifications');

  await pressBack(page);
  await expect(page).toHaveURL(HOME);
  await expect(page.getByRole('button', { name: 'SVM: Lake View' })).toBeVisible();

  const question = page.getByText('Do you want to exit the app?');
  await pressBack(page);
  await expect(question).toBeVisible();
  await pressBack(page);
  await expect(question).toHaveCount(0);
  await expect(page).toHaveURL(HOME);
});

test('the dashboard reloads each time the user comes back', async ({ page }) => {
  let loads = 0;
  page.on('request', (request) => (loads += Number(request.url().includes('/categories/list/'))));
  await signIn(page, 'secretary');
  await page.goto(HOME);
  await expect(cards(page).first()).toBeVisible();
  await expect(page.locator('[aria-busy=true]')).toHaveCount(0);
  expect(loads).toBe(1);

  await page.getByRole('button', { name: 'New ticket' }).click();
  await expect(page).toHaveURL('/grievance/Category');
  await page.goBack();
  await expect.poll(() => loads).toBe(2);

  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByText('Monitoring').click();
  await page.getByText('Counts', { exact: true }).click();
  await expect(page.locator('app-home')).toBeVisible();
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect.poll(() => loads).toBe(3);
  await expect(page.locator('app-home')).toHaveCount(0);
});

test('the dashboard loads the new day after midnight', async ({ page }) => {
  const days: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/allcmsnrs')) days.push(request.postDataJSON().data.date);
  });
  await page.clock.install({ time: new Date('2025-03-05T18:30:00') });
  await signIn(page, 'commissioner');
  await page.goto(HOME);
  await expect.poll(() => days).toEqual(['2025-03-05']);
  const figures = cards(page).locator('strong').filter({ hasText: /\d/ });
  await expect(figures.first()).toBeVisible();
  await page.route('**/fechdata/**', (route) => route.abort());
  await page.clock.fastForward('13:00:00');
  await expect.poll(() => days).toEqual(['2025-03-05', '2025-03-06']);
  await expect(cards(page).getByText('Could not be loaded').first()).toBeVisible();
  await expect(figures).toHaveCount(0);
});
