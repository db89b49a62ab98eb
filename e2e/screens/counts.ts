import type { Screen } from '../screen.ts';

export const screens: Screen[] = [['/app/tabs/home', 'commissioner', '89.13%']];
