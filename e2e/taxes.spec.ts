import type { Browser, Page } from '@playwright/test';
import { localDay } from '../src/app/providers/days.ts';
import type { AccountName } from './session.ts';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { selectDay, press } from './work.ts';

const sum = (amounts: number[]) => amounts.reduce((all, amount) => all + amount, 0);

/** Reads a text such as "1200 / 800": 1200 rupees were demanded, 800 were paid. */
function moneyIn(text: string): [asked: number, paid: number] {
  const [, asked, paid] = /(\d+) \/ (\d+)/.exec(text)!;
  return [Number(asked), Number(paid)];
}

async function open(browser: Browser, account: AccountName, level: string): Promise<Page> {
  const page = await browser.newPage();
  await signIn(page, account);
  await page.goto(`/app/tabs/tax/${level}`);
  return page;
}

/** Waits for `places` rows. Returns a function that finds the amounts of a town or secretariat by its name. */
async function moneyByPlace(page: Page, places: number) {
  const rows = page.locator('app-area-table button.row');
  await page
    .locator('app-area-table')
    .last()
    .evaluate((table) => table.scrollIntoView());
  await expect(rows).toHaveCount(places);
  const texts = await rows.allInnerTexts();
  return (name: string | RegExp) => texts.filter((text) => text.match(name)).map(moneyIn);
}

test('taxes of secretariats add up to those of the town and the state', async ({ browser }) => {
  const secretary = await open(browser, 'secretary', 'svm');
  const commissioner = await open(browser, 'commissioner', 'ulb');
  const town = await open(browser, 'commissioner', 'svm');
  await expect(town.getByRole('heading', { name: 'Nandipura · Property Tax' })).toBeVisible();
  const state = await open(browser, 'state', 'state');
  const readAll = async () => {
    const own = secretary.locator('app-label-rows').last();
    await expect(own).toContainText('Current Demand / Current Collection');
    const secretariats = await moneyByPlace(commissioner, 4);
    const towns = await moneyByPlace(state, 4);
    expect(secretariats('Gandhi Nagar-1')).toEqual([moneyIn(await own.innerText())]);
    const [[asked, paid]] = towns('Nandipura');
    expect([asked, paid]).toEqual([0, 1].map((i) => sum(secretariats(/./).map((money) => money[i]))));
    // The town's screen shows the first of its secretariats in alphabetical order.
    await expect(town.getByRole('heading', { name: 'Gandhi Nagar-1' })).toBeVisible();
    const first = await town.locator('app-label-rows').last().innerText();
    expect(moneyIn(first)).toEqual(moneyIn(await own.innerText()));
    return towns(/./);
  };
  const today = await readAll();

  await state.getByText('View Dashboard').click();
  const lakhs = (i: number) => `${Math.round(sum(today.map((money) => money[i])) / 1e4) / 10}L`;
  const chart = state.getByRole('img', { name: /^Current Year Demand/ });
  await expect(chart).toHaveAccessibleName(new RegExp(`Demand: +${lakhs(0)}.*Collection:.* ${lakhs(1)}`));
  await state.getByText('View Dashboard').click();

  for (const page of [secretary, commissioner, town, state]) await selectDay(page, localDay(10));
  await expect(async () => {
    const earlier = await readAll();
    expect(earlier[0][1]).toBeLessThan(today[0][1]);
  }).toPass({ timeout: 15_000 });
});

test('"Back" leads from a secretariat\'s taxes to those of its town', async ({ browser }) => {
  const page = await open(browser, 'state', 'state');
  await press(page, 'Search');
  await page.getByRole('searchbox').fill('nandi');
  await expect(page.getByText('Nandipura')).toBeInViewport();
  await page.getByText('Nandipura').click();
  await expect(page.getByRole('heading', { name: 'ULB Municipal Taxes' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Nandipura · Property Tax Latest figures' })).toBeVisible();
  await page.getByText('Gandhi Nagar-1').click();
  await expect(page.getByRole('heading', { name: 'Sachivalayam Municipal Taxes' })).toBeVisible();

  const paid = page.locator('app-tax-dashboard app-label-rows').last();
  await expect(paid).toContainText('Penalty');
  await page.getByText('Water Tax').last().click();
  await expect(paid).not.toContainText('Penalty');
  await expect(page.getByRole('heading', { name: 'Gandhi Nagar-1 · Water Tax' })).toBeVisible();

  await press(page, 'Back');
  await expect(page.getByRole('heading', { name: 'ULB Municipal Taxes' })).toBeVisible();
  await expect(page).toHaveURL(/ulb\?id=51$/);
});

test('the tax screen shows the secretariat that is selected on the dashboard', async ({ browser }) => {
  const page = await open(browser, 'commissioner', 'ulb');
  const moneyOf = await moneyByPlace(page, 4);
  const own = page.locator('app-label-rows').last();

  await page.goto('/app/tabs/tickets');
  await page.getByRole('button', { name: 'SVM:' }).click();
  await page.getByRole('button', { name: 'Lake View-3' }).click();
  await page
    .locator('app-option-card', { hasText: 'Sachivalayam Municipal Taxes' })
    .getByText('Total')
    .click();
  const chosen = page.getByRole('heading', { name: 'Lake View-3' });
  await expect(chosen).toBeVisible();
  expect([moneyIn(await own.innerText())]).toEqual(moneyOf('Lake View-3'));
  // The server's menu may contain an address with an empty `id`.
  await page.goto('/app/tabs/tax/svm?id=');
  await expect(chosen).toBeVisible();

  await press(page, 'Back');
  await page.getByText('Gandhi Nagar-1').click();
  await expect(page.getByRole('heading', { name: 'Gandhi Nagar-1 · Property Tax' })).toBeVisible();
  await expect(own).toContainText('Penalty');
  expect([moneyIn(await own.innerText())]).toEqual(moneyOf('Gandhi Nagar-1'));
});
