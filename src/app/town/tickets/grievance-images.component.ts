import { UI_COMPONENTS } from '@app/ui/ui-components';
import { TicketHistoryGroup, TicketHistoryItem } from './tickets.records';
import { Component, input } from '@angular/core';

/** The pictures and recordings of one action in a ticket's history. */
@Component({
  selector: 'app-grievance-images',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Images">
      @for (item of photos(); track $index) {
        <ion-card>
          <app-attached-file [url]="item.atcht_url_tx" [type]="item.fl_type" />
          <p>
            <span>Date : {{ details()?.chng_dt }}</span>
            <span>By : {{ details()?.fst_nm }}</span>
          </p>
        </ion-card>
      } @empty {
        <app-empty-state text="No images" />
      }
    </app-page>
  `,
  styles: `
    p {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: 4px 16px;
      margin: 12px 16px;
      color: var(--app-ink);
    }
  `,
})
export class GrievanceImagesComponent {
  readonly photos = input<TicketHistoryItem[]>([]);
  readonly details = input<TicketHistoryGroup>();
}
