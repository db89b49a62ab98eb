import type { Locator } from '@playwright/test';
import { signIn } from './session';
import { expect, test } from './test.ts';
import { sendAsColleague, press } from './work';

const HERE = { lat: 16.506, lng: 80.628 };
/** Pixels per degree of longitude at the map's highest zoom level. */
const DEGREE = (256 * 2 ** 20) / 360;

async function spot(map: Locator, north: number, east: number) {
  const { width, height } = (await map.boundingBox())!;
  const up = (north * DEGREE) / Math.cos((HERE.lat * Math.PI) / 180);
  return { x: width / 2 + (east / 1e4) * DEGREE, y: height / 2 - up / 1e4 };
}

test("a boundary's corners snap to the neighbour's wall", async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments/details/1061');
  await press(page, 'Draw Boundaries');
  const map = page.locator('app-boundary-drawing').getByRole('region', { name: 'Map' });

  await page.getByRole('button', { name: 'Draw Boundary' }).click();
  // A new outline starts at zoom level 18. Zoom in to 20.
  for (const count of [1, 2]) {
    await map.getByRole('button', { name: 'Zoom in' }).click();
    // The new tiles appear as the animation starts. Until it ends, the map ignores taps on the button.
    await expect(map.locator(`.leaflet-tile[src*="/${18 + count}/"]`).first()).toBeVisible();
    await expect(map.locator('.leaflet-zoom-anim')).toHaveCount(0);
  }
  await map.click({ position: await spot(map, 0.5, 2) });
  await expect(page.getByText('Cannot place points inside existing boundaries')).toBeVisible();
  // Two corners are so close to the neighbour's wall that they snap to it.
  for (const [north, east] of [
    [1, -0.9],
    [1.1, 0.9],
    [-1.1, 0.95],
    [-1, -0.9],
  ]) {
    // A double tap adds only one corner.
    await map.dblclick({ position: await spot(map, north, east) });
  }
  await expect(page.getByText(/^Area: 4\d\d/)).toBeVisible();
  // A tap on a corner adds no second corner, even after a pause.
  await page.waitForTimeout(600);
  await map.click({ position: await spot(map, -1, -0.9) });

  const posted = () => page.waitForRequest((it) => it.method() === 'POST' && it.url().endsWith('/boundary'));
  const first = posted();
  await page.getByRole('button', { name: 'Finish Drawing' }).click();
  const { data } = (await first).postDataJSON();
  expect(data).toMatchObject({ asmnt_id: '1061', elmnt_id: null });
  expect(data.boundary_coordinates).toHaveLength(4);
  const [, north, south] = data.boundary_coordinates;
  expect([north, south].flat().map((it: number) => it.toFixed(6))).toEqual([
    '16.506100',
    '80.628100',
    '16.505900',
    '80.628100',
  ]);
  await expect(page.getByText('Boundary saved successfully')).toBeVisible();
  await expect(page.getByText('Boundary saved successfully')).toBeHidden();

  await press(page, 'Draw Boundaries');
  await page.getByRole('button', { name: 'Edit Boundary' }).click();
  const corner = page.getByRole('img', { name: 'Point 4' });
  const { x, y, width, height } = (await corner.boundingBox())!;
  await page.mouse.move(x + width / 2, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2 - 10, y + height / 2 + 30, { steps: 5 });
  await page.mouse.up();
  const second = posted();
  await page.getByRole('button', { name: 'Finish Drawing' }).click();
  const again = (await second).postDataJSON().data;
  expect(again.elmnt_id).toBeTruthy();
  expect(again.boundary_coordinates.slice(0, 3)).toEqual(data.boundary_coordinates.slice(0, 3));
  expect(again.boundary_coordinates[3][0]).toBeLessThan(data.boundary_coordinates[3][0]);
  await expect(page.getByText('Boundary saved successfully')).toBeVisible();
});

