import type { Screen } from '../screen.ts';

export const screens: Screen[] = [['/app/tabs/notifications', 'secretary', 'New ticket for you']];
