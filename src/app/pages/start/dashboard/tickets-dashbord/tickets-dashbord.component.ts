import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { hasLevel, isRole } from '@app/providers/roles';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ChartSeries } from '@app/ui/chart-box/chart-box.component';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { CategoryCardComponent } from '../category-card/category-card.component';
import { fillInDepartmentNames } from '../departments';
import { CardNavigator } from '../card-navigator';
import { titleFor } from '../title';
import { WorkCategories } from '../work-categories';
import type { DepartmentRow } from '../work-dashboard.records';
import { DEPARTMENT_CARDS } from './department-cards';

interface GrievanceCounts {
  rcvd: number;
  inprgrs: number;
  clsd: number;
}

const SANITATION_DEPARTMENT_ID = 1000003;

/**
 * The department dashboard: the work of one department, and the grievances about sanitation. The department that is
 * chosen here doesn't affect other screens.
 */
@Component({
  selector: 'app-tickets-dashbord',
  imports: [UI_COMPONENTS, CategoryCardComponent],
  templateUrl: './tickets-dashbord.component.html',
  styleUrl: '../tickets-dashboard-two/tickets-dashboard-two.component.css',
  styles: `
    .halves {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 8px;
      align-items: center;
      min-height: 172px;
    }
    app-figure-cards {
      grid-column: 2;
    }
  `,
})
export default class TicketsDashbordComponent {
  private readonly api = inject(Api);
  protected readonly cardNavigator = inject(CardNavigator);

  protected readonly user = inject(Session).user()!;
  protected readonly workplace = this.user.lctn ?? {};
  protected readonly showSvm = typeof this.workplace.svm_id === 'number';
  protected readonly Header = titleFor(this.user);
  protected readonly canSearch = !isRole('plantOperator', this.user.roles);
  protected readonly canSelectDepartment =
    isRole('townCommissioner', this.user.roles) || hasLevel('state', this.user.roles);

  protected readonly cards = DEPARTMENT_CARDS;
  private readonly departmentId = signal(SANITATION_DEPARTMENT_ID);
  protected readonly departments = new Loadable<DepartmentRow[]>([]);
  protected readonly selectedDepartment = computed(
    () => this.departments.value().find(({ dprt_id }) => sameId(dprt_id, this.departmentId())) ?? null,
  );
  protected readonly categories = new WorkCategories({
    departmentId: this.departmentId,
    figuresRoute: () => 'wf/workMontoring/fechdata',
    failed: 'Failed to fetch categories Wise data. Please contact the administrator.',
    hidesMissingFigures: true,
  });

  protected readonly counts = new Loadable<GrievanceCounts[]>([]);
  protected readonly figures = computed((): Figure[] => {
    const { rcvd, inprgrs, clsd } = this.counts.value()[0] ?? {};
    return [
      { label: 'Total', value: rcvd, isWide: true },
      { label: 'Open', value: inprgrs },
      { label: 'Closed', value: clsd },
    ];
  });
  protected readonly chartSeries = computed((): ChartSeries[] => {
    const [{ inprgrs, clsd }] = this.counts.value();
    return [
      {
        label: 'Grievances',
        sliceNames: ['Open', 'Closed'],
        values: [inprgrs, clsd],
        colour: ['warning', 'success'],
      },
    ];
  });

  constructor() {
    this.api.load(this.departments, 'admin/app/dprtmntLst', {
      convert: fillInDepartmentNames,
      failed: 'Failed to fetch departments list. Please contact the administrator.',
      quiet: true,
    });
    const { ulb_id, svm_id = null } = this.workplace;
    const post = { ulb_id, svm_id, dprt_id: SANITATION_DEPARTMENT_ID };
    this.api.load(this.counts, 'support/grievances/grvncCrd', { post, quiet: true });
  }

  protected onDeptChange(id: number) {
    this.departmentId.set(id);
    this.categories.clearAndLoad();
  }
}
