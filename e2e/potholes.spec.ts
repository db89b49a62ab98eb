import type { Page, Route } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, loseReply } from './work.ts';

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click();

const figure = (within: ReturnType<Page['locator']>, label: string) =>
  within.locator('.figure').filter({ hasText: label }).locator('strong');

async function takePhoto(page: Page, button: string) {
  const camera = page.waitForEvent('filechooser');
  await press(page, button);
  const photo = { name: 'road.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await (await camera).setFiles(photo);
}

async function measure(page: Page, length: string) {
  await page.getByLabel('Length').fill(length);
  await page.getByLabel('Width').fill('0.5');
  await page.getByLabel('Depth').fill('0.2');
  for (const view of ['Long View', 'Short View']) {
    await takePhoto(page, view);
    await expect(page.locator('app-photo-preview').filter({ hasText: view })).toBeVisible();
  }
}

test('potholes can be declared, repaired and certified', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto('/kostelvimrodi');
  await page.locator('app-count-card', { hasText: 'Potholes/RRWs' }).click();
  await press(page, 'Select Road');
  await page.getByText('Canal Bund Road').click();
  await expect(page.getByText('No Road Repair Works reported')).toBeVisible();

  await test.step('a pothole is added once after a lost reply', async () => {
    await press(page, 'Add Road Repair Work');
    await measure(page, '1.2');
    await loseReply(page, '**/addpothole');
    await expect(page.getByText('latitude : 16.506 and longitude : 80.628')).toBeVisible();
    await press(page, 'Add Road Repair Work');
    await expect(page.getByText('Pothole Created')).toBeVisible();
    await expect(page.getByLabel('Length')).toHaveValue('');
    await measure(page, '0.9');
    await press(page, 'Add Road Repair Work');
    await expect(page.getByLabel('Length')).toHaveValue('');
    await expect(page.locator('app-photo-preview')).toHaveCount(0);
    await press(page, 'Close');
    await expect(page.getByText(/^Length : /)).toHaveCount(2);
  });

  await test.step('a road can be approved when its potholes are repaired', async () => {
    await page.getByText('Length : 1.2m').click();
    await expect(page.getByText('latitude : 16.506 and longitude : 80.628')).toBeVisible();
    await press(page, 'Edit');
    const form = page.locator('app-record-form');
    await form.getByLabel('Width').fill('0.8');
    await press(page, 'Save');
    await expect(page.getByText('Pothole Updated successfully')).toBeVisible();
    await expect(form).toHaveCount(0);
    for (const view of ['Long View', 'Short View']) {
      await takePhoto(page, view);
      await expect(page.getByRole('button', { name: view, exact: true })).toHaveCount(0);
    }
    await press(page, 'Close');
    await expect(page.locator('app-add-potholes app-status-badge', { hasText: 'Completed' })).toBeVisible();

    await press(page, 'Approve road for work creation');
    await page.getByText('I agree to the above statements').click();
    await loseReply(page, '**/approve/road');
    await press(page, 'Approve');
    await expect(page.getByText('Approved [2]')).toBeVisible();
    await page.reload();
    await expect(page.getByText('Approved [2]')).toBeVisible();
    await press(page, 'Back');
  });

  await test.step('the question before certifying shows how many potholes are sent', async () => {
    await page.locator('ion-segment-button', { hasText: 'WBM [1]' }).click();
    const road = page.locator('app-potholes-details button.app-row', { hasText: 'Canal Bund Road' });
    await expect(figure(road, 'Identified')).toHaveText('2');
    await expect(figure(road, 'Completed')).toHaveText('1');

    await press(page, 'Click here to certify the below potholes');
    const alert = page.getByText(/number of potholes are identified/);
    await expect(alert).toBeVisible();
    await page.goBack();
    await expect(alert).toHaveCount(0);

    const certifying = '**/crtfypthle';
    const sent = page.waitForRequest(certifying);
    const loseReplyAndCheck = async (route: Route) => {
      await route.fetch();
      await page.route('**/pthlslist', (route) => route.abort(), { times: 1 });
      await route.abort();
    };
    await page.route(certifying, loseReplyAndCheck, { times: 1 });
    await press(page, 'Click here to certify the below potholes');
    const question = await alert.innerText();
    await press(page, 'Yes');
    const certified = (await sent).postDataJSON().data.pthle_id;
    expect(certified.length).toBeGreaterThan(2);
    expect(question).toContain(` ${certified.length} number of potholes`);
    await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
    // The app finds out that the potholes are certified already.
    await press(page, 'Click here to certify the below potholes');
    await expect(page.getByText('Potholes Successfully Certified')).toBeVisible();

    await press(page, 'Click here to certify the below potholes');
    await expect(page.getByText(/ 0 number of potholes are identified/)).toBeVisible();
  });
});

