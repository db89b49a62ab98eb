import { expect, test } from '@playwright/test';
import type { Browser, Page } from '@playwright/test';
import { tickets } from '../sandbox/tickets.ts';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';

const ticket = tickets.find(
  ({ clse_in, tckt_srce_id, support_user_id }) =>
    !clse_in && tckt_srce_id === 1000004 && support_user_id === 11,
)!;
const photo = { name: 'drain.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('a photo') };

async function open(browser: Browser, account: AccountName): Promise<Page> {
  const page = await browser.newPage();
  await signIn(page, account);
  await page.goto(`/grievance/details?tckt_id=${ticket.tckt_id}`);
  return page;
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('a ticket is commented on, escalated, inspected, closed and reopened, and its history tells it all', async ({
  browser,
}) => {
  const secretary = await open(browser, 'secretary');
  await secretary.getByLabel('Comment', { exact: true }).fill('The drain is open again');
  await press(secretary, 'Attach');
  const chooser = secretary.waitForEvent('filechooser');
  await press(secretary, 'Attachments');
  await (await chooser).setFiles(photo);
  await expect(secretary.getByAltText('Photo 1')).toBeVisible();
  await press(secretary, 'Location');
  await expect(secretary.locator('app-point-map')).toBeVisible();
  await press(secretary, 'Close');

  // a street without a network loses nothing and sends nothing twice
  await secretary.route('**/comment', (route) => route.abort());
  await press(secretary, 'Send');
  await expect(secretary.getByText('Internet connection lost')).toBeVisible();
  await secretary.unroute('**/comment');
  await press(secretary, 'Send');
  await expect(secretary.getByText('Comment saved successfully.')).toBeVisible();
  await expect(secretary.getByLabel('Comment', { exact: true })).toHaveValue('');
  await expect(secretary.getByText('The drain is open again')).toHaveCount(1);

  const commissioner = await open(browser, 'commissioner');
  await press(commissioner, 'Escalate');
  await commissioner.getByText('Thomas Raj').click();
  await press(commissioner, 'Save');
  await expect(commissioner.getByText('Ticket escalated successfully')).toBeVisible();

  await press(commissioner, 'Inspection');
  await commissioner.getByLabel('Enter comment here').fill('Seen, cleaned');
  await press(commissioner, 'Save');
  await expect(commissioner.getByText('Comment saved successfully.')).toBeVisible();
  await press(commissioner, 'Cancel');

  await press(commissioner, 'Close Ticket');
  await commissioner.getByText('Work completed').click();
  await press(commissioner, 'Update');
  await expect(commissioner.getByText('Closed Information')).toBeVisible();
  await expect(commissioner.getByLabel('Comment', { exact: true })).toHaveCount(0);

  await press(commissioner, 'Reopen');
  await commissioner.getByLabel('Your Comment').fill('It smells again');
  await press(commissioner, 'Submit');
  await expect(commissioner.getByRole('button', { name: 'Close Ticket' })).toBeVisible();

  const told = commissioner.locator('app-timeline li');
  const story = [
    'To: Re-opened',
    'It smells again',
    'To: Closed',
    'Work completed',
    'Seen, cleaned',
    'To: Escalated',
    'The drain is open again',
  ];
  for (const [i, words] of story.entries()) await expect(told.nth(i)).toContainText(words);
  await expect(told.nth(6).getByAltText('Attached photo')).toBeAttached();
  await expect(told.nth(6)).toContainText('view location');
});
