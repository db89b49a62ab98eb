import type { Browser, Page, Route } from '@playwright/test';
import { TEST_JPEG_IMAGE } from '../src/app/providers/device/test-photo.ts';
import type { TicketGroup } from '../src/app/town/tickets/tickets.records.ts';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';
import { expect, test } from './test.ts';
import { sendAsColleague, loseReply } from './work.ts';

const photo = {
  name: 'drain.jpg',
  mimeType: 'image/jpeg',
  buffer: Buffer.from(TEST_JPEG_IMAGE.split(',')[1], 'base64'),
};

async function open(browser: Browser, account: AccountName, address: string): Promise<Page> {
  const page = await browser.newPage();
  await signIn(page, account);
  await page.goto(address);
  return page;
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function attach(page: Page) {
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'Attachments');
  await (await chooser).setFiles(photo);
}

/** Does something while a request fails, and checks what the app says. */
async function failOnce(page: Page, route: string, act: () => Promise<void>, said: string | RegExp) {
  await page.route(route, (request) => request.abort());
  await act();
  await expect(page.getByText(said).first()).toBeVisible();
  await page.unroute(route);
}

async function raise(page: Page): Promise<string> {
  const request = 'Three bags at the gate since Monday';
  await failOnce(page, '**/open/getcatgry/*', () => press(page, 'Create'), 'This could not be loaded.');
  await press(page, 'Try Again');
  await page.locator('app-select-category').getByText('Garbage Not Collected').click();

  await page.getByLabel('Name', { exact: true }).fill('పద్మ');
  await page.getByLabel('Address', { exact: true }).fill('14-2, Weavers Street');
  await page.getByLabel('Describe your Request').fill(request);
  await press(page, 'Add photo');
  await attach(page);
  await expect(page.getByAltText('Photo 1')).toBeVisible();
  await press(page, 'Add photo');
  await failOnce(page, '**/support/upload/image', () => attach(page), 'Try again');
  await press(page, 'Submit');
  await expect(page.getByText('A photo is not uploaded yet.')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();

  const failed = 'Failed to create grievance ticket. Please contact the administrator.';
  await failOnce(page, '**/e-complaints/tickets', () => press(page, 'Submit'), failed);
  await expect(page.getByLabel('Describe your Request')).toHaveValue(request);
  await press(page, 'Submit');
  const told = await page.getByText(/Ticket id : \d+/).textContent();
  await press(page, 'ok');

  const groups: TicketGroup[] = await sendAsColleague(page, 'admin/app/e-complaints/gettickets/1', {});
  const raised = groups.flatMap(({ details }) => details).filter((it) => it?.lng_dscn_tx === request);
  expect(raised).toHaveLength(1);
  return told!.match(/\d+/)![0];
}

test("a grievance's history lists all steps from its creation to its reopening", async ({ browser }) => {
  const secretary = await open(browser, 'secretary', '/app/tabs/grievances');
  const number = await raise(secretary);
  await expect(secretary.getByText(`#${number}`)).toBeVisible();

  await secretary.goto('/app/tabs/grievances/search');
  await secretary.getByText('Ticket ID').click();
  await secretary.getByPlaceholder('Enter Ticket ID...').fill(number);
  await press(secretary, 'Search');
  await secretary.getByText(`#${number}`).click();

  await secretary.getByLabel('Comment', { exact: true }).fill('The drain is open again');
  await press(secretary, 'Attach');
  await attach(secretary);
  await expect(secretary.getByAltText('Photo 1')).toBeVisible();
  await press(secretary, 'Location');
  await expect(secretary.locator('app-point-map')).toBeVisible();
  await press(secretary, 'Close');

  await failOnce(secretary, '**/comment', () => press(secretary, 'Send'), /Internet connection lost/);
  await press(secretary, 'Send');
  await expect(secretary.getByText('Comment saved successfully.')).toBeVisible();
  await expect(secretary.getByLabel('Comment', { exact: true })).toHaveValue('');
  await expect(secretary.getByText('The drain is open again')).toHaveCount(1);

  const commissioner = await open(browser, 'commissioner', `/grievance/details?tckt_id=${number}`);
  await press(commissioner, 'Escalate');
  await commissioner.getByText('Thomas Raj').click();
  await failOnce(commissioner, '**/Escalations', () => press(commissioner, 'save'), /could not be escalated/);
  await press(commissioner, 'save');
  await expect(commissioner.getByText('Ticket escalated successfully')).toBeVisible();

  await press(commissioner, 'Inspection');
  await commissioner.getByLabel('Enter comment here').fill('Seen, cleaned');
  await press(commissioner, 'Save');
  await expect(commissioner.getByText('Comment saved successfully.')).toBeVisible();
  await press(commissioner, 'Cancel');

  await press(commissioner, 'Close Ticket');
  await commissioner.getByText('Work completed').click();
  await failOnce(commissioner, '**/ticket/*', () => press(commissioner, 'Update'), /Failed to update ticket/);
  await press(commissioner, 'Update');
  await expect(commissioner.getByText('Closed Information')).toBeVisible();
  await expect(commissioner.getByLabel('Comment', { exact: true })).toHaveCount(0);

  await press(commissioner, 'Reopen');
  await commissioner.getByLabel('Your Comment').fill('It smells again');
  await press(commissioner, 'Submit');
  await expect(commissioner.getByRole('button', { name: 'Close Ticket' })).toBeVisible();

  const told = commissioner.locator('app-timeline .entry');
  const story = [
    'To: Re-opened',
    'It smells again',
    'To: Closed',
    'Work completed',
    'Seen, cleaned',
    'To: Escalated',
    'The drain is open again',
    'To: Assigned',
    'Three bags at the gate since Monday',
  ];
  for (const [i, words] of story.entries()) await expect(told.nth(i)).toContainText(words);
  await expect(told.nth(6).getByAltText('Attached photo')).toBeAttached();
  await expect(told.nth(6)).toContainText('view location');
});

test('a half-written comment stays when the user opens a previous ticket', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/grievance/details?tckt_id=240026');
  const shown = page.locator('app-grievance-detail:not(.ion-page-hidden)');
  const comment = shown.getByLabel('Comment', { exact: true });
  await comment.fill('Two lights work again, the');
  await shown.getByText('Previous Tickets').click();
  await shown.getByRole('button', { name: 'Created' }).first().click();
  await expect(page).not.toHaveURL(/240026/);
  await expect(shown).toHaveCount(1);
  await expect(comment).toHaveValue('');
  await shown.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(page).toHaveURL(/240026/);
  // The address changes first, so wait until the screen has changed, too.
  await expect(shown.locator('.segment-button-checked')).toHaveText(['Previous Tickets']);
  await shown.getByText('Ticket details').click();
  await expect(comment).toHaveValue('Two lights work again, the');
});

