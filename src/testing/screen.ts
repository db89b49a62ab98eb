import { ActivatedRoute } from '@angular/router';

/** For a screen that stands at an address, as one that is opened over another doesn't. */
export const AT_ITS_ADDRESS = { provide: ActivatedRoute, useValue: { routeConfig: {} } };

/** Brings it into sight. */
export function enter(screen: HTMLElement) {
  screen.querySelector('app-page')!.parentElement!.dispatchEvent(new Event('ionViewWillEnter'));
}
