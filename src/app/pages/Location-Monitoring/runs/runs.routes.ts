import { Routes } from '@angular/router';

/** The tasks of a day and how they are done. */
export const RUNS: Routes = [];