test("the phone's back button asks before it discards a half-written comment", async ({ page }) => {
  await signIn(page, 'secretary');
  const heading = page.locator('app-grievance-detail ion-title');
  await page.goto('/grievance/details?tckt_id=240026');
  await expect(heading).toHaveText('240026');
  // Retries until the second ticket opens: the first one's screen may still be opening.
  await expect(async () => {
    await page.evaluate(() => {
      history.pushState({ navigationId: 9, ɵrouterPageId: 1 }, '', '/grievance/details?tckt_id=240025');
      dispatchEvent(new PopStateEvent('popstate', { state: history.state }));
    });
    await expect(heading).toHaveText('240025', { timeout: 3000 });
  }).toPass();
  const comment = page.getByLabel('Comment', { exact: true });
  await comment.fill('The stones are');
  await page.evaluate(() => history.back());
  await press(page, 'Keep editing');
  await expect(page).toHaveURL(/240025/);
  await expect(comment).toHaveValue('The stones are');
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await page.evaluate(() => history.back());
  await press(page, 'Discard');
  await expect(heading).toHaveText('240026');
  await expect(page).toHaveURL(/240026/);
  await expect(page.locator('ion-alert')).toHaveCount(0);
});

async function begin(page: Page, words: string) {
  await press(page, 'Create');
  await page.locator('app-select-category').getByText('Bin Overflowing').click();
  await page.getByLabel('Name', { exact: true }).fill('Ravi');
  await page.getByLabel('Address', { exact: true }).fill('Tank Bund Road');
  await page.getByLabel('Describe your Request').fill(words);
}

