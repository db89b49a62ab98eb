import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { Loaded } from '../../../providers/loaded';
import { route } from '../../../providers/api-service/route';
import { GrievancesData } from '../../../town/tickets/grievances-data';
import { EscalationUsers } from '../../../town/tickets/tickets.records';
import { EscalationChoice } from '../../../town/escalation-pick/escalation-levels';
import { EscalationPickComponent } from '../../../town/escalation-pick/escalation-pick.component';
import { LabelRow, LabelRowsComponent } from '../../../ui/label-rows/label-rows.component';
import { LoadStateComponent } from '../../../ui/load-state/load-state.component';
import { ModalFrameComponent } from '../../../ui/modal-frame/modal-frame.component';
import { Modals } from '../../../ui/modal-frame/modals';
import { PhotoFieldComponent } from '../../../town/photos/photo-field.component';
import { Photos, inline } from '../../../town/photos/photos';
import { StatusBadgeComponent } from '../../../ui/status-badge/status-badge.component';
import { TextAreaComponent } from '../../../ui/text-area/text-area.component';
import { TicketDetails } from '../grievances.records';

/** Escalates a ticket to a user of a higher level, or records inspections of it. */
@Component({
  selector: 'app-grievance-inspctns',
  imports: [
    EscalationPickComponent,
    IonButton,
    IonFooter,
    LabelRowsComponent,
    LoadStateComponent,
    ModalFrameComponent,
    PhotoFieldComponent,
    StatusBadgeComponent,
    TextAreaComponent,
  ],
  templateUrl: './grievance-inspctns.component.html',
  styles: `
    .field {
      margin: 16px;
    }
  `,
})
export class GrievanceInspctnsComponent implements OnInit {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly data = inject(GrievancesData);
  private readonly modals = inject(Modals);

  readonly tcktDtls = input.required<TicketDetails>();
  readonly type = input.required<'Escalate' | 'Inspections'>();

  protected readonly rows = computed((): LabelRow[] => [
    ['Category', this.tcktDtls().tckt_sb_ctgry_nm],
    ['Sachivalayam', this.tcktDtls().svm_nm],
    ['Comment', this.tcktDtls().lng_dscn_tx],
  ]);
  protected readonly users = new Loaded<EscalationUsers[]>([]);
  protected readonly choice = signal<EscalationChoice | undefined>(undefined);
  protected readonly comment = signal('');
  protected readonly photos = new Photos({ limit: 1, inline: true });

  ngOnInit() {
    if (this.type() === 'Escalate') this.getEscltnUser();
  }

  protected async save() {
    const { id, level } = this.choice()!;
    const body = { escltnuser: String(id), escltnLvl: level, tckt_id: this.tcktDtls().tckt_id };
    const request = this.data.EscltTckt('support/ticket/Escalations', body);
    const failed = 'Failed to escalate the ticket. Please try again.';
    if (!(await this.ask.done(request, { failed, dismiss: true, once: this }))) return;
    this.api.showToast('Ticket escalated successfully', 3000);
    this.modals.close();
  }

  /** Saves an inspection and stays for the next one. */
  protected async inspections() {
    const cmnt_tx = this.comment();
    if (!cmnt_tx) return void this.api.showToast('Please add comment.', 2000);
    const { tckt_id } = this.tcktDtls();
    const atchmnts = ((await this.photos.settled()) ?? []).map(inline);
    const body = { atchmnts, cmnt_tx, tckt_id, lat: null, lng: null, inspct_in: 1 };
    const request = this.data.submitCmnt(route`support/grievances/tickets/${tckt_id}/comment`, body);
    const failed = 'Session got expired/ Internet connection lost, please check.';
    if (!(await this.ask.done(request, { failed, ms: 2000, dismiss: true, once: this }))) return;
    this.api.showToast('Comment saved successfully.', 2000);
    this.comment.set('');
    this.photos.clear();
  }

  protected getEscltnUser() {
    const request = this.data.getEscltnUser<EscalationUsers[]>(
      route`support/ticket/Escalations/users/${this.tcktDtls().tckt_id}`,
    );
    return this.ask.loadOld(this.users, request, { dismiss: true });
  }
}
