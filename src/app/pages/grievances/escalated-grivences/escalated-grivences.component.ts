import { Location } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { route } from '../../../providers/api-service/route';
import { isSet } from '../../../providers/api-service/same-id';
import { Mark } from '../../../providers/api-service/session.records';
import { GrievancesData } from '../../../town/tickets/grievances-data';
import { TicketGroup } from '../../../town/tickets/tickets.records';
import { BackButtonComponent } from '../../../ui/back-button/back-button.component';
import { Modals } from '../../../ui/modal-frame/modals';
import { SearchToolbarComponent } from '../../../ui/search-toolbar/search-toolbar.component';
import { TicketBoard, chosenIn } from '../../../town/tickets/ticket-board';
import { TicketCardsComponent } from '../../../town/tickets/ticket-cards.component';
import { TicketListComponent, categoryHeading } from '../../../town/tickets/ticket-list.component';
import { TicketFilter } from '../grievance-filter/ticket-filter';

addIcons({ add });

/** What the dashboard's card offers: its name and the category of its tickets. */
interface WorkOption {
  optn_nm: string;
  tckt_ctgry_id?: number;
  /** 1: tickets are raised through the construction form */
  hndlr_in?: Mark;
}

/** The internal tickets of one kind of work, and whom they were escalated to. */
@Component({
  selector: 'app-escalated-grivences',
  imports: [
    BackButtonComponent,
    IonButton,
    IonCheckbox,
    IonContent,
    IonHeader,
    IonIcon,
    SearchToolbarComponent,
    TicketCardsComponent,
    TicketListComponent,
  ],
  templateUrl: './escalated-grivences.component.html',
  styleUrl: './escalated-grivences.component.css',
})
export class EscalatedGrivencesComponent {
  private readonly data = inject(GrievancesData);
  private readonly location = inject(Location);
  private readonly modals = inject(Modals);
  private readonly nav = inject(NavController);

  /** None when the screen wasn't opened from a card: then the tickets of all kinds are shown. */
  protected readonly option = signal<WorkOption | undefined>(undefined, {
    equal: (a, b) => a?.optn_nm === b?.optn_nm && a?.tckt_ctgry_id === b?.tckt_ctgry_id,
  });
  protected readonly search = signal('');
  protected readonly filter = new TicketFilter(this.option);
  protected readonly Citizen = signal(false);
  protected readonly Internal = signal(false);

  protected readonly tickets = new TicketBoard({
    counts: () => {
      const category = this.option()?.tckt_ctgry_id;
      const rte = 'admin/app/e-complaints/ticket/count/2/0';
      return this.data.gettcktCount(category ? rte + route`/${category}` : rte, {});
    },
    list: 'admin/app/e-complaints/gettickets/2',
    query: () => ({
      ...chosenIn(this.filter.chosen(), this.option()?.tckt_ctgry_id),
      public_in: 0,
      ctzn_in: this.Citizen(),
      intrnl_in: this.Internal(),
      date: '',
      escltdIn: 0,
    }),
    failed: 'Failed to get grievance tickets list. Please try again later.',
  });

  protected readonly heading = computed(() => {
    const name = this.option()?.optn_nm;
    return name ? ({ details }: TicketGroup) => `${name} (${details?.length ?? 0})` : categoryHeading;
  });

  ionViewWillEnter() {
    this.option.set((this.location.getState() as { val?: WorkOption } | null)?.val);
    return this.tickets.enter();
  }

  protected async presentFilter() {
    if (await this.filter.change()) await this.tickets.load();
  }

  protected Create() {
    if (!isSet(this.option()?.hndlr_in)) return this.presentCreate();
    const state = { val: this.option() };
    return this.nav.navigateForward('app/tabs/tickets/Location-Monitoring/Construction', { state });
  }

  protected async presentCreate() {
    const { CreateGrievancePage } = await import('../create/create-grievance.page');
    await this.modals.open(CreateGrievancePage, { sbCtgry: this.option(), public_in: 0 });
    this.tickets.count();
    await this.tickets.load();
  }
}
