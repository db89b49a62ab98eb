import type { Locator } from '@playwright/test';
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { sendAsColleague, changeNextReply, loseReply, press, takePhoto } from './work.ts';

test.describe.configure({ mode: 'default' });

test('unprocessed waste is carried over to the next day', async ({ page }) => {
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  await page.getByRole('button', { name: /Nandipura Compost/ }).click();
  const form = page.locator('app-weighing');
  const home = page.locator('app-wp-plant-home');
  const thisMonth = async () => {
    await press(page, 'Click here to check history');
    const chart = await page.getByRole('img', { name: 'Waste Processed' }).getAttribute('aria-label');
    await press(page, 'Close');
    return chart!.match(/[\d.]+/g)!.map(Number)[new Date().getMonth()];
  };
  const before = await thisMonth();
  for (const town of ['Nandipura', 'Devanagar']) {
    await press(page, "Click here to update today's data");
    await form.getByText(town, { exact: true }).click();
    await form.getByLabel('Collected Today').fill('10,5');
    await form.getByLabel('Processed').fill('12');
    await expect(form.getByText('1.50')).toBeVisible();
    await press(page, 'SUBMIT');
    await expect(form).toHaveCount(0);
  }
  await expect(home.locator('app-figure-cards')).toContainText(/21 MT's[^]*24 MT's[^]*3 MT's/);
  await expect(home).toContainText(`Last Updated${format(new Date(), 'dd-MM-yyyy')}`);
  expect(await thisMonth()).toBe(before + 24);

  await press(page, "Click here to update today's data");
  await expect(form).toContainText('This replaces10.5 collected, 12 processed');
  await form.getByLabel('Collected Today').fill('10');
  await form.getByLabel('Processed').fill('10');
  await expect(form).toContainText(/Previous Waste3[^]*Balance3\.00/);
  // A colleague changes the weights meanwhile.
  await page.route(
    /wasteprocessing\/details$/,
    async (route) => {
      const reply = await route.fetch();
      const body = await reply.json();
      body.data[0].gnrtd_wt = 11;
      await route.fulfill({ response: reply, json: body });
    },
    { times: 1 },
  );
  await press(page, 'SUBMIT');
  await expect(page.getByText('Theirs: 11 collected, 12 processed')).toBeVisible();
  await press(page, 'Keep theirs');
  await expect(form).toHaveCount(0);

  // The reply is lost, but the app sees that the weights are saved.
  let posts = 0;
  page.on('request', (request) => void (posts += Number(request.url().endsWith('/wasteprocessing'))));
  const enter = async (collected: string) => {
    await press(page, "Click here to update today's data");
    await form.getByLabel('Collected Today').fill(collected);
    await form.getByLabel('Processed').fill('10');
    await press(page, 'SUBMIT');
  };
  await loseReply(page, '**/wasteprocessing');
  await enter('10');
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  await expect(form).toHaveCount(0);
  expect(posts).toBe(1);

  // After a lost reply, the app mustn't take the user's own weights for a colleague's.
  await page.route(
    '**/wasteprocessing',
    async (route) => {
      await route.fetch();
      await page.route('**/wasteprocessing/details', (route) => route.abort(), { times: 1 });
      await route.abort();
    },
    { times: 1 },
  );
  await enter('12');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await form.getByLabel('Collected Today').fill('11');
  await press(page, 'SUBMIT');
  await expect(form).toHaveCount(0);
  expect(posts).toBe(3);

  // Each day begins with the waste left from the day before.
  for (const [daysOn, left] of [
    [0, '3'],
    [1, '4'],
  ] as const) {
    await page.clock.setFixedTime(addDays(new Date(), daysOn));
    await page.goto('/wastemanagment/ulb-home');
    await page.getByRole('button', { name: /^Select ULB/ }).click();
    await press(page, 'Nandipura');
    await press(page, 'Enter the weights');
    await expect(form).toContainText(`Previous Waste${left}`);
  }

  await form.getByLabel('Collected Today').fill('1');
  await form.getByLabel('Processed').fill('9');
  const sent = page.waitForRequest('**/wasteprocessing');
  await press(page, 'SUBMIT');
  await expect(form).toHaveCount(0);
  expect((await sent).postDataJSON().data).toMatchObject({ prcsd_wt: 9, unprcsd_wt: '-4.00' });
});

test('new weights replace only earlier weights of the same type of waste', async ({ page }) => {
  await signIn(page, 'plant');
  await page.goto('/app/tabs/wasteprocessing/selectplant');
  await page.getByRole('button', { name: /Devanagar Sorting/ }).click();
  await page.getByRole('button', { name: /^Select ULB/ }).click();
  await press(page, 'Nandipura');
  const form = page.locator('app-weighing');
  const today = page.locator('app-day-cards button').first();
  await page.getByRole('radio', { name: 'Liquid Waste' }).click();
  await expect(today).toContainText('(NOT UPDATED)');
  for (const [kind, collected, processed, replaced, left] of [
    ['Wet Waste', '10', '8', '', '3'],
    ['Mixed Waste', '4', '1', '', '3'],
    ['Wet Waste', '9', '8', 'This replaces10 collected, 8 processed', '3'],
    ['Mixed Waste', '0', '3', 'This replaces4 collected, 1 processed', '3'],
    ['Liquid Waste', '0', '1', '', '3'],
    ['Mixed Waste', '0', '1', 'This replaces0 collected, 3 processed', '3'],
  ]) {
    await today.click();
    await expect(form.locator('.radio-checked')).toHaveText(['Nandipura']);
    await form.getByText(kind).click();
    await expect(form).toContainText(`Previous Unprocessed waste (in MTs )${left}`);
    await expect(form).toContainText(new RegExp(`\\)\\d+${replaced}Submit$`));
    await form.getByLabel('Recieved Waste').fill(collected);
    await form.getByLabel('Processed waste').fill(processed);
    await press(page, 'Submit');
    await expect(form).toHaveCount(0);
    await expect(today).not.toContainText('(NOT UPDATED)');
  }
  await page.locator('app-waste-processing').getByText('Wet Waste', { exact: true }).click();
  await expect(today).toContainText(/9\s*Recieved Waste[^]*8\s*Processed waste/);
});

test('state totals are the sums of all waste plants', async ({ browser, page }) => {
  await signIn(page, 'state');
  await page.goto('/wastemanagment/addnewplant');
  const choose = async (field: string, option: string) => {
    await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
    await press(page, option);
  };
  await page.getByLabel('Plant Name').fill('Canal Side Compost');
  await choose('Select ULB', 'Sagaram');
  await choose('Select Sachivalayam', 'Main Bazaar-1');
  await choose('Select ULB', 'Nandipura');
  await choose('Select Plant Type', 'Compost Plant');
  for (const [field, text] of Object.entries({
    Capacity: '40',
    Address: 'Canal Road',
    'Distance From ULB': '4.5',
    'Technician Name': 'Meena K.',
    'Technician Mobile': '90000',
    'Incharge Name': 'David Raj',
    'Incharge Mobile': '9000000162',
  }))
    await page.getByLabel(field).fill(text);
  await takePhoto(page, 'Photo');
  await press(page, 'Submit');
  await expect(page.getByText('Please select sachivalayam')).toBeVisible();
  await expect(page.getByText('Enter a phone number of 10 digits.')).toBeVisible();
  await choose('Select Sachivalayam', 'Lake View-3');
  await page.getByLabel('Technician Mobile').fill('9000000161');
  await press(page, 'Submit');

  const solid = page.locator('app-wp-state-home ion-card', { hasText: 'Solid Waste' });
  const figures = async (of: Locator) =>
    (await of.locator('app-figure-cards strong').allTextContents()).map((it) => Number.parseFloat(it));
  await expect(solid).toBeVisible();
  const state = await figures(solid);
  const sums = [0, 0, 0];
  const list = page.locator('app-select-processing-plant');
  for (const type of ['Sorting Plant', 'Compost Plant']) {
    await press(page, type);
    await expect(list.getByRole('heading', { name: type })).toBeVisible();
    for (const [i, figure] of (await figures(list)).entries()) sums[i] += figure;
    if (type === 'Sorting Plant') await press(page, 'Back');
  }
  expect(state).toEqual(sums);
  await expect(list).toContainText('Canal Side Compost');

  const operator = await browser.newPage();
  await signIn(operator, 'plant');
  await operator.goto('/wastemanagment/selectplant');
  const opened = operator.waitForRequest(/plant-details/);
  await operator.getByRole('button', { name: /Canal Side Compost/ }).click();
  const [, rte] = (await opened).url().split('/apiv1/');
  const [{ lat, lng, attachments }] = await sendAsColleague(operator, rte);
  expect([lat, lng, attachments.length]).toEqual([16.506, 80.628, 1]);
  await operator.context().setGeolocation({ latitude: 16.6, longitude: 80.7 });
  await press(operator, 'Click here to update Plant Details.');
  await expect(operator.getByRole('img', { name: 'Photo 1' })).toBeVisible();
  await operator.getByLabel('Capacity').fill('55');
  await changeNextReply(operator, '**/plant-details/**', { adrs_tx: 'Canal Road 7' });
  const change = operator.waitForRequest(/update-plant/);
  await press(operator, 'Update');
  await expect(operator.getByText('Plant Details Updated successfully')).toBeVisible();
  const [after] = await sendAsColleague(operator, rte);
  expect(after).toMatchObject({ cpcty_ct: 55, lat, lng, attachments });
  expect((await change).postDataJSON().data).toMatchObject({ cpcty_ct: 55, adrs_tx: 'Canal Road 7' });

  await operator.goto('/wastemanagment/ulb-home');
  await operator.getByRole('button', { name: /^Processing Plant/ }).click();
  await expect(operator.locator('app-choices').getByText('Canal Side Compost')).toBeVisible();
  await expect(operator.locator('app-choices [aria-busy]')).toHaveCount(0);
});

test("a dumpsite's balance is its old waste minus the processed waste", async ({ page }) => {
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  const dumpsite = { plnt_nm: 'Hill Dumpsite', plnt_type_id: 11, ulb_id: 51, svm_id: 501 };
  await sendAsColleague(page, 'admin/app/wasteprocessing/add-plant', dumpsite);
  await page.reload();
  // The server may report the whole heap as collected today.
  const heap = (left: number) => [
    { ulb_id: 51, ulb_nm: 'Nandipura', tdy_gnrtd_wt_ct: 900, unprcsd_wt: left },
  ];
  let ulb_ftls: object[] = heap(900);
  await page.route('**/plant-details/*', async (route) => {
    const reply = await route.fetch();
    const { data, ...rest } = await reply.json();
    await route.fulfill({ json: { ...rest, data: [{ ...data[0], ulb_ftls }] } });
  });
  const days = '**/wasteprocessing/details';
  await page.route(days, (route) => route.fulfill({ json: { status: 200, data: [] } }));
  await page.getByRole('button', { name: /Hill Dumpsite/ }).click();
  const form = page.locator('app-weighing');
  const enter = async (processed: string) => {
    await press(page, "Click here to update today's data");
    await expect(form).toContainText('Previous Waste900');
    await form.getByLabel('Processed').fill(processed);
    const sent = page.waitForRequest('**/wasteprocessing');
    await press(page, 'SUBMIT');
    await expect(form).toHaveCount(0);
    return (await sent).postDataJSON().data;
  };
  expect(await enter('12')).toMatchObject({ gnrtd_wt: 0, prv_unprcsd_wt: 900, unprcsd_wt: '888.00' });
  ulb_ftls = heap(888);
  await page.unroute(days);
  expect(await enter('10')).toMatchObject({ gnrtd_wt: 0, prv_unprcsd_wt: 900, unprcsd_wt: '890.00' });
});

test("a monument's waste is saved separately for each day", async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/monuments');
  await press(page, 'Old Fort');
  const open = page.getByRole('button', { name: /Enter Weight/ });
  const weight = page.getByLabel('Recieved Waste (in MTs)');
  await open.nth(0).click();
  await weight.fill('1.7');
  await loseReply(page, '**/monuments/save/details');
  await press(page, 'save');
  await expect(open).toHaveCount(1);
  await open.click();
  await expect(weight).toHaveValue('');
  await weight.fill('2.9');
  await changeNextReply(page, '**/monuments/details', { rcvd_wt: '3.3' });
  await press(page, 'save');
  await expect(page.getByText('Recieved Waste (in MTs): 3.3')).toBeVisible();
  await press(page, 'Save mine');
  await expect(open).toHaveCount(0);
  await expect(page.locator('app-monument-days')).toContainText(/1\.7[^]*2\.9/);
});

test('weights are not sent when the server returns no plant data', async ({ page }) => {
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  await page.getByRole('button', { name: /Nandipura Compost/ }).click();
  await press(page, "Click here to update today's data");
  const form = page.locator('app-weighing');
  await form.getByLabel('Collected Today').fill('1');
  await form.getByLabel('Processed').fill('1');
  await expect(form).toContainText(/Balance\s*\d/);
  const nothing = { status: 200, data: [] };
  await page.route(/wasteprocessing\/(details|plant)/, (route) => route.fulfill({ json: nothing }));
  let isSent = false;
  await page.route(/wasteprocessing$/, (route) => {
    isSent = true;
    return route.fulfill({ json: { status: 200, data: {} } });
  });
  await press(page, 'SUBMIT');
  await expect(page.getByText('This is already deleted.')).toBeVisible();
  expect(isSent).toBe(false);
});
