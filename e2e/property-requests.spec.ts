import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { changeNextReply, loseReply, press } from './work.ts';

async function choose(page: Page, field: string) {
  await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
  await page.locator('app-choices').getByRole('listitem').first().click();
}

const KINDS = [
  { address: '/planning/unassessed', owner: 'Prakash Rao', number: '1050101000' },
  { address: '/planning/underassessed', owner: 'Imran S.', number: '1050101000', assessed: true },
];

for (const { address, owner, number, assessed } of KINDS) {
  test(`a property request at ${address} can be added and closed`, async ({ page }) => {
    await signIn(page, 'secretary');
    await page.goto(address);
    await press(page, 'Add');
    const form = page.locator('app-add-request');
    if (assessed) {
      await form.getByLabel('Assessment Number').fill(number);
      await press(page, 'Fetch owner details');
      await expect(form.getByLabel('Owner Name')).toHaveValue(owner);
      // The tax office doesn't know the locality, so the typed one stays.
      await form.getByLabel('Locality').fill('Fort Gate');
      const known = {
        status: 200,
        data: [{ ownr_nm: owner, ownr_ph: 9000000121, lcltry_nm: '', adrs_tx: null }],
      };
      await page.route('**/poperty-tax/details', (route) => route.fulfill({ json: known }), { times: 1 });
      await press(page, 'Fetch owner details');
      await expect(form.getByLabel('Locality')).toHaveValue('Fort Gate');
      await expect(form.getByLabel('Address')).not.toHaveValue('');
      // Another assessment number removes the old property's address.
      await form.getByLabel('Assessment Number').fill('105');
      await expect(form.getByLabel('Address')).toHaveValue('');
      await expect(form.getByLabel('Locality')).toHaveValue('Fort Gate');
      await form.getByLabel('Assessment Number').fill(number);
      await press(page, 'Fetch owner details');
      await expect(form.getByLabel('Owner Name')).toHaveValue(owner);
      // The owner's phone number comes from the tax office. The user can correct it.
      await form.getByLabel('Owner Phone').fill('9000000199');
      await choose(page, 'Reason');
    } else {
      await form.getByLabel('Owner Name').fill(owner);
      await form.getByLabel('Owner Phone').fill('9000000177');
      await form.getByLabel('Locality').fill('Canal Street');
      await form.getByLabel('Address').fill('12-7, Canal Street');
    }
    await choose(page, 'Select Ward');
    await choose(page, 'Select Sachivalayam');
    await form.getByRole('checkbox', { name: 'Is Apartment ?' }).click();
    await form.getByLabel('No.of Floors').fill('2');
    await form.getByLabel('Remarks').fill('Seen from the street');
    // The reply is lost, but the app finds the new request in the list, and asks about it.
    await loseReply(page, `**/ulberp/${assessed ? 'under' : 'un'}-assesed/requests`);
    await press(page, 'Submit');
    await expect(page.getByText('Is this the one you sent?')).toBeVisible();
    await press(page, 'Yes');
    const id = /Ticket Id : (\d+)/.exec(await page.getByText(/Ticket Id/).innerText())![1];
    await press(page, 'ok');

    await press(page, 'Add');
    await expect(form.getByLabel('Owner Name')).toHaveValue('');
    await expect(form.getByLabel('Remarks')).toHaveValue('');
    await press(page, 'Close');

    const request = page
      .getByRole('button', { name: new RegExp(`^${assessed ? number : `\\d+${id}`}`) })
      .last();
    await request.click();
    for (const answer of [/Is Apartment \?\s*Yes/, /Is Initated by Owner \?\s*No/])
      await expect(page.locator('app-label-rows')).toContainText(answer);
    if (!assessed) await page.getByLabel('Assessment Number').fill(` ${number} `);
    await page.getByLabel('Close Remarks').fill('Measured');
    await page.route('**/requests/close', (route) => route.fulfill({ json: { status: 200 } }), { times: 1 });
    await press(page, 'Save');
    await expect(page.getByText(/^Failed to close ticket/)).toBeVisible();
    await changeNextReply(page, '**/requests', { undr_asmnt_sts_nm: 'Closed' });
    await press(page, 'Save');
    await expect(page.getByText('This request is already closed.')).toBeVisible();
    // The request is closed, but the app can't find that out.
    await page.route(
      '**/requests/close',
      async (route) => {
        await route.fetch();
        await page.route('**/requests', (route) => route.abort(), { times: 1 });
        await route.abort();
      },
      { times: 1 },
    );
    await press(page, 'Save');
    await expect(page.getByText('But it may be done already.')).toBeVisible();
    await press(page, 'Save');
    await expect(page.getByText(/^Closed. This may be done already/)).toBeVisible();
    await press(page, 'Close');
    await press(page, 'Keep');
    await expect(request).toContainText('Closed');

    await request.click();
    await expect(page.getByText('This request is closed.')).toBeVisible();
    await expect(page.getByRole('button', { name: 'Save' })).toHaveCount(0);
  });
}

test('a closed property request is shown as closed when the list fails to reload', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/planning/unassessed');
  const first = page.locator('app-property-requests').getByRole('button').filter({ hasText: 'Open' }).first();
  const number = await first.locator('strong').innerText();
  await first.click();
  await page.getByLabel('Assessment Number').fill('1050101000');
  await page.route('**/requests/close', async (route) => {
    await page.route('**/requests', (list) => list.abort());
    await route.fulfill({ json: { status: 200, data: {} } });
  });
  await press(page, 'Save');
  await expect(page.getByText('UnAssessed Issue Closed Successfully.')).toBeVisible();
  await expect(page.getByText('This may be out of date.')).toBeVisible();
  await expect(page.getByRole('button', { name: new RegExp(`^${number}`) })).toContainText('Closed');
});
