import type { Page } from '@playwright/test';
import { formatDate, localDay } from '../src/app/providers/days.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { selectDay } from './work.ts';

const figure = (page: Page, label: string) =>
  page
    .locator('app-attendance .figure')
    .filter({ hasText: new RegExp(`\\d${label}`) })
    .locator('strong');

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();

test.beforeEach(async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/tickets');
  await press(page, /^Attendance/);
});

test('attendance keeps the selected day when a secretariat is opened', async ({ page }) => {
  const lakeView = page.getByRole('button', { name: /Lake View-3/ });
  await expect(page.getByRole('heading', { name: 'Sachivalayam wise Attendance' })).toBeVisible();

  const yesterday = localDay(1);
  const chosen = page.getByRole('button', { name: formatDate(yesterday) }).filter({ visible: true });
  await selectDay(page, yesterday);
  await expect(chosen).toHaveCount(1);
  const [, total, attended] = (await lakeView.innerText()).match(/Total\s+(\d+)\s+Attended\s+(\d+)/)!;

  await lakeView.click();
  await expect(page.getByRole('banner').getByText('Lake View-3')).toBeVisible();
  await expect(chosen).toHaveCount(1);
  await expect(figure(page, 'Total Employees')).toHaveText(total);
  await expect(figure(page, 'Attended')).toHaveText(attended);

  await page.locator('app-attendance .app-row').first().click();
  await expect(page.getByRole('heading', { name: 'Attendance overall Month' })).toBeVisible();
  await press(page, 'Close');
  await press(page, 'Back');
  await expect(lakeView).toBeVisible();
  await expect(chosen).toHaveCount(1);
  await press(page, 'Back');
  await expect(page).toHaveURL('/app/tabs/tickets');
});

test('a week off is granted once after a lost reply', async ({ page }) => {
  await press(page, /Station Road-4/);
  await expect(figure(page, 'Week off')).toHaveText(/\d/);
  const before = Number(await figure(page, 'Week off').innerText());
  await page.locator('ion-segment-button', { hasText: 'Not Attended' }).click();
  const weekOff = page.getByRole('button', { name: 'week off', exact: true }).first();
  const absent = page.locator('app-attendance .app-beside').filter({ has: weekOff });
  const name = await absent.locator('strong').first().innerText();

  let grants = 0;
  await page.route('**/granrweekoff', async (route) => {
    grants++;
    await route.fetch();
    await page.route('**/svmEmployeesList/**', (route) => route.abort(), { times: 1 });
    await route.abort();
  });
  await weekOff.dblclick();
  await press(page, 'ok');
  await expect(page.getByText('But it may be done already.')).toBeVisible();
  await weekOff.click();
  await expect(page.getByText('Week off approved')).toBeVisible();
  expect(grants).toBe(1);
  await expect(figure(page, 'Week off')).toHaveText(String(before + 1));

  await page.locator('ion-segment-button', { hasText: 'Week off' }).click();
  const person = page.locator('app-attendance .app-beside').filter({ hasText: name });
  // The list is reloaded while the question is open.
  const question = page.getByText('Press ok to remove week off');
  const reply = page.waitForResponse('**/svmEmployeesList/**');
  await page.route(
    '**/svmEmployeesList/**',
    async (list) => {
      await question.waitFor();
      await list.continue();
    },
    { times: 1 },
  );
  await press(page, 'Refresh');
  await person.getByRole('button', { name: 'Remove week off' }).click();
  await reply;
  await page.route('**/svmEmployeesList/**', (list) => list.abort(), { times: 1 });
  await press(page, 'ok');
  await expect(page.getByText('Week off removed')).toBeVisible();
  await expect(person).toHaveCount(0);
  await expect(figure(page, 'Week off')).toHaveText(String(before + 1));
  await press(page, 'Try Again');
  await expect(figure(page, 'Week off')).toHaveText(String(before));
});
