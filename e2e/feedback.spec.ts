import { signIn } from './session.ts';
import { expect, test } from './test.ts';

test('feedback is sent once after a double tap', async ({ page }) => {
  const posts: { qstns: { details: object[] }[] }[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/feedback/answers')) posts.push(request.postDataJSON().data);
  });
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/services');
  await page.getByRole('button', { name: 'Redressed' }).click();
  await page.getByText('310001').click();
  await page.getByRole('button', { name: 'Feedback', exact: true }).click();

  const yes = page.getByRole('radio', { name: 'Yes' });
  await page.getByLabel('Your Comment').fill('Come again in May');
  const reset = async () => {
    await page.getByRole('button', { name: 'Reset' }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Reset' }).click();
  };
  await yes.click();
  await page.route('**/feedback/questions/*', (route) => route.abort(), { times: 1 });
  await reset();
  await expect(page.getByText('This may be out of date')).toBeVisible();
  await expect(yes).toBeChecked();
  await reset();
  await expect(yes).not.toBeChecked();
  await yes.click();
  await page.getByLabel('After how many days').fill('2');
  await page.getByLabel('What did you pay').fill('812.5');
  await page.getByLabel('Who came?').fill('Two men with a cart');
  await page.getByLabel('మీ అభిప్రాయం').fill('చాలా బాగుంది');
  await expect(page.getByText('Not rated yet')).toBeVisible();
  await page.getByRole('radio', { name: '4 stars' }).press('ArrowRight');
  await expect(page.getByRole('radio', { name: '5 stars' })).toBeChecked();

  await page.getByRole('button', { name: 'Submit' }).dblclick();
  await expect(page.getByText('Thanks for providing feedback')).toBeVisible();
  await expect(page).toHaveURL(/tabs\/feedback$/);
  await page.goBack();
  await expect(page).toHaveURL(/services\/details/);
  await page.goForward();
  expect(posts).toHaveLength(1);
  const parts = posts[0].qstns.flatMap(({ details }) => details);
  const answers = [{ optn_id: '1' }, { valve: 2 }, { valve: 812.5 }, { valve: 'Two men with a cart' }];
  expect(parts).toMatchObject([...answers, { valve: 'చాలా బాగుంది' }]);
  expect(posts[0]).toMatchObject({ rate: 5, cmnt_tx: 'Come again in May' });

  await page.getByRole('button', { name: /^310001/ }).click();
  await expect(page.getByText('Two men with a cart')).toBeVisible();
});
