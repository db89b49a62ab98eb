import type { Locator, Page, Route } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';

const press = (on: Page | Locator, name: string | RegExp) => on.getByRole('button', { name }).click();
const view = (screen: Locator, name: string | RegExp) =>
  screen.locator('ion-segment-button', { hasText: name }).click();

async function choose(page: Page, name: string) {
  await page.goto('/app/tabs/tickets');
  await page.locator('ion-menu-button:visible').click();
  await page.locator('ion-menu').getByText('Monitoring').click();
  await page.locator('ion-menu').getByText(name, { exact: true }).click();
}

async function loseReply(route: Route) {
  await route.fetch();
  await route.abort();
}

test.beforeEach(({ page }) => signIn(page, 'commissioner'));

test('a place of work can be escalated and closed despite lost replies', async ({ page }) => {
  const places = page.locator('app-category-details');
  const place = page.locator('app-workflow-run-details');
  await choose(page, 'Geo coded locations');
  await press(page, 'STREET SWEEPING');
  await press(places, 'Search');
  await places.getByRole('searchbox').fill('weavers');
  await expect(places.getByText('Temple Street')).toHaveCount(0);
  await press(places, 'Weavers Lane');

  await expect(place).toContainText('Ward 12');
  await expect(place.locator('app-task-card').first()).toContainText('Assigned To');
  await view(place, 'Map');
  await expect(place.getByAltText('Weavers Lane')).toBeVisible();
  await expect(place).toContainText('Previous Reports');

  await press(place, 'Escalate');
  await page.getByText('Thomas Raj').click();
  await page.route('**/wf/Escalations/task/*/3/*', loseReply, { times: 1 });
  await press(page, 'submit');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await press(page, 'submit');
  await expect(page.getByText('It is already escalated.')).toBeVisible();
  await press(page, 'Cancel');
  await press(page, 'Keep');
  await expect(place).toContainText(/Status\s*Escalated/);

  const loseReplyAndChecks = async (route: Route) => {
    await page.route('**/wf/fncs/dtls/**', (route) => route.abort(), { times: 2 });
    await loseReply(route);
  };
  await page.route('**/wf/close/task/*', loseReplyAndChecks, { times: 1 });
  await press(place, 'Close Work');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await expect(place).toContainText(/Status\s*Inactive/);
  await expect(place.getByRole('button', { name: 'Escalate' })).toHaveCount(0);
  await choose(page, 'Geo coded locations');
  await press(page, 'STREET SWEEPING');
  await expect(places.getByText('Temple Street')).toBeVisible();
  await view(places, 'Inactive');
  await expect(places.getByText('Weavers Lane')).toBeVisible();
});

test('a task can be assigned to an employee and unassigned again', async ({ page }) => {
  const tasks = page.locator('app-schedule-assignment');
  const task = page.locator('app-assign-page');
  await choose(page, 'Assignment & Schedule');
  await press(page, 'చెత్త కుండీలు');
  await view(tasks, 'Not Assigned');
  await tasks.getByText('Station Bins').click();
  await press(task, /^Assign$/);
  await expect(page.getByText('Please select employee')).toBeVisible();
  await press(task, /^Assign To/);
  await press(page, 'Imran Basha');
  await press(task, /^Assign$/);
  await expect(page.getByText('Task Assigned Successfully')).toBeVisible();

  await view(tasks, /^Assigned/);
  await tasks.getByText('Station Bins').click();
  await expect(task).toContainText('Imran Basha');
  await press(task, 'Edit');
  await press(task, 'Unassign');
  await press(page, 'Confirm');
  await expect(page.getByText('Task unassigned successfully')).toBeVisible();
  await view(tasks, 'Not Assigned');
  await expect(tasks.getByText('Station Bins')).toBeVisible();
});

test('a tap on a count in a status report lists the counted places of work', async ({ page }) => {
  const places = page.locator('app-category-details');
  const reports = page.locator('app-workflow-reports');
  const lakeView = reports.locator('ion-card', { hasText: 'Lake View-3' });
  await choose(page, 'Task status reports');
  await press(reports, 'Search');
  await reports.getByRole('searchbox').fill('lake view');
  const none = (route: Route) => route.fulfill({ json: { status: 200, data: [] } });
  await page.route('**/wf/fncs/dtls/**', none, { times: 1 });
  await press(lakeView, 'Street Sweeping');
  await expect(page.getByText('No records found to display')).toBeVisible();

  await press(lakeView, 'Street Sweeping');
  await view(places, 'Escalated');
  await press(places, 'Lake Road');
  const place = page.locator('app-workflow-run-details');
  await expect(place).toContainText('Lake View-3');
  await press(place, 'Back');
  await expect(places.getByText('Lake Road')).toBeVisible();
  await press(places, 'Back');
  await expect(lakeView).toBeVisible();
});