test('a grievance is created once after a lost reply', async ({ page }) => {
  /** Taps a button. The server stores the request, but its reply is lost. */
  const cut = async (route: string, button: string) => {
    await page.route(route, (request) => request.fetch().then(() => request.abort()), { times: 1 });
    await press(page, button);
  };
  const words = 'The lid of the bin is gone';
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/grievances');
  await begin(page, words);
  await cut('**/e-complaints/tickets', 'Submit');
  await expect(page.getByText('Is this the one you sent?')).toBeVisible();
  await press(page, 'Yes');
  await expect(page.getByText(/Ticket id : \d+/)).toBeVisible();
  await press(page, 'ok');

  await page.getByText(words).click();
  const comment = page.getByLabel('Comment', { exact: true });
  await comment.fill('A new lid is ordered');
  await press(page, 'Attach');
  await attach(page);
  await expect(page.getByAltText('Photo 1')).toBeVisible();
  await press(page, 'Close');
  await cut('**/comment', 'Send');
  await expect(page.getByText('Comment saved successfully.')).toBeVisible();
  await expect(page.locator('app-timeline').getByText('A new lid is ordered')).toHaveCount(1);
  await expect(comment).toHaveValue('');
});

test('a grievance that never arrived is not mistaken for an older one with the same text', async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/grievances');
  await begin(page, 'Full again');
  await press(page, 'Submit');
  await expect(page.getByText(/Ticket id : \d+/)).toBeVisible();
  await press(page, 'ok');
  await begin(page, 'Full again');
  await page.route('**/e-complaints/tickets', (route) => route.abort(), { times: 1 });
  await press(page, 'Submit');
  await expect(page.locator('ion-toast, ion-alert').first()).toBeVisible();
  await expect(page.getByText('Is this the one you sent?')).toHaveCount(0);
  await press(page, 'Submit');
  await expect(page.getByText(/Ticket id : \d+/)).toBeVisible();
});

test('sending a grievance again asks first when the grievance is for another secretariat', async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/grievances');
  await begin(page, 'Full again');
  for (const field of ['Select Ward', 'Select Sachivalayam']) {
    await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
    await page.locator('app-choices').getByRole('listitem').last().click();
  }
  await loseReply(page, '**/e-complaints/tickets');
  await press(page, 'Submit');
  await expect(page.getByText('But it may be done already.')).toBeVisible();
  await press(page, 'Submit');
  await expect(page.getByText('Send it again?')).toBeVisible();
});

test('"Submit" waits for a late list of wards', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/grievances');
  const late = Promise.withResolvers<void>();
  await page.route('**/open/wards', (route) =>
    late.promise.then(() => route.continue()).catch(() => undefined),
  );
  await begin(page, 'Full again');
  await press(page, 'Submit');
  await expect(page.locator('app-loading')).toBeVisible();
  late.resolve();
  await expect(page.getByRole('button', { name: /^Select Ward/ })).toBeFocused();
});

test('the grievance list keeps its filter when the user comes back from a ticket', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/grievances');
  const registered = page.getByRole('button', { name: 'Registered' });
  await registered.click();
  await page.locator('app-ticket-row button').first().click();
  const ticket = page.locator('app-grievance-detail');
  const comment = ticket.getByLabel('Comment', { exact: true });
  const back = ticket.getByRole('button', { name: 'Back', exact: true });
  await comment.fill('Two lights work again, the');
  await back.click();
  await press(page, 'Keep editing');
  const question = page.getByText('Discard what you entered?');
  await expect(question).toBeHidden();
  for (const isAsked of [true, false]) {
    await page.evaluate(() => history.back());
    await expect(question).toBeVisible({ visible: isAsked });
  }
  await page.reload();
  await expect(comment).toHaveValue('Two lights work again, the');
  await page.goBack();
  await press(page, 'Discard');
  await expect(page).toHaveURL(/grievances$/);

  await registered.click();
  await page.locator('app-ticket-row button').first().click();
  await expect(comment).toHaveValue('');
  await back.click();
  await expect(registered).toHaveAttribute('aria-pressed', 'true');
  await page.getByRole('tab', { name: 'Home' }).click();
  await page.getByRole('tab', { name: 'Grievances' }).click();
  await expect(registered).toHaveAttribute('aria-pressed', 'true');
});

test('the form for building works offers "Select category" when no category is selected', async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets/Location-Monitoring/Construction');
  await press(page, 'Select category');
  await page.locator('app-select-category').getByText('Construction Deviation').click();
  await expect(page.getByText('Kind of construction')).toBeVisible();
});

