import type { Locator, Page } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, loseReply, readPhoneStorage, takePhoto } from './work.ts';

const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click();

async function close(page: Page) {
  const modals = page.locator('ion-modal:not(.overlay-hidden)');
  const open = await modals.count();
  await modals.last().getByRole('button', { name: 'Close', exact: true }).click();
  await expect(modals).toHaveCount(open - 1);
}

async function save(page: Page, outcome: string) {
  await press(page, 'Save');
  await expect(page.getByText(outcome)).toBeVisible();
  await expect(page.locator('app-record-form')).toHaveCount(0);
}

/** Returns the payload of the next request to a route. */
const posted = async (page: Page, route: string) =>
  (await page.waitForRequest(`**/apiv1/${route}`)).postDataJSON().data;

async function drag(page: Page, pin: Locator, by: number) {
  await pin.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await pin.boundingBox())!;
  await page.mouse.move(x + width / 2, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2 + by, y + height / 2, { steps: 5 });
  await page.mouse.up();
  // The pin jumps back for a moment, until the form has its new location. No user enters anything that quickly.
  await expect.poll(async () => (await pin.boundingBox())!.x).toBeCloseTo(x + by, -1);
}

test('a new footpath can be sent for repair', async ({ page, context }) => {
  await signIn(page, 'secretary');
  await page.goto('/kostelvimrodi/footpath');
  await page.getByRole('button', { name: 'Lake Road' }).click();
  // The list first appears with only one row.
  await expect(page.getByText('Created By').nth(1)).toBeVisible();
  const footpaths = page.locator('app-road app-assets .row button');
  const size = await page.locator('app-road app-assets .row').first().getAttribute('aria-setsize');
  const before = Number(size);
  await press(page, 'Add footpath');

  await page.getByLabel('Dr.no / Start landmark').fill('చెరువు గట్టు');
  await page.getByLabel('Length').fill('42');
  const refusal = { json: { status: 500, message: 'No room for photos' } };
  await page.route('**/support/upload/image', (route) => route.fulfill(refusal), { times: 1 });
  await takePhoto(page, 'Upload Start Image');
  await expect(page.getByText('No room for photos')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await context.setGeolocation({ latitude: 16.508, longitude: 80.63 });
  await takePhoto(page, 'Upload End Image');

  await loseReply(page, '**/wrkMnt/add/footpaths');
  const added = posted(page, 'wrkMnt/add/footpaths');
  await press(page, 'Add footpath');
  expect(await added).toMatchObject({
    ...{ strtlnd_mrk_txt: 'చెరువు గట్టు', lngth: '42', infra_ctgry_id: 4 },
    ...{ strtlat: 16.506, strtlng: 80.628, endlat: 16.508, endlng: 80.63 },
  });
  await expect(page.getByText('Footpath added successful')).toBeVisible();
  await expect(footpaths).toHaveCount(before + 1);

  await footpaths.first().click();
  await expect(page.getByText('చెరువు గట్టు')).toBeVisible();
  await press(page, 'Edit');
  const form = page.locator('app-record-form');
  await drag(page, form.locator('app-pin', { hasText: 'End' }).locator('img'), 60);
  await page.getByLabel('Footpath Width').fill('1.5');
  const changed = posted(page, 'wrkMnt/update/footpaths');
  await save(page, 'Footpath Updated successfully');
  const { estrtlat, estrtlng, eendlng, e_lngth_ct, e_wdth_ct } = await changed;
  expect([estrtlat, estrtlng, e_lngth_ct, e_wdth_ct]).toEqual([16.506, 80.628, '42', '1.5']);
  expect(eendlng).toBeGreaterThan(80.63);
  await press(page, 'Edit');
  await expect(page.getByLabel('Footpath Width')).toBeVisible();
  await expect(page.getByLabel('Footpath Width')).toHaveValue('1.5');
  await close(page);

  await press(page, 'Raise work request');
  await page.getByLabel('Description').fill('Two slabs are loose');
  await takePhoto(page, 'Long View');
  await takePhoto(page, 'Short View');
  await press(page, 'Remove Short View');
  const asked = posted(page, 'wrkMnt/work/footpaths');
  await save(page, 'foothpath sent for work');
  expect(await asked).toMatchObject({ intl_shrt_img_url_tx: '' });
  await press(page, 'Raise work request');
  await expect(page.getByLabel('Description')).toBeVisible();
  await expect(page.getByLabel('Description')).toHaveValue('');
  for (let i = 0; i < 3; i++) await close(page);

  await page.getByRole('button', { name: 'Lake Road' }).getByText('Repair inprogress').waitFor();
  await page.getByText('Works', { exact: true }).click();
  await page.getByRole('button', { name: 'Repair, Lake Road' }).first().click();
  await page.getByText('Timeline', { exact: true }).click();
  await expect(page.getByText('Two slabs are loose')).toBeVisible();
  await page.getByLabel('Comment').fill('Stones have come');
  await expect.poll(() => readPhoneStorage(page)).toContain('Stones have come');
  await page.reload();
  await page.getByText('Works', { exact: true }).click();
  await page.getByRole('button', { name: 'Repair, Lake Road' }).first().click();
  await expect(page.getByLabel('Comment')).toHaveValue('Stones have come');
  await press(page, 'Send');
  await expect(page.locator('app-timeline').getByText('Stones have come')).toBeVisible();
  await expect(page.getByLabel('Comment')).toHaveValue('');
});

test('a street light is shown as repaired after its final photos are saved', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/kostelvimrodi/streetlights');
  await page.getByRole('button', { name: 'Lake Road' }).click();
  await press(page, 'Add street light');
  const number = page.getByLabel('Street light number');
  await expect(number).toBeVisible();
  await press(page, 'Add street light');
  await expect(page.getByText('Select Working')).toBeVisible();
  await page.getByRole('button', { name: /^Position/ }).click();
  await page.getByRole('button', { name: 'Right side' }).click();
  await page.getByRole('radio', { name: 'Led' }).click();
  const existing = page.getByRole('radio', { name: 'Existing' });
  await existing.click();
  for (const group of ['Working', 'CCMS', 'Junction'])
    await page.getByRole('group', { name: group }).getByRole('radio', { name: 'No' }).click();
  await press(page, 'Add street light');
  await expect(page.locator('ion-toast').getByText('Upload Image')).toBeVisible();
  await expect(page.locator('.app-error', { hasText: 'Upload Image' })).toBeVisible();
  await takePhoto(page, 'Upload Image');
  await number.fill('SL-900');
  await page.getByLabel('Dr.No/Landmark').fill('Bus stop');
  const added = posted(page, 'wrkMnt/add/streetlight');
  await press(page, 'Add street light');
  expect(await added).toMatchObject({ lat: 16.506, lng: 80.628, pstntype_id: 2, wrkng_typ: 2, ccms_id: 2 });
  await expect(page.getByText('Street light added successful')).toBeVisible();
  await expect(number).toHaveValue('');
  await expect(existing).toBeChecked();
  await close(page);

  await page.getByRole('button', { name: 'SL-900' }).first().click();
  await press(page, 'Edit');
  await drag(page, page.locator('app-record-form app-pin img'), -50);
  const changed = posted(page, 'wrkMnt/update/streetlight');
  await save(page, 'streetlight Updated successfully');
  expect((await changed).lng).toBeLessThan(80.628);
  await press(page, 'Raise work request');
  // The app ignores taps that follow too quickly.
  await page.waitForTimeout(1500);
  await press(page, 'Save');
  await expect(page.getByText('Nothing is entered yet')).toBeVisible();
  await page.getByLabel('Description').fill('It flickers');
  await save(page, 'streetlight sent for work');
  await close(page);
  await close(page);

  await page.getByText('Works', { exact: true }).click();
  await page.getByRole('button', { name: 'Repair, Lake Road' }).first().click();
  await press(page, 'Upload final images');
  await takePhoto(page, 'Upload Long Image');
  await press(page, 'Save');
  await expect(page.getByRole('alert')).toHaveText('Add short image');
  await takePhoto(page, 'Upload short Image');
  await loseReply(page, '**/wrkMnt/strtlght/updtimg');
  await save(page, 'Image added');
  await expect(page.locator('app-work app-assets')).toContainText('Repaired');

  await press(page, 'Update Image');
  await takePhoto(page, 'Final Long View', page.locator('app-record-form'));
  await loseReply(page, '**/wrkMnt/strtlght/updtimg');
  const told = posted(page, 'wrkMnt/tckt');
  await save(page, 'Image updated');
  expect(await told).toMatchObject({ fnllngimg: expect.stringContaining('/'), kyfnllng: 29 });
  await page.getByText('Timeline', { exact: true }).click();
  await expect(page.getByText('Photos updated')).toBeVisible();
  await close(page);
  await page.getByText(/^Repaired \[[1-9]/).click();
  await page.getByRole('button', { name: 'Repair, Lake Road' }).first().click();
  await expect(page.getByText('Photos updated')).toBeVisible();
});

test("a road's median shows its new length when the save got no reply", async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/kostelvimrodi/medians');
  await page.getByRole('button', { name: 'Temple Street' }).click();
  await page.getByRole('button', { name: 'Created By' }).first().click();
  await expect(page.locator('app-asset')).toContainText('Median Width');
  const details = '**/wrkMnt/roads/streetlight/details';
  // Without a reply, the form opens with the values on the screen.
  await page.route(details, (route) => route.abort());
  await press(page, 'Edit');
  const length = page.getByLabel('Median Length');
  await expect(length).not.toHaveValue('');
  await page.unroute(details);
  await length.fill('777');
  await expect.poll(() => readPhoneStorage(page)).toContain('777');
  await page.route(details, (route) => route.abort(), { times: 1 });
  await press(page, 'Save');
  await expect(page.getByText('Not sent: the server did not answer')).toBeVisible();
  await changeNextReply(page, details, { lngth_ct: 70, wdth_ct: 9 });
  await loseReply(page, '**/wrkMnt/update/medians');
  const changed = posted(page, 'wrkMnt/update/medians');
  await press(page, 'Save');
  await expect(page.getByRole('alertdialog')).toContainText('Median Length: 70');
  await press(page, 'Save mine');
  expect(await changed).toMatchObject({ e_lngth_ct: '777', e_wdth_ct: 9 });
  await expect(page.getByText('Median Updated successfully')).toBeVisible();
  await expect(page.locator('app-asset')).toContainText('777');

  const rows = page.locator('app-road app-assets .app-row');
  const before = await rows.count();
  await loseReply(page, '**/wrkMnt/delete/medians');
  await press(page, 'Delete');
  await page.locator('ion-alert').getByRole('button', { name: 'Delete' }).click();
  await expect(page.locator('app-asset')).toHaveCount(0);
  await expect(rows).toHaveCount(before - 1);
});

