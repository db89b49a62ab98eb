import { expect } from '@playwright/test';
import type { FileChooser, Locator, Page } from '@playwright/test';
import { formatDate } from '../src/app/providers/days.ts';
import { signIn } from './session.ts';

export const press = (page: Page | Locator, name: string) =>
  page.getByRole('button', { name, exact: true }).click();

/** Returns all that the app has stored on the phone, as text. */
export const readPhoneStorage = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<string>((resolve, reject) => {
        const request = indexedDB.open('keyval-store');
        request.onerror = reject;
        request.onsuccess = () => {
          const all = request.result.transaction('keyval').objectStore('keyval').getAll();
          all.onsuccess = () =>
            resolve(JSON.stringify([all.result, { ...localStorage }, { ...sessionStorage }, history.state]));
        };
      }),
  );

/** The server stores the next request to this URL, but its reply is lost. */
export const loseReply = (page: Page, url: string) =>
  page.route(
    url,
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );

/** Resolves once the server has stored the next request to this URL. The app gets no reply. */
export const storeWithoutReply = (page: Page, url: string | RegExp) =>
  new Promise<void>((resolve) => {
    page.route(url, (route) => route.fetch().then(() => resolve()), { times: 1 });
  });

/** Changes the records in the next reply, as if by a colleague. */
export const changeNextReply = (page: Page, url: string | RegExp, values: object) =>
  page.route(
    url,
    async (route) => {
      const reply = await route.fetch();
      const { data, ...rest } = await reply.json();
      const json = { ...rest, data: data.map((record: object) => ({ ...record, ...values })) };
      await route.fulfill({ response: reply, json });
    },
    { times: 1 },
  );

/** Sends a request as a colleague with another phone. Without `data`, it only reads. */
export async function sendAsColleague(page: Page, rte: string, data?: object) {
  const token = await page.evaluate(() => localStorage.getItem('x-access-token'));
  const method = data ? 'POST' : 'GET';
  const options = { method, headers: { 'x-access-token': token! }, data: data && { data } };
  return (await (await page.request.fetch(`/apiv1/${rte}`, options)).json()).data;
}

/** Logs in as a secretary, and opens one of today's tasks. */
export async function openTask(page: Page, kind: string, place: string) {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets');
  await openTaskFromDashboard(page, kind, place);
}

/** Opens one of today's tasks. The dashboard must be on the screen. */
export async function openTaskFromDashboard(page: Page, kind: string, place: string) {
  await page.locator('app-category-card', { hasText: 'Your assigned tasks' }).getByText('Open').click();
  await page.locator('app-workflow-list ion-card button').first().click();
  const group = page.locator('app-category-run').getByRole('button', { name: kind });
  if ((await group.getAttribute('aria-expanded')) === 'false') await group.click();
  await page.getByText(`Location - ${place}`).click();
}

/** Chooses a day, such as `2026-12-24`, and waits for its data. */
export async function selectDay(page: Page, day: string) {
  const [, month, date] = day.split('-').map(Number);
  await page.getByRole('button', { name: /^Select Date/ }).click();
  const calendar = page.locator('ion-datetime');
  const shown = calendar.locator('.calendar-month-year');
  // The calendar opens at the day that was chosen before. It ignores taps until it has turned to another month.
  if ((await shown.innerText()).trim() !== formatDate(day, 'month'))
    await calendar.getByLabel('Previous month').click();
  await expect(shown).toHaveText(formatDate(day, 'month'));
  await tapDay(page, date, month);
  const asked = page.waitForResponse((reply) => !!reply.request().postData()?.includes(day));
  await press(page, 'OK');
  await asked;
}

export async function fillApartmentForm(page: Page) {
  await signIn(page, 'secretary');
  await page.goto('/apartments/list');
  await press(page, 'Add');
  await page.getByRole('button', { name: /^Select Cluster/ }).click();
  await press(page, 'Canal Side');
  for (const [name, text] of [
    ['Apartment Name', 'Neem House'],
    ['No.of Floors', '2'],
    ['No.of Flats', '8'],
    ['ZELT tag ID', '480002'],
  ])
    await page.getByRole('textbox', { name }).fill(text);
}

/** Takes a photo. Retries, because a form ignores taps while it opens. */
export async function takePhoto(page: Page, button = 'Add photo', within: Page | Locator = page) {
  const photos = page.locator('app-photo-preview');
  const before = await photos.count();
  let camera!: FileChooser;
  await expect(async () => {
    const opened = page.waitForEvent('filechooser', { timeout: 5000 });
    [camera] = await Promise.all([opened, press(within, button)]);
  }).toPass({ timeout: 30_000 });
  const photo = { name: 'street.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await camera.setFiles(photo);
  await expect(photos).toHaveCount(before + 1);
}

/** Taps a day in the calendar, which ignores taps while it opens. */
export async function tapDay(page: Page, day: number | string, month: number) {
  const cell = page.locator(`ion-datetime [data-day="${day}"][data-month="${month}"]`);
  await expect(async () => {
    await cell.click();
    await expect(cell).toHaveClass(/calendar-day-active/, { timeout: 1000 });
  }).toPass();
}
