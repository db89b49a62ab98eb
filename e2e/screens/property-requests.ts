import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/planning', 'secretary', 'Venkat Rao / 9000000131'],
  ['/planning/unassessed', 'secretary', 'Close This Case', { taps: ['Owner - Venkat Rao / 9000000131'] }],
  ['/planning/unassessed', 'secretary', 'Is Initated by Owner ?', { taps: ['Add'] }],
  ['/planning/underassessed', 'secretary', 'సుజాత'],
  ['/planning/underassessed', 'secretary', 'Fetch owner details', { taps: ['Add'] }],
];
