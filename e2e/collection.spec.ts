import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, loseReply, readPhoneStorage } from './work.ts';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();
const fill = (page: Page, name: string, text: string) => page.getByRole('textbox', { name }).fill(text);

test('household counts are saved after a lost reply', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/d2dcollections/svmhsehldWstSgrtn');
  await press(page, 'Add');
  await press(page, 'Submit');
  await expect(page.getByText('Enter the collected houses')).toBeVisible();
  await fill(page, 'Waste Colleted Houses', '125');
  await fill(page, 'Waste Segregated Houses', '126');
  await press(page, 'Submit');
  await expect(page.getByText(/^Segregated houses count should be less/)).toBeVisible();

  await fill(page, 'Waste Segregated Houses', '118');
  await loseReply(page, '**/svmaddHouseWstSeg');
  await press(page, 'Submit');
  await expect(page.getByText('Added Successfully.')).toBeVisible();
  const latest = page.locator('app-area-table [role=listitem]').first();
  await expect(latest).toContainText(/125\D+118/);

  await press(page, 'Add');
  await fill(page, 'Waste Colleted Houses', '130');
  await fill(page, 'Waste Segregated Houses', '118');
  const theirs = { clctd_hshlds_ct: 140, sgrtd_hshlds_ct: 118 };
  await changeNextReply(page, '**/svmwasteSegregation', theirs);
  await press(page, 'Submit');
  await expect(page.getByText('Waste Colleted Houses: 140')).toBeVisible();
  await press(page, 'Save mine');
  await expect(latest).toContainText(/130\D+118/);

  await press(page, 'Add');
  await fill(page, 'Waste Colleted Houses', '135');
  await fill(page, 'Waste Segregated Houses', '118');
  await changeNextReply(page, '**/svmwasteSegregation', theirs);
  await press(page, 'Submit');
  await press(page, 'Keep theirs');
  await expect(page.locator('app-add-segregation')).toHaveCount(0);
  await expect(latest).toContainText(/130\D+118/);
});

test('"Back" leads from the household waste of a town to the list of towns', async ({ page }) => {
  await signIn(page, 'state');
  await page.goto('/app/tabs/d2dcollections/hsehldWstSgrtn');
  await press(page, /Devanagar/);
  await expect(page.getByRole('heading', { name: 'Devanagar' })).toBeVisible();
  await press(page, 'Back');
  await expect(page.getByRole('heading', { name: 'Household Waste Segration' })).toBeVisible();
  await press(page, 'Back');
  await expect(page).toHaveURL('/app/tabs/tickets');
});

test('gate counts reload when the user comes back to the screen', async ({ page }) => {
  await signIn(page, 'commissioner');
  let asked = 0;
  page.on('request', (request) => void (asked += Number(request.url().includes('/fechdata/'))));
  await page.goto('/app/tabs/d2dcollections/ward-sachivalyam');
  const cards = page.locator('app-ward-sachivalayam-details app-coverage-card');
  await expect(cards.locator('dl').last()).toBeVisible();
  await expect(cards.locator('[aria-busy]')).toHaveCount(0);
  expect(asked).toBe(await cards.count());
  await press(page, 'Lake View-3');
  await expect(page.getByRole('heading', { name: 'Garbage Collection' })).toBeVisible();
  await changeNextReply(page, '**/fechdata/**', { res_cvrd: 7, res_gts: 10 });
  await page.goBack();
  await expect(cards.getByText('(70%)')).toBeVisible();
});

test("a new apartment gets the user's location", async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/apartments/list');
  await press(page, 'Add');
  await press(page, /^Select Cluster/);
  await press(page, 'Canal Side');
  for (const [name, text] of Object.entries({
    'Apartment Name': 'Banyan House',
    'No.of Floors': '3',
    'No.of Flats': '12',
    'ZELT tag ID': '480001',
  }))
    await fill(page, name, text);
  const sent = page.waitForRequest('**/addAprtmnt');
  await press(page, 'Submit');
  expect((await sent).postDataJSON().data).toEqual({
    aprtmnt_nm: 'Banyan House',
    flrs_ct: 3,
    flts_ct: 12,
    zelt_tag_nu: '480001',
    lat: 16.506,
    lng: 80.628,
    clstrid: 5011,
    svm_id: 501,
  });

  await press(page, /Banyan House/);
  await press(page, 'Select Doors');
  const doors = page.getByRole('checkbox');
  await doors.nth(1).click();
  await expect.poll(() => readPhoneStorage(page)).toContain('[501005]');
  await page.route('**/zelt/gates/*/1', (route) => route.abort(), { times: 1 });
  await page.reload();
  await press(page, 'Select Doors');
  await expect(page.getByRole('button', { name: 'Add to Apartment' })).toBeDisabled();
  await press(page, 'Try Again');
  await expect(doors.nth(1)).toBeChecked();
  await page.getByRole('searchbox').fill('HH5010002');
  await expect(doors).toHaveCount(1);
  await doors.click();
  await press(page, 'Add to Apartment');
  await expect(page.getByText('Doors Mapped Successfully')).toBeVisible();
  await expect(page.locator('app-apartmentdtls app-door')).toHaveText([/HH5010002/, /HH5010006/]);
});

test('mapping a door tag succeeds when the reply contains no door', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/zelt');
  await press(page, /^Select Cluster/);
  await press(page, 'Temple Side');
  await press(page, /HH5010013/);
  await page.getByRole('textbox', { name: 'ZELT Tag Number' }).fill('480013');
  const stored = { status: 200, data: { affectedRows: 1 } };
  await page.route('**/zeltDoorMapping', (route) => route.fulfill({ json: stored }));
  await press(page, 'Submit');
  await expect(page.getByText('Door Mapped Successfully')).toBeVisible();
});

test('a door shows its new tag after "Submit"', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/zelt');
  await press(page, /^Select Cluster/);
  await press(page, 'Temple Side');
  const door = page.getByRole('button', { name: /HH5010013/ });
  await expect(door).toContainText('RFID: Not Mapped');
  await door.click();
  const tag = page.getByRole('textbox', { name: 'ZELT Tag Number' });
  await tag.fill('12');
  await press(page, 'Submit');
  await expect(page.getByText('Tag Not Found')).toBeVisible();
  await tag.fill('480013');
  await loseReply(page, '**/zeltDoorMapping');
  await press(page, 'Submit');
  await expect(page.getByText('Door Mapped Successfully')).toBeVisible();
  await expect(door).toContainText('RFID: 480013');

  await door.click();
  await tag.fill('480014');
  await changeNextReply(page, '**/zelt/gates/5010/1', { zelt_tge_nu: '480015' });
  await press(page, 'Submit');
  await expect(page.getByText('ZELT Tag Number: 480015')).toBeVisible();
  await press(page, 'Save mine');
  await expect(door).toContainText('RFID: 480014');

  await press(page, /HH5010017/);
  await expect(tag).toHaveValue('');
  await press(page, 'Close');

  await page.locator('ion-menu-button').click();
  const menu = page.locator('ion-menu');
  if (!(await menu.getByText('Apartments').isVisible())) await menu.getByText('Collection').click();
  await menu.getByText('Apartments').click();
  await expect(page.getByText('Lotus Residency')).toBeVisible();
  const doorsAgain = page.waitForRequest('**/zelt/gates/5010/1');
  await page.goBack();
  await doorsAgain;

  await page.route('**/zelt/gates/**', (route) => route.abort());
  await press(page, /^Select Cluster/);
  await press(page, 'School Side');
  await expect(page.getByRole('button', { name: 'Try Again' })).toBeVisible();
  await expect(door).toHaveCount(0);
});
