import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import options from '@icons/options.svg';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { FeedbackListRow } from './feedback.records';

addIcons({ options });

/** Lists the citizens' feedback on their tickets. */
@Component({
  selector: 'app-feedback-lst',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Feedback" menu [(search)]="search" (entered)="load()">
      <ion-button end aria-label="Filter" [disabled]="feedback.isEmpty()" (click)="presentFilter()">
        <ion-icon slot="icon-only" name="options" aria-hidden="true" />
      </ion-button>
      <h2 class="app-heading">Feedback on Tickets</h2>
      <app-load-state
        empty="No Feedback Found"
        noMatchesText="No Feedback Found"
        [loadable]="feedback"
        [visibleRows]="visibleFeedback()"
      >
        @if (excludeTracks().length) {
          <ion-button class="app-next" fill="outline" expand="block" (click)="excludeTracks.set([])">
            Show all categories
          </ion-button>
        }
        <button
          *appVirtualFor="let row of visibleFeedback(); track 'tckt_id'; height: 150"
          type="button"
          class="app-row"
          (click)="presentDetails(row)"
        >
          <span class="head">
            <strong>{{ row.tckt_id }}</strong>
            <app-status-badge [name]="row.tckt_sts_nm" />
          </span>
          <b class="short"
            >{{ row.tckt_ctgry_nm }}{{ row.tckt_sb_ctgry_nm ? '( ' + row.tckt_sb_ctgry_nm + ')' : '' }}</b
          >
          <span class="short">{{ row.lng_dscn_tx }}</span>
          <small>Submitted by {{ row.ctzn_nm }} {{ row.date ? '(' + row.date + ')' : '' }}</small>
        </button>
      </app-load-state>
    </app-page>
  `,
  styles: `
    h2 {
      position: sticky;
      top: 0;
      z-index: 1;
      margin: 0;
      padding: 12px 16px;
      background: var(--app-ground);
    }
    .short {
      display: -webkit-box;
      overflow: hidden;
      -webkit-line-clamp: 2;
      -webkit-box-orient: vertical;
      overflow-wrap: anywhere;
    }
  `,
})
export default class FeedbackLstPage {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);

  protected readonly search = signal('');
  /** Names of the categories that the filter hides. */
  protected readonly excludeTracks = signal<readonly string[]>([]);
  protected readonly feedback = new Loadable<FeedbackListRow[]>([]);
  protected readonly visibleFeedback = computed(() => {
    const rows = this.feedback.value();
    const includedRows = rows.filter((row) => !this.excludeTracks().includes(row.tckt_ctgry_nm ?? ''));
    return searchRows(includedRows, this.search(), (row) => [
      row.tckt_id,
      row.tckt_sts_nm,
      row.tckt_ctgry_nm,
      row.tckt_sb_ctgry_nm,
      row.lng_dscn_tx,
      row.ctzn_nm,
    ]);
  });

  protected load() {
    return this.api.load(this.feedback, 'support/feedback/svm/details');
  }

  protected async presentFilter() {
    const modal = import('./feedback-filter.page').then((m) => m.FeedbackFilterPage);
    const tracks = [...new Set(this.feedback.value().map((row) => row.tckt_ctgry_nm ?? ''))];
    const excludedTracks = this.excludeTracks();
    const excluded: string[] | undefined = await this.modals.open(modal, {
      tracks,
      excludedTracks,
    });
    if (excluded) this.excludeTracks.set(excluded);
  }

  protected async presentDetails(options: FeedbackListRow) {
    const modal = import('./feedback-detail.page').then((m) => m.FeedbackDetailPage);
    await this.modals.open(modal, { options });
  }
}
