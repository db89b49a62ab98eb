import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import {
  sendAsColleague,
  changeNextReply,
  loseReply,
  press,
  readPhoneStorage,
  storeWithoutReply,
} from './work.ts';

test('updating a property sends only the changed values', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments');
  await page.getByLabel('Number or usage').fill('4007');
  await page.getByRole('button', { name: /^108704007/ }).click();
  await press(page, 'Edit Assessment');
  await expect(page.getByText('No changes detected')).toBeVisible();

  await press(page, 'Add Owner');
  const owner = page.getByRole('region', { name: 'Owner 2' });
  await owner.getByLabel('Aadhaar Number').fill('999900001111');
  await owner.getByRole('button', { name: 'Fetch' }).click();
  await expect(owner.getByLabel('Owner Name')).toHaveValue('Meena Kumari');
  await page
    .getByRole('button', { name: /remove/i })
    .first()
    .click();
  await expect.poll(() => readPhoneStorage(page)).toContain('building.svg');
  await page.reload();
  await expect(page.locator('app-photo-preview')).toHaveCount(1);
  await expect(owner.getByLabel('Owner Name')).toHaveValue('Meena Kumari');
  await owner.getByLabel('Aadhaar Number').fill('999900001111');
  await owner.getByRole('button', { name: 'Fetch' }).click();
  await expect(page.getByText('Owner details fetched successfully')).toBeVisible();

  const sent = page.waitForRequest(/assessments\/update/);
  await press(page, 'Update Assessment');
  const { data } = (await sent).postDataJSON();
  expect(Object.keys(data).toSorted()).toEqual(['asmnt_id', 'attachments', 'owners']);
  expect([data.attachments.length, data.owners.length]).toEqual([1, 2]);

  await press(page, 'OK');
  await page.locator('ion-segment-button', { hasText: 'Owners' }).click();
  await expect(page.getByText('Meena Kumari')).toBeVisible();
  expect(await readPhoneStorage(page)).not.toContain('999900001111');
});

test('a new property is listed after "Save Assessment"', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments/new');
  for (const list of ['Usage Type', 'Ward', 'Block', 'Locality', 'Admin Ward']) {
    await page.getByRole('button', { name: new RegExp(`^${list}`) }).click();
    await page.locator('app-choices').getByRole('listitem').first().click();
  }
  const typed = {
    ...{ 'Assessment Number': '108709001', 'House Number': '7-12', 'Floor Count': '2' },
    ...{ 'Site Extent': '180', 'Plinth Area': '90', 'Aadhaar Number': '999900001111' },
  };
  for (const [field, value] of Object.entries(typed)) await page.getByLabel(field).fill(value);
  await press(page, 'Fetch');
  await expect(page.getByLabel('Owner Name')).toHaveValue('Meena Kumari');
  await press(page, 'Save Assessment');
  await expect(page.getByText('Assessment has been added successfully')).toBeVisible();
  await press(page, 'OK');
  await page.getByLabel('Number or usage').fill('9001');
  await expect(page.getByRole('button', { name: /^108709001/ })).toBeVisible();
});

test('flats can be linked to a new apartment building and removed again', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments/apartments');
  await press(page, 'Add New Apartment');
  const form = page.locator('app-record-form');
  await form.getByLabel('Property Name').fill('Rose Court');
  await form.getByLabel('Address').fill('Canal Street');
  await form.getByLabel('Number of Floors').fill('3');
  await form.getByLabel('Number of Flats').fill('6');
  await press(page, 'Save Property');
  await page.getByRole('button', { name: /^Rose Court/ }).click();
  await press(page, 'Link Existing Assessments');

  const modal = page.locator('app-add-assessment-modal');
  await modal.getByLabel('Search Assessments').fill('10870402');
  for (const number of [1, 2, 3]) {
    await modal.getByRole('checkbox', { name: `10870402${number}` }).click();
    await modal
      .getByRole('region', { name: `10870402${number}` })
      .getByLabel('Flat No.')
      .fill(`${number}`);
  }
  const asked: string[] = [];
  page.on('request', (it) => asked.push(it.url()));
  await press(page, 'Link Assessments');
  await expect(modal).toHaveCount(0);
  expect(asked.filter((url) => /search|details/.test(url))).toEqual([expect.stringMatching(/10870402$/)]);

  await page.getByRole('button', { name: /^Rose Court/ }).click();
  await press(page, 'View Assessments');
  await expect(page.getByText('3 items')).toBeVisible();
  await press(page, 'Remove 108704022');
  await press(page, 'Remove');
  await expect(page.getByText('2 items')).toBeVisible();

  await press(page, 'Back');
  await page.getByRole('button', { name: /^Rose Court/ }).click();
  await press(page, 'View Assessments');
  await expect(page.getByText('2 items')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Link Existing Assessments' })).toBeHidden();
});

