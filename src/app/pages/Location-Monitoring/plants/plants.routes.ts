import { Routes } from '@angular/router';

/** What plants measure, and new places. */
export const PLANTS: Routes = [];
