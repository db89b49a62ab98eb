import { inject } from 'vitest';
import { devRoutes } from '@environment';
import { listRoutes, loadScreens } from '@testing/routes';
import { routes } from './app.routes';
import { toAppAddress } from './providers/screens/address-aliases';

declare module 'vitest' {
  interface ProvidedContext {
    /** the addresses that `e2e/screens.spec.ts` opens */
    tried: string[];
    /** the addresses that docs/server.md lists */
    listed: string[];
    /** the addresses in the mock server's menu and dashboard cards; cards also have a key */
    named: [address: string, key?: string][];
  }
}

const all = listRoutes(routes.filter((it) => !devRoutes.includes(it)));

it('only the expected routes have `tracksLocation`', async () => {
  const followed = (await all).filter(([, { data }]) => data?.['tracksLocation']);
  expect(
    followed.map(([address]) => address).sort(),
    'A form with `userLocation` needs no `tracksLocation`',
  ).toEqual([
    '/BlackSpotMonitoring',
    '/BlackSpotMonitoring/add',
    '/BlackSpotMonitoring/bsms-map',
    '/app/tabs/commisioners/field/visit',
    '/app/tabs/tickets',
    '/dog-birth-control',
    '/dog-birth-control/add-dogs',
    '/dog-birth-control/dbc-smry',
    '/green-coverage',
    '/green-coverage/add',
    '/green-coverage/details',
    '/map/current-location-fetching',
    '/parks',
    '/public-wells',
    '/water-bodies',
  ]);
});

it('e2e/screens/ contains every screen of the app', async () => {
  const tried = inject('tried').map((address) => address.replace(/\?.*|^\/kostelvimrodi(?=\/|$)/g, ''));
  const isTried = (address: string) => {
    const pattern = new RegExp(`^${address.replace('**', '.*').replace(/:\w+/g, '[^/]+')}$`);
    return tried.some((it) => pattern.test(it));
  };
  const screens = await loadScreens(await all);
  const seen = new Set(screens.filter(([address]) => isTried(address)).map(([, screen]) => screen));
  const untried = screens.filter(([, screen]) => !seen.has(screen));
  expect(untried, 'Missing in e2e/screens/').toEqual([]);
});

it('docs/server.md lists every screen that the server can open', async () => {
  const own = new Set((await loadScreens(await all)).map(([address]) => address));
  const listed = inject('listed');
  const unknown = listed.filter((it) => !own.has(it.replace(/^\/kostelvimrodi/, '')) && !own.has(it));
  expect(unknown, 'Listed there, but no screen of the app').toEqual([]);
  const named = inject('named').map(([address, key]) => {
    const whole = address.replace(/^\/?/, '/');
    return listed.includes(whole) ? whole : (toAppAddress(address, key) ?? whole);
  });
  const unlisted = named.filter((it) => !listed.includes(it));
  expect(unlisted, 'Missing in docs/server.md').toEqual([]);
});