const update = '**/assessments/update/**';

test("updating a property keeps a colleague's other changes", async ({ page }) => {
  await signIn(page, 'secretary');
  const details = '**/assessments/details/1015';
  const owners = [
    { ownr_id: 90015, ownr_nm: 'Anand Rao Garu', ph_nu: '9000010015' },
    { ownr_id: 8, ownr_nm: 'Leela', ph_nu: '9000010099' },
  ];
  // A colleague removes an owner while the form is loading.
  const before = { status: 200, data: { owners } };
  await page.route(details, (route) => route.fulfill({ json: before }), { times: 1 });
  await page.route('**/assessments/formfields', (route) => route.abort(), { times: 1 });
  await page.goto('/assessments/edit/1015');
  await press(page, 'Retry');
  const address = page.getByLabel('Address');
  await expect(address).not.toHaveValue('');
  await expect(page.getByText('No changes detected')).toBeVisible();
  const sent: { asmnt_id: string; owners?: { ownr_nm: string; ph_nu: string }[] }[] = [];
  page.on('request', (it) => {
    if (/assessments\/update/.test(it.url()) && it.method() === 'POST') sent.push(it.postDataJSON().data);
  });

  // The user stops waiting while the app reads the property again: nothing is sent.
  await address.fill('7-3, Lake Road');
  await page.route(details, () => undefined);
  await press(page, 'Update Assessment');
  await press(page, 'Stop waiting');
  await page.unroute(details);
  await page.route(details, (route) => route.abort(), { times: 1 });
  await press(page, 'Update Assessment');
  await expect(page.getByText(/^Not sent: the server did not answer/)).toBeVisible();
  expect(sent).toEqual([]);

  await changeNextReply(page, details, { owners, adrs_txt: 'Opposite the school', flr_ct: 9 });
  await page.getByLabel('Phone Number').fill('9000010016');
  await loseReply(page, update);
  await press(page, 'Update Assessment');
  await expect(
    page.getByText(/^Theirs: Address: Opposite the school, Owner .+: Anand Rao Garu 9000010015\s+Yours: /),
  ).toBeVisible();
  await press(page, 'Save mine');
  await expect(page.getByText('Assessment has been updated successfully')).toBeVisible();
  expect(sent).toHaveLength(1);
  expect(Object.keys(sent[0])).toEqual(['asmnt_id', 'adrs_txt', 'owners', 'attachments']);
  expect(sent[0].owners!.map(({ ownr_nm, ph_nu }) => [ownr_nm, ph_nu])).toEqual([
    [expect.not.stringContaining('Garu'), '9000010016'],
    ['Leela', '9000010099'],
  ]);
});

test('a property update counts as saved when the app was closed before the reply', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments/edit/1016');
  const address = page.getByLabel('Address');
  await expect(address).not.toHaveValue('');
  await address.fill('7-4, Lake Road');
  const stored = storeWithoutReply(page, update);
  await press(page, 'Update Assessment');
  await stored;
  await page.goto('/not-sent/userlogin');
  await expect(page.getByText('It may have been saved already.')).toBeVisible();
  await press(page, 'Open');
  await expect(page.getByText('What you sent last was saved.')).toBeVisible();
  await expect(page.getByText('No changes detected')).toBeVisible();
});

