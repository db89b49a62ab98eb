import { Routes } from '@angular/router';
import { PLACES } from '@app/pages/daily-work/places/places.routes';
import { PLANTS } from '@app/pages/daily-work/plants/plants.routes';
import { RUNS } from '@app/pages/daily-work/runs/runs.routes';
import type { TicketTopic } from '@app/town/tickets/tickets.records';

declare module '@app/providers/screens/screens' {
  interface OpenedWith {
    '/app/tabs/tickets/Location-Monitoring/Construction': TicketTopic;
  }
}

/** The daily sanitation work: the user's tasks, readings from plants, and the places where work is done. */
export const routes: Routes = [
  ...RUNS,
  ...PLANTS,
  ...PLACES,
  {
    path: 'Construction',
    loadComponent: () =>
      import('@app/pages/daily-work/construction/construction.component').then(
        (m) => m.ConstructionComponent,
      ),
  },
];
