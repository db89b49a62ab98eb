import type { Page } from '@playwright/test';
import { formatDate, localDay } from '../src/app/providers/days.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, loseReply, press } from './work.ts';

const WATER = '/water-service';

async function choose(page: Page, field: string, name: string) {
  await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
  await page.locator('app-choices').getByRole('button', { name, exact: true }).click();
  // A closing list moves the focus, so wait until it has gone.
  await expect(page.locator('app-choices')).toHaveCount(0);
}

test('a fourth consumer terminal on a tank is refused', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto(`${WATER}/overhead-tanks/new`);
  await press(page, 'Create Overhead Tank');
  await expect(page.getByText('Name is required')).toBeVisible();
  await page.getByLabel('Name').fill('Fort Tank');
  await page.getByLabel('Capacity').fill('40');
  await choose(page, 'Filtration plant', 'Hill Plant');
  await press(page, 'Create Overhead Tank');
  await expect(page.getByText('Please select a location on the map')).toBeVisible();
  await page.context().setGeolocation({ latitude: 16.5100000004, longitude: 80.63 });
  await press(page, 'Where I am');
  const sent = page.waitForRequest(/addOverheadTank/);
  await loseReply(page, '**/addOverheadTank');
  await press(page, 'Create Overhead Tank');
  await expect(page.getByText('Found in the list: Fort Tank')).toBeVisible();
  await press(page, 'Yes');
  expect((await sent).postDataJSON().data).toMatchObject({ lat: 16.51, lng: 80.63 });
  await expect(page.getByText('No water quality tests recorded')).toBeVisible();
  await page.locator('app-asset-record').getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: /Fort Tank.*Hill Plant/ }).click();
  await expect(page.locator('.leaflet-marker-icon')).toBeVisible();

  await press(page, 'Add Consumer Terminal');
  await expect(page.getByRole('button', { name: /^Overhead tank/ })).toContainText('Fort Tank');
  await page.getByLabel('House number').fill('4-99');
  await choose(page, 'Overhead tank', 'Hill Tank (Hill Plant)');
  await expect(page.getByText('This overhead tank already has 3 terminals')).toBeVisible();
  await press(page, 'OK');
  await press(page, 'Where I am');
  await press(page, 'Create Consumer Terminal');
  await expect(page.getByText('Overhead tank is required')).toBeVisible();
  await choose(page, 'Overhead tank', 'Fort Tank (Hill Plant)');
  await press(page, 'Create Consumer Terminal');
  await expect(page.getByText('House #4-99')).toBeVisible();
  const tap = page.locator('app-consumer-terminal-form');
  await tap.locator('ion-segment-button', { hasText: 'Details' }).click();
  await expect(tap.locator('.leaflet-marker-icon')).toBeVisible();
});

test('adding a terminal to a full tank shows a message', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto(`${WATER}/overhead-tanks`);
  await page.getByRole('button', { name: /^Hill Tank/ }).click();
  await press(page, 'Add Consumer Terminal');
  await expect(page.getByText('This overhead tank already has 3 terminals')).toBeVisible();
  await press(page, 'OK');
  await expect(page.getByRole('button', { name: /^Overhead tank/ })).toContainText('Select a tank');
});

test("a terminal's form keeps the typed house number when the tank has too many terminals", async ({
  page,
}) => {
  await signIn(page, 'engineer');
  await page.route('**/getConsumerTerminals', async (route) => {
    const reply = await route.fetch();
    const { data, ...rest } = await reply.json();
    const another = { ...data[0], ws_ct_id: 1999 };
    await route.fulfill({ response: reply, json: { ...rest, data: [...data, another] } });
  });
  await page.goto(`${WATER}/consumer-terminals/edit/1001`);
  await press(page, 'Edit');
  await page.getByLabel('House number').fill('4-12A');
  await expect(page.getByRole('button', { name: /^Overhead tank/ })).toContainText('Hill Tank');
  await press(page, 'Update Consumer Terminal');
  await expect(page.getByText('This overhead tank already has 3 terminals')).toBeVisible();
  await press(page, 'OK');
  await expect(page.getByLabel('House number')).toHaveValue('4-12A');
});

