import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { TicketBoard } from '@app/town/tickets/ticket-board';
import { TicketCardsComponent } from '@app/town/tickets/ticket-cards.component';
import { TicketListComponent } from '@app/town/tickets/ticket-list.component';
import { TicketFilter } from '@app/town/tickets/ticket-filter';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { grievanceFilterSettings } from '../grievance-filter';

addIcons({ add });

/** Lists the citizens' grievances in one secretariat. */
@Component({
  selector: 'app-grievance-lst',
  imports: [UI_COMPONENTS, TicketCardsComponent, TicketListComponent],
  templateUrl: './grievance-lst.page.html',
  styles: `
    .place {
      margin: 12px 16px;
      color: var(--app-ink-soft);
    }
  `,
})
export default class GrievanceLstPage {
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly currentSecretariat = inject(CurrentSecretariat);

  private readonly listParams = openedRecord<'/app/tabs/grievances'>();
  /** Where the back button leads. `svm_nm` is only set if the list of secretariats opened this screen. */
  protected readonly backAddress = computed(() =>
    this.listParams()?.svm_nm ? '/app/tabs/grievances/Ulbsvms/List' : undefined,
  );
  protected readonly areaText = computed(() => {
    const { ulb_id, ulb_nm } = this.session.workplace() ?? {};
    const { ulb, svm_nm: name } = this.listParams() ?? {};
    const all = [this.currentSecretariat.svm(), ...(this.session.svmData() ?? [])];
    const { svm_nm = name, svm_qdrn_cd: code } = all.find((it) => sameId(it?.svm_id, this.svmId())) ?? {};
    return [
      !ulb && !ulb_id && ulb_nm && `ULB - ${ulb_nm} , `,
      svm_nm && ` WS - ${svm_nm}${code ? ` (${code})` : ''}`,
    ]
      .filter(Boolean)
      .join('');
  });
  protected readonly search = signal('');
  private readonly svmId = computed(() => this.listParams()?.svm ?? this.currentSecretariat.id() ?? '');
  private readonly departmentId = computed(() => this.session.selectedDepartment()?.id ?? 0);
  protected readonly filter: TicketFilter = new TicketFilter(
    grievanceFilterSettings(1),
    () => this.tickets.refresh(),
    () => `${this.svmId()} ${this.departmentId()}`,
  );

  protected readonly tickets = new TicketBoard({
    counts: () => [
      route`admin/app/e-complaints/ticket/count/2/1/${this.svmId() || 0}/${this.departmentId()}`,
      this.filter.currentFilter() ?? [],
    ],
    list: 'admin/app/e-complaints/gettickets/2',
    query: () => ({
      ...this.filter.query(),
      public_in: 1,
      tckt_srce_id: this.filter.currentFilter()?.tckt_srce_id ?? '',
      svm_id: this.svmId(),
      dept_id: this.departmentId(),
      date: '',
      escltdIn: 0,
    }),
    failed: 'Failed to fetch grievances ticket data. Please try again later.',
  });

  protected presentCreate() {
    return this.screens.open('/grievance/Category', { public_in: 1 });
  }
}