for (const [outcome, id, isKept, isRestarted] of [
  ['updated instead of added again', 1017, true, false],
  ['updated instead of added again when the app was restarted', 1020, true, true],
  ['removed when the user deletes them from the form', 1019, false, false],
  ['removed when the user deletes them and restarts the app', 1025, false, true],
] as const)
  test(`after a lost reply, a new owner is ${outcome}`, async ({ page }) => {
    await signIn(page, 'secretary');
    await page.goto(`/assessments/edit/${id}`);
    await press(page, 'Add Owner');
    const owner = page.getByRole('region', { name: 'Owner 2' });
    await owner.getByLabel('Aadhaar Number').fill('999900001111');
    await owner.getByRole('button', { name: 'Fetch' }).click();
    await expect(owner.getByLabel('Owner Name')).toHaveValue('Meena Kumari');
    // The owner is saved, but the app can't find that out.
    await page.route(update, async (route) => {
      await route.fetch();
      await page.route(`**/assessments/details/${id}`, (route) => route.abort(), { times: 1 });
      await route.abort();
    });
    await press(page, 'Update Assessment');
    await expect(page.getByText('But it may be done already.')).toBeVisible();
    await page.unroute(update);

    if (isKept) {
      await owner.getByLabel('Phone Number').fill('9000020003');
      await expect.poll(() => readPhoneStorage(page)).toContain('9000020003');
      if (isRestarted) await page.reload();
      await expect(owner.getByLabel('Phone Number')).toHaveValue('9000020003');
    } else {
      await press(owner, 'Remove');
      await page.route(update, (route) => route.abort(), { times: 1 });
      await press(page, 'Update Assessment');
      // The message of the first save has more text.
      await expect(page.getByText('Error updating assessment: Unknown error', { exact: true })).toBeVisible();
      if (isRestarted) await page.reload();
      await expect(page.getByText('Owner 1')).toBeVisible();
      await expect(owner).toBeHidden();
    }
    await press(page, 'Update Assessment');
    await press(page, 'OK');
    await page.locator('ion-segment-button', { hasText: 'Owners' }).click();
    await expect(page.getByRole('link', { name: /^90000/ })).toHaveText(
      isKept ? [/./, '9000020003'] : [`${9000009000 + id}`],
    );
    await expect(page.getByText('Meena Kumari')).toHaveCount(Number(isKept));
  });

for (const [outcome, isStored] of [
  ['requested again when the form was not saved', false],
  ['kept on the server when the form was saved', true],
] as const)
  test(`after a lost reply, an Aadhaar number is ${outcome}`, async ({ page }) => {
    const id = isStored ? 1023 : 1024;
    const numbers = ['999900003333', '999900001111'];
    await signIn(page, 'secretary');
    await page.goto(`/assessments/edit/${id}`);
    const owners = [1, 2].map((i) => page.getByRole('region', { name: `Owner ${i}` }));
    const numberOf = (i: number) => owners[i].getByLabel('Aadhaar Number');
    const enterNumbers = async () => {
      for (const [i, number] of numbers.entries()) await numberOf(i).fill(number);
    };
    const expectNone = async () => {
      await expect.poll(() => readPhoneStorage(page)).toContain('Meena Kumari');
      const stored = await readPhoneStorage(page);
      for (const number of numbers) expect(stored).not.toContain(number);
    };
    await press(page, 'Add Owner');
    await enterNumbers();
    await press(owners[1], 'Fetch');
    await owners[1].getByLabel('Phone Number').fill('9000020009');
    await expectNone();

    await page.route(update, async (route) => {
      if (isStored) await route.fetch();
      await page.route(`**/assessments/details/${id}`, (route) => route.abort(), { times: 1 });
      await route.abort();
    });
    await press(page, 'Update Assessment');
    await expect(page.getByText('But it may be done already.')).toBeVisible();
    await expectNone();
    await page.unroute(update);
    await page.reload();
    if (isStored) {
      await expect.poll(() => readPhoneStorage(page)).not.toContain('Meena Kumari');
      await expect(page.getByText('No changes detected')).toBeVisible();
    } else {
      await expect(owners[0].getByText('This number has changed')).toBeVisible();
      await expect(owners[1].getByLabel('Owner Name')).toHaveValue('Meena Kumari');
      await expect(numberOf(1)).toHaveValue('');
      await press(page, 'Update Assessment');
      await expect(numberOf(0)).toBeFocused();
      await enterNumbers();
      await press(page, 'Update Assessment');
      await expect(page.getByText('Assessment has been updated successfully')).toBeVisible();
    }
    const [{ owners: saved }] = await sendAsColleague(page, `assessments/details/${id}`);
    expect(saved.map((it: { aadhaar_nu: string }) => it.aadhaar_nu)).toEqual(numbers);
    expect(saved[1].ph_nu).toBe('9000020009');
  });

