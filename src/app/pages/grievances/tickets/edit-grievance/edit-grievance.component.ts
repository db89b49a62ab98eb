import { Component, Injector, OnInit, afterNextRender, computed, inject, input, signal } from '@angular/core';
import { FormField, form, validate } from '@angular/forms/signals';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { BLOCKS } from '@app/ui/blocks';
import { Option } from '@app/ui/fields/fields';
import { stillListed } from '@app/ui/fields/still-listed';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { inline } from '@app/town/photos/photo';
import { Photos } from '@app/town/photos/photos';
import { ALREADY_CLOSED, TicketNow } from '@app/town/tickets/shared-ticket';
import { ClosureReason, TicketDetails, storedTickets } from '../grievances.records';
import { ClosingNow, TicketEditRecord, closingOf, isOver, ticketCloseData } from './ticket-closing';

/** A modal that closes a ticket. Returns `{ close_in: 1 }` once that is saved. */
@Component({
  selector: 'app-edit-grievance',
  imports: [BLOCKS, FormField, PhotoFieldComponent],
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
  readonly shared = input.required<SharedRecord<TicketNow>>();

  protected readonly rows = computed((): LabelRow[] => [
    ['Category', this.details().tckt_sb_ctgry_nm],
    ['Sachivalayam', this.details().svm_nm],
    ['Updating status', 'Closed'],
  ]);
  protected readonly reasons = new Loadable<Option[]>([]);
  protected readonly stored = new Loadable<TicketEditRecord[]>([]);

  protected readonly remarks = signal('');
  private readonly reason = signal<number | string>('');
  protected readonly chosen = form(this.reason, (path) => {
    validate(
      path,
      stillListed(this.reasons, () => this.stored.value().at(0)?.rsn_id),
    );
  });
  protected readonly photos = new Photos({ limit: 1, inline: true, optional: () => true });
  private readonly closing = computed((): SharedRecord<ClosingNow> => {
    const { seenVersion, read, ...others } = this.shared();
    const loaded = () => this.stored.value().at(0);
    return {
      ...others,
      seenVersion: () => {
        const [now, stored] = [seenVersion(), loaded()];
        return now && stored && { ...now, stored };
      },
      read: async (reader) => {
        const loading = reader.list(this.rte(), { or: this.stored.value() });
        const now = await read(reader);
        const rows = await loading;
        const stored = rows && (storedTickets(rows).at(0) ?? loaded());
        return now && stored && { ...now, stored };
      },
      whyReadOnly: (now) => (isOver(now) ? ALREADY_CLOSED : undefined),
      values: closingOf,
    };
  });
  protected readonly draftForm = new DraftForm(
    () => `close ticket ${this.id()}`,
    { remarks: this.remarks, reason: this.reason, photos: this.photos },
    {
      whose: 'user',
      shared: () => this.closing(),
      describe: (touched) => {
        const reason = this.reasons.value().find(({ id }) => sameId(id, this.reason()))?.name;
        const entered = [touched.includes('reason') && reason, this.remarks()];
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
    if (this.chosen().invalid()) {
      this.chosen().markAsTouched();
      afterNextRender({ read: () => this.chosen().focusBoundControl() }, { injector: this.injector });
      return;
    }
    const photos = await this.photos.readyToSend();
    if (!photos) return;
    const reason = this.reason() || this.stored.value()[0].rsn_id;
    const closed = await this.records.change({
      sender: this.draftForm,
      record: this.closing(),
      newValues: { closed: true, remarks: this.remarks(), reason },
      action: { header: 'Close it anyway?', confirmLabel: 'Close it' },
      request: ({ stored: ticket }, agreed) => [
        route`admin/web/e-complaints/ticket/${ticket.tckt_id}`,
        ticketCloseData(ticket, {
          attachments: photos.map(inline),
          cmnt_tx: (agreed['remarks'] as string) || (ticket.cmnt_tx ? '' : ticket.cmnt_tx),
          selectedReason: (agreed['reason'] as number) || undefined,
          pstn_id: this.session.user()?.pstn_id,
        }),
        'PUT',
      ],
      failed: 'Failed to update ticket. Please contact the administrator.',
      done: 'Successfully Updated',
      doneMs: 4000,
      dismiss: true,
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
    await this.api.load(this.stored, this.rte(), {
      convert: storedTickets,
      failed: 'Failed to get grievance details. Please contact the administrator.',
    });
    if (this.stored.isRefused())
      this.messages.toast(this.stored.error(), 3000, { dismiss: true, outcome: 'failure' });
    // If the server sends no ticket, use the one from the previous screen.
    if (this.stored.answered() && this.stored.isEmpty()) this.stored.setData([this.details()]);
    const ticket = this.stored.value().at(0);
    if (ticket) this.draftForm.fill({ remarks: ticket.cmnt_tx ?? '', reason: ticket.rsn_id ?? '' });
  }
}