test('editing a plantation ignores the capital work with the same id', async ({ page }) => {
  await signIn(page, 'secretary');
  const known = { plnt_id: 9, rd_nm: 'Lake Road' };
  const data = [
    { ...known, cptl_wrk_in: 1, plnt_ct: 40, lnd_mrk_txt: 'Post office' },
    { ...known, plnt_nu: 'PL-105', lnd_mrk_txt: 'School gate' },
  ];
  await page.route('**/wrkMnt/roads/streetlight/details', (route) =>
    route.fulfill({ json: { status: 200, data } }),
  );
  await page.goto('/kostelvimrodi/plantation');
  await page.getByRole('button', { name: 'Lake Road' }).click();
  await page.getByRole('button', { name: 'PL-105' }).click();
  await press(page, 'Edit');
  await page.getByLabel('Plantation number').fill('PL-106');
  const changed = posted(page, 'wrkMnt/update/plantation');
  await press(page, 'Save');
  expect(await changed).toMatchObject({ plnt_nu: 'PL-106', lnd_mrk_txt: 'School gate' });
});

test('an underground drain shows its new values after a lost reply', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/kostelvimrodi/ugd');
  await page.getByRole('button', { name: 'Lake Road' }).click();
  await page.getByRole('button', { name: 'Created By' }).first().click();
  await press(page, 'Edit');
  await page.getByLabel('Man holes count').fill('25');
  await loseReply(page, '**/wrkMnt/update/ugd');
  const changed = posted(page, 'wrkMnt/update/ugd');
  await save(page, 'Underground drain Updated successfully');
  expect(await changed).toMatchObject({ e_mn_hls_ct: '25', e_perUGinin: 1 });

  await press(page, 'Edit');
  await page.getByLabel('Man holes count').fill('77');
  const details = '**/wrkMnt/roads/streetlight/details';
  await page.route(details, (route) => route.abort());
  await page.route(details, (route) => route.fulfill({ json: { status: 500 } }), { times: 1 });
  await loseReply(page, '**/wrkMnt/update/ugd');
  await press(page, 'Save');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await page.unroute(details);
  await press(page, 'Close');
  await press(page, 'Discard');
  await expect(page.locator('app-asset')).toContainText('77');
});

