import { Component, OnInit, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { route } from '../../../providers/api-service/route';
import { Session } from '../../../providers/api-service/session';
import { LabelRow, LabelRowsComponent } from '../../../ui/label-rows/label-rows.component';
import { ModalFrameComponent } from '../../../ui/modal-frame/modal-frame.component';
import { Modals } from '../../../ui/modal-frame/modals';
import { PhotoFieldComponent } from '../../../town/photos/photo-field.component';
import { Photos, inline } from '../../../town/photos/photos';
import { TextAreaComponent } from '../../../ui/text-area/text-area.component';
import { ClosureReason, TicketDetails } from '../grievances.records';
import { TicketEditRecord, ticketCloseData } from './ticket-closing';

/** Closes a ticket, with a reason, remarks and a photo. Hands back `{ close_in: 1 }` once it is closed. */
@Component({
  selector: 'app-edit-grievance',
  imports: [
    IonButton,
    IonFooter,
    IonItem,
    IonList,
    IonRadio,
    IonRadioGroup,
    LabelRowsComponent,
    ModalFrameComponent,
    PhotoFieldComponent,
    TextAreaComponent,
  ],
  templateUrl: './edit-grievance.component.html',
  styles: `
    .field {
      margin: 16px;
    }
  `,
})
export class EditGrievanceComponent implements OnInit {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);

  readonly tcktDtls = input.required<TicketDetails>();

  protected readonly rows = computed((): LabelRow[] => [
    ['Category', this.tcktDtls().tckt_sb_ctgry_nm],
    ['Sachivalayam', this.tcktDtls().svm_nm],
    ['Updating status', 'Closed'],
  ]);
  protected readonly reasons = signal<ClosureReason[]>([]);

  protected readonly photos = new Photos({ limit: 1, inline: true });

  /** As it is stored; until that is known, as it was shown. */
  private readonly ticket = linkedSignal<TicketEditRecord>(this.tcktDtls);
  protected readonly remarks = linkedSignal(() => this.ticket().cmnt_tx ?? '');
  protected readonly reason = linkedSignal(() => this.ticket().rsn_id);
  protected readonly unsaved = computed(
    () => this.remarks() !== (this.ticket().cmnt_tx ?? '') || !!this.photos.all().length,
  );

  ngOnInit() {
    this.loadReasons();
    this.loadTicket();
  }

  protected async update() {
    const photos = (await this.photos.settled()) ?? [];
    const { tckt_id } = this.ticket();
    const body = ticketCloseData(this.ticket(), {
      attachments: photos.map(inline),
      cmnt_tx: this.remarks(),
      selectedReason: this.reason(),
      pstn_id: this.session.user()?.pstn_id,
    });
    const closed = await this.ask.done(
      this.api.update(route`admin/web/e-complaints/ticket/${tckt_id}`, body),
      { failed: 'Failed to update ticket. Please contact the administrator.', dismiss: true, once: this },
    );
    if (!closed) return;
    this.api.showToast('Successfully Updated', 4000);
    this.modals.close({ close_in: 1 });
  }

  private async loadReasons() {
    const request = this.api.get<ClosureReason[]>('admin/web/e-complaints/ticket/closure-reasons');
    const reply = await this.ask.old(request, { overlay: false });
    if (reply?.status === 200) return this.reasons.set(reply.data ?? []);
    const missing = 'Failed to get closure reasons. Please contact the administrator.';
    if (reply) this.api.showToast(reply.message || missing, 3000);
  }

  private async loadTicket() {
    const { tckt_id } = this.tcktDtls();
    const [ticket] =
      (await this.ask.data(
        this.api.get<TicketEditRecord[]>(route`admin/web/e-complaints/tickets/${tckt_id}/2`),
        { failed: 'Failed to get grievance details. Please contact the administrator.', dismiss: true },
      )) ?? [];
    if (ticket) this.ticket.set(ticket);
  }
}
