import type { Page } from '@playwright/test';
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { openTaskFromDashboard, openTask, press, readPhoneStorage, takePhoto, tapDay } from './work.ts';

const EVENING = new Date(new Date().setHours(18, 30));
const day = (ahead: number, form = 'yyyy-MM-dd') => format(addDays(EVENING, ahead), form);

const skipNight = (page: Page) => page.clock.fastForward('13:00:00');

/** Returns an array that collects the payloads sent to a route. */
function sentTo(page: Page, rte: string) {
  const bodies: object[] = [];
  page.on('request', (it) => {
    if (it.url().endsWith(rte) && it.method() === 'POST') bodies.push(it.postDataJSON().data);
  });
  return bodies;
}

test.beforeEach(({ page }) => page.clock.install({ time: EVENING }));

test('attendance shows the new day after midnight', async ({ page }) => {
  const granted = sentTo(page, '/granrweekoff');
  const shown = (text: string) => page.locator('app-attendance').getByRole('button', { name: text });
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/tickets');
  await page.getByRole('button', { name: /^Attendance/ }).click();
  await page.getByRole('button', { name: /Station Road-4/ }).click();
  await expect(shown(day(0, 'd/M/yyyy'))).toBeVisible();

  await skipNight(page);
  await expect(shown(day(1, 'd/M/yyyy'))).toBeVisible();
  await page.reload();
  await expect(shown(day(1, 'd/M/yyyy'))).toBeVisible();
  await page.locator('ion-segment-button', { hasText: 'Not Attended' }).click();
  await page.getByRole('button', { name: 'week off', exact: true }).first().click();
  await press(page, 'ok');
  await expect(page.getByText('Week off approved')).toBeVisible();
  expect(granted).toMatchObject([{ date: day(1) }]);

  const chosen = addDays(EVENING, 1).getDate() === 3 ? 4 : 3;
  await shown(day(1, 'd/M/yyyy')).click();
  await tapDay(page, chosen, addDays(EVENING, 1).getMonth() + 1);
  await press(page, 'OK');
  await page.clock.fastForward('24:00:00');
  await expect(shown(format(addDays(EVENING, 1).setDate(chosen), 'd/M/yyyy'))).toBeVisible();
});

test('attendance opened from a dashboard card reloads after midnight', async ({ page }) => {
  const asked = sentTo(page, '/svmattendance/counts');
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/tickets');
  await page.getByRole('button', { name: /^Secretariat Attendance/ }).click();
  await expect(page.getByText('SECRETARIAT wise Attendance')).toBeVisible();
  expect(asked).toEqual([]);
  await skipNight(page);
  await expect.poll(() => asked).toEqual([{ date: day(1) }]);
});

