import { settings } from './settings';

/** Without a phone around it: the web view's own requests, and test data for photos and positions. */
export const environment = { ...settings, production: false };
