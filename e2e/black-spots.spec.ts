import type { Page } from '@playwright/test';
import { localDay } from '../src/app/providers/days.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, loseReply, selectDay, press, takePhoto } from './work.ts';

const SIDES = ['Long-view Dir-1', 'Short-view Dir-1', 'Long-view Dir-2', 'Short-view Dir-2'];

test('a new black spot is stored once after a lost reply', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/BlackSpotMonitoring');
  const total = page.getByRole('button', { name: /Master Blackspots/ });
  await expect(total).toHaveText(/^\s*\d/);
  const before = Number.parseInt((await total.textContent()) ?? '');
  await press(page, 'Add Blackspot');
  await press(page, 'Submit');
  await expect(page.getByText('Please Select Road Details')).toBeVisible();
  await page.getByRole('button', { name: /^Select Road/ }).click();
  await page.getByText('Lake Road', { exact: true }).click();
  await page.getByRole('button', { name: /^Select Category/ }).click();
  await page.getByText('Market Waste', { exact: true }).click();
  await page.getByText('Priority', { exact: true }).click();
  await page.getByLabel('Landmark').fill('Below the banyan tree');
  for (const side of SIDES) await takePhoto(page, side);
  await loseReply(page, '**/add/blackspot');
  await press(page, 'Submit');
  await press(page, 'OK');
  await expect(page.getByText('Black Spot Added Successfully.')).toBeVisible();
  await expect(page.getByText('Below the banyan tree')).toBeVisible();
  await expect(total).toHaveText(new RegExp(`^\\s*${before + 1}`));

  await page.locator('app-spot-card', { hasText: 'Below the banyan tree' }).getByText('Delete').click();
  await loseReply(page, '**/Transction/inactive/*');
  await press(page, 'OK');
  await expect(page.getByText('Blackspot inactivated successfully')).toBeVisible();
  await expect(total).toHaveText(new RegExp(`^\\s*${before}`));
  await expect(page.locator('h1:focus')).toBeVisible();
});

test("editing a black spot keeps a colleague's other changes", async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/BlackSpotMonitoring');
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click();
  await page.getByLabel('Landmark').fill('Beside the new well');
  const theirs = { lndmrk_tx: 'Beside the school', lat: 16.5077, blck_spt_ctgry_id: 3 };
  await changeNextReply(page, '**/blackspot/details/*', theirs);
  const sent = page.waitForRequest('**/update/blackspot');
  await loseReply(page, '**/update/blackspot');
  await press(page, 'Update');
  await press(page, 'OK');
  await expect(page.getByText(/^Theirs: .*Landmark: Beside the school, Map View: 16.50770/)).toBeVisible();
  await press(page, 'Save mine');
  const { data } = (await sent).postDataJSON();
  expect(data).toMatchObject({
    lnd_mrk: 'Beside the new well',
    blck_spt_ctgry_id: 3,
    lctn_updt_in: 0,
    rmvdatchmnts: [],
  });
  expect(data.lat).not.toBe(theirs.lat);
  await expect(page.getByText('Black Spot Updated Successfully.')).toBeVisible();
  await expect(page.getByText('Beside the new well')).toBeVisible();
});

test('the draft of a black spot inspection is restored after a restart', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/BlackSpotMonitoring');
  await page.getByRole('button', { name: /Pending$/ }).click();
  const card = page.locator('app-spot-card').filter({ hasText: 'Inspect' }).first();
  const code = (await card.locator('strong').textContent())!.split(' ')[0];
  const inspect = () =>
    page.locator('app-spot-card', { hasText: code }).getByRole('button', { name: 'Inspect' }).click();
  await inspect();
  const form = page.locator('app-inspection');
  await form.getByText('Not Cleaned', { exact: true }).click();
  await form.getByLabel('Remarks').fill('Bags again');
  for (const side of SIDES.slice(0, 2)) await takePhoto(page, side);
  await expect(form.getByText(/^Distance to the black spot/)).toBeVisible();
  await form.getByText("Click to check if you're in a blackspot area.").click();
  await expect(page.getByText(/^Distance: /)).toBeVisible();
  await press(page, 'CLOSE');
  await expect(page.locator('app-bsms-map')).toHaveCount(0);

  await press(page, 'Close');
  await press(page, 'Keep');
  await expect(page.locator('app-spot-card', { hasText: code })).toContainText('Begun, not sent yet');
  await page.getByRole('button', { name: 'Inspect' }).last().click();
  await expect(form.getByText('Status')).toBeVisible();
  await expect(form.locator('app-photo-preview')).toHaveCount(0);

  await page.reload();
  await page.getByRole('button', { name: /Pending$/ }).click();
  await inspect();
  await expect(form.locator('app-photo-preview')).toHaveCount(2);
  await press(page, 'Submit');
  await expect(page.getByText(/^Four images from four directions/)).toBeVisible();
  for (const side of SIDES.slice(2)) await takePhoto(page, side);
  await loseReply(page, '**/run/submit');
  await press(page, 'Submit');
  await expect(form).toHaveCount(0);
  await page.getByRole('button', { name: /Attended$/ }).click();
  await expect(page.locator('app-spot-card', { hasText: code })).toContainText('Bags again');

  await page.getByRole('button', { name: new RegExp(`^${code}`) }).click();
  const today = page.locator('app-month-calendar li', {
    hasText: new RegExp(`^\\s*${new Date().getDate()}\\D`),
  });
  await expect(today).toContainText('Completed');
  await press(page, 'Show Blackspot Monitoring History');
  const earlier = page.getByRole('button', { name: /^edit the photos of/ }).nth(1);
  await earlier.click();
  const replacing = page.locator('app-record-form');
  await press(page, 'save');
  await expect(replacing.getByText('Take at least one photo.')).toBeVisible();
  for (let i = 0; i < 4; i++) await takePhoto(page);
  await page.getByRole('button', { name: 'Add photo' }).click({ force: true });
  await expect(page.getByText('You can upload maximum 4 images')).toBeVisible();
  await loseReply(page, '**/update/run/images');
  await press(page, 'save');
  await expect(replacing).toHaveCount(0);
  await expect(page.getByText('Images Updated Successfully')).toBeVisible();
});

