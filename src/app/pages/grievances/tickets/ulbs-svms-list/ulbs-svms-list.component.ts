import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { route } from '@app/providers/api-service/route';
import { isRole } from '@app/providers/roles';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Screens, rememberedChoice } from '@app/providers/screens/screens';
import { Town } from '@app/town/area-figures/area.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { TicketBoard } from '@app/town/tickets/ticket-board';
import { TicketCardsComponent } from '@app/town/tickets/ticket-cards.component';
import { TicketListComponent } from '@app/town/tickets/ticket-list.component';
import { GrievanceListParams } from '@app/town/tickets/tickets.records';
import { AreaTicketCounts } from '../grievances.records';
import { TicketFilter } from '@app/town/tickets/ticket-filter';
import { grievanceFilterSettings } from '../grievance-filter';

/** Counts the grievances in each secretariat or town. Commissioners also see their own tickets. */
@Component({
  selector: 'app-ulbs-svms-list',
  imports: [UI_COMPONENTS, TicketCardsComponent, TicketListComponent],
  templateUrl: './ulbs-svms-list.component.html',
  styleUrl: './ulbs-svms-list.component.css',
})
export default class UlbsSvmsListComponent {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  protected readonly workplace = this.session.workplace;
  protected readonly hasOwnTickets = computed(() => isRole('townCommissioner', this.session.role()));
  protected readonly selectedTab = signal<'svmWise' | 'myTickets'>('svmWise');
  protected readonly searchTexts = { svmWise: signal(''), myTickets: signal('') };
  protected readonly filter: TicketFilter = new TicketFilter(
    grievanceFilterSettings(1),
    () => this.load(),
    () => `${this.departmentId() ?? ''}`,
  );

  protected readonly towns = new Loadable<Town[]>([]);
  /** Id of the town whose secretariats are listed; empty: all towns are listed. */
  protected readonly ulb_id = rememberedChoice<number | string>(() => this.workplace()?.ulb_id ?? '', 'town');
  protected readonly selectedTown = computed(
    () => this.towns.value().find(({ ulb_id }) => sameId(ulb_id, this.ulb_id())) ?? null,
  );
  protected readonly rows = new Loadable<AreaTicketCounts[]>([]);
  protected readonly columns = computed((): AreaColumn<AreaTicketCounts>[] => [
    this.ulb_id()
      ? ['SVM', ({ ulb_nm, svm_nm }) => [ulb_nm, svm_nm].filter(Boolean).join(', ')]
      : ['ULB', 'ulb_nm'],
    ['Total', 'tckt_ct'],
    ['Open', 'opn_tkt_ct'],
    ['Closed', 'cls_tkt_ct'],
    ['SLA Breached', 'sla_tkt_ct', 'danger'],
  ]);

  protected readonly tickets = new TicketBoard({
    counts: () => [
      route`admin/app/e-complaints/ticket/count/2/1/${this.svmId() || 0}/${this.departmentId() ?? 0}`,
      { ...this.filter.currentFilter(), pstn_id: this.session.user()?.pstn_id },
    ],
    cards: [1, 10, 11, 8, 4],
    list: 'admin/app/e-complaints/gettickets/2',
    query: () => ({
      ...this.filter.query(),
      public_in: 1,
      tckt_srce_id: this.filter.currentFilter()?.tckt_srce_id ?? '',
      svm_id: this.svmId(),
      dept_id: this.departmentId(),
      dsply_usr_id: this.session.user()?.usr_id,
    }),
    failed: 'Failed to fetch tickets list. Please try again later.',
  });

  private readonly svmId = computed(() => this.workplace()?.svm_id ?? '');
  private readonly departmentId = computed(() => this.session.selectedDepartment()?.id);

  constructor() {
    if (!this.workplace()?.ulb_nm) this.api.load(this.towns, 'open/ulbs', { quiet: true });
  }

  protected load() {
    return this.selectedTab() === 'svmWise' ? this.getList() : this.tickets.refresh();
  }

  protected getList() {
    this.rows.clear();
    return this.api.load(this.rows, 'admin/app/e-complaints/gettickets', {
      post: {
        ...this.filter.query(),
        cc_tckt_sts_cd: '',
        tckt_src_id: '',
        tckt_type_id: 2,
        wrd_id: '',
        sprt_usr_id: '',
        ulb_id: this.ulb_id(),
        svm_id: this.svmId(),
        dprt_id: this.departmentId(),
        tckt_srce_id: this.filter.currentFilter()?.tckt_srce_id,
      },
      failed: 'Failed to get tickets list. Please try again later.',
    });
  }

  protected selectTown(ulb: Town | null) {
    this.ulb_id.set(ulb?.ulb_id ?? '');
    return this.getList();
  }

  /** Opens the grievances of a secretariat, or the list of a town's secretariats. */
  protected openArea({ ulb_id, svm_id, svm_nm }: AreaTicketCounts) {
    if (!this.ulb_id() || !svm_id) return this.selectTown({ ulb_id });
    const area: GrievanceListParams = { ulb: ulb_id, svm: svm_id, svm_nm };
    return this.screens.openRoot('/app/tabs/grievances', area);
  }
}