for (const [card, shows, rte] of [
  ['Secretariat Attendance', 'SECRETARIAT wise Attendance', /svmattendance\/counts$/],
  ['Garbage Collection', 'Covered/', /workMontoring\/fechdata\//],
] as const)
  test(`the screen behind the dashboard card "${card}" requests its figures after a reload`, async ({
    page,
  }) => {
    await signIn(page, 'commissioner');
    await page.goto('/app/tabs/tickets');
    await page.getByRole('button', { name: new RegExp(`^${card}`) }).click();
    await expect(page.getByText(shows).first()).toBeVisible();
    const asked = page.waitForRequest(rte);
    await page.reload();
    await asked;
  });

test("the empty form for a waste plant's weights shows the new day after midnight", async ({ page }) => {
  const sent = sentTo(page, '/wasteprocessing');
  const form = page.locator('app-weighing');
  await signIn(page, 'plant');
  await page.goto('/wastemanagment/selectplant');
  await page.getByRole('button', { name: /Nandipura Compost/ }).click();
  await press(page, "Click here to update today's data");
  await expect(form).toContainText(day(0, 'd/M/yyyy'));
  await form.getByText('Devanagar').click();
  const left = { ulb_id: 54, ulb_nm: 'Devanagar', unprcsd_wt: 77 };
  await page.route(/plant-details/, (route) =>
    route.fulfill({ json: { status: 200, data: [{ ulb_ftls: [left] }] } }),
  );
  await skipNight(page);
  await expect(form).toContainText(day(1, 'd/M/yyyy'));
  await expect(form).toContainText('Previous Waste77');

  await form.getByLabel('Collected Today').fill('1');
  await page.clock.fastForward('24:00:00');
  await form.getByLabel('Processed').fill('1');
  await expect(form).toContainText(day(1, 'd/M/yyyy'));
  await press(page, 'SUBMIT');
  await press(page, 'Today');
  await expect(form).toHaveCount(0);
  expect(sent).toMatchObject([{ date: day(2) }]);
});

test("the form for a waste plant's weights keeps the selected day after midnight", async ({ page }) => {
  const sent = sentTo(page, '/wasteprocessing');
  const form = page.locator('app-weighing');
  await signIn(page, 'plant');
  await page.goto('/app/tabs/wasteprocessing/selectplant');
  await page.getByRole('button', { name: /Nandipura Compost/ }).click();
  await page.getByRole('button', { name: /^Select ULB/ }).click();
  await press(page, 'Nandipura');
  await page.getByRole('button', { name: day(0, 'dd-MM-yyyy') }).click();
  await form.getByText('Wet Waste').click();
  await skipNight(page);
  await form.getByLabel('Recieved Waste').fill('2');
  await form.getByLabel('Processed waste').fill('1');
  await press(form, 'Submit');
  await expect.poll(() => sent).toMatchObject([{ date: day(0) }]);
});

test("the draft of a waste plant's weights keeps its date after midnight", async ({ page }) => {
  const form = page.locator('app-weighing');
  const open = async () => {
    await page.goto('/wastemanagment/ulb-home');
    await page.getByRole('button', { name: /^Select ULB/ }).click();
    await press(page, 'Nandipura');
    await press(page, 'Enter the weights');
  };
  await signIn(page, 'plant');
  await open();
  await form.getByLabel('Collected Today').fill('4.5');
  await expect.poll(() => readPhoneStorage(page)).toContain('4.5');
  await skipNight(page);
  await open();
  await expect(form.getByLabel('Collected')).toHaveValue('4.5');
  await expect(form).toContainText(day(0, 'd/M/yyyy'));
});

for (const [account, address, name, rte] of [
  ['secretary', '/monuments', 'River Museum', '/monuments/details'],
  ['plant', '/app/tabs/wasteprocessing/selectplant', /Nandipura Compost/, '/wasteprocessing/details'],
] as const)
  test(`${address} loads the new day after midnight`, async ({ page }) => {
    await signIn(page, account);
    await page.goto(address);
    await page.getByRole('button', { name }).click();
    await expect(page.getByText('(NOT UPDATED)').first()).toBeVisible();
    await page.waitForLoadState('networkidle');
    const asked = sentTo(page, rte);
    await page.clock.fastForward('02:00');
    await page.waitForLoadState('networkidle');
    expect(asked).toEqual([]);
    await skipNight(page);
    await expect.poll(() => asked.length).toBe(1);
  });

test('garbage collection figures reload after midnight', async ({ page }) => {
  const asked: string[] = [];
  page.on('request', (it) => void (it.url().includes('/fechdata/') && asked.push(it.url())));
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/d2dcollections');
  await expect(page.locator('app-coverage-card')).toContainText('Covered');
  await skipNight(page);
  await expect.poll(() => asked).toHaveLength(2);
  expect(asked[1]).toBe(asked[0]);
});

test('a task started after midnight is recorded for the new day', async ({ page }) => {
  const begun = sentTo(page, '/wf/user/workflow-run');
  const list = page.locator('app-category-run');
  const task = page.locator('app-workflow-run');
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets');
  await page.locator('app-category-card', { hasText: 'Your assigned tasks' }).getByText('Open').click();
  await page.locator('app-workflow-list ion-card button').first().click();
  await expect(list).toContainText(day(0, 'dd-MM-yyyy'));
  await skipNight(page);
  await expect(list).toContainText(day(1, 'dd-MM-yyyy'));
  // The phone closes the app overnight, and the user opens it again.
  await page.reload();
  await expect(list).toContainText(day(1, 'dd-MM-yyyy'));

  await list.locator('.app-row').first().click();
  await expect(task).toContainText(day(1, 'dd-MM-yyyy'));
  await expect.poll(() => begun).toMatchObject([{ date: day(1) }]);
  await page.clock.fastForward('24:00:00');
  await page.reload();
  await expect(task).toContainText(day(1, 'dd-MM-yyyy'));
  expect(begun).toHaveLength(1);
});

test("the draft of a task's stage is restored after three weeks", async ({ page }) => {
  await openTask(page, 'Public Toilets', 'Fort Gate Toilets');
  await page.getByLabel('Comments').fill('Swept');
  await expect.poll(() => readPhoneStorage(page)).toContain('Swept');
  await page.clock.fastForward(20 * 86_400_000);
  await page.goto('/app/tabs/tickets');
  await openTaskFromDashboard(page, 'Public Toilets', 'Fort Gate Toilets');
  await page.goto('/not-sent/userlogin');
  await expect(page.getByText('Swept')).toBeVisible();
  await press(page, 'Open');
  await expect(page.getByLabel('Comments')).toHaveValue('Swept');
  await expect(page.locator('app-workflow-run')).toContainText(day(0, 'dd-MM-yyyy'));
});

test('the draft of a new dog keeps the catching date after midnight', async ({ page }) => {
  const sent = sentTo(page, '/anmlbrth/add-anml');
  const form = page.locator('app-record-form');
  await signIn(page, 'secretary');
  await page.goto('/dog-birth-control/add-dogs');
  await expect(form).toContainText(day(0, 'd/M/yyyy'));
  await skipNight(page);
  await expect(form).toContainText(day(1, 'd/M/yyyy'));
  await form.getByLabel('Enter Tag Number').fill('TG-77');
  await expect.poll(() => readPhoneStorage(page)).toContain('TG-77');
  await page.clock.fastForward('24:00:00');
  await page.reload();
  await expect(form.getByLabel('Enter Tag Number')).toHaveValue('TG-77');
  await expect(form).toContainText(day(1, 'd/M/yyyy'));
  await form.getByRole('radio').first().click();
  await takePhoto(page);
  await press(page, 'Submit');
  await press(page, day(1, 'd/M/yyyy'));
  await expect.poll(() => sent).toMatchObject([{ ctched_dt: day(1) }]);
});

test("a canteen's default completion date is the day when the form is sent", async ({ page }) => {
  const sent = sentTo(page, '/location/submit');
  const form = page.locator('app-record-form');
  const open = async () => {
    await page.goto('/app/tabs/kavelo-canteen');
    await press(page, 'Submit photos');
  };
  await signIn(page, 'engineer');
  await open();
  await takePhoto(page, 'Exterior Image');
  await skipNight(page);
  await expect(form).toContainText(day(1, 'dd-MM-yyyy'));
  await takePhoto(page, 'Interior Image');
  await page.waitForLoadState('networkidle');
  await page.clock.fastForward('24:00:00');
  await open();
  await expect(form.locator('app-photo-preview')).toHaveCount(2);
  await press(page, 'Submit');
  await expect.poll(() => sent).toMatchObject([{ NWest_end_dt: day(2) }]);
});

test('closing a half-filled inspection after midnight asks whether to discard the input', async ({
  page,
}) => {
  const form = page.locator('app-inspection');
  await signIn(page, 'secretary');
  await page.goto('/BlackSpotMonitoring');
  await page.getByRole('button', { name: /Pending$/ }).click();
  await press(page.locator('app-spot-card').filter({ hasText: 'Inspect' }).first(), 'Inspect');
  await form.getByText('Not Cleaned', { exact: true }).click();
  await form.getByLabel('Remarks').fill('Bags again');
  await skipNight(page);
  await press(form, 'Close');
  await expect(page.getByText('Discard what you entered?')).toBeVisible();
});

test('the draft of household counts keeps its date after midnight', async ({ page }) => {
  const sent = sentTo(page, '/svmaddHouseWstSeg');
  const form = page.locator('app-add-segregation');
  const [collected, segregated] = ['Waste Colleted Houses', 'Waste Segregated Houses'].map((name) =>
    form.getByRole('textbox', { name }),
  );
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/d2dcollections/svmhsehldWstSgrtn');
  await press(page, 'Add');
  await collected.fill('125');
  await segregated.fill('118');
  await expect.poll(() => readPhoneStorage(page)).toContain('118');
  await skipNight(page);
  await page.reload();
  await press(page, 'Add');
  await expect(collected).toHaveValue('125');
  await expect(form).toContainText(day(0));
  await press(page, 'Submit');
  await expect(form).toHaveCount(0);
  expect(sent).toMatchObject([{ dt: day(0), cvrd_hse: 125, seg_hse: 118 }]);

  await press(page, 'Add');
  await expect(form).toContainText(day(1));
  await expect(collected).toHaveValue('');
});

test('days of absence that got no reply keep their date after midnight', async ({ page }) => {
  const form = page.locator('app-absence');
  const open = async () => {
    await page.goto('/app/tabs/commisioners/field/visit');
    await press(page, 'Mark as Unavailable');
  };
  await signIn(page, 'commissioner');
  await page.route(/unavblesbmt|get-unavble-vst/, (route) => route.abort());
  await open();
  await press(form, 'Submit');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await skipNight(page);
  await expect(form).toContainText(day(0, 'dd/MM/yyyy'));
  await open();
  await expect(form).toContainText(day(0, 'dd/MM/yyyy'));
});

test('a date filter that ends today ends on the new day after midnight', async ({ page }) => {
  const asked: { dtFrom: string; dtTo: string }[] = [];
  page.on('request', (it) => {
    const body = it.postDataJSON()?.data;
    if (body?.dtTo) asked.push(body);
  });
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/grievances');
  await page.getByRole('button', { name: 'Filter' }).click();
  await page.getByRole('checkbox').first().click();
  await press(page, 'Apply');
  await expect.poll(() => asked.at(-1)).toMatchObject({ dtFrom: day(-30), dtTo: day(0) });
  await skipNight(page);
  await expect.poll(() => asked.at(-1)).toMatchObject({ dtFrom: day(-29), dtTo: day(1) });
});
