import { Location } from '@angular/common';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavigationCancel, Router, provideRouter, withRouterConfig } from '@angular/router';
import { Subject, filter, firstValueFrom } from 'rxjs';
import { until } from '@testing/server';
import { Session } from '../api-service/session';
import { LoadingOverlay } from '../loading-overlay';
import { CurrentScreen } from './current-screen';
import { KEEP_CHOICES, Screens, rememberedChoice, confirmLeaving } from './screens';

it('Screens.recordOf() returns the record when the user comes back to a screen', async () => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const screens = TestBed.inject(Screens);
  const record = () => screens.recordOf('/app/list');

  await screens.open('app/list', { svm: 501 });
  await screens.open('/ticket?id=7');
  expect(screens.recordOf('/ticket')).toBeUndefined();
  await screens.navigateBack('/app/list');
  expect(record()).toEqual({ svm: 501 });
  await screens.open('/ticket?id=8');
  await screens.openRoot('/app/list');
  expect(record()).toBeUndefined();

  await screens.open('app/list', { svm: 501 });
  TestBed.inject(Session).clear();
  expect(record()).toBeUndefined();
  await screens.openRoot('/login');
  await screens.navigateBack(['app', 'list']);
  expect(record()).toBeUndefined();
});

it('Screens.open() replaces the record when the same screen is opened again', async () => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const screens = TestBed.inject(Screens);
  for (const spot of [1, 2]) {
    await screens.open('/spot', { spot });
    expect(screens.recordOf('/spot')).toEqual({ spot });
  }
});

it('Screens.recordOf() returns the record after a reload of the page', async () => {
  const load = () => {
    TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
    return TestBed.inject(Screens);
  };
  await load().open('/app/list', { svm: 501 });
  await TestBed.inject(Screens).open('/ticket?id=7');

  TestBed.resetTestingModule();
  const screens = load();
  await screens.navigateBack('/app/list');
  expect(screens.recordOf('/app/list')).toEqual({ svm: 501 });
});

it("rememberedChoice() restores the user's choice when they come back to a screen", async () => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const screens = TestBed.inject(Screens);
  TestBed.inject(Router).initialNavigation();
  await screens.open('/app/list');
  const card = TestBed.runInInjectionContext(() => rememberedChoice(() => 1));
  const town = () => TestBed.runInInjectionContext(() => rememberedChoice(() => 1, 'town'));
  town().set(51);
  TestBed.tick();

  // The default may change with the user's record, but the user's choice must stay.
  const own = signal(1);
  const place = TestBed.runInInjectionContext(() => rememberedChoice(own));
  place.set(10);
  own.set(2);
  expect(place()).toBe(10);

  card.set(10);
  await screens.navigateRoot('/ticket');
  await screens.navigateRoot('/app/list', { info: KEEP_CHOICES });
  expect(card()).toBe(10);
  await screens.open('/ticket?id=7');
  await screens.navigateBack('/app/list');
  expect(card()).toBe(10);
  expect(town()()).toBe(51);
  await screens.open('/ticket?id=7');
  TestBed.inject(Location).back();
  await until(() => expect(TestBed.inject(Router).url).toBe('/app/list'));
  expect(card()).toBe(10);
  await screens.open('/ticket?id=7');
  await screens.open('/app/list');
  expect(card()).toBe(1);

  town().set(51);
  TestBed.tick();
  await screens.open('/ticket?id=7');
  TestBed.inject(Session).clear();
  TestBed.inject(Location).back();
  await until(() => expect(TestBed.inject(Router).url).toBe('/app/list'));
  expect(town()()).toBe(1);
});

it('Screens.navigateBack() does nothing while the loading overlay is shown', async () => {
  const [screens, router] = [TestBed.inject(Screens), TestBed.inject(Router)];
  router.resetConfig([
    { path: '', canActivateChild: [confirmLeaving], children: [{ path: '**', children: [] }] },
  ]);
  router.initialNavigation();
  await screens.open('/app/list');
  await screens.open('/app/details');

  const reply = new Subject<void>();
  const waits = TestBed.inject(LoadingOverlay).showDuring(() => firstValueFrom(reply));
  const refused = firstValueFrom(router.events.pipe(filter((it) => it instanceof NavigationCancel)));
  TestBed.inject(Location).back();
  await refused;
  await screens.navigateBack('/app/list');
  expect(router.url).toBe('/app/details');

  reply.next();
  await waits;
  await screens.navigateBack('/app/list');
  expect(router.url).toBe('/app/list');
});

it('Screens.navigateRoot() uses the "root" transition when another navigation is still pending', async () => {
  const [screens, router] = [TestBed.inject(Screens), TestBed.inject(Router)];
  const waits = () => new Subject<boolean>();
  router.resetConfig([
    { path: 'asked', canActivate: [waits], children: [] },
    { path: '**', children: [] },
  ]);
  await screens.open('/form');
  screens.consumeTransition();
  screens.navigateBack('/asked');
  await until(() => expect(router.currentNavigation()).toBeTruthy());
  await screens.navigateRoot('/login');
  expect(screens.consumeTransition().direction).toBe('root');
});

it("Screens.navigateBack() goes back in the browser's history to an earlier screen", async () => {
  const anyScreen = [{ path: '**', children: [] }];
  const asInApp = withRouterConfig({ canceledNavigationResolution: 'computed' });
  TestBed.configureTestingModule({ providers: [provideRouter(anyScreen, asInApp)] });
  const [screens, router] = [TestBed.inject(Screens), TestBed.inject(Router)];
  router.initialNavigation();
  const back = async (expected: string) => {
    TestBed.inject(Location).back();
    await until(() => expect(router.url).toBe(expected));
  };
  for (const address of ['/home', '/list', '/record', '/form']) await screens.open(address);
  await screens.navigateBack('/list');
  expect(router.url).toBe('/list');
  await back('/home');

  await screens.open('/notice');
  await screens.navigateBack('/list');
  expect(router.url).toBe('/list');
  await back('/home');
});

it('Screens.pop() asks about unsaved changes each time the user goes back', async () => {
  const asInApp = withRouterConfig({ canceledNavigationResolution: 'computed' });
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }], asInApp)] });
  const [screens, router] = [TestBed.inject(Screens), TestBed.inject(Router)];
  TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11 } });
  router.initialNavigation();
  for (const address of ['/list', '/ticket?id=1', '/ticket?id=2']) await screens.open(address);
  const asks = vi.fn().mockResolvedValue(true);
  TestBed.inject(CurrentScreen).draftForm = () => ({ confirmLeaving: asks }) as never;
  for (const address of ['/ticket?id=1', '/list']) {
    await screens.pop();
    expect(router.url).toBe(address);
  }
  expect(asks).toHaveBeenCalledTimes(2);
});

it("Screens.navigateBack() opens a screen that the browser's history no longer contains", async () => {
  const asInApp = withRouterConfig({ canceledNavigationResolution: 'computed' });
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }], asInApp)] });
  const [screens, router] = [TestBed.inject(Screens), TestBed.inject(Router)];
  router.initialNavigation();
  await screens.open('/list');
  for (let step = 0; step < 55; step++) await screens.open(`/record/${step}`);
  await screens.navigateBack('/list');
  expect(router.url).toBe('/list');
});
