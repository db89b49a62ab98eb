import type { Page } from '@playwright/test';
import { logIn, signIn } from './session.ts';
import { expect, test } from './test.ts';
import { openTaskFromDashboard, openTask, press, readPhoneStorage, takePhoto } from './work.ts';

test.use({ permissions: ['geolocation'], geolocation: { latitude: 16.506, longitude: 80.628 } });

const DASHBOARD = '/app/tabs/tickets';

/** Lets the session expire at the next request to `url`, but not before `after` resolves. */
const expireAt = (page: Page, url: RegExp, after?: Promise<unknown>) =>
  page.route(
    url,
    async (route) => {
      await after;
      await new Promise((resolve) => setTimeout(resolve, 1500));
      await route.fulfill({ status: 403, json: {} });
    },
    { times: 1 },
  );

async function logInAgain(page: Page, name: 'secretary' | 'commissioner' = 'secretary') {
  await expect(page.getByText('Session expired. Please relogin app.')).toBeVisible();
  await expect(page).toHaveURL('/userlogin');
  await logIn(page, name);
  await expect(page).toHaveURL(DASHBOARD);
  await expect(page.locator('ion-alert')).toHaveCount(0);
}

test("a task's draft is restored when the session has expired during a save", async ({ page }) => {
  await expireAt(page, /wf\/user\/workflow-run$/);
  await openTask(page, 'Public Toilets', 'Fort Gate Toilets');
  await logInAgain(page);

  await openTaskFromDashboard(page, 'Public Toilets', 'Fort Gate Toilets');
  await takePhoto(page);
  await page.getByLabel('Comments').fill('Swept');
  await expireAt(page, /workflow-run\/stage$/);
  await press(page, 'Save');
  await logInAgain(page);

  await openTaskFromDashboard(page, 'Public Toilets', 'Fort Gate Toilets');
  await expect(page.getByLabel('Comments')).toHaveValue('Swept');
  await press(page, 'Save');
  await expect(page.getByText('Saved. Next: South side')).toBeVisible();
  await takePhoto(page);
  await press(page, 'Save');
  await expect(page.getByText('Task details are saved')).toBeVisible();
});

for (const [moment, url] of [
  ['its photo was being uploaded', /support\/upload\/image$/],
  ['it was being sent', /rivo\/add-dustbin$/],
] as const)
  test(`a form can be sent after a new login when the session expired while ${moment}`, async ({ page }) => {
    await signIn(page, 'secretary');
    await page.goto('/dustbin/add');
    await page.getByLabel('Location of bin').fill(`Tamarind Tree, ${moment}`);
    const tap = Promise.withResolvers<void>();
    await expireAt(page, url, tap.promise);
    await takePhoto(page, 'Photo of the bin (Long view)');
    await takePhoto(page, 'Photo of the bin (Short view)');
    await press(page, 'ADD BIN');
    tap.resolve();
    await logInAgain(page);

    await page.goto('/dustbin/add');
    await expect(page.getByText('What you entered is back.')).toHaveText('What you entered is back.');
    await expect(page.getByLabel('Location of bin')).toHaveValue(`Tamarind Tree, ${moment}`);
    await press(page, 'ADD BIN');
    await expect(page.getByText('Dustbin Added successfully')).toBeVisible();
  });

test("a draft stays on the phone after another user's logout", async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/dustbin/add');
  await page.getByLabel('Location of bin').fill('Tamarind Tree');
  await takePhoto(page, 'Photo of the bin (Long view)');
  await expect.poll(() => readPhoneStorage(page)).toContain('Tamarind Tree');
  await expireAt(page, /grievances\/cardData$/);
  await page.goto(DASHBOARD);
  await logInAgain(page, 'commissioner');
  await page.goto('/not-sent/userlogin');
  await expect(page.getByText('Nothing is waiting to be sent.')).toBeVisible();
  await page.goto(DASHBOARD);
  await press(page, 'menu');
  await page.locator('ion-menu').getByText('Logout', { exact: true }).click();
  await logIn(page, 'secretary');
  await expect(page).toHaveURL(DASHBOARD);
  await page.goto('/dustbin/add');
  await expect(page.getByLabel('Location of bin')).toHaveValue('Tamarind Tree');
  await expect(page.locator('app-photo-preview')).toHaveCount(1);
});

test('an open alert closes when the session expires', async ({ page }) => {
  await signIn(page, 'secretary');
  const asked = Promise.withResolvers<void>();
  await expireAt(page, /getlatlong$/, asked.promise);
  await page.goto('/dustbin/add');
  await page.getByLabel('Location of bin').fill('Below the water tower');
  await press(page, 'Back');
  await expect(page.getByText('Discard what you entered?')).toBeVisible();
  asked.resolve();
  await logInAgain(page);
  await page.goto('/dustbin/add');
  await expect(page.getByLabel('Location of bin')).toHaveValue('Below the water tower');
});

