import type { MenuEntry } from '../feature.ts';

/** Screens that ask the server for nothing. */
export const menu: MenuEntry[] = [
  { name: 'About', address: '/app/tabs/about', icon: 'information-circle' },
  { name: 'Account', address: '/account', group: 'More' },
  { name: 'Alerts', address: '/app/tabs/alerts', group: 'More' },
  { name: 'Key Figures', address: '/app/tabs/kpi-dashboard', group: 'More' },
  { name: 'Live Location Tracking', address: '/map/current-location-fetching', group: 'More' },
  { name: 'Map', address: '/grievance/map', group: 'More' },
  { name: 'Signup', address: '/signup', group: 'More' },
  { name: 'Tutorial', address: '/tutorial', group: 'More' },
];
