import type { Page, Route } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, press } from './work.ts';

/** Delays all requests to this URL. Returns a function that lets them go on. */
async function delay(page: Page, url: string) {
  const delayed: Route[] = [];
  const holdBack = (route: Route) => void delayed.push(route);
  await page.route(url, holdBack);
  return async () => {
    await page.unroute(url, holdBack);
    await Promise.all(delayed.map((route) => route.fallback()));
  };
}

test('saving a tree point requires the center side when the road has just got a median', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/green-coverage');
  const road = page.locator('app-gc-home').getByRole('button', { name: /గాంధీ వీధి/ });
  await road.click();
  const median = page.getByRole('switch', { name: 'The road has a median' });
  const changed = page.waitForResponse(/median\/update$/);
  await page.getByText('The road has a median').click();
  await changed;
  await expect(page.getByRole('group', { name: 'Center' })).toBeVisible();

  const roads = '**/greenCoverage/roads/list/*';
  const release = await delay(page, roads);
  await press(page, 'Back');
  await road.click();
  for (const side of ['Left', 'Right'])
    await page
      .getByRole('group', { name: side, exact: true })
      .getByRole('button', { name: 'No tree' })
      .click();
  const sent: object[] = [];
  page.on('request', (it) => {
    if (it.url().endsWith('greenCoverage/add')) sent.push(it.postDataJSON().data);
  });
  const asked = page.waitForRequest(roads);
  await press(page, 'Save');
  await asked;
  await release();
  await expect(page.getByText('Please select center side')).toBeVisible();
  await expect(median).toBeChecked();
  expect(sent).toEqual([]);
});

test('"Add Plant" is hidden when a colleague has already planted the tree', async ({ page }) => {
  const record = { cvrge_id: 61011, rd_nm: 'Lake Road', tree_in: 2, road: { rd_id: 6101, svm_id: 501 } };
  await page.addInitScript((state) => history.replaceState(state, ''), { record, login: 0 });
  await signIn(page, 'secretary');
  await changeNextReply(page, '**/greenCoverage/trees/list', { tree_in: 1, tree_tx: 'Tree planted' });
  await page.goto('/green-coverage/details');
  await expect(page.getByText('Tree planted')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Add Plant' })).toHaveCount(0);
});

test('linking flats sends the latest boundary of the building', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments/apartments');
  await page.locator('app-apartments-list .app-row').first().click();
  await press(page, 'Link Existing Assessments');
  const modal = page.locator('app-add-assessment-modal');
  await modal.getByLabel('Search Assessments').fill('108704033');
  await modal.getByRole('checkbox', { name: '108704033' }).click();
  await modal.getByLabel('Flat No.').fill('1');
  await changeNextReply(page, /apartments\/\d+$/, { elmnt_id: 4711 });
  const sent = page.waitForRequest(/link\/assessments$/);
  await press(page, 'Link Assessments');
  expect((await sent).postDataJSON().data).toMatchObject({ elmnt_id: 4711 });
});

test("a canteen's timeline shows the new stage while the list still loads", async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto('/app/tabs/kavelo-canteen');
  await press(page, 'Forward to next stage');
  const hasGone = new Promise<() => Promise<void>>((gone) => {
    page.route('**/forward/stage', async (route) => {
      const response = await route.fetch();
      gone(await delay(page, '**/kavelocanteen/location/list'));
      await route.fulfill({ response });
    });
  });
  await press(page, 'Forward');
  const release = await hasGone;
  await expect(page.locator('app-record-form')).toHaveCount(0);
  await press(page, 'show timeline');
  const stage = page.locator('app-location-details li', { hasText: 'Current Stage' });
  await expect(stage).toContainText('Stage : Completed');
  await expect(page.locator('app-location-details app-label-rows')).toContainText(
    /Current Stage\s*Completed/,
  );
  await release();
});

test('outdated figures show one message with "Try Again"', async ({ page }) => {
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  await expect(page.locator('app-area-table .row').nth(1)).toBeVisible();
  await page.route('**/wasteprocessing/**', (route) => route.abort());
  await page.locator('app-area-table button.row').first().click();
  await press(page, 'Back');
  const old = page.locator('app-select-processing-plant').getByText('This may be out of date.');
  await expect(old).toHaveCount(1);
  await page.unroute('**/wasteprocessing/**');
  await press(page.locator('app-select-processing-plant'), 'Try Again');
  await expect(old).toHaveCount(0);
});