/** Returns the numbers of all, active and green spots, by row and in total. */
async function countsOn(page: Page) {
  const rows = page.locator('app-bsms-dtls button.row');
  const cards = page.locator('app-bsms-dtls app-figure-cards strong');
  await expect(rows).toHaveCount(4);
  await expect(cards.first()).toHaveText(/\d/);
  const numbers = async (texts: Promise<string[]>) => (await texts).map(Number);
  const places = await Promise.all(
    (await rows.all()).map((row) => numbers(row.locator('.figure > :last-child').allInnerTexts())),
  );
  const all = (await numbers(cards.allInnerTexts())).slice(0, 3);
  expect(all).toEqual([0, 1, 2].map((i) => places.reduce((sum, place) => sum + place[i], 0)));
  return { all, places };
}

test('black spot counts of secretariats add up to those of the town and the state', async ({ browser }) => {
  const page = await browser.newPage();
  await signIn(page, 'state');
  await page.goto('/app/tabs/tickets');
  await page.getByRole('button', { name: 'menu' }).click();
  const menu = page.locator('ion-menu');
  if (!(await menu.getByText('Black Spot Counts').isVisible())) await menu.getByText('Monitoring').click();
  await menu.getByText('Black Spot Counts').click();
  // Yesterday, because today's numbers can still change.
  await selectDay(page, localDay(1));
  const state = await countsOn(page);
  expect(state.all[0]).toBeGreaterThan(0);

  const town = page.getByRole('button', { name: /Nandipura/ });
  await town.click();
  await expect(page.getByRole('button', { name: /Lake View-3/ })).toBeVisible();
  expect((await countsOn(page)).all).toEqual(state.places[0]);
  await page.goBack();
  await expect(town).toBeVisible();

  const commissioner = await browser.newPage();
  await signIn(commissioner, 'commissioner');
  await commissioner.goto('/BlackSpotMonitoring/bsms-dtls');
  await selectDay(commissioner, localDay(1));
  expect((await countsOn(commissioner)).all).toEqual(state.places[0]);

  await selectDay(page, localDay(20));
  await expect(page.locator('app-bsms-dtls app-figure-cards strong')).toHaveText(Array(8).fill('–'));
});

test('a tap on a black spot count lists that many spots', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 9000 });
  await signIn(page, 'secretary');
  await page.goto('/BlackSpotMonitoring');
  for (const card of ['Rejected', 'Active Blackspots', 'Greenspots', 'Attended', 'Pending']) {
    const figure = page.getByRole('button', { name: new RegExp(`${card}$`) });
    await figure.click();
    await expect(figure).toHaveText(/[1-9]/);
    await expect(page.locator('app-spot-card')).toHaveCount(Number.parseInt(await figure.innerText()));
  }
  await page.route('**/blackspot/list', (route) => route.abort());
  await page.getByRole('button', { name: /Attended$/ }).click();
  await expect(page.getByText('This could not be loaded.')).toBeVisible();
});

test('the black spot form shows the road when the list of roads lacks it', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.route('**/blackspot/roads/list/**', (route) =>
    route.fulfill({ json: { status: 200, data: [] } }),
  );
  await page.goto('/BlackSpotMonitoring');
  const edit = page.getByRole('button', { name: 'Edit', exact: true }).first();
  await edit.click();
  await expect(page.getByRole('button', { name: /^Select Road/ })).toHaveText(/(Street|Road)\s*$/);
});
