import type { Page, Route } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, loseReply } from './work.ts';

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click();

async function choose(page: Page, name?: string | RegExp, question = '') {
  if (name) await page.locator('app-choices').getByRole('button', { name }).first().click();
  await press(page, 'Submit');
  await expect(page.getByRole('alertdialog')).toContainText(question);
  await press(page, 'Okay');
}

test.beforeEach(({ page }) => signIn(page, 'engineer'));

test('a road can be assigned to one or several assessments', async ({ page }) => {
  await page.goto('/assesmentsmapping');
  const rows = page.locator('app-assesments-mapping button.app-row');
  const lacking = page.locator('.figure', { hasText: 'not having roads' }).locator('strong');
  await page.getByText('Assements Not Having Roads').click();
  await expect(lacking).toHaveText('16');

  const number = /\d+-Assesment number:(\d+)/.exec(await rows.first().innerText())![1];
  const question = `Do you want to update road for assesment number? Assesment Number:${number}: Weavers Street`;
  await rows.first().click();
  await press(page, 'Submit');
  await expect(page.getByText('Please select road')).toBeVisible();
  await choose(page, 'Weavers Street', question);
  await expect(page.getByText('Road Updated Successfully')).toBeVisible();
  await expect(lacking).toHaveText('15');

  await rows.first().click();
  const search = page.locator('app-choices').getByRole('searchbox');
  await search.fill('ring');
  await changeNextReply(page, '**/assesmentsdta', { rdnm: 'Market Street' });
  await page.locator('app-choices').getByRole('button', { name: 'Ring Road' }).click();
  await press(page, 'Submit');
  await expect(page.getByRole('alertdialog')).toContainText(/\d+: now Market Street/);
  await press(page, 'Cancel');
  await press(page, 'Close');
  await expect(lacking).toHaveText('15');

  // If the server refuses the road, the list of roads closes, and the assessment stays as it was.
  const update = '**/update/rdslstasmnt';
  const refusal = { status: 500, message: 'This road was renamed' };
  await page.route(update, (route) => route.fulfill({ json: refusal }), { times: 1 });
  await rows.first().click();
  await choose(page, 'Ring Road');
  await expect(page.getByText(refusal.message)).toBeVisible();
  await expect(page.locator('app-choices')).toHaveCount(0);
  await expect(lacking).toHaveText('15');

  await press(page, 'Assign Multiple Assesments');
  await press(page, 'Assign road');
  await expect(page.getByText('Please select Assesment number')).toBeVisible();
  for (const i of [0, 1, 2, 1]) await rows.nth(i).click();
  await page.route(update, (route) => route.abort(), { times: 1 });
  await press(page, 'Assign road');
  await expect(search).toHaveValue('ring');
  await choose(page, 'Ring Road');
  await expect(page.getByText('The road could not be updated.')).toBeVisible();
  await expect(page.locator('app-assesments-mapping button[aria-pressed=true]')).toHaveCount(2);
  await loseReply(page, update);
  await choose(page);
  await expect(lacking).toHaveText('13');
  await expect(page.locator('app-choices')).toHaveCount(0);
  await expect(page.locator('button[aria-pressed=true]')).toHaveCount(0);

  await page.getByText('Assements Not Having Roads').click();
  await expect(page.getByText('1-Assesment number')).toBeVisible();
  const flickToTheEnd = () =>
    expect(async () => {
      await page.mouse.wheel(0, 5000);
      await expect(page.locator('app-show-more')).toHaveCount(0, { timeout: 300 });
    }).toPass();
  await flickToTheEnd();
  await expect(page.getByText('46-Assesment number')).toBeVisible();

  await press(page, 'Assign Single Assesment');
  // The road is saved, but the list can't be reloaded.
  await page.route(
    update,
    async (route) => {
      await page.route('**/assesmentsdta', (list) => list.abort(), { times: 1 });
      await route.continue();
    },
    { times: 1 },
  );
  await rows.last().click();
  await choose(page, 'Ring Road');
  await expect(page.getByText('The assessments could not be loaded.')).toBeVisible();
  await flickToTheEnd();
  await expect(page.getByRole('listitem').last()).toHaveAttribute('aria-setsize', '46');
});

