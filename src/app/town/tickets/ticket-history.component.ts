import { Component, computed, inject, input, output } from '@angular/core';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { createHistoryEntry } from './history';
import { TicketHistoryGroup } from './tickets.records';

@Component({
  selector: 'app-ticket-history',
  imports: [UI_COMPONENTS],
  template: `
    <h2 class="app-heading">{{ 'History' | translate }}</h2>
    <app-load-state [loadable]="history()" empty="No History">
      <app-timeline
        [entries]="entries()"
        (locationTapped)="showMap($event.group)"
        (opened)="showAttachments($event.group)"
      />
    </app-load-state>
  `,
})
export class TicketHistoryComponent {
  private readonly modals = inject(Modals);

  readonly history = input.required<Loadable<TicketHistoryGroup[]>>();
  /** For service requests: shows names without positions. */
  readonly isService = input(false);
  /** Emits when the user returns from a map. Reload the ticket then: it may have changed meanwhile. */
  readonly mapClosed = output();

  protected readonly entries = computed(() =>
    this.history()
      .value()
      .map((group) => createHistoryEntry(group, this.isService())),
  );

  protected async showMap(details: TicketHistoryGroup) {
    const map = import('@app/ui/map/map.page').then((m) => m.MapPage);
    await this.modals.open(map, { details });
    this.mapClosed.emit();
  }

  protected async showAttachments(details: TicketHistoryGroup) {
    const images = import('./grievance-images.component').then((m) => m.GrievanceImagesComponent);
    const photos = details.atchmnts?.filter(({ atcht_url_tx }) => atcht_url_tx);
    await this.modals.open(images, { photos, details });
  }
}
