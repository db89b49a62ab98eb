import { logIn, signIn } from './session.ts';
import type { Components } from '@ionic/core';
import type { Route } from '@playwright/test';
import type { AccountName } from './session.ts';
import { expect, test } from './test.ts';

const FIRST_SCREENS: [account: AccountName | '-', address: string][] = [
  ['-', '/userlogin'],
  ['secretary', '/app/tabs/tickets'],
  ['plant', '/wastemanagment/selectplant'],
  ['state', '/wastemanagment/state-home'],
];

for (const [account, address] of FIRST_SCREENS) {
  const user = account === '-' ? 'a user who is not logged in' : `the account ${account}`;
  test(`the app opens at ${address} for ${user}`, async ({ page }) => {
    if (account !== '-') await signIn(page, account);
    await page.goto('/');
    await expect(page).toHaveURL(address);
  });
}

test('the phone\'s back button does not reopen a ticket that was left with "Back"', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets');
  await page.getByRole('tab', { name: 'Grievances' }).click();
  await expect(page).toHaveURL('/app/tabs/grievances');
  for (let time = 0; time < 2; time++) {
    await page.locator('app-ticket-row').first().click();
    await expect(page).not.toHaveURL('/app/tabs/grievances');
    if (time) await page.reload();
    await page.locator('app-grievance-detail').getByRole('button', { name: 'Back' }).click();
    await expect(page).toHaveURL('/app/tabs/grievances');
  }
  await page.goBack();
  await expect(page).toHaveURL('/app/tabs/tickets');
});

test('a message shows when the connection is lost', async ({ page, context }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/notifications');
  await page.waitForLoadState('networkidle');
  await context.setOffline(true);
  await expect(page.getByText('No Internet Connection')).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByText('Internet connection is back!')).toBeVisible();
  await expect(page.getByText('No Internet Connection')).toBeHidden();
});

test('the menu works when the first screen of a role does not exist', async ({ page }) => {
  await page.route('**/Position/login', async (route) => {
    const response = await route.fetch();
    const reply = await response.json();
    reply.data.user.roles.app_mnu_home_pg = 'no/such/screen';
    await route.fulfill({ response, json: reply });
  });
  await page.goto('/userlogin');
  await logIn(page, 'secretary');
  await expect(page.getByRole('heading', { name: 'Not available yet' })).toBeVisible();
  await page.locator('ion-menu-button').click();
  await page.locator('ion-menu').getByText('Grievances').click();
  await expect(page).toHaveURL('/app/tabs/grievances');
});

test('a menu entry opens its screen when the server uses an alias of the address', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets');
  await page.locator('ion-menu-button').click();
  await page.locator('ion-menu').getByText('Property', { exact: true }).click();
  await page.locator('ion-menu').getByText('Un-Assessed').click();
  await expect(page.getByText('Venkat Rao')).toBeVisible();
  await expect(page).toHaveURL('/planning/unassessed');
  await page.goBack();
  await expect(page).toHaveURL('/app/tabs/tickets');
});

test('the menu is loaded again on the next screen when it failed to load', async ({ page }) => {
  await page.setViewportSize({ width: 1100, height: 700 });
  const isMenu = async (route: Route) => (await (await route.fetch()).text()).includes('Switch Position');
  await page.route('**/*.js', async (route) => ((await isMenu(route)) ? route.abort() : route.continue()));
  await page.goto('/userlogin');
  await logIn(page, 'officer');
  await page.getByRole('radio').first().check();
  const lost = page.waitForEvent('requestfailed', (it) => it.url().endsWith('.js'));
  await page.getByRole('button', { name: 'Proceed' }).click();
  await lost;
  await page.unrouteAll({ behavior: 'ignoreErrors' });

  const menu = page.locator('ion-menu');
  await expect(menu).toHaveCount(0);
  await page.getByRole('tab', { name: 'Notifications' }).click();
  await expect(menu).toBeVisible();
  await menu.getByText('Switch Position(Role)').click();
  await expect(page.getByText('Select Position (3)')).toBeVisible();
  await expect(menu).toBeHidden();
});

test('the menu closes when an entry is tapped during its animation', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets');
  await page.locator('ion-menu').evaluate((menu) => {
    const entry = [...menu.querySelectorAll('ion-item')].find((it) => it.textContent.trim() === 'Profile');
    menu.addEventListener('ionWillOpen', () => setTimeout(() => entry!.click(), 50));
  });
  await page.locator('ion-menu-button').click();
  await expect(page).not.toHaveURL('/app/tabs/tickets');
  await expect(page.locator('ion-menu.show-menu')).toHaveCount(0);
});

