import { ORGANISATION_NAMES } from '../../src/app/providers/names.ts';
import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/account', '-', 'Account'],
  ['/app/tabs/about', 'secretary', ORGANISATION_NAMES.about.government],
  ['/app/tabs/kpi-dashboard', 'secretary', 'Key Figures'],
  ['/not-sent/userlogin', 'secretary', 'Nothing is waiting to be sent.'],
  ['/signup', '-', 'Create'],
  ['/support', '-', 'Enter your support message below'],
  ['/tutorial', '-', 'Skip'],
];
