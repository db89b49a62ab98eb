import { Location } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { route } from '../../../providers/api-service/route';
import { Session } from '../../../providers/api-service/session';
import { SvmInUse } from '../../../providers/api-service/svm-in-use';
import { GrievancesData } from '../../../town/tickets/grievances-data';
import { SearchToolbarComponent } from '../../../ui/search-toolbar/search-toolbar.component';
import { TicketBoard, chosenIn } from '../../../town/tickets/ticket-board';
import { TicketCardsComponent } from '../../../town/tickets/ticket-cards.component';
import { TicketListComponent } from '../../../town/tickets/ticket-list.component';
import { TicketFilter } from '../grievance-filter/ticket-filter';

addIcons({ add });

/** What the opening screen hands over: a town, and the secretariat whose grievances are wanted. */
interface Given {
  ulb?: number;
  svm?: number;
  svm_nm?: string;
}

/** The citizens' grievances of a secretariat. */
@Component({
  selector: 'app-grievance-lst',
  imports: [
    IonBackButton,
    IonButton,
    IonContent,
    IonHeader,
    IonIcon,
    SearchToolbarComponent,
    TicketCardsComponent,
    TicketListComponent,
  ],
  templateUrl: './grievance-lst.page.html',
  styles: `
    .place {
      margin: 12px 16px;
      color: var(--app-ink-soft);
    }
  `,
})
export class GrievanceLstPage {
  private readonly data = inject(GrievancesData);
  private readonly location = inject(Location);
  private readonly nav = inject(NavController);
  private readonly session = inject(Session);

  private readonly svm = inject(SvmInUse);
  private readonly given = signal<Given>({});
  /** Only the list of secretariats hands over a name; it is no longer there to go back to, so it opens anew. */
  protected readonly opener = computed(() =>
    this.given().svm_nm ? '/app/tabs/grievances/Ulbsvms/List' : '/app/tabs/tickets',
  );
  protected readonly place = computed(() => {
    const { ulb_id, ulb_nm } = this.session.workplace() ?? {};
    const { ulb, svm_nm } = this.given();
    const [name, code] = [this.svm.name(), this.svm.code()];
    return [
      !ulb && !ulb_id && ulb_nm && `ULB - ${ulb_nm} , `,
      name && ` WS - ${name}${code ? ` (${code})` : ''}`,
      svm_nm && ` WS - ${svm_nm}`,
    ]
      .filter(Boolean)
      .join('');
  });
  protected readonly search = signal('');
  protected readonly filter = new TicketFilter();
  private readonly svmId = computed(() => this.given().svm ?? this.svm.id() ?? '');
  private readonly departmentId = computed(() => this.session.department()?.id ?? 0);

  protected readonly tickets = new TicketBoard({
    counts: () =>
      this.data.gettcktCount(
        route`admin/app/e-complaints/ticket/count/2/1/${this.svmId() || 0}/${this.departmentId()}`,
        this.filter.chosen() ?? [],
      ),
    list: 'admin/app/e-complaints/gettickets/2',
    query: () => ({
      ...chosenIn(this.filter.chosen()),
      public_in: 1,
      tckt_srce_id: this.filter.chosen()?.tckt_srce_id ?? '',
      svm_id: this.svmId(),
      dept_id: this.departmentId(),
      date: '',
      escltdIn: 0,
    }),
    failed: 'Failed to fetch grievances ticket data. Please try again later.',
  });

  ionViewWillEnter() {
    this.given.set((this.location.getState() as Given | null) ?? {});
    this.filter.clear();
    return this.tickets.enter();
  }

  protected async presentFilter() {
    this.filter.clear();
    await this.filter.change();
    this.tickets.count();
    await this.tickets.load();
  }

  protected presentCreate() {
    return this.nav.navigateForward('/grievance/Category', { state: { public_in: 1 } });
  }
}