test('a gate can be added to a road and removed again', async ({ page }) => {
  await page.goto('/roadgatemapping');
  await page.getByText('1- Market Street').click();
  await expect(page.getByText('No Gates for current road')).toBeVisible();
  await loseReply(page, '**/addgte');
  for (const gate of ['Gate-1', 'Gate-2']) {
    await press(page, 'Add Gate');
    await expect(page.getByText(`Do you want to add ${gate} for road Market Street`)).toBeVisible();
    await press(page, 'Okay');
    await expect(page.getByText(`${gate} (0)`)).toBeVisible();
  }

  await page.getByText('Gate-2 (0)').click();
  await press(page, 'Add Assesments');
  await page.route('**/crntrddta', (route) => route.fulfill({ json: { status: 200, data: [] } }), {
    times: 1,
  });
  await page.locator('app-choices').getByRole('button', { name: /^\d+$/ }).first().click();
  await press(page, 'Submit');
  await expect(page.getByText('Gate-2 was already removed.')).toBeVisible();
  await choose(page);
  await expect(page.getByText('Primary Assesment')).toBeVisible();
  await press(page, 'Close');
  await expect(page.getByText('Gate-2 (1)')).toBeVisible();

  // Without ids, the app recognises gates by their names.
  await changeNextReply(page, '**/crntrddta', { gate_id: null });
  await press(page, 'Remove Gate');
  await press(page, 'Okay');
  await expect(page.getByText('This gate still has assessments')).toBeVisible();
  await page.getByText('Gate-2 (1)').click();
  await press(page, /^Remove \d+/);
  await press(page, 'Okay');
  await expect(page.getByText('No Assesments for current Gate')).toBeVisible();
  await page.route('**/crntrddta', (route) => route.abort(), { times: 1 });
  await press(page, 'Close');
  await press(page, 'Remove Gate');
  await press(page, 'Okay');
  await expect(page.getByText('Gate-2')).toHaveCount(0);
});

test('an assessment can move to another road with the same name', async ({ page }) => {
  const roads = [
    { rd_id: 301, ulb_nmc: 'Ring Road' },
    { rd_id: 302, rd_nm: 'Ring Road' },
  ];
  await page.route('**/wrkmnt/rdslstasmnt', (route) => route.fulfill({ json: { status: 200, data: roads } }));
  await page.goto('/assesmentsmapping');
  const update = '**/update/rdslstasmnt';
  const sent = page.waitForRequest(update);
  await page
    .getByRole('button', { name: /Road Name:Ring Road/ })
    .first()
    .click();
  await choose(page, 'Ring Road');
  expect((await sent).postDataJSON().data.road).toBe('301');
  await expect(page.locator('app-choices')).toHaveCount(0);

  const refusal = { json: { status: 500, message: 'The roads are being renamed' } };
  await page.route(update, (route) => route.fulfill(refusal), { times: 1 });
  await page
    .getByRole('button', { name: /Assesment number/ })
    .first()
    .click();
  await choose(page);
  await expect(page.getByText('The roads are being renamed')).toBeVisible();
  await expect(page.locator('app-choices')).toHaveCount(0);
});

test('an assessment can be assigned to a road when the assignment of another one is unconfirmed', async ({
  page,
}) => {
  await page.goto('/assesmentsmapping');
  const rows = page.locator('app-assesments-mapping button.app-row');
  const loseReplyAndCheck = async (route: Route) => {
    await route.fetch();
    await page.route('**/assesmentsdta', (route) => route.abort(), { times: 1 });
    await route.abort();
  };
  await page.route('**/update/rdslstasmnt', loseReplyAndCheck, { times: 1 });
  await rows.first().click();
  await choose(page, 'Weavers Street');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await press(page, 'Close');
  await rows.nth(1).click();
  await choose(page, 'Ring Road');
  await expect(rows.nth(1)).toContainText('Ring Road');
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});
