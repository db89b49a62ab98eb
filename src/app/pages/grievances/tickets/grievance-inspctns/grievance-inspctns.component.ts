import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Records } from '@app/providers/records/records';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { Session } from '@app/providers/api-service/session';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { EscalationLevel, toEscalationLevels, highestLevelOfSelectedUser } from '@app/town/escalation-levels';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { toInlineFile } from '@app/town/photos/photo';
import { Photos } from '@app/town/photos/photos';
import { historyListOf } from '@app/town/tickets/history';
import { TicketWithHistory } from '@app/town/tickets/shared-ticket';
import type { TicketState } from '@app/town/tickets/tickets.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { TicketDetails } from '../grievances.records';

/** A modal that either escalates a ticket or adds inspections to it, depending on `type`. */
@Component({
  selector: 'app-grievance-inspctns',
  imports: [UI_COMPONENTS, PhotoFieldComponent],
  templateUrl: './grievance-inspctns.component.html',
  styles: `
    .field {
      display: block;
      margin: 16px;
    }
  `,
})
export class GrievanceInspctnsComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly session = inject(Session);

  readonly details = input.required<TicketDetails>();
  readonly sharedTicket = input.required<SharedRecord<TicketWithHistory>>();
  readonly type = input.required<'Escalate' | 'Inspections'>();

  protected readonly isEscalation = computed(() => this.type() === 'Escalate');
  protected readonly detailRows = computed((): LabelRow[] => [
    ['Category', this.details().tckt_sb_ctgry_nm],
    ['Sachivalayam', this.details().svm_nm],
    ['Comment', this.details().lng_dscn_tx],
  ]);
  protected readonly users = new Loadable<EscalationLevel[]>([]);
  protected readonly recipient = computed(() =>
    highestLevelOfSelectedUser(this.users.value(), this.selectedLevel()),
  );

  protected readonly selectedLevel = signal<number | string>('');
  protected readonly comment = signal('');
  protected readonly photos = new Photos({ limit: 1, sendsPhotosInline: true, isOptional: () => true });
  protected readonly draftForm = new DraftForm(
    () => `${this.type()} ticket ${this.details().tckt_id}`,
    { level: this.selectedLevel, comment: this.comment, photos: this.photos },
    {
      draftOwner: 'user',
      sharedRecord: () => (this.isEscalation() ? this.sharedTicket() : undefined),
      arrivalCheck: (checks) =>
        checks.forNewRecord(() => historyListOf(this.details().tckt_id, this.session.user()?.fst_nm)),
      describe: () =>
        [`Ticket ${this.details().tckt_id}`, this.recipient()?.name, this.comment()]
          .filter(Boolean)
          .join(', '),
    },
  );

  ngOnInit() {
    if (!this.isEscalation()) return;
    this.api.load(this.users, route`support/ticket/Escalations/users/${this.details().tckt_id}`, {
      convert: toEscalationLevels,
    });
  }

  protected async escalate() {
    const { id, usr_id, name } = this.recipient()!;
    const saved = await this.records.change({
      sender: this.draftForm,
      record: this.sharedTicket(),
      newValues: { escalated: name },
      action: { heading: `Escalate it to ${name} anyway?`, confirmLabel: 'Escalate' },
      request: () => [
        'support/ticket/Escalations',
        { escltnuser: String(usr_id), escltnLvl: id, tckt_id: this.details().tckt_id },
      ],
      done: 'Ticket escalated successfully',
      hasDismissButton: true,
      failed: 'The ticket could not be escalated.',
    });
    const isUnsavable = !!this.draftForm.requestTracker.whyUnsavable();
    if (isUnsavable) this.draftForm.close();
    const changes: Partial<TicketState> = { tckt_sts_nm: 'Escalated', prsnt_escln_user: name };
    if (saved || isUnsavable) await this.modals.close(saved && changes);
  }

  /** Saves an inspection. The form stays open for the next one. */
  protected async inspections() {
    const cmnt_tx = this.comment();
    if (!cmnt_tx.trim()) return this.messages.toast('Please add comment.', 2000, { hasDismissButton: true });
    const photos = await this.photos.prepareToSend();
    if (!photos) return;
    const { tckt_id } = this.details();
    const body = { atchmnts: photos.map(toInlineFile), cmnt_tx, tckt_id, lat: null, lng: null, inspct_in: 1 };
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => [route`support/grievances/tickets/${tckt_id}/comment`, body],
      done: 'Comment saved successfully.',
      hasDismissButton: true,
      failed: 'Session got expired/ Internet connection lost, please check.',
      messageMs: 2000,
    });
    if (saved) this.draftForm.reset();
  }
}
