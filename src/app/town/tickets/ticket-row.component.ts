import { Component, computed, inject, input } from '@angular/core';
import { isFlagSet } from '@app/providers/compare';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { TicketRow } from './tickets.records';

@Component({
  selector: 'app-ticket-row',
  imports: [UI_COMPONENTS],
  templateUrl: './ticket-row.component.html',
  styleUrl: './ticket-row.component.css',
})
export class TicketRowComponent {
  private readonly screens = inject(Screens);

  readonly ticket = input.required<TicketRow>();
  /** `found`: a grievance among search results. `escalation`: an internal ticket. `service`: a service request. */
  readonly kind = input<'grievance' | 'found' | 'escalation' | 'service'>('grievance');
  /** Name of the ticket's category, if `ticket` doesn't contain it. */
  readonly category = input<string | null>();
  /** Address of the ticket's screen. Default: the screen of grievances. */
  readonly details = input<string>();

  /** Whether the ticket number starts with "#". */
  protected readonly showsNumberSign = computed(() => this.kind() === 'grievance' || this.kind() === 'found');
  protected readonly isOverdue = computed(
    () => this.kind() !== 'escalation' && isFlagSet(this.ticket().sla_brcd_in),
  );
  protected readonly isEscalated = computed(
    () => this.kind() === 'escalation' && isFlagSet(this.ticket().escld_in),
  );
  protected readonly escalationUsers = computed(() => {
    const { lvl1_usr, lvl2_usr, lvl3_usr } = this.ticket();
    return this.isEscalated() ? [lvl1_usr, lvl2_usr, lvl3_usr].filter(Boolean) : [];
  });
  protected readonly hasLocation = computed(() => {
    const { lat, lng, atcht_url_tx } = this.ticket();
    return !!Number(lat) && !!Number(lng) && (this.kind() !== 'escalation' || !!atcht_url_tx);
  });

  protected open() {
    const { tckt_id } = this.ticket();
    const ticket: TicketRow = { tckt_ctgry_nm: this.category() ?? undefined, ...this.ticket() };
    return this.screens.open(this.details() ?? '/grievance/details', ticket, { queryParams: { tckt_id } });
  }
}
