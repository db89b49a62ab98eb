import { Component, DestroyRef, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { filter } from 'rxjs';
import { Api } from '@app/providers/api-service/api';
import { hasLevel, isRole } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import type { SvmItem } from '@app/providers/api-service/session.records';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { NetworkCheckService } from '@app/providers/network-check.service';
import { Screens } from '@app/providers/screens/screens';
import type { CommissionerVisitRow } from '@app/town/visit-classes';
import { localDay } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { BackButton } from '../back-button';
import { CategoryCardComponent } from '../category-card/category-card.component';
import { fillInDepartmentNames } from '../departments';
import { FieldVisitsComponent } from '../field-visits/field-visits.component';
import { GrievanceSummaryComponent } from '../grievance-summary/grievance-summary.component';
import { titleFor } from '../title';
import { WorkCategories } from '../work-categories';
import type { DepartmentRow, GrievanceTile } from '../work-dashboard.records';

addIcons({ add });

const ALL_DEPARTMENTS: DepartmentRow = { dprt_id: 0, app_dprt_nm: 'All' };

const toSvmOption = ({ svm_id, svm_nm, svm_qdrn_cd }: SvmItem) => ({
  svm_id,
  name: `${svm_nm ?? '–'} (${svm_qdrn_cd ?? ''})`,
});

/**
 * Home: the grievances, the field visits, and today's figures for each category of work. The chosen department and
 * secretariat apply to the whole app.
 */
@Component({
  selector: 'app-tickets-dashboard-two',
  imports: [
    UI_COMPONENTS,
    CategoryCardComponent,
    FieldVisitsComponent,
    GrievanceSummaryComponent,
    IonRefresher,
    IonRefresherContent,
  ],
  templateUrl: './tickets-dashboard-two.component.html',
  styleUrl: './tickets-dashboard-two.component.css',
})
export class TicketsDashboardTwoComponent {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly currentSecretariat = inject(CurrentSecretariat);

  private readonly workplace = this.session.workplace;
  protected readonly Header = titleFor(this.session.user());
  /** Whether the user can choose a department. The staff of a secretariat can't. */
  protected readonly canSelectDepartment =
    isRole('townCommissioner', this.session.role()) || !hasLevel('secretariat', this.session.role());

  protected readonly svms = (this.session.svmData() ?? []).map(toSvmOption);
  protected readonly selectedSvm = computed(
    () => this.session.selectedSvm() && toSvmOption(this.session.selectedSvm()!),
  );
  /** Where the user works: a secretariat, or a town with several of them. */
  protected readonly workplaceName = computed(
    () => (this.svms.length < 2 && this.currentSecretariat.name()) || this.workplace()?.ulb_nm,
  );

  protected readonly departments = new Loadable([ALL_DEPARTMENTS]);
  protected readonly selectedDepartment = computed((): DepartmentRow | null => {
    const selected = this.session.selectedDepartment();
    return selected && { dprt_id: selected.id, app_dprt_nm: selected.name };
  });

  protected readonly grievancesBySource = new Loadable<GrievanceTile[]>([]);
  protected readonly visits = new Loadable<CommissionerVisitRow[]>([]);
  protected readonly categories = new WorkCategories({
    departmentId: () => this.session.selectedDepartment()?.id ?? 0,
    figuresRoute: () => {
      const { svm_id, svm_qdrn_cd } = this.currentSecretariat.svm() ?? { svm_id: 0, svm_qdrn_cd: '0' };
      return route`wf/workMontoring/fechdata/${svm_id}/${svm_qdrn_cd}`;
    },
    failed: 'Failed to fetch categories data.Please contact the administrator',
  });

  constructor() {
    inject(BackButton);
    inject(DestroyRef).onDestroy(() => this.api.abortRequest(this.departments));
    inject(NetworkCheckService)
      .networkStatus.pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => this.load());
    if (!this.session.selectedSvm())
      this.selectSvm(this.svms.length > 1 ? this.svms[0].svm_id : this.workplace()?.svm_id);
    if (!this.session.selectedDepartment() && this.canSelectDepartment)
      this.selectDepartment(ALL_DEPARTMENTS);
  }

  protected loadFigures() {
    this.getgrivences();
    this.categories.get();
    if (this.departments.state() !== 'ready') this.loadDepartments();
    this.loadVisits();
  }

  /** Reloads everything. Old figures stay visible meanwhile. */
  protected load() {
    const loading = this.categories.load();
    this.loadVisits();
    this.loadDepartments();
    this.getgrivences();
    return loading;
  }

  protected async refresh(refresher: IonRefresher) {
    await this.load();
    refresher.complete();
  }

  protected onSvmChange(id: number) {
    this.selectSvm(id);
    this.getgrivences();
    this.categories.clearAndLoad();
  }

  protected onDeptChange(department: DepartmentRow) {
    this.selectDepartment(department);
    this.categories.clearAndLoad();
    this.getgrivences();
  }

  protected presentCreate() {
    this.screens.open('/grievance/Category', { public_in: 0 });
  }

  private loadVisits() {
    if (!this.canSelectDepartment) return;
    this.api.load(this.visits, 'CmsnrVst/allcmsnrs', { post: { date: localDay() }, quiet: true });
  }

  private getgrivences() {
    const post = {
      ulb_id: this.workplace()?.ulb_id,
      svm_id: this.currentSecretariat.id() ?? null,
      dprt_id: this.session.selectedDepartment()?.id,
      frmDate: localDay(30),
      toDate: localDay(),
    };
    this.api.load(this.grievancesBySource, 'support/grievances/cardData', { post, quiet: true });
  }

  private async loadDepartments() {
    if (!this.canSelectDepartment) return;
    await this.api.load<DepartmentRow[]>(this.departments, 'admin/app/dprtmntLst', {
      convert: (rows) => {
        const departments = fillInDepartmentNames(rows);
        return departments.length === 1 ? departments : [ALL_DEPARTMENTS, ...departments];
      },
      failed: 'Failed to fetch departments data.',
      quiet: true,
    });
    const selected = this.session.selectedDepartment();
    const offered = this.departments.value();
    const isGone = selected && !offered.some(({ dprt_id }) => sameId(dprt_id, selected.id));
    if (isGone && this.departments.state() === 'ready') this.onDeptChange(offered[0]);
  }

  private selectDepartment({ dprt_id, app_dprt_nm }: DepartmentRow) {
    this.session.selectDepartment({ id: dprt_id, name: app_dprt_nm });
  }

  private selectSvm(id: number | undefined) {
    this.session.selectSvm(this.session.svmData()?.find(({ svm_id }) => sameId(svm_id, id)) ?? null);
  }
}
