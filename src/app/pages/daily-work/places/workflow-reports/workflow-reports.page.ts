import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { shownDay } from '@app/ui/shown-day';
import { searchRows } from '@app/ui/search-rows';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { CategoryTaskStatus, LocationGroup, PlaceListParams, SvmTaskReport } from '../places.records';

/** The tasks of one day, counted by secretariat and kind of place. */
@Component({
  selector: 'app-workflow-reports',
  imports: [UI_COMPONENTS],
  template: `
    <app-page menu heading="Task status reports" [(search)]="search" (entered)="load()">
      <app-day-picker asFilter label="Select Date" format="server" [(value)]="day" (confirmed)="load()" />
      <app-load-state [loadable]="reports" [visibleRows]="visibleReports()">
        <ion-card *appVirtualFor="let svm of visibleReports(); track 'svm_id'; height: cardHeightOf">
          <h2>{{ svm.svm_nm }}</h2>
          <app-area-table
            numberHeading=""
            [columns]="columns"
            [rows]="svm.counts ?? []"
            (opened)="open(svm, $event)"
          />
        </ion-card>
      </app-load-state>
    </app-page>
  `,
  styles: `
    ion-card {
      font-size: 1rem;
    }
    h2 {
      margin: 0;
      padding: 16px;
      font-size: 1.125rem;
      font-weight: 700;
    }
  `,
})
export default class WorkflowReportsPage {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);

  protected readonly day = shownDay();
  protected readonly search = signal('');
  protected readonly reports = new Loadable<SvmTaskReport[]>([]);
  protected readonly visibleReports = computed(() =>
    searchRows(this.reports.value(), this.search(), ({ svm_nm, counts }) => [
      svm_nm,
      ...(counts ?? []).map((it) => it.fnce_ctgry_nm),
    ]),
  );
  protected readonly columns: AreaColumn<CategoryTaskStatus>[] = [
    ['Category Name', ({ fnce_ctgry_nm }) => fnce_ctgry_nm || 'NO points created'],
    // Plain keys, such as 'tl_pt_ct', would show 0 for a missing number.
    ['Total points', ({ tl_pt_ct }) => tl_pt_ct],
    ['Task created', ({ tl_tsk_ct }) => tl_tsk_ct],
    ['Task completed', ({ cmpltd_tsk_ct }) => cmpltd_tsk_ct],
  ];
  protected readonly cardHeightOf = ({ counts }: SvmTaskReport) => 152 + 74 * (counts?.length ?? 0);

  protected load() {
    const post = { filerlist: [] };
    return this.api.load(this.reports, route`wf/wrd/svm/reports/details/${this.day()}`, { post });
  }

  /** Opens the list of places when the user taps a row. */
  protected async open({ svm_id }: SvmTaskReport, category: CategoryTaskStatus) {
    const date = this.day();
    const rte = route`wf/fncs/dtls/${category.fnce_ctgry_id}/${svm_id}/${date}`;
    const failed = 'The locations could not be loaded.';
    const places = await this.api.list<LocationGroup>(rte, { overlay: true, failed });
    if (places === undefined) return;
    if (!places?.length)
      return this.messages.toast('No records found to display ', 3000, {
        hasDismissButton: true,
        outcome: 'news',
      });
    const record: PlaceListParams = { ...category, report: { svm_id, date, places } };
    await this.screens.open(`${SANITARY_PATH}/CategoryDetails`, record);
  }
}