test('dragging a boundary corner moves only that corner when others are close', async ({ page }) => {
  await signIn(page, 'secretary');
  const { lat, lng } = HERE;
  // Three metres in degrees: the width of a small shop.
  const side = 0.000028;
  const shop = [
    [lat, lng],
    [lat, lng + side],
    [lat - side, lng + side],
    [lat - side, lng],
  ];
  const stored = { status: 200, data: [{ elmnt_id: 99, bndry_jsn: JSON.stringify(shop) }] };
  await page.route('**/assessments/1061/boundary', (route) => route.fulfill({ json: stored }));
  await page.goto('/assessments/details/1061');
  await press(page, 'Draw Boundaries');
  await page.getByRole('button', { name: 'Edit Boundary' }).click();
  // Close the message, which may cover the corner.
  const message = page.getByText(/^Editing mode enabled/);
  await message.click();
  await expect(message).toBeHidden();
  const { x, y, width, height } = (await page.getByRole('img', { name: 'Point 1' }).boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touch = (type: string, ...by: number[]) =>
    finger.send('Input.dispatchTouchEvent', {
      type: type as 'touchMove',
      touchPoints: by.map((it) => ({ x: x + width / 2 - it, y: y + height / 2 - it })),
    });
  await touch('touchStart', 0);
  await page.waitForTimeout(400); // a long press picks up the corner
  for (const by of [10, 20, 40]) await touch('touchMove', by);
  await touch('touchEnd');
  const saved = page.waitForRequest((it) => it.method() === 'POST' && it.url().endsWith('/boundary'));
  await page.getByRole('button', { name: 'Finish Drawing' }).click();
  const { boundary_coordinates: outline } = (await saved).postDataJSON().data;
  expect(outline.slice(1)).toEqual(shop.slice(1));
  expect(outline[0][0]).toBeGreaterThan(lat);
});

test('saving a new boundary updates the one that a colleague has just added', async ({ page }) => {
  await signIn(page, 'secretary');
  // The user can draw even if the stored outline can't be loaded.
  const stored: { status: number; data?: object[] } = { status: 500 };
  await page.route('**/assessments/1071/boundary', (route) => route.fulfill({ json: stored }));
  await page.goto('/assessments/details/1071');
  await press(page, 'Draw Boundaries');
  const map = page.locator('app-boundary-drawing').getByRole('region', { name: 'Map' });
  const pencil = page.getByRole('button', { name: 'Draw Boundary' });
  await pencil.click();
  // The user sets a wrong first corner, and starts again.
  await map.click({ position: { x: 160, y: 200 } });
  await pencil.click();
  await expect(pencil).toHaveAttribute('aria-pressed', 'false');
  await pencil.click();
  for (const [i, [x, y]] of [
    [120, 60],
    [200, 60],
    [200, 140],
  ].entries()) {
    // The app ignores taps right after something has moved, so tap again if needed.
    await expect(async () => {
      await map.click({ position: { x, y } });
      await expect(page.getByRole('img', { name: `Point ${i + 1}` })).toBeVisible({ timeout: 1000 });
    }).toPass();
  }
  await expect(page.getByText(/^Area: /)).toBeVisible();

  const area = [16, 17].flatMap((lat) => [80, 81].map((lng) => [lat, lat === 16 ? lng : 161 - lng]));
  const drawn = [{ elmnt_id: 98, bndry_jsn: JSON.stringify(area) }];
  const neighbours = '**/nearby-polygons/**';
  await page.route(neighbours, (route) => route.fulfill({ json: { status: 200, data: drawn } }), {
    times: 1,
  });
  await page.getByRole('button', { name: 'Finish Drawing' }).click();
  await expect(page.getByText(/^Boundary overlaps with existing/)).toBeVisible();

  const theirs = { elmnt_id: 99, bndry_jsn: '[[16.5,80.6],[16.5,80.7],[16.6,80.7]]' };
  Object.assign(stored, { status: 200, data: [theirs] });
  const posted = page.waitForRequest((it) => it.method() === 'POST' && it.url().endsWith('/boundary'));
  await page.getByRole('button', { name: 'Finish Drawing' }).click();
  await expect(page.getByText('A colleague has changed this, too')).toBeVisible();
  await press(page, 'Save mine');
  expect((await posted).postDataJSON().data).toMatchObject({
    elmnt_id: 99,
    boundary_coordinates: [{}, {}, {}],
  });
});

test("the map opens at a building's boundary when the building has no coordinates", async ({ page }) => {
  await signIn(page, 'secretary');
  const plot = (west: number, east: number) =>
    [
      [1, west],
      [1, east],
      [-1, east],
      [-1, west],
    ].map(([up, right]) => [17.506 + up / 1e4, 81.628 + right / 1e4]);
  const rows = (...plots: number[][][]) => ({
    json: { status: 200, data: plots.map((it, i) => ({ elmnt_id: i + 1, bndry_jsn: JSON.stringify(it) })) },
  });
  // The stored outline of this building overlaps the neighbour's.
  await page.route('**/assessments/9/boundary', (route) => route.fulfill(rows(plot(-2, 0.5))));
  let isLost = true;
  await page.route('**/nearby-polygons/17.506*/81.627*/9', (route) =>
    isLost ? route.abort() : route.fulfill(rows(plot(-2, 0.5), plot(0, 2))),
  );
  await page.goto('/assessments/boundary-drawing?apartmentId=9&lat=0&lng=0');
  await expect(page.getByText("The neighbours' boundaries are missing.")).toBeVisible();
  await expect(page.getByRole('img', { name: 'Property' })).toHaveCount(0);
  await press(page, 'Save');
  await expect(page.getByText(/could not be loaded. This one may overlap/)).toBeVisible();
  await press(page, 'Cancel');
  await expect(page.locator('ion-alert')).toHaveCount(0);
  isLost = false;
  await press(page, 'Try Again');
  await expect(page.getByText('ID: 2')).toBeVisible();

  const posted = page.waitForRequest((it) => it.method() === 'POST' && it.url().endsWith('/boundary'));
  await press(page, 'Save');
  expect((await posted).postDataJSON().data).toMatchObject({ aprtmnt_id: '9', elmnt_id: 1 });
});

test('saving a boundary asks first when a colleague has changed it', async ({ page }) => {
  await signIn(page, 'secretary');
  const posts: { boundary_coordinates: number[][] }[] = [];
  page.on('request', (it) => {
    if (it.method() === 'POST' && it.url().endsWith('/boundary')) posts.push(it.postDataJSON().data);
  });
  const neighbours = '**/nearby-polygons/**';
  await page.route(neighbours, () => undefined);
  await page.goto('/assessments/boundary-drawing?apartmentId=1052&lat=16.506&lng=80.6282');
  await page.getByRole('button', { name: 'Edit Boundary' }).click();
  const corner = page.getByRole('img', { name: 'Point 1' });
  const { x, y, width, height } = (await corner.boundingBox())!;
  await page.mouse.move(x + width / 2, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2 - 10, y + height / 2 - 30, { steps: 5 });
  await page.mouse.up();
  await press(page, 'Save');
  await press(page, 'Stop waiting');
  await page.unroute(neighbours);
  expect(posts).toEqual([]);

  const [{ elmnt_id, bndry_jsn }] = await sendAsColleague(page, 'assessments/1052/boundary');
  const plot: number[][] = JSON.parse(bndry_jsn);
  const theirs = plot.with(2, [plot[2][0] - 0.00002, plot[2][1]]);
  await sendAsColleague(page, 'assessments/boundary', { elmnt_id, boundary_coordinates: theirs });

  await page.reload();
  await expect(page.getByText('What you entered is back.')).toBeVisible();
  await press(page, 'Save');
  await expect(page.getByText(/^Theirs: Area: [\d.]+ sq.m, Location: .+\s+Yours: Area: /)).toBeVisible();
  expect(posts).toEqual([]);
  await press(page, 'Save mine');
  await expect(page.getByText('Boundary saved successfully')).toBeVisible();
  const [first, ...others] = posts[0].boundary_coordinates;
  expect(first[0]).toBeGreaterThan(plot[0][0]);
  expect(others).toEqual(plot.slice(1));
  await expect(page).toHaveURL('/assessments/apartments');
});
