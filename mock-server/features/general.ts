import type { MenuEntry } from '../feature.ts';

export const menu: MenuEntry[] = [{ name: 'About', address: '/app/tabs/about', icon: 'information-circle' }];
