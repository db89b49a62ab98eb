import { TOWN_CENTRE } from '../mock-server/work.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { sendAsColleague, openTask, press, takePhoto } from './work.ts';

test("a water plant's readings are sent once after a lost reply", async ({ page, context }) => {
  let sheet = '';
  page.on('request', (request) => {
    if (request.url().includes('/wf/tasks/wtp/')) [, sheet] = request.url().split('/apiv1/');
  });
  await openTask(page, 'Water Plants', 'Nandipura Water Works');
  await expect(page.getByLabel('Operator on duty')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Submit' })).toHaveCount(0);

  await press(page, '06:00 - 10:00');
  await page.getByLabel('pH').fill('7.1');
  await page.getByText('Cloudy').click();
  await context.setGeolocation({ latitude: TOWN_CENTRE.lat + 0.01, longitude: TOWN_CENTRE.lng });
  await press(page, 'Open Camera');
  await expect(page.getByText('you are out of the range')).toBeVisible();
  await context.setGeolocation({ latitude: TOWN_CENTRE.lat, longitude: TOWN_CENTRE.lng });
  await takePhoto(page, 'Open Camera');
  await press(page, 'save');

  await press(page, '10:00 - 14:00');
  await takePhoto(page, 'Open Camera');
  await press(page, 'save');
  await press(page, '14:00 - 18:00');
  await press(page, 'Open Camera');
  await expect(page.getByText('Max 2 can be uploaded')).toBeVisible();

  await page.goBack();
  await page.getByText('Location - Nandipura Water Works').click();
  await expect(page.getByText('What you entered is back.')).toBeVisible();
  const submit = async () => {
    await press(page, 'Submit');
    await expect(page.getByText('Nothing is entered for 14:00 - 18:00.')).toBeVisible();
    await press(page, 'Close the day');
  };
  await page.route('**/wf/wtp/submit', (route) => route.abort(), { times: 1 });
  await submit();
  await expect(page.getByText('The readings could not be sent.')).toBeVisible();
  let sheets = 0;
  await page.route('**/wf/wtp/submit', async (route) => {
    sheets++;
    await route.fetch();
    await route.abort();
  });
  // The phone closes the app before the task is marked as complete.
  const completes = page.waitForRequest(/wf.\d+.complete$/);
  await page.route(/wf.\d+.complete$/, () => undefined, { times: 1 });
  await submit();
  await completes;
  await page.reload();
  await press(page, 'Submit');
  await expect(page.getByText('Task completed successfully')).toBeVisible();
  expect(sheets).toBe(1);
  await expect(page.locator('app-workflow-list ion-card').first()).toContainText(
    /Water Plants\s*Total points\s*1\s*Task completed\s*1/,
  );

  const [morning, noon, evening] = await sendAsColleague(page, sheet);
  const photos = [morning, noon, evening].map(({ parameters }) => parameters[4].attachments?.length ?? 0);
  expect(photos).toEqual([1, 1, 0]);
  expect(morning.parameters).toMatchObject([{ valve: '7.1' }, { valve: '0.2' }, {}, { optn_id: '2' }, {}]);
});

test('a new place of work gets the location where the user opened the form', async ({ page, context }) => {
  const openKind = async () => {
    await page.goto('/app/tabs/tickets/Location-Monitoring');
    await page.getByRole('button', { name: 'PUBLIC TOILETS' }).click();
  };
  await signIn(page, 'secretary');
  await openKind();
  await press(page, 'Add location');
  await expect(page.getByText('Ward 12')).toBeVisible();
  await page.getByLabel('Location Name').fill('Ferry Ghat Toilets');

  await context.setGeolocation({ latitude: 16.52, longitude: 80.633 });
  for (let i = 0; i < 2; i++) {
    await press(page, 'Add photo');
    await takePhoto(page, 'Camera');
    await expect(page.locator('ion-action-sheet')).toHaveCount(0);
  }
  const sent = page.waitForRequest('**/wf/add/blckSpts');
  await press(page, 'Submit');
  const place = (await sent).postDataJSON().data;
  expect(place).toMatchObject({ lat: 16.506, lng: 80.628, wrd_nm: 'Ward 12' });
  expect(place.images).toHaveLength(2);
  await expect(page.getByText('Location Added successfully')).toBeVisible();
  await press(page, 'OK');

  await openKind();
  await expect(page.getByText('Ferry Ghat Toilets')).toBeVisible();
});

test('a new place of work gets a location that is found only after the form was opened', async ({
  page,
  context,
}) => {
  await context.setGeolocation(null);
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets/Location-Monitoring');
  await page.getByRole('button', { name: 'COMMUNITY TOILETS' }).click();
  await press(page, 'Add location');
  await expect(page.getByText('Your location was not found.')).toBeVisible();
  await page.getByLabel('Location Name').fill('Lock Gate Toilets');
  await press(page, 'Add photo');
  await takePhoto(page, 'Camera');

  await context.setGeolocation({ latitude: 16.52, longitude: 80.633 });
  const sent = page.waitForRequest('**/wf/add/blckSpts');
  await press(page, 'Submit');
  expect((await sent).postDataJSON().data).toMatchObject({ lat: 16.52, lng: 80.633, wrd_nm: 'Ward 13' });
});

test('adding a place of work requires a secretariat when the user has none', async ({ page, context }) => {
  await context.setGeolocation({ latitude: 17.9, longitude: 82.1 });
  await signIn(page, 'state');
  await page.goto('/app/tabs/tickets/Location-Monitoring');
  await page.getByRole('button', { name: 'DRAIN REPAIRS' }).click();
  await press(page, 'Add location');
  await page.getByLabel('Location Name').fill('Hill drain');
  await press(page, 'Add photo');
  await takePhoto(page, 'Camera');
  await press(page, 'Submit');
  await expect(page.getByText('Please select the Sachivalayam')).toBeVisible();
  await page.getByRole('button', { name: /^Select Ward/ }).click();
  await page.getByRole('button', { name: 'Ward 3, Lake View' }).click();
  const sent = page.waitForRequest('**/wf/add/blckSpts');
  await press(page, 'Submit');
  expect((await sent).postDataJSON().data).toMatchObject({ wrd_id: 13, svm_id: 503, svm_nm: 'Lake View-3' });
  await expect(page.getByText('Location Added successfully')).toBeVisible();
});
