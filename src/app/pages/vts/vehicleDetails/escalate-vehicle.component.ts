import { Component, OnInit, inject, input, model, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { route } from '../../../providers/api-service/route';
import { GrievancesData } from '../../../town/tickets/grievances-data';
import { EscalationUsers, NewTicket } from '../../../town/tickets/tickets.records';
import { SupportAssignee, TicketApi } from '../../../town/tickets/ticket-api';
import { EscalationChoice, escalationLevels } from '../../../town/escalation-pick/escalation-levels';
import { EscalationPickComponent } from '../../../town/escalation-pick/escalation-pick.component';
import { TextAreaComponent } from '../../../ui/text-area/text-area.component';
import { VehicleRecord } from '../vts.records';

/** Category and sub-category of tickets about vehicles. */
export const VEHICLES = 1287;

/** Raises a ticket about a vehicle that is escalated at once. Closes itself when nobody can be escalated to. */
@Component({
  selector: 'app-escalate-vehicle',
  imports: [EscalationPickComponent, IonButton, TextAreaComponent],
  template: `
    @if (users(); as users) {
      <app-escalation-pick heading="Escalate to" [users]="users" [(choice)]="choice" />
      <app-text-area label="Your Comment" [(value)]="comment" />
      <div class="buttons">
        <ion-button fill="outline" (click)="closed.emit(false)">Cancel</ion-button>
        <ion-button [disabled]="!choice()" (click)="submitData()">Submit</ion-button>
      </div>
    }
  `,
  styles: `
    app-text-area {
      padding: 0 16px;
    }
    .buttons {
      display: flex;
      gap: 12px;
      padding: 12px 16px;
    }
    ion-button {
      flex: 1;
    }
  `,
})
export class EscalateVehicleComponent implements OnInit {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly data = inject(GrievancesData);
  private readonly tickets = inject(TicketApi);

  readonly vehicle = input.required<VehicleRecord>();
  readonly comment = model('');
  /** Whether a ticket was raised. */
  readonly closed = output<boolean>();

  protected readonly users = signal<EscalationUsers | undefined>(undefined);
  protected readonly choice = signal<EscalationChoice | undefined>(undefined);
  private assignee?: SupportAssignee | null;

  async ngOnInit() {
    const code = this.vehicle().svm_qdrns_cd;
    const request = this.data.getEscltnUser<EscalationUsers[]>(
      route`support/vehicle/Escalations/users/${VEHICLES}/${code}`,
    );
    const assignee = this.tickets.findAssignee(
      { tckt_sb_ctgry_id: VEHICLES, svm_id: code },
      this,
      'Failed to fetch employees . Please contact the administrator.',
    );
    const failed = 'This vehicle can’t be escalated now.';
    const found = await this.ask.data(request, { dismiss: true, failed });
    this.assignee = await this.ask.cover(assignee);
    const [users] = found ?? [];
    if (this.assignee && escalationLevels(users).length) return this.users.set(users);
    // what was refused or has failed is told already
    if (found !== undefined && this.assignee !== undefined) this.api.presentToast(3000, failed);
    return this.closed.emit(false);
  }

  protected async submitData() {
    const { level, id, name } = this.choice()!;
    const { tm_id, usr_id, usr_nm, svm_id } = this.assignee!;
    const ticket: NewTicket = {
      attachments: [],
      lng_dscn_tx: this.comment() || undefined,
      sprt_tm_id: tm_id,
      sprt_usr_id: usr_id,
      sprt_usr_nm: usr_nm,
      tckt_ctgry_id: VEHICLES,
      ctzn_in: '0',
      svm_id,
      tckt_sb_ctgry_id: VEHICLES,
      tckt_type_id: 2,
      tkt_srce_id: 15,
      escln_lvl: level,
      escln_usr_id: String(id),
    };
    const failed = 'Failed to create ticket. Please contact the administrator.';
    const created = await this.tickets.create(ticket, this, failed);
    if (!created) return;
    await this.tickets.confirmCreated(
      `Ticket Created with Ticket id : ${created.insertId} and escalated to ${name}`,
    );
    this.comment.set('');
    this.closed.emit(true);
  }
}
