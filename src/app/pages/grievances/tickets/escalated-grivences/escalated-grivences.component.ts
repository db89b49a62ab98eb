import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { route } from '@app/providers/api-service/route';
import { isFlagSet } from '@app/providers/compare';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { TicketBoard } from '@app/town/tickets/ticket-board';
import { TicketCardsComponent } from '@app/town/tickets/ticket-cards.component';
import { TicketListComponent, categoryHeading } from '@app/town/tickets/ticket-list.component';
import { TicketGroup, TicketTopic } from '@app/town/tickets/tickets.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { TicketFilter } from '@app/town/tickets/ticket-filter';
import { grievanceFilterSettings } from '../grievance-filter';

addIcons({ add });

/** Lists the internal tickets about one kind of work. */
@Component({
  selector: 'app-escalated-grivences',
  imports: [UI_COMPONENTS, TicketCardsComponent, TicketListComponent],
  templateUrl: './escalated-grivences.component.html',
  styles: `
    .ticks {
      display: flex;
      gap: 32px;
      padding: 12px 16px;
    }
  `,
})
export default class EscalatedGrivencesComponent {
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  protected readonly option = openedRecord<TicketTopic>();
  protected readonly search = signal('');
  protected readonly filter: TicketFilter = new TicketFilter(grievanceFilterSettings(0), () =>
    this.tickets.load(),
  );
  protected readonly Citizen = rememberedChoice(() => false);
  protected readonly Internal = rememberedChoice(() => false);

  protected readonly tickets = new TicketBoard({
    counts: () => {
      const category = this.option()?.tckt_ctgry_id;
      const rte = 'admin/app/e-complaints/ticket/count/2/0';
      return [category ? rte + route`/${category}` : rte, {}];
    },
    list: 'admin/app/e-complaints/gettickets/2',
    query: () => ({
      ...this.filter.query(),
      tckt_ctgry_id: this.option()?.tckt_ctgry_id ?? '',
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

  protected Create() {
    if (!isFlagSet(this.option()?.hndlr_in)) return this.presentCreate();
    return this.screens.open('/app/tabs/tickets/Location-Monitoring/Construction', this.option());
  }

  protected async presentCreate() {
    const form = import('../create/create-grievance.page').then((m) => m.CreateGrievancePage);
    await this.modals.open(form, { sbCtgry: this.option(), public_in: 0 });
    await this.tickets.refresh();
  }
}
