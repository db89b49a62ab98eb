import { Routes } from '@angular/router';

/** The places where work is done, who does it, and reports of it. */
export const PLACES: Routes = [];
