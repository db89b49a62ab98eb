import { Component, OnInit, computed, inject, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '../../../providers/api-service/ask';
import { Messages } from '../../../providers/api-service/messages';
import { route } from '../../../providers/api-service/route';
import { Cover } from '../../../providers/cover';
import { Entry } from '../../../providers/entry';
import { Loaded } from '../../../providers/loaded';
import { escalationLevels, escalationTo } from '../../../town/escalation-pick/escalation-levels';
import { EscalationPickComponent } from '../../../town/escalation-pick/escalation-pick.component';
import { SupportAssignee, TicketApi } from '../../../town/tickets/ticket-api';
import { EscalationUsers } from '../../../town/tickets/tickets.records';
import { TextAreaComponent } from '../../../ui/text-area/text-area.component';
import { VehicleRecord } from '../vts.records';

/** Category and sub-category of tickets about vehicles. */
export const VEHICLES = 1287;

/** Raises a ticket about a vehicle that is escalated at once. Closes itself when nobody can be escalated to. */
@Component({
  selector: 'app-escalate-vehicle',
  imports: [EscalationPickComponent, IonButton, TextAreaComponent],
  template: `
    @if (ready()) {
      <app-escalation-pick heading="Escalate to" [users]="users.value()[0]" [(level)]="level" />
      <app-text-area label="Your Comment" [(value)]="comment" />
      <div class="buttons">
        <ion-button fill="outline" (click)="closed.emit(false)">Cancel</ion-button>
        <ion-button [disabled]="!to()" (click)="submitData()">Submit</ion-button>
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
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);
  private readonly tickets = inject(TicketApi);

  readonly vehicle = input.required<VehicleRecord>();
  /** Whether a ticket was raised. */
  readonly closed = output<boolean>();
  /** A ticket may have been raised, though no reply came. */
  readonly unsure = output();

  protected readonly users = new Loaded<EscalationUsers[]>([]);
  private readonly assignees = new Loaded<SupportAssignee[]>([]);
  protected readonly ready = computed(
    () => escalationLevels(this.users.value().at(0)).length > 0 && this.assignees.value().length > 0,
  );

  protected readonly level = signal<number | undefined>(undefined);
  protected readonly comment = signal('');
  protected readonly to = computed(() => escalationTo(this.users.value().at(0), this.level()));
  readonly entry = new Entry(() => `escalate vehicle ${this.vehicle().asrt_nm}`, {
    level: this.level,
    comment: this.comment,
  });

  async ngOnInit() {
    const code = this.vehicle().svm_qdrns_cd;
    const failed = 'This vehicle can’t be escalated now.';
    await this.cover.over(() =>
      Promise.all([
        this.ask.load(this.users, route`support/vehicle/Escalations/users/${VEHICLES}/${code}`, { failed }),
        this.tickets.findAssignee(
          this.assignees,
          { tckt_sb_ctgry_id: VEHICLES, svm_id: code },
          'Failed to fetch employees . Please contact the administrator.',
        ),
      ]),
    );
    if (this.ready()) return;
    // what was refused or has failed is told already
    if (this.users.state() === 'ready' && this.assignees.state() === 'ready')
      this.messages.toast(failed, 3000);
    this.closed.emit(false);
  }

  protected async submitData() {
    const { level, id, name } = this.to()!;
    const { tm_id, usr_id, usr_nm, svm_id } = this.assignees.value()[0];
    const ticket = {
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
    const created = await this.tickets.create(ticket, {
      from: this.entry,
      failed: 'Failed to create ticket. Please contact the administrator.',
      unsure: () => this.unsure.emit(),
    });
    if (!created) return;
    await this.tickets.confirmCreated(
      `Ticket Created with Ticket id : ${created.insertId} and escalated to ${name}`,
    );
    this.closed.emit(true);
  }
}