test('a vehicle is escalated once after a lost reply', async ({ page }) => {
  const posts: { lng_dscn_tx: string }[] = [];
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/vehicles');
  await page.getByRole('searchbox').fill('TP-14');
  await expect(page.locator('app-vehicle-details ion-card h2').first()).toHaveText('Tipper TP-14');
  await press(page, 'Escalate');
  await page.getByText('Farid Khan').click();
  await page.getByLabel('Your Comment').fill('Stopped with a full load');
  await press(page, 'Back');
  await press(page, 'Keep editing');
  const view = (name: string) => page.locator('ion-segment-button', { hasText: name }).click();
  await view('Escalated');
  await page.locator('app-ticket-row button').first().click();
  // The half-filled form must survive when the list of vehicles reloads.
  await page.locator('app-grievance-detail').getByRole('button', { name: 'Back', exact: true }).click();
  await view('Vehicle Details');
  await page.route('**/e-complaints/tickets', async (route) => {
    posts.push(route.request().postDataJSON().data);
    await route.fetch();
    await route.abort();
  });
  await press(page, 'Submit');
  await expect(page.getByText('Is this the one you sent?')).toBeVisible();
  await press(page, 'Yes');
  await expect(page.getByText(/Ticket id : \d+ and escalated to Farid Khan/)).toBeVisible();
  await press(page, 'ok');
  expect(posts).toMatchObject([{ lng_dscn_tx: 'Tipper TP-14: Stopped with a full load' }]);
});

test('escalating a ticket sends nothing when a colleague has already escalated it', async ({ browser }) => {
  const address = '/grievance/details?tckt_id=240026';
  const [secretary, colleague] = [
    await open(browser, 'commissioner', address),
    await open(browser, 'commissioner', address),
  ];
  await secretary.getByLabel('Comment', { exact: true }).fill('Two lights work again, the');
  await press(secretary, 'Escalate');
  await secretary.getByRole('radio', { name: 'Farid Khan' }).click();

  await press(colleague, 'Escalate');
  await colleague.getByRole('radio', { name: 'Thomas Raj' }).click();
  await press(colleague, 'save');
  await expect(colleague.getByText('Ticket escalated successfully')).toBeVisible();
  await press(secretary, 'save');
  await expect(secretary.getByText('It was escalated to Thomas Raj.')).toBeVisible();
  await secretary.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click();

  await press(colleague, 'Close Ticket');
  await colleague.getByText('Work completed').click();
  await press(colleague, 'Update');
  await expect(colleague.getByText('Closed Information')).toBeVisible();
  await press(secretary, 'save');
  await expect(secretary.getByText('This ticket is already closed.')).toBeVisible();
  await expect(secretary.getByText('Closed Information')).toBeVisible();
  // The half-written comment moves to the form that reopens the ticket.
  await expect(secretary.getByLabel('Comment', { exact: true })).toHaveCount(0);
  await press(secretary, 'Reopen');
  await expect(secretary.getByLabel('Your Comment')).toHaveValue('Two lights work again, the');
});

test('a ticket can be escalated to another employee after a lost reply', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/grievance/details?tckt_id=240026');
  await press(page, 'Escalate');
  await page.getByRole('radio', { name: 'Farid Khan' }).click();
  const lose = async (route: Route) => {
    await route.fetch();
    await page.route('**/ticket/details/*', (route) => route.abort(), { times: 1 });
    await route.abort();
  };
  await page.route('**/ticket/Escalations', lose, { times: 1 });
  await press(page, 'save');
  await expect(page.getByText('The server has not confirmed it.')).toBeVisible();
  await page.getByRole('radio', { name: 'Thomas Raj' }).click();
  await press(page, 'save');
  await expect(page.getByText('Ticket escalated successfully')).toBeVisible();
});

test('grievance figures keep the selected town and filter when a state officer goes back', async ({
  page,
}) => {
  await signIn(page, 'state');
  await page.goto('/app/tabs/grievances/Ulbsvms/List');
  await page
    .getByRole('button', { name: /Devanagar/ })
    .first()
    .click();
  await press(page, 'Filter');
  await page.getByRole('checkbox', { name: /Solid Waste/ }).click();
  await press(page, 'Apply');
  const rows = page.locator('app-area-table [role=listitem] button');
  await expect(rows.first()).toBeVisible();
  await rows.first().click();
  await expect(page).toHaveURL(/tabs\/grievances$/);
  // Until the previous list has disappeared, there are two "Back" buttons.
  await expect(page.getByRole('button', { name: 'Back' })).toHaveCount(1);
  const again = page.waitForRequest('**/e-complaints/gettickets');
  await press(page, 'Back');
  const query = (await again).postDataJSON().data;
  expect(query.ulb_id).toBeTruthy();
  expect(query.tckt_sb_ctgry_id).toHaveLength(3);
  await expect(page.getByPlaceholder('Search SVMs').or(page.getByLabel('Search SVMs'))).toBeVisible();
});
