import type { Screen } from '../screen.ts';

export const screens: Screen[] = [['/assessments', 'secretary', '108704001']];
