import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import mapOutline from '@icons/map-outline.svg';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { AssessmentRow } from './assessments.records';
import {
  Filter,
  sortByNumber,
  filterAssessments,
  formatItemCount,
  toSearchable,
  statusOf,
  toneOf,
  usagesOf,
} from './assessments';

addIcons({ mapOutline, refresh });

const NO_FILTER: Filter = { search: '', status: 'all', usage: '' };

@Component({
  selector: 'app-assessment-list',
  imports: [UI_COMPONENTS],
  templateUrl: './assessment-list.component.html',
  styles: `
    app-figure-cards {
      padding: 8px 16px;
    }
    app-text-field {
      margin: 0;
    }
    .filter {
      display: grid;
      gap: 8px;
      padding: 0 16px 12px;
    }
    .app-row {
      flex-flow: row wrap;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
    }
    small {
      display: block;
      font-size: 0.9375rem;
      color: var(--app-ink-soft);
    }
  `,
})
export default class AssessmentListComponent {
  private readonly api = inject(Api);
  protected readonly screens = inject(Screens);

  protected readonly assessments = new Loadable<AssessmentRow[]>([]);
  protected readonly filter = signal(NO_FILTER);
  protected readonly filtersVisible = signal(true);

  private readonly searchableRows = computed(() => toSearchable(sortByNumber(this.assessments.value())));
  protected readonly visibleRows = computed(() => filterAssessments(this.searchableRows(), this.filter()));
  protected readonly figures = computed((): Figure[] => {
    const total = this.searchableRows().length;
    const assessed = this.searchableRows().filter((it) => it.isAssessed).length;
    const ifKnown = (value: number) => (this.assessments.isKnown() ? value : undefined);
    return [
      { label: 'Total', value: ifKnown(total) },
      { label: 'Assessed', value: ifKnown(assessed), tone: 'success' },
      { label: 'Unassessed', value: ifKnown(total - assessed), tone: 'warning' },
    ];
  });
  protected readonly usages = computed(() => [
    { id: '', name: 'All Usages' },
    ...usagesOf(this.assessments.value()).map((name) => ({ id: name, name })),
  ]);
  protected readonly usage = computed(() => this.usages().find(({ id }) => id === this.filter().usage)!);
  protected readonly formatItemCount = formatItemCount;
  protected readonly statusOf = statusOf;
  protected readonly toneOf = toneOf;

  protected load() {
    return this.api.load(this.assessments, 'assessments/list', {
      failed: 'An error occurred while loading assessments',
      failedWithoutReason: 'Failed to load assessments',
    });
  }

  /** Scrolls the search field to the top, so that the keyboard doesn't cover the results. */
  protected scrollToResults({ currentTarget }: Event) {
    (currentTarget as HTMLElement).scrollIntoView({ behavior: 'smooth' });
  }

  protected updateFilter(changes: Partial<Filter>) {
    this.filter.update((filter) => ({ ...filter, ...changes }));
  }

  protected reset() {
    this.filter.set(NO_FILTER);
  }

  protected refresh() {
    this.reset();
    return this.load();
  }

  protected open({ asmnt_id }: AssessmentRow) {
    return asmnt_id && this.screens.open(route`/assessments/details/${asmnt_id}`);
  }
}
