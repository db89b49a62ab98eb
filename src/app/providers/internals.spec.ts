import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter, withRouterConfig } from '@angular/router';
import { modalController } from '@ionic/core/components';
import { defineCustomElement as defineIcon } from '@ionic/core/components/ion-icon.js';
import { defineCustomElement as defineMenu } from '@ionic/core/components/ion-menu.js';
import { until } from '@testing/server';
import { addIcons } from './icons';
import { setModalLabel, findOpenMenu, historyIndex } from './internals';

it('historyIndex() grows by one with each opened screen', async () => {
  const asInApp = withRouterConfig({ canceledNavigationResolution: 'computed' });
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }], asInApp)] });
  const [history, router] = [TestBed.inject(Location), TestBed.inject(Router)];
  router.initialNavigation();
  await router.navigateByUrl('/list');
  const list = historyIndex(history);
  await router.navigateByUrl('/record');
  expect(historyIndex(history)).toBe(list + 1);
  history.back();
  await until(() => expect(router.url).toBe('/list'));
  expect(historyIndex(history)).toBe(list);
});

it("setModalLabel() sets the modal's label for screen readers", async () => {
  const modal = await modalController.create({ component: 'div' });
  await modal.present();
  setModalLabel(modal, 'Benches');
  expect(modal.shadowRoot?.querySelector('[aria-modal=true]')?.ariaLabel).toBe('Benches');
});

it('findOpenMenu() returns the side menu only while it is open', async () => {
  defineMenu();
  document.body.insertAdjacentHTML(
    'beforeend',
    '<ion-menu content-id="screen"></ion-menu><main id="screen" />',
  );
  const menu = document.querySelector('ion-menu')!;
  await menu.open(false);
  expect(findOpenMenu()).toBe(menu);
  await menu.close(false);
  expect(findOpenMenu()).toBeNull();
  menu.remove();
});

it('addIcons() lets <ion-icon> draw an icon by its name', async () => {
  defineIcon();
  addIcons({ emptyRing: '<svg xmlns="http://www.w3.org/2000/svg"><circle r="7" /></svg>' });
  document.body.insertAdjacentHTML('beforeend', '<ion-icon name="empty-ring"></ion-icon>');
  const icon = document.querySelector('ion-icon')!;
  await until(() => expect(icon.shadowRoot?.querySelector('circle')).toBeTruthy());
  icon.remove();
});
