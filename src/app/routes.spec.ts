import { Routes } from '@angular/router';
import { routes } from './app.routes';

/** The addresses whose routes say that the position is followed there. */
async function followedIn(routes: Routes, above = ''): Promise<string[]> {
  const found = routes.map(async ({ path, data, children, loadChildren }) => {
    const address = path ? `${above}/${path}` : above;
    const below = children ?? ((await loadChildren?.()) as Routes | undefined) ?? [];
    return [...(data?.['followed'] ? [address] : []), ...(await followedIn(below, address))];
  });
  return (await Promise.all(found)).flat();
}

it('the position is followed on these screens', async () => {
  expect((await followedIn(routes)).sort()).toEqual([
    '/BlackSpotMonitoring',
    '/BlackSpotMonitoring/add',
    '/BlackSpotMonitoring/bsms-map',
    '/app/tabs/commisioners/field/visit',
    '/app/tabs/tickets',
    '/bulkwaste/add-bwg',
    '/dog-birth-control',
    '/dog-birth-control/add-dogs',
    '/dog-birth-control/dbc-smry',
    '/dustbin/add',
    '/green-coverage',
    '/green-coverage/add',
    '/green-coverage/details',
    '/map/current-location-fetching',
    '/parks',
    '/public-wells',
    '/strom-water-drains/add-strom-water',
    '/water-bodies',
  ]);
});