test('the selected secretariat stays selected when the session expires', async ({ page }) => {
  const svm = (name: string) => page.getByRole('button', { name: `SVM: ${name}` });
  await page.goto('/userlogin');
  await logIn(page, 'commissioner');
  const first = (await page.getByRole('button', { name: 'SVM:' }).textContent())!;
  await page.getByRole('button', { name: 'SVM:' }).click();
  await expireAt(page, /grievances\/cardData$/);
  await page.getByRole('button', { name: 'Lake View' }).click();
  await logInAgain(page, 'commissioner');
  await expect(svm('Lake View')).toBeVisible();

  await page.goto('/dustbin/add');
  await page.getByLabel('Location of bin').fill('Tamarind Tree');
  await expect.poll(() => readPhoneStorage(page)).toContain('Tamarind Tree');
  const logOut = async () => {
    await page.goto(DASHBOARD);
    await page.locator('ion-menu-button').first().click();
    await page.locator('ion-menu').getByText('Logout', { exact: true }).click();
    await expect(page.getByText('Location of bin: Tamarind Tree')).toBeVisible();
  };
  // The draft opens in its own secretariat, not in the chosen one.
  await page.goto(DASHBOARD);
  await svm('Lake View').click();
  await page.getByRole('button', { name: 'Gandhi Nagar-1' }).click();
  await expect(svm('Gandhi Nagar-1')).toBeVisible();
  await logOut();
  await press(page, 'Open');
  await expect(page.getByText('You are in Lake View-3 now.')).toBeVisible();
  await press(page, 'OK');
  await expect(page.getByLabel('Location of bin')).toHaveValue('Tamarind Tree');
  await logOut();
  const question = page.getByText('What you entered and have not sent yet would be lost.');
  for (const answer of ['Cancel', 'Log out']) {
    await press(page, 'Log out');
    await expect(question).toBeVisible();
    await press(page, answer);
    await expect(question).toHaveCount(0);
  }
  await logIn(page, 'commissioner');
  await expect(page.getByRole('button', { name: 'SVM:' })).toHaveText(first);
});

test("a dialog's draft is restored after a new login", async ({ page }) => {
  await signIn(page, 'secretary');
  const open = async () => {
    await page.goto('/apartments/list');
    await press(page, 'Add');
  };
  const name = page.getByRole('textbox', { name: 'Apartment Name' });
  const closing = Promise.withResolvers<void>();
  await page.route(
    /zelt.apartments/,
    (route) => closing.promise.then(() => route.fulfill({ status: 403, json: {} })),
    { times: 1 },
  );
  await open();
  await name.fill('Neem House');
  await page.getByRole('button', { name: /^Select Cluster/ }).click();
  await press(page, 'Canal Side');
  closing.resolve();
  await logInAgain(page);
  await open();
  await expect(name).toHaveValue('Neem House');
});

test('a new login in one tab also logs in the other tab when the session has expired', async ({
  page,
  context,
}) => {
  const svm = (tab: Page, name: string) => tab.getByRole('button', { name: `SVM: ${name}` });
  await page.goto('/userlogin');
  await logIn(page, 'commissioner');
  const first = (await page.getByRole('button', { name: 'SVM:' }).textContent())!;
  const other = await context.newPage();
  await other.goto(DASHBOARD);
  await other.getByRole('button', { name: 'SVM:' }).click();
  await other.getByRole('button', { name: 'Lake View' }).click();
  await expect(svm(other, 'Lake View')).toBeVisible();

  await expireAt(page, /grievances\/cardData$/);
  await page.reload();
  await expect(other).toHaveURL('/userlogin');
  await logInAgain(page, 'commissioner');
  await expect(svm(other, 'Lake View')).toBeVisible();
  await expect(page.getByRole('button', { name: 'SVM:' })).toHaveText(first);
});

test('a form is emptied when another tab has sent it', async ({ page, context }) => {
  await signIn(page, 'secretary');
  await page.goto('/dustbin/add');
  await page.getByLabel('Location of bin').fill('Below the clock tower');
  await takePhoto(page, 'Photo of the bin (Long view)');
  await takePhoto(page, 'Photo of the bin (Short view)');
  const other = await context.newPage();
  await expect(async () => {
    await other.goto('/dustbin/add');
    await expect(other.locator('app-photo-preview')).toHaveCount(2, { timeout: 2000 });
  }).toPass();
  await press(page, 'ADD BIN');
  await expect(page.getByText('Dustbin Added successfully')).toBeVisible();
  await expect(other.getByLabel('Location of bin')).toHaveValue('');
  await expect(other.locator('app-photo-preview')).toHaveCount(0);
});