test("a capital work's draft is restored only in the secretariat where it was begun", async ({ page }) => {
  const plan = async (secretariat: string) => {
    await page.goto('/kostelvimrodi');
    await page.getByText('Footpath').first().click();
    await page.getByText(secretariat).click();
    await press(page, 'Add capital work');
    await expect(page.getByLabel('Start land mark')).toBeVisible();
  };
  await signIn(page, 'commissioner');
  await plan('Gandhi Nagar-1');
  await page.getByLabel('Start land mark').fill('Old gate');
  await press(page, 'Save');
  await expect(page.locator('.app-error', { hasText: 'Select road' })).toBeVisible();
  await expect.poll(() => readPhoneStorage(page)).toContain('Old gate');

  await plan('Lake View-3');
  await page.getByRole('button', { name: /^Road/ }).click();
  await page.getByRole('button', { name: 'Market Street' }).click();
  await page.getByLabel('End land mark').fill('School');
  const planned = posted(page, 'wrkMnt/streetlight/addCapitalwork');
  await loseReply(page, '**/addCapitalwork');
  await press(page, 'Save');
  expect((await planned).details).toMatchObject([{ strt_lnd: '', end_lnd: 'School' }]);
  await expect(page.getByRole('alertdialog')).toContainText('Capital work, Market Street');
  await press(page, 'Yes');
  await page.getByText('Works', { exact: true }).click();
  await expect(page.getByText('Capital work, Market Street')).toBeVisible();

  // The draft is back when the user returns to the secretariat where it was begun.
  await page.goto('/app/tabs/tickets');
  await page.getByRole('button', { name: 'SVM:' }).click();
  await page.locator('app-choices').getByRole('button', { name: 'Gandhi Nagar' }).click();
  await expect(page.getByRole('button', { name: 'SVM: Gandhi Nagar-1' })).toBeVisible();
  await page.goto('/footpath/addfootpath');
  await expect(page.getByLabel('Start land mark')).toHaveValue('Old gate');
});

