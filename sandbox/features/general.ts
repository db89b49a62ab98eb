import type { MenuEntry } from '../feature.ts';

/** Screens that ask the server for nothing. */
export const menu: MenuEntry[] = [{ name: 'About', address: '/app/tabs/about', icon: 'information-circle' }];
