import { settings } from './settings';

export const environment = { ...settings, production: true };