test('repair photos are added to the timeline when the app was closed during the save', async ({ page }) => {
  await signIn(page, 'secretary');
  const open = async () => {
    await page.goto('/kostelvimrodi/medians');
    await page.getByText('Works', { exact: true }).click();
    await page.getByRole('button', { name: 'In Progress' }).filter({ visible: true }).first().click();
    await press(page, 'Update Image');
  };
  await open();
  await takePhoto(page, 'Long View', page.locator('app-record-form'));
  const stored = page.waitForEvent('console', (message) => message.text() === 'stored');
  await page.route(
    '**/strtlght/updtimg',
    async (route) => {
      await route.fetch();
      await page.evaluate(() => console.log('stored'));
    },
    { times: 1 },
  );
  await press(page, 'Save');
  await stored;

  await open();
  await expect(page.getByText('It may have been saved already')).toBeVisible();
  const sent: string[] = [];
  page.on('request', (request) => sent.push(new URL(request.url()).pathname));
  const told = posted(page, 'wrkMnt/tckt');
  await save(page, 'Image Updated');
  expect(await told).toMatchObject({ intllngimg: expect.stringContaining('/'), kyintllng: 27 });
  expect(sent.filter((path) => path.endsWith('updtimg'))).toEqual([]);
});

test('adding a drain asks first when a photo has no location', async ({ browser }) => {
  const page = await browser.newPage({ hasTouch: true, viewport: { width: 360, height: 740 } });
  await signIn(page, 'secretary');
  await page.goto('/kostelvimrodi/drains');
  await page.getByRole('button', { name: 'Market Street' }).click();
  await press(page, 'Add drain');
  await page.context().setGeolocation(null);
  await takePhoto(page, 'Upload Start Image');
  await expect(page.getByText('Its location was not found')).toBeVisible();
  await page.context().setGeolocation({ latitude: 16.508, longitude: 80.63 });
  await takePhoto(page, 'Upload End Image');
  await press(page, 'Add drain');
  await expect(page.getByRole('alertdialog')).toContainText('found for: Upload Start Image');
  await press(page, 'Cancel');
  await press(page, 'Remove Upload Start Image');
  await expect(page.getByRole('button', { name: 'Upload Start Image', exact: true })).toBeFocused();
  await takePhoto(page, 'Upload Start Image');
  const added = posted(page, 'wrkMnt/add/drains');
  await press(page, 'Add drain');
  expect(await added).toMatchObject({ strtlat: 16.508, endlat: 16.508 });

  await page.getByRole('button', { name: 'Created By' }).first().click();
  await press(page, 'Edit');
  const pin = page.locator('app-record-form app-pin img').first();
  await pin.scrollIntoViewIfNeeded();
  const touch = await page.context().newCDPSession(page);
  const drag = async (held: number) => {
    const { x, y, width, height } = (await pin.boundingBox())!;
    const at = (down: number) => [{ x: x + width / 2, y: y + height / 2 + down }];
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
    await page.waitForTimeout(held);
    for (const down of [-12, -24, -40])
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(down) });
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };
  const map = page.locator('app-record-form app-area-map');
  const height = async () => (await pin.boundingBox())!.y - (await map.boundingBox())!.y;
  const before = await height();
  await drag(0);
  expect(await height()).toBeCloseTo(before, 0);
  // The pin can't be moved while the page is still scrolling, so try again.
  await expect(async () => {
    await drag(500);
    await expect.poll(height, { timeout: 1000 }).toBeLessThan(before - 20);
  }).toPass();
  await page.close();
});

test('an unsent draft of a state officer is listed under its secretariat', async ({ page }) => {
  const record = { ulb: { ulb_id: 51, ulb_nm: 'Nandipura' }, svm: { svm_id: 503, svm_nm: 'Lake View-3' } };
  await page.addInitScript((state) => history.replaceState(state, ''), { record, login: 0 });
  await signIn(page, 'state');
  await page.goto('/kostelvimrodi/medians');
  await page.getByRole('button', { name: /Market Street/ }).click();
  await press(page, 'Add Median');
  await page.locator('app-record-form').getByRole('textbox').first().fill('Below the water tower');
  await expect.poll(() => readPhoneStorage(page)).toContain('water tower');
  await page.goto('/not-sent/userlogin');
  await expect(page.locator('app-not-sent section')).toContainText('Lake View-3');
});
