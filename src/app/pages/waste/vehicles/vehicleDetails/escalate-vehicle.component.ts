import { Component, OnInit, computed, inject, input, output, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { EscalationLevel, toEscalationLevels, highestLevelOfSelectedUser } from '@app/town/escalation-levels';
import { SupportAssignee, TicketApi } from '@app/town/tickets/ticket-api';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Vehicle } from '../vts.records';

/** Id of the category for tickets about vehicles, and of its sub-category. */
export const VEHICLE_CATEGORY_ID = 1287;

/** A form to raise a ticket about a vehicle and escalate it at once. */
@Component({
  selector: 'app-escalate-vehicle',
  // Without this class, a double tap on "Escalate" would also tap something in this form.
  host: { class: 'app-opened' },
  imports: [UI_COMPONENTS],
  template: `
    @if (isReady()) {
      <app-choice
        asRadioButtons
        required
        label="Escalate to"
        [options]="users.value()"
        [(value)]="selectedLevel"
      />
      <app-text-area label="Your Comment" [(value)]="comment" />
      <div class="app-buttons">
        <ion-button fill="outline" (click)="cancel()">Cancel</ion-button>
        <ion-button [disabled]="!selectedUser()" (click)="submitData()">Submit</ion-button>
      </div>
    }
  `,
  styles: `
    app-choice,
    app-text-area {
      padding: 8px 16px;
    }
  `,
})
export class EscalateVehicleComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly tickets = inject(TicketApi);

  readonly vehicle = input.required<Vehicle>();
  /** Emits when the form closes: true if a ticket was raised. */
  readonly closed = output<boolean>();
  /** Emits if no reply came: the ticket may be saved already. */
  readonly unconfirmed = output();

  protected readonly users = new Loadable<EscalationLevel[]>([]);
  private readonly assignees = new Loadable<SupportAssignee[]>([]);
  protected readonly isReady = computed(
    () => this.users.value().length > 0 && this.assignees.value().length > 0,
  );

  protected readonly selectedLevel = signal<number | string>('');
  protected readonly comment = signal('');
  protected readonly selectedUser = computed(() =>
    highestLevelOfSelectedUser(this.users.value(), this.selectedLevel()),
  );
  readonly draftForm = new DraftForm(
    () => `escalate vehicle ${this.vehicle().key}`,
    { level: this.selectedLevel, comment: this.comment },
    {
      arrivalCheck: () => this.tickets.arrivalCheckForNewTicket(0, VEHICLE_CATEGORY_ID),
      describe: () =>
        [this.vehicle().asrt_nm, this.selectedUser()?.name, this.comment()].filter(Boolean).join(', '),
    },
  );

  async ngOnInit() {
    const code = this.vehicle().svm_qdrns_cd;
    const failed = "This vehicle can't be escalated now.";
    await this.overlay.showDuring(() =>
      Promise.all([
        this.api.load(this.users, route`support/vehicle/Escalations/users/${VEHICLE_CATEGORY_ID}/${code}`, {
          convert: toEscalationLevels,
          failed,
        }),
        this.tickets.loadAssignees(
          this.assignees,
          { tckt_sb_ctgry_id: VEHICLE_CATEGORY_ID, svm_id: code },
          'Failed to fetch employees . Please contact the administrator.',
        ),
      ]),
    );
    if (this.isReady()) return;
    // If a request has failed, the user has seen a message already.
    if (this.users.state() === 'ready' && this.assignees.state() === 'ready')
      this.messages.toast(failed, 3000, { outcome: 'failure' });
    this.closed.emit(false);
  }

  protected async cancel() {
    if (await this.draftForm.confirmLeaving()) this.closed.emit(false);
  }

  protected async submitData() {
    const comment = this.comment().trim();
    if (!comment) return this.messages.toast('Please add comment.', 2000);
    const { id, name, usr_id: escln_usr_id } = this.selectedUser()!;
    const { tm_id, usr_id, usr_nm, svm_id } = this.assignees.value()[0];
    const ticket = {
      // Tickets have no field for the vehicle's name, so put it before the comment.
      lng_dscn_tx: [this.vehicle().asrt_nm, comment].filter(Boolean).join(': '),
      sprt_tm_id: tm_id,
      sprt_usr_id: usr_id,
      sprt_usr_nm: usr_nm,
      tckt_ctgry_id: VEHICLE_CATEGORY_ID,
      ctzn_in: '0',
      svm_id,
      tckt_sb_ctgry_id: VEHICLE_CATEGORY_ID,
      tkt_srce_id: 15,
      escln_lvl: id,
      escln_usr_id: String(escln_usr_id),
    };
    const newTicket = await this.tickets.create(ticket, {
      sender: this.draftForm,
      failed: 'Failed to create ticket. Please contact the administrator.',
      onUnconfirmed: () => this.unconfirmed.emit(),
    });
    if (!newTicket) return;
    await this.tickets.showCreatedMessage(
      `Ticket Created with Ticket id : ${newTicket.insertId} and escalated to ${name}`,
    );
    this.closed.emit(true);
  }
}
