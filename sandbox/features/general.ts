import type { MenuEntry } from '../feature.ts';

/** The menu entry of a screen that sends no requests. */
export const menu: MenuEntry[] = [{ name: 'About', address: '/app/tabs/about', icon: 'information-circle' }];
