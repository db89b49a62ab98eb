import { Component, Injector, OnInit, afterNextRender, computed, inject, input, signal } from '@angular/core';
import { FormField, form, validate } from '@angular/forms/signals';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Option } from '@app/ui/fields/fields';
import { createListedOptionValidator } from '@app/ui/fields/listed-option-validator';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { toInlineFile } from '@app/town/photos/photo';
import { Photos } from '@app/town/photos/photos';
import { ALREADY_CLOSED_MESSAGE, TicketWithHistory } from '@app/town/tickets/shared-ticket';
import { ClosureReason, TicketDetails, normalizeTickets } from '../grievances.records';
import {
  ClosingState,
  TicketEditRecord,
  closingValuesOf,
  isAlreadyClosed,
  ticketCloseData,
} from './ticket-closing';

/** A modal that closes a ticket. Returns `{ close_in: 1 }` once that is saved. */
@Component({
  selector: 'app-edit-grievance',
  imports: [UI_COMPONENTS, FormField, PhotoFieldComponent],
  templateUrl: './edit-grievance.component.html',
  styles: `
    .field {
      display: block;
      margin: 16px;
    }
    /* One reason per line. */
    app-choice {
      --basis: 100%;
    }
  `,
})
export class EditGrievanceComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly session = inject(Session);

  readonly details = input.required<TicketDetails>();
  readonly sharedTicket = input.required<SharedRecord<TicketWithHistory>>();

  protected readonly detailRows = computed((): LabelRow[] => [
    ['Category', this.details().tckt_sb_ctgry_nm],
    ['Sachivalayam', this.details().svm_nm],
    ['Updating status', 'Closed'],
  ]);
  protected readonly reasons = new Loadable<Option[]>([]);
  protected readonly tickets = new Loadable<TicketEditRecord[]>([]);

  protected readonly remarks = signal('');
  private readonly selectedReason = signal<number | string>('');
  protected readonly reasonField = form(this.selectedReason, (path) => {
    validate(
      path,
      createListedOptionValidator(this.reasons, () => this.tickets.value().at(0)?.rsn_id),
    );
  });
  protected readonly photos = new Photos({ limit: 1, sendsPhotosInline: true, isOptional: () => true });
  private readonly sharedTicketToClose = computed((): SharedRecord<ClosingState> => {
    const { seenVersion, reread, ...others } = this.sharedTicket();
    const loadedTicket = () => this.tickets.value().at(0);
    return {
      ...others,
      seenVersion: () => {
        const [ticket, storedTicket] = [seenVersion(), loadedTicket()];
        return ticket && storedTicket && { ...ticket, storedTicket };
      },
      reread: async (reader) => {
        const pendingRows = reader.list(this.rte(), { fallback: this.tickets.value() });
        const ticket = await reread(reader);
        const rows = await pendingRows;
        const storedTicket = rows && (normalizeTickets(rows).at(0) ?? loadedTicket());
        return ticket && storedTicket && { ...ticket, storedTicket };
      },
      whyReadOnly: (ticket) => (isAlreadyClosed(ticket) ? ALREADY_CLOSED_MESSAGE : undefined),
      values: closingValuesOf,
    };
  });
  protected readonly draftForm = new DraftForm(
    () => `close ticket ${this.id()}`,
    { remarks: this.remarks, reason: this.selectedReason, photos: this.photos },
    {
      draftOwner: 'user',
      sharedRecord: () => this.sharedTicketToClose(),
      describe: (changedKeys) => {
        const reasonName = this.reasons.value().find(({ id }) => sameId(id, this.selectedReason()))?.name;
        const entered = [changedKeys.includes('reason') && reasonName, this.remarks()];
        return [`Ticket ${this.id()}`, ...entered].filter(Boolean).join(', ');
      },
    },
  );

  ngOnInit() {
    this.api.load(this.reasons, 'admin/web/e-complaints/ticket/closure-reasons', {
      convert: (all: ClosureReason[] | null) =>
        (all ?? []).map(({ rsn_id, rsn_nm }) => ({ id: rsn_id, name: rsn_nm })),
      failed: 'Failed to get closure reasons. Please contact the administrator.',
    });
    this.loadTicket();
  }

  protected async update() {
    if (this.reasonField().invalid()) {
      this.reasonField().markAsTouched();
      afterNextRender({ read: () => this.reasonField().focusBoundControl() }, { injector: this.injector });
      return;
    }
    const photos = await this.photos.prepareToSend();
    if (!photos) return;
    const reason = this.selectedReason() || this.tickets.value()[0].rsn_id;
    const closed = await this.records.change({
      sender: this.draftForm,
      record: this.sharedTicketToClose(),
      newValues: { closed: true, remarks: this.remarks(), reason },
      action: { heading: 'Close it anyway?', confirmLabel: 'Close it' },
      request: ({ storedTicket: ticket }, mergedValues) => [
        route`admin/web/e-complaints/ticket/${ticket.tckt_id}`,
        ticketCloseData(ticket, {
          attachments: photos.map(toInlineFile),
          cmnt_tx: (mergedValues['remarks'] as string) || (ticket.cmnt_tx ? '' : ticket.cmnt_tx),
          selectedReason: (mergedValues['reason'] as number) || undefined,
          pstn_id: this.session.user()?.pstn_id,
        }),
        'PUT',
      ],
      failed: 'Failed to update ticket. Please contact the administrator.',
      done: 'Successfully Updated',
      doneMs: 4000,
      hasDismissButton: true,
    });
    if (closed) await this.modals.close({ close_in: 1 });
  }

  private id() {
    return this.details().tckt_id;
  }

  private rte() {
    return route`admin/web/e-complaints/tickets/${this.id()}/2`;
  }

  private async loadTicket() {
    await this.api.load(this.tickets, this.rte(), {
      convert: normalizeTickets,
      failed: 'Failed to get grievance details. Please contact the administrator.',
    });
    if (this.tickets.isRefused())
      this.messages.toast(this.tickets.error(), 3000, { hasDismissButton: true, outcome: 'failure' });
    // If the server sends no ticket, use the one from the previous screen.
    if (this.tickets.hasReply() && this.tickets.isEmpty()) this.tickets.setData([this.details()]);
    const ticket = this.tickets.value().at(0);
    if (ticket) this.draftForm.fill({ remarks: ticket.cmnt_tx ?? '', reason: ticket.rsn_id ?? '' });
  }
}