test('two owners with the same name and phone number are both saved', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments');
  const [{ owners }] = await sendAsColleague(page, 'assessments/details/1018');
  const known = { owners: [{ ...owners[0], aadhaar_nu: '999900001110' }] };
  await sendAsColleague(page, 'assessments/update/1018', known);
  await page.goto('/assessments/edit/1018');
  // The first owner becomes the son. The father is added again.
  const [son, father] = [1, 2].map((i) => page.getByRole('region', { name: `Owner ${i}` }));
  await son.getByLabel('Aadhaar Number').fill('999900002220');
  await press(page, 'Add Owner');
  await father.getByLabel('Aadhaar Number').fill('999900001110');
  await press(father, 'Fetch');
  for (const field of ['Owner Name', 'Phone Number'])
    await father.getByLabel(field).fill(await son.getByLabel(field).inputValue());
  await page.route(update, (route) => route.abort(), { times: 1 });
  await press(page, 'Update Assessment');
  await expect(page.getByText('Error updating assessment')).toBeVisible();
  await press(page, 'Update Assessment');
  await press(page, 'OK');
  await page.locator('ion-segment-button', { hasText: 'Owners' }).click();
  await expect(page.getByRole('link', { name: /^90000/ })).toHaveCount(2);
});

test('an apartment building is added once after a lost reply', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments/apartments');
  await press(page, 'Add New Apartment');
  const form = page.locator('app-record-form');
  await form.getByLabel('Property Name').fill('Jasmine Court');
  await form.getByLabel('Address').fill('Mill Street');
  await form.getByLabel('Number of Floors').fill('3');
  await form.getByLabel('Number of Flats').fill('6');
  await loseReply(page, '**/assessments/apartments/add');
  await press(page, 'Save Property');
  await expect(page.getByText('Jasmine Court, Mill Street')).toBeVisible();
  await press(page, 'Yes');
  await expect(page.getByText('Property added successfully')).toBeVisible();
  await expect(page.getByRole('button', { name: /^Jasmine Court/ })).toHaveCount(1);

  await page.getByRole('button', { name: /^Jasmine Court/ }).click();
  await press(page, 'Link Existing Assessments');
  const modal = page.locator('app-add-assessment-modal');
  await modal.getByLabel('Search Assessments').fill('108704031');
  await modal.getByRole('checkbox', { name: '108704031' }).click();
  await modal.getByLabel('Flat No.').fill('1');
  await loseReply(page, '**/link/assessments');
  await press(page, 'Link Assessments');
  await expect(page.getByText('Assessments successfully linked to apartment')).toBeVisible();

  await page.goto('/assessments/apartments/1001/assessments');
  await loseReply(page, '**/apartments/remove-assessment');
  await press(page, 'Remove 108704102');
  await press(page, 'Remove');
  await expect(page.getByText('Assessment removed successfully')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Remove 108704102' })).toHaveCount(0);
});
