import type { Page } from '@playwright/test';
import { addDays, format } from 'date-fns';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { openTask, press, tapDay } from './work.ts';

const EVENING = new Date(new Date().setHours(18, 30));
/** A day counted from today, as the server takes it or as a screen writes it. */
const day = (ahead: number, form = 'yyyy-MM-dd') => format(addDays(EVENING, ahead), form);

const sleep = (page: Page) => page.clock.fastForward('13:00:00');

/** What is sent to a route from now on. */
function sentTo(page: Page, rte: string) {
  const bodies: { date: string }[] = [];
  page.on('request', (it) => {
    if (it.url().endsWith(rte) && it.method() === 'POST') bodies.push(it.postDataJSON().data);
  });
  return bodies;
}

test.beforeEach(({ page }) => page.clock.install({ time: EVENING }));

test('attendance moves on overnight, unless the user has chosen the day', async ({ page }) => {
  const granted = sentTo(page, '/granrweekoff');
  const shown = (text: string) => page.locator('app-attendance').getByRole('button', { name: text });
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/tickets');
  await page.getByRole('button', { name: /^Attendance/ }).click();
  await page.getByRole('button', { name: /Station Road-4/ }).click();
  await expect(shown(day(0, 'd/M/yyyy'))).toBeVisible();

  await sleep(page);
  await expect(shown(day(1, 'd/M/yyyy'))).toBeVisible();
  await page.locator('ion-segment-button', { hasText: 'Not Attended' }).click();
  await page.getByRole('button', { name: 'week off', exact: true }).first().click();
  await press(page, 'ok');
  await expect(page.getByText('Week off approved')).toBeVisible();
  expect(granted).toMatchObject([{ date: day(1) }]);

  const chosen = addDays(EVENING, 1).getDate() === 3 ? 4 : 3;
  await shown(day(1, 'd/M/yyyy')).click();
  await tapDay(page, chosen, addDays(EVENING, 1).getMonth() + 1);
  await press(page, 'OK');
  await page.clock.fastForward('24:00:00');
  await expect(shown(format(addDays(EVENING, 1).setDate(chosen), 'd/M/yyyy'))).toBeVisible();
});

test("a plant's form moves on overnight, until something is entered", async ({ page }) => {
  const sent = sentTo(page, '/wasteprocessing');
  const form = page.locator('app-record-form');
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  await page.getByRole('button', { name: /Nandipura Compost/ }).click();
  await press(page, "update today's data");
  await expect(form).toContainText(day(0, 'd/M/yyyy'));
  await sleep(page);
  await expect(form).toContainText(day(1, 'd/M/yyyy'));

  await form.getByLabel('Collected Today').fill('1');
  await page.clock.fastForward('24:00:00');
  await form.getByLabel('Processed').fill('1');
  await expect(form).toContainText(day(1, 'd/M/yyyy'));
  await press(page, 'SUBMIT');
  await expect(form).toHaveCount(0);
  expect(sent).toMatchObject([{ date: day(1) }]);
});

test('the list of tasks moves on overnight; an open task stays with its day', async ({ page }) => {
  const list = page.locator('app-category-run');
  const task = page.locator('app-workflow-run');
  await openTask(page, 'Street Sweeping', 'Clock Tower');
  await expect(task).toContainText(day(0, 'dd-MM-yyyy'));
  await sleep(page);
  await expect(task).toContainText(day(0, 'dd-MM-yyyy'));
  await press(page, 'Back');
  await page.locator('app-workflow-list ion-card button').first().click();
  await expect(list).toContainText(day(0, 'dd-MM-yyyy'));
});