test('going back closes dialog and menu before it leaves the screen', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets');
  await page.getByRole('tab', { name: 'Notifications' }).click();
  await expect(page).toHaveURL('/app/tabs/notifications');
  await page.locator('app-push-notifications ion-menu-button').click();
  const isOpen = () =>
    page.locator('ion-menu').evaluate((menu: HTMLElement & Components.IonMenu) => menu.isOpen());
  await expect.poll(isOpen).toBe(true);
  await page.locator('ion-menu').getByText('Support').click();
  await expect(page.locator('ion-modal.show-modal')).toHaveCount(1);
  await page.evaluate(() => history.back());
  await expect(page.locator('ion-modal')).toHaveCount(0);
  expect(await isOpen()).toBe(true);
  await page.evaluate(() => history.back());
  await expect.poll(isOpen).toBe(false);
  await expect(page).toHaveURL('/app/tabs/notifications');
  await page.goBack();
  await expect(page).toHaveURL('/app/tabs/tickets');
});

test('dialogs on a tablet are as high as their content', async ({ page }) => {
  await page.setViewportSize({ width: 1024, height: 768 });
  await signIn(page, 'secretary');
  const height = async () => (await page.locator('ion-modal ion-content').boundingBox())!.height;
  const scrolls = () =>
    page
      .locator('ion-modal ion-content')
      .evaluate(async (it: HTMLElement & { getScrollElement(): Promise<HTMLElement> }) => {
        const { scrollHeight, clientHeight } = await it.getScrollElement();
        return scrollHeight > clientHeight;
      });

  await page.goto('/app/tabs/profile');
  await page.getByRole('button', { name: 'Edit Profile' }).click();
  await expect(page.getByRole('button', { name: 'UPDATE PROFILE' })).toBeInViewport({ ratio: 1 });
  expect(await scrolls()).toBe(false);
  expect(await height()).toBeLessThan(480);

  await page.goto('/grievance/Category');
  await page.getByText('Pothole', { exact: true }).click();
  await expect(page.getByRole('button', { name: 'Submit' })).toBeInViewport({ ratio: 1 });
  expect(await scrolls()).toBe(true);
  expect(await height()).toBeGreaterThan(560);

  await page.goto('/BlackSpotMonitoring');
  await page.locator('app-photo-strip img').first().click();
  await page.getByRole('button', { name: 'Enlarge photo' }).first().click();
  const enlarged = page.getByRole('button', { name: 'Whole photo' }).first();
  expect((await enlarged.boundingBox())!.height).toBeLessThan(await height());
});

test("the browser's back button asks before it closes a half-filled dialog", async ({ page }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/grievances');
  await press('Create');
  await page.locator('app-select-category').getByText('Bin Overflowing').click();
  const name = page.getByLabel('Name', { exact: true });
  await name.fill('Ravi');
  await page.evaluate(() => history.back());
  await expect(page.getByText('Discard what you entered?')).toBeVisible();
  // Going back once more closes this alert, but not the form.
  await page.evaluate(() => history.back());
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await expect(name).toHaveValue('Ravi');
  await expect(page).toHaveURL('/grievance/Category');

  await page.evaluate(() => history.back());
  await press('Discard');
  await expect(name).toHaveCount(0);
  await expect(page).toHaveURL('/grievance/Category');
});

test('the screen stays visible to screen readers when two alerts close at once', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/support');
  await page.waitForFunction(() => customElements.get('ion-alert'));
  await page.evaluate(async () => {
    const open = async (animated: boolean) => {
      const question = document.createElement('ion-alert') as HTMLElement & Components.IonAlert;
      Object.assign(question, { animated, buttons: ['Ok'] });
      document.querySelector('ion-app')!.append(question);
      await question.present();
      return question;
    };
    const closing = (await open(true)).dismiss();
    await (await open(false)).dismiss();
    await closing;
  });
  await expect(page.locator('ion-router-outlet').first()).not.toHaveAttribute('aria-hidden');
});

test('a form ignores the keyboard while it is being sent', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/profile');
  await page.getByRole('button', { name: 'Edit Profile' }).click();
  const name = page.getByRole('textbox', { name: 'Name' });
  await name.fill('Lakshmi');
  const { promise: waits, resolve: answer } = Promise.withResolvers<void>();
  await page.route('**/user/profile', async (route) => {
    if (route.request().method() === 'POST') await waits;
    await route.continue();
  });
  await page.getByRole('button', { name: 'UPDATE PROFILE' }).click();
  await expect(page.locator('app-loading')).toBeAttached();
  await name.focus();
  await page.keyboard.type(' Devi');
  await expect(name).toHaveValue('Lakshmi');
  answer();
  await expect(page.locator('app-loading')).toHaveCount(0);
});

test('a second tap on "Back" opens the previous screen when the first tap failed to load it', async ({
  page,
}) => {
  await signIn(page, 'engineer');
  await page.goto('/potholes/addpotholes');
  const back = page.getByRole('button', { name: 'Back', exact: true });
  await expect(back).toBeVisible();
  await page.waitForFunction(() => customElements.get('ion-toast'));
  await page.route('**/*.js', (route) => route.abort());
  await back.click();
  await expect(page.locator('ion-toast')).toContainText('Failed to open the screen.');
  await page.unroute('**/*.js');
  await back.click();
  await expect(page).toHaveURL('/potholes/PotholesDetails');
});
