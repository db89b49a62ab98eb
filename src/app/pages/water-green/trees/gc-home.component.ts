import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import hourglass from '@icons/hourglass.svg';
import warning from '@icons/warning.svg';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { ownerSelection } from '@app/town/svm-choice/owner-selection';
import { SvmChoiceComponent } from '@app/town/svm-choice/svm-choice.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { searchRows } from '@app/ui/search-rows';
import { GcRoad } from './trees.records';
import { Share, roadsRoute, totalsOf } from './walk';

addIcons({ checkmarkCircle, hourglass, warning });

const toShareFigure = ({ count, percent }: Share) => ({ value: count, note: `${percent}%` });

/** The secretariat's roads, with the numbers of their trees. */
@Component({
  selector: 'app-gc-home',
  imports: [UI_COMPONENTS, SvmChoiceComponent],
  template: `
    <app-page
      heading="Green Coverage"
      menu
      searchLabel="Search by road name"
      [(search)]="search"
      (entered)="load()"
    >
      <app-svm-choice [(area)]="ownerSelection.area" (areaChange)="load()" />
      @if (ownerSelection.owner().svm_id) {
        <app-load-state
          empty="No roads yet"
          noMatchesText="No road of that name"
          [loadable]="roads"
          [visibleRows]="visibleRoads()"
        >
          <app-label-rows hasColons [rows]="totalRows()" />
          <app-figure-cards class="cards" [figures]="figures()" />
          <button
            *appVirtualFor="let road of visibleRoads(); track 'rd_id'"
            type="button"
            class="app-row"
            (click)="open(road)"
          >
            <strong>{{ road.rd_nm || '–' }}</strong>
            <small>Length of Road: {{ road.rd_lngth_ct }} km</small>
            <small>Targeted Trees: {{ road.trgtd_trees }}</small>
            <small>Surveyed not completed: {{ road.trs_to_be_plnted }}</small>
            <span class="figures">
              <span
                ><ion-icon name="checkmark-circle" color="success" aria-label="Planted" />
                {{ road.trs_plnted }}</span
              >
              <span
                ><ion-icon name="hourglass" color="secondary" aria-label="To be Planted" />
                {{ road.trs_nt_plnted }}</span
              >
              <span
                ><ion-icon name="warning" color="warning" aria-label="Not Feasible" />
                {{ road.not_fsble }}</span
              >
            </span>
          </button>
        </app-load-state>
      }
    </app-page>
  `,
  styles: `
    .cards {
      --columns: 3;
      padding: 12px 8px;
    }
    .figures {
      display: flex;
      gap: 24px;
      font-weight: 700;
    }
    ion-icon {
      font-size: 1.25rem;
      vertical-align: text-bottom;
    }
  `,
})
export default class GcHomeComponent {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  protected readonly ownerSelection = ownerSelection();

  protected readonly search = signal('');
  protected readonly roads = new Loadable<GcRoad[]>([]);
  protected readonly visibleRoads = computed(() =>
    searchRows(this.roads.value(), this.search(), ({ rd_nm }) => [rd_nm]),
  );
  private readonly totals = computed(() => totalsOf(this.roads.value()));
  protected readonly totalRows = computed((): LabelRow[] => {
    const { length, target, open } = this.totals();
    return [
      ['Length of the road', `${length} km`],
      ['Target Trees', target],
      ['Survey not completed', `${open.count} (${open.percent}%)`],
    ];
  });
  protected readonly figures = computed((): Figure[] => {
    const { planted, toPlant, notFeasible } = this.totals();
    return [
      { label: 'Planted', icon: 'checkmark-circle', tone: 'success', ...toShareFigure(planted) },
      { label: 'To be Planted', icon: 'hourglass', tone: 'secondary', ...toShareFigure(toPlant) },
      { label: 'Not Feasible', icon: 'warning', tone: 'warning', ...toShareFigure(notFeasible) },
    ];
  });

  protected load() {
    const { svm_id } = this.ownerSelection.owner();
    if (!svm_id) return undefined;
    return this.api.load(this.roads, roadsRoute(svm_id), { messageMs: 4000 });
  }

  protected open(road: GcRoad) {
    return this.screens.open('/green-coverage/add', { ...road, owner: this.ownerSelection.owner() });
  }
}
