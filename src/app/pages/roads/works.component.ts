import { Component, input, output } from '@angular/core';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { RoadWork, prefixCapitalWorkId } from './roads.records';

/** A list of works on a secretariat's roads. */
@Component({
  selector: 'app-works',
  imports: [UI_COMPONENTS],
  template: `
    <app-load-state [loadable]="works()" [visibleRows]="visibleWorks()" [empty]="emptyText()">
      <button
        *appVirtualFor="let work of visibleWorks(); track idOf; height: 130"
        type="button"
        class="app-row"
        (click)="opened.emit(work)"
      >
        <span class="head">
          <span>Work ID : {{ work.wrk_id }}</span>
          @if (work.pthle_sts_nm; as status) {
            <app-status-badge [name]="status" />
          }
        </span>
        <strong>{{ work.wrk_nm || '–' }}</strong>
        <span>{{ countLabel() }} {{ work.pt_ct }}</span>
        <small>Created on {{ work.date }}</small>
      </button>
    </app-load-state>
  `,
})
export class WorksComponent<Work extends RoadWork> {
  readonly works = input.required<Loadable<Work[]>>();
  readonly visibleWorks = input.required<readonly Work[]>();
  readonly emptyText = input.required<string>();
  /** A label, such as "No.of Potholes". */
  readonly countLabel = input.required<string>();

  readonly opened = output<Work>();

  protected readonly idOf = (work: Work) => prefixCapitalWorkId(work.wrk_id, work);
}
