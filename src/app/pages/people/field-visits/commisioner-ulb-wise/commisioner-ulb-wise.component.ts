import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import locationOutline from '@icons/location-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { currentDay, shownDay } from '@app/ui/shown-day';
import { formatDate } from '@app/providers/days';
import { FieldVisit } from '../field-visits.records';
import { VisitHistoryComponent } from '../visit-history/visit-history.component';
import { groupVisitsByDay } from '../visits-by-day';

addIcons({ locationOutline });

/** Shows a commissioner's field visits, today's and earlier ones. */
@Component({
  selector: 'app-commisioner-ulb-wise',
  imports: [UI_COMPONENTS, VisitHistoryComponent],
  template: `
    <app-page
      heading="Commissioner Field Visit"
      back="/app/tabs/commisioners/field/visit/state-wise"
      (entered)="load()"
    >
      @if (commissioner(); as commissioner) {
        <p>
          <ion-icon name="location-outline" aria-hidden="true" />
          ULB - {{ commissioner.ulb_nm }}-({{ dayText() }})
        </p>
        @if (visits.isEmpty() && visits.state() === 'ready') {
          <h2 class="app-heading">Previous Visits</h2>
        }
        <app-load-state [loadable]="visits" empty="No visits yet.">
          @if (todaysVisits().length) {
            <h2 class="app-heading">Today's Visits</h2>
            <app-visit-history isAlwaysExpanded pinText="your location" [days]="todaysVisits()" />
          }
          <h2 class="app-heading">Previous Visits</h2>
          <app-visit-history pinText="your location" [days]="earlierVisits()" />
        </app-load-state>
      } @else {
        <app-empty-state text="Choose a commissioner from the list." />
      }
    </app-page>
  `,
  styles: `
    p {
      margin: 16px;
      overflow-wrap: anywhere;
    }
    ion-icon {
      vertical-align: -2px;
    }
  `,
})
export default class CommisionerUlbWiseComponent {
  private readonly api = inject(Api);
  private readonly listParams = openedRecord<'/app/tabs/commisioners/field/visit/ulb-wise'>();

  protected readonly commissioner = computed(() => this.listParams()?.data);
  private readonly todaysDate = currentDay();
  private readonly date = shownDay({ requestedDay: () => this.listParams()?.date });
  protected readonly dayText = computed(() => formatDate(this.date(), 'dayOfReport'));

  protected readonly visits = new Loadable<FieldVisit[]>([]);
  private readonly visitDays = computed(() => groupVisitsByDay(this.visits.value()));
  protected readonly todaysVisits = computed(() =>
    this.visitDays().filter(({ day }) => day === this.todaysDate()),
  );
  protected readonly earlierVisits = computed(() =>
    this.visitDays().filter(({ day }) => day < this.todaysDate()),
  );

  protected load() {
    const data = this.commissioner();
    if (!data) return;
    const post = { ulb_id: data.ulb_id, date: this.date(), pstn_id: data.pstn_id };
    this.api.load(this.visits, 'CmsnrVst/cmsnr-fld-vst/get-fld-vsts', { post });
  }
}
