import { Component, OnDestroy, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { filter, merge } from 'rxjs';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { Loaded } from '../../../providers/loaded';
import { isAt, isRole } from '../../../providers/api-service/roles';
import { sameId } from '../../../providers/api-service/same-id';
import { Session } from '../../../providers/api-service/session';
import { SvmInUse } from '../../../providers/api-service/svm-in-use';
import { LocationFetchService } from '../../../providers/location-fetch.service';
import { NetworkCheckService } from '../../../providers/network-check.service';
import { Screens } from '../../../providers/screens';
import { TimerService } from '../../../providers/timer.service';
import type { TicketAudience } from '../../../town/tickets/tickets.records';
import type { CommissionerVisitRow } from '../../../town/visit-classes';
import { ClockComponent } from '../../../ui/clock/clock.component';
import { localDay } from '../../../ui/days';
import { LoadStateComponent } from '../../../ui/load-state/load-state.component';
import { PagedDirective } from '../../../ui/paged-list/paged-list.component';
import { SearchSelectComponent } from '../../../ui/search-select/search-select.component';
import { SearchToolbarComponent } from '../../../ui/search-toolbar/search-toolbar.component';
import { BackButton } from '../back-button';
import { CategoryCardComponent } from '../category-card/category-card.component';
import { FieldVisitsComponent } from '../field-visits/field-visits.component';
import { GrievanceSummaryComponent } from '../grievance-summary/grievance-summary.component';
import { titleFor } from '../title';
import { WorkCategories } from '../work-categories';
import type { DepartmentRow, GrievanceTile } from '../work-dashboard.records';

addIcons({ add });

const ALL: DepartmentRow = { dprt_id: 0, app_dprt_nm: 'All' };

/**
 * Where the working day starts: grievances, field visits, and a card with today's figures for each kind of
 * work. The department and the secretariat chosen here are those of the whole app.
 */
@Component({
  selector: 'app-tickets-dashboard-two',
  imports: [
    CategoryCardComponent,
    ClockComponent,
    FieldVisitsComponent,
    GrievanceSummaryComponent,
    IonButton,
    IonContent,
    IonHeader,
    IonIcon,
    IonMenuButton,
    IonRefresher,
    IonRefresherContent,
    LoadStateComponent,
    PagedDirective,
    SearchSelectComponent,
    SearchToolbarComponent,
  ],
  templateUrl: './tickets-dashboard-two.component.html',
  styleUrl: './tickets-dashboard-two.component.css',
  providers: [WorkCategories],
})
export class TicketsDashboardTwoComponent implements OnDestroy {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  protected readonly categories = inject(WorkCategories);
  private readonly svm = inject(SvmInUse);

  private readonly place = this.session.workplace;
  private readonly svmdata = this.session.svmData() ?? [];
  protected readonly svms = this.svmdata.map(({ svm_id, svm_nm, svm_qdrn_cd }) => ({
    id: svm_id,
    name: `${svm_nm} (${svm_qdrn_cd ?? ''})`,
  }));
  protected readonly chosenSvm = computed(
    () => this.svms.find(({ id }) => sameId(id, this.session.svm()?.svm_id)) ?? null,
  );

  /** Whoever chooses a secretariat sees it in its field. */
  protected readonly here = computed(() => (this.svms.length < 2 && this.svm.name()) || this.place()?.ulb_nm);

  protected readonly departmentsLst = signal<DepartmentRow[]>([]);
  protected readonly chosenDepartment = computed(
    () => this.departmentsLst().find(({ dprt_id }) => dprt_id === this.session.department()?.id) ?? null,
  );

  protected readonly grvnc_crd = new Loaded<GrievanceTile[]>([]);
  protected readonly visits = new Loaded<CommissionerVisitRow[]>([]);

  private readonly role = this.session.role();
  /** A secretariat's staff work for one department, without a choice. */
  protected readonly hasDepartments =
    isRole('townCommissioner', this.role) || !isAt('secretariat', this.role);
  protected readonly Header = titleFor(this.session.user());

  private run?: object;

  constructor() {
    inject(BackButton);
    inject(LocationFetchService); // follows the position while this address is open
    merge(inject(NetworkCheckService).networkStatus.pipe(filter(Boolean)), inject(TimerService).newDay$)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.loadDashboardData());
    this.session.chooseDepartment(null);
    this.publish(this.svmdata.length > 1 ? this.svmdata[0].svm_id : this.place()?.svm_id);
  }

  ngOnDestroy() {
    this.run = undefined;
  }

  ionViewWillEnter() {
    if (this.hasDepartments && !this.departmentsLst().length) return this.loadDashboardData();
    this.getAllCmsnrsVisitList();
    this.getgrivences();
    return this.categories.get();
  }

  /**
   * When the connection is back, on a new day, and until the departments have come. A chosen department
   * stays as long as it is offered.
   */
  private async loadDashboardData() {
    const run = (this.run = {});
    this.getAllCmsnrsVisitList();
    const departments = this.hasDepartments ? await this.getDepartmentsdata() : undefined;
    if (this.run !== run) return;
    if (departments !== undefined) {
      const isOnly = departments?.length === 1;
      this.departmentsLst.set(isOnly ? departments : [ALL, ...(departments ?? [])]);
      if (!this.chosenDepartment()) return this.onDeptChange(this.departmentsLst()[0].dprt_id);
    }
    this.getgrivences();
    await this.categories.load();
  }

  protected onSvmChange(id: number) {
    this.publish(id);
    this.loadChoice();
  }

  protected onDeptChange(id: number) {
    const chosen = this.departmentsLst().find(({ dprt_id }) => dprt_id === id);
    this.session.chooseDepartment({ id, name: chosen?.app_dprt_nm ?? '' });
    this.loadChoice();
  }

  protected async refresh(refresher: IonRefresher) {
    await this.ionViewWillEnter();
    refresher.complete();
  }

  protected presentCreate() {
    this.screens.open('/grievance/Category', { public_in: 0 } satisfies TicketAudience);
  }

  protected getgrivences() {
    const request = this.api.post<GrievanceTile[]>('support/grievances/cardData', {
      ulb_id: this.place()?.ulb_id,
      svm_id: this.svm.id(),
      dprt_id: this.session.department()?.id,
      frmDate: localDay(30),
      toDate: localDay(),
    });
    return this.ask.loadOld(this.grvnc_crd, request, { refused: '' });
  }

  protected async getAllCmsnrsVisitList() {
    if (!this.hasDepartments) return;
    const request = this.api.post<CommissionerVisitRow[]>('CmsnrVst/allcmsnrs', { date: localDay() });
    await this.ask.loadOld(this.visits, request, { refused: '' });
  }

  /** The screens that read the secretariat and the position follow the choice. */
  private publish(id: number | undefined) {
    const svm = this.svmdata.find(({ svm_id }) => sameId(svm_id, id));
    this.session.chooseSvm(svm ?? null);
    const record = this.session.record();
    if (svm?.pstn_id && record) {
      const user = { ...record.user, pstn_id: Number(svm.pstn_id) };
      this.session.storeRecord('UsrDtls', { ...record, user });
    }
  }

  private getDepartmentsdata() {
    const request = this.api.get<DepartmentRow[]>('admin/app/dprtmntLst');
    return this.ask.data(request, {
      failed: 'Failed to fetch departments data.',
      refused: '',
      overlay: false,
    });
  }

  /** Nothing of the earlier choice stays under the new one. */
  private loadChoice() {
    this.grvnc_crd.clear();
    this.getgrivences();
    this.categories.choose();
  }
}
