import { Routes } from '@angular/router';
import { settings } from './settings';

export const environment = { ...settings, production: true };

export const devRoutes: Routes = [];