test('a water quality test can be deleted from the list and from its form', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto(`${WATER}/water-quality-test/list/plant/1001`);
  const rows = page.getByRole('button', { name: /^\d\d\/.*pH/ });
  await expect(rows).toHaveCount(1);
  await page.getByRole('button', { name: /^Delete the test/ }).click();
  await loseReply(page, '**/delete/watertest');
  await press(page, 'Delete');
  await expect(rows).toHaveCount(0);

  await page.goto(`${WATER}/water-quality-test/list/tank/1001`);
  await page.getByRole('button', { name: /Smells of iron/ }).click();
  await page.getByLabel('pH Value').fill('8.1');
  await press(page, 'Delete');
  await page.locator('ion-alert').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('Water quality test deleted successfully')).toBeVisible();
  await expect(page).toHaveURL(`${WATER}/water-quality-test/list/tank/1001`);
  await expect(page.getByText('Smells of iron')).toHaveCount(0);
});

test('"Cancel Editing" restores the saved values of a filtration plant', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto(`${WATER}/filtration-plants/new`);
  await page.getByLabel('Name').fill('Canal Plant');
  await page.getByLabel('Capacity').fill('500');
  await press(page, 'Where I am');
  await press(page, 'Create Filtration Plant');
  await page.locator('ion-segment-button', { hasText: 'Details' }).click();

  await press(page, 'Edit');
  await page.getByLabel('Capacity').fill('550');
  const sent = page.waitForRequest(/addFiltrationPlant/);
  await press(page, 'Update Filtration Plant');
  expect((await sent).postDataJSON().data.plnt_id).toBeTruthy();
  await expect(page.getByText('550 KL')).toBeVisible();

  await press(page, 'Edit');
  await page.getByLabel('Capacity').fill('9');
  await press(page, 'Cancel Editing');
  await press(page, 'Discard');
  await expect(page.getByText('Changes canceled')).toBeVisible();
  await expect(page.getByText('550 KL')).toBeVisible();
  await press(page, 'Edit');
  await expect(page.getByLabel('Capacity')).toHaveValue('550');
});

test('a water quality test outside the limits is marked "Attention"', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto(`${WATER}/water-quality-test/list/terminal/1002`);
  for (const [ph, chlorine] of [
    ['7.2', '0.5'],
    ['6.9', '1'],
    ['9,4', '0.7'],
  ]) {
    await press(page, 'Add Test');
    await choose(page, 'Select Device', 'Pocket meter');
    await page.getByLabel('pH Value').fill(ph);
    await page.getByLabel('Chlorine Value').fill(chlorine);
    await press(page, 'Save Water Quality Test');
    await expect(page.getByText(`Chlorine: ${chlorine} ppm`)).toBeVisible();
  }
  await expect(page.getByText('Attention', { exact: true })).toHaveCount(1);

  await page.goto(`${WATER}/water-quality-test/list/tank/1001`);
  const day = formatDate(localDay(12), 'dayOfReport');
  await page.getByRole('button', { name: new RegExp(`^${day}`) }).click();
  await page.getByLabel('pH Value').fill('8.1');
  await page.getByLabel('Chlorine Value').fill('0.3');
  await press(page, 'Update Water Quality Test');
  const test = page.getByRole('button', { name: new RegExp(`^${day}\\s*Normal`) });
  await test.click();
  await page.getByLabel('Notes').fill('Measured twice');
  await changeNextReply(page, '**/getWaterQualityTestsByEntity', { ph_vl_ct: 7.7 });
  await loseReply(page, '**/update/watertest');
  await press(page, 'Update Water Quality Test');
  await expect(test).toHaveText(/pH: 7\.7[^]*Measured twice/);
});

test('"Back" leads from a tank to the list of tanks when there is no previous screen', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto(WATER);
  await page.locator('ion-segment-button', { hasText: 'OHTs' }).click();
  await page.getByRole('button', { name: /^Hill Tank/ }).click();
  const back = page.locator('app-asset-record').getByRole('button', { name: 'Back' });
  await back.click();
  await expect(page).toHaveURL(WATER);

  await page.goto(`${WATER}/overhead-tanks/edit/1001`);
  await back.click();
  await expect(page).toHaveURL(`${WATER}/overhead-tanks`);

  await page.goto(`${WATER}/water-quality-test/new/terminal/1003`);
  const device = page.getByRole('button', { name: /^Select Device/ });
  await device.click();
  // The app ignores taps on a list that has only just opened.
  await expect(async () => {
    await page.locator('app-choices').getByRole('button', { name: 'Pocket meter' }).click({ timeout: 1000 });
    await expect(device).toContainText('Pocket meter', { timeout: 500 });
  }).toPass();
  await page.getByLabel(/^pH Value/).fill('7.2');
  await page.getByLabel(/^Chlorine Value/).fill('0.5');
  await press(page, 'Save Water Quality Test');
  await expect(page).toHaveURL(`${WATER}/water-quality-test/list/terminal/1003`);
});