test('editing a pothole sends nothing when a colleague has approved it', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto('/potholes/PotholesDetails');
  const potholes = '**/roads/potholes/list';
  const first = page.getByText(/^Length : /).first();
  await changeNextReply(page, potholes, { d_in: 1 });
  await page.getByRole('button', { name: /Market Street/ }).click();
  await first.click();
  await expect(page.getByRole('button', { name: 'Edit' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Delete' })).toHaveCount(0);
  await page.reload();
  await first.click();
  await loseReply(page, '**/wrkMnt/Updatepothole');
  await takePhoto(page, 'Long View');
  await expect(page.getByText('Pothole Image Updated successfully')).toBeVisible();

  const sent: string[] = [];
  page.on('request', (request) => sent.push(new URL(request.url()).pathname));
  const camera = page.waitForEvent('filechooser');
  await press(page, 'Short View');
  await changeNextReply(page, potholes, { fnl_shrt_img_url_tx: '/uploads/road.svg' });
  const photo = { name: 'road.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await (await camera).setFiles(photo);
  await expect(page.getByRole('alertdialog')).toContainText('Final image(Short view)');
  await press(page, 'Keep theirs');

  await page.route(potholes, (route) => route.abort(), { times: 1 });
  await press(page, 'Delete');
  await expect(page.getByText('Not sent: the server did not answer')).toBeVisible();

  await press(page, 'Edit');
  const form = page.locator('app-record-form');
  await form.getByLabel('Width').fill('0.7');
  await changeNextReply(page, potholes, { aprve_in: 1 });
  await press(page, 'Save');
  await expect(page.getByText('This has changed. Check it')).toBeVisible();
  await form.getByRole('button', { name: 'Close' }).click();
  await press(page, 'Discard');
  await expect(form).toHaveCount(0);
  expect(sent.filter((path) => /Updatepothole|delete/.test(path))).toEqual([]);

  await changeNextReply(page, '**/Allroads/list', { wrk_aprvd_in: 1 });
  await press(page, 'Close');
  await expect(page.getByText(/^Approved \[/)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Add Road Repair Work' })).toHaveCount(0);
});

test('a rejected pothole can be submitted again', async ({ page }) => {
  await signIn(page, 'engineer');
  await page.goto('/potholes/PotholesDetails');
  await page.getByRole('button', { name: /^Temple Street/ }).click();
  await page.getByText(/^Rejected \[/).click();
  await page.getByText('Length : 1.65m').click();
  await press(page, 'Re-submit');
  await expect(page.getByText('Pothole re-submitted')).toBeVisible();
});

test('nine long road types fit into the tabs', async ({ page }) => {
  const types = Array.from({ length: 9 }, (_, i) => ({ rd_typ_id: i, rd_typ_nm: 'Water Bound Macadam' }));
  await page.route('**/roads/type/list', (route) => route.fulfill({ json: { status: 200, data: types } }));
  await signIn(page, 'engineer');
  await page.goto('/potholes/PotholesDetails');
  const last = page.locator('ion-segment-button', { hasText: 'Macadam' }).last();
  await expect(last).toBeVisible();
  expect((await last.boundingBox())!.height).toBeLessThan(60);
});

/** Returns three sums over all rows: the lengths of all drains, of municipal ones and of others. */
async function drainLengths(page: Page) {
  const rows = await page.locator('app-drill-down button.row').allInnerTexts();
  const lengths = rows.map((row) => (row.match(/\d+\.\d\d(?=\s|$)/g) ?? []).map(Number));
  return [0, 1, 2].map((i) => lengths.reduce((sum, of) => sum + of[i], 0).toFixed(1));
}

for (const [account, places] of [
  ['commissioner', 4],
  ['state', 4],
] as const) {
  test(`drain lengths of all areas add up to the total for the account ${account}`, async ({ page }) => {
    await signIn(page, account);
    await page.goto('/kostelvimrodi');
    const cards = page.locator('app-kostel-vimrodi app-count-card');
    await expect(cards).toHaveCount(12);
    const card = cards.filter({ has: page.getByRole('heading', { name: 'Drains', exact: true }) });
    const sumOfDrains = card.locator('strong').first();
    await expect(sumOfDrains).toHaveText(/\d/);
    const all = await sumOfDrains.innerText();

    await card.click();
    const rows = page.locator('app-drill-down button.row');
    await expect(rows).toHaveCount(places);
    const [total, municipal, others] = await drainLengths(page);
    expect(Number(total)).toBeCloseTo(parseFloat(all), 0);
    expect(Number(municipal) + Number(others)).toBeCloseTo(Number(total), 0);

    if (account === 'state') {
      await rows.filter({ hasText: 'Nandipura' }).click();
      await expect(rows.first()).toContainText('Nandipura -> ');
      await press(page, 'Back');
      await expect(rows).toHaveCount(places);
    }
    await press(page, 'Back');

    await cards.filter({ hasText: 'Potholes/RRWs' }).click();
    const sum = page.locator('app-potholes-data app-count-card strong').first();
    await expect(sum).toHaveText(/\d/);
    const counts = await rows.locator('.figure:nth-of-type(2) > :last-child').allInnerTexts();
    expect(counts.reduce((all, count) => all + Number(count), 0)).toBe(Number(await sum.innerText()));

    if (account === 'state') await rows.filter({ hasText: 'Nandipura' }).click();
    await rows.filter({ hasText: 'Lake View-3' }).click();
    await expect(page.getByText('Ward Secretariat -Lake View-3')).toBeVisible();
    await expect(page.getByText('Click here to certify the below potholes')).toHaveCount(0);
  });
}

test('a road is shown as approved when a colleague has approved it', async ({ page }) => {
  const record = { rd_id: '303', rd_nm: 'Canal Road', svm_id: 501 };
  await page.addInitScript((state) => history.replaceState(state, ''), { record, login: 0 });
  await signIn(page, 'engineer');
  await changeNextReply(page, '**/Allroads/list', { wrk_aprvd_in: 1 });
  await page.goto('/potholes/addpotholes');
  await expect(page.getByText(/^Approved \[/)).toBeVisible();
});
