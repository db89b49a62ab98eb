import { Component, OnInit, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet } from '@app/providers/same';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Entry } from '@app/providers/forms/entry';
import { Held } from '@app/providers/forms/form-parts';
import { Loaded } from '@app/providers/loaded';
import { Session } from '@app/providers/api-service/session';
import { ChoiceComponent } from '@app/ui/fields/choice.component';
import { Option } from '@app/ui/fields/fields';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { Modals } from '@app/ui/page/modals';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos, inline } from '@app/town/photos/photos';
import { inHistory, reopenings } from '@app/town/tickets/history';
import { TicketHistoryGroup } from '@app/town/tickets/tickets.records';
import { TextAreaComponent } from '@app/ui/text-area/text-area.component';
import { ClosureReason, TicketDetails } from '../grievances.records';
import { TicketEditRecord, isClosedSo, ticketCloseData } from './ticket-closing';

/** Closes a ticket, with a reason, remarks and a photo. Hands back `{ close_in: 1 }` once it is closed. */
@Component({
  selector: 'app-edit-grievance',
  imports: [
    ChoiceComponent,
    IonButton,
    IonFooter,
    LabelRowsComponent,
    LoadStateComponent,
    PageComponent,
    PhotoFieldComponent,
    TextAreaComponent,
  ],
  templateUrl: './edit-grievance.component.html',
  styles: `
    .field {
      display: block;
      margin: 16px;
    }
  `,
})
export class EditGrievanceComponent implements OnInit {
  private readonly ask = inject(Ask);
  private readonly colleagues = inject(Colleagues);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);

  readonly details = input.required<TicketDetails>();
  /** What the user has seen of its history, if that has come. */
  readonly history = input<readonly TicketHistoryGroup[]>();
  private readonly known = linkedSignal(() => this.history());

  protected readonly rows = computed((): LabelRow[] => [
    ['Category', this.details().tckt_sb_ctgry_nm],
    ['Sachivalayam', this.details().svm_nm],
    ['Updating status', 'Closed'],
  ]);
  protected readonly reasons = new Loaded<Option[]>([]);
  /** As it is stored: closing it sends all of that back. */
  protected readonly stored = new Loaded<TicketEditRecord[]>([]);

  protected readonly isSet = isSet;

  protected readonly remarks = signal('');
  protected readonly reason = signal<number | string>('');
  protected readonly photos = new Photos({ limit: 1, inline: true });
  /** The ticket's status when the user typed what has come back. */
  protected readonly typedIn = signal<string | undefined>(undefined);
  private readonly status: Held = {
    goesAlong: true,
    held: () => this.typedIn() ?? this.details().tckt_sts_nm,
    restore: (kept) => this.typedIn.set(kept as string | undefined),
  };
  protected readonly entry = new Entry(
    () => `close ticket ${this.details().tckt_id}`,
    { remarks: this.remarks, reason: this.reason, photos: this.photos, status: this.status },
    { of: 'user', look: (looks) => looks.forChange(this.rte(), isClosedSo) },
  );

  ngOnInit() {
    this.ask.load(this.reasons, 'admin/web/e-complaints/ticket/closure-reasons', {
      as: (all: ClosureReason[] | null) =>
        (all ?? []).map(({ rsn_id, rsn_nm }) => ({ id: rsn_id, name: rsn_nm })),
      failed: 'Failed to get closure reasons. Please contact the administrator.',
    });
    this.loadTicket();
  }

  protected async update() {
    const photos = await this.photos.settled();
    const ticket = photos && (await this.readTicket());
    if (!ticket) return;
    const { cmnt_tx, rsn_id } = this.stored.value()[0];
    const body = ticketCloseData(ticket, {
      attachments: photos.map(inline),
      // What isn't there and was left so stays away.
      cmnt_tx: this.remarks() || (cmnt_tx ? '' : cmnt_tx),
      selectedReason: this.reason() || rsn_id,
      pstn_id: this.session.user()?.pstn_id,
    });
    const closed = await this.ask.send(route`admin/web/e-complaints/ticket/${ticket.tckt_id}`, body, {
      method: 'PUT',
      from: this.entry,
      failed: 'Failed to update ticket. Please contact the administrator.',
      done: 'Successfully Updated',
      doneMs: 4000,
      dismiss: true,
    });
    if (closed) await this.modals.close({ close_in: 1 });
  }

  /** As it is now: a colleague may have escalated it. One that they have closed is closed again only once the user knows. */
  private async readTicket() {
    const now = await this.now<TicketEditRecord>(this.rte());
    if (!now?.length) {
      this.messages.toast(now && 'This was deleted meanwhile.', 4000, { outcome: 'failure' });
      return undefined;
    }
    const isNews = isSet(now[0].clse_in) && !isSet(this.stored.value()[0]?.clse_in);
    const sent = this.entry.doubt();
    if (!isNews || (sent && isClosedSo(now, sent))) return (await this.isMeantStill()) ? now[0] : undefined;
    this.stored.value.set(now);
    this.messages.toast('This ticket was closed meanwhile.', 5000);
    return undefined;
  }

  /** Who has re-opened the ticket meanwhile wants more done than the user may know of. */
  private async isMeantStill() {
    const known = this.known();
    if (!known) return true;
    const history = await this.now<TicketHistoryGroup>(inHistory(this.details().tckt_id).rte);
    if (!history) return false;
    if (reopenings(history) <= reopenings(known)) return true;
    const text = 'This ticket was closed and re-opened meanwhile. Close it all the same?';
    const isMeant = await this.messages.confirm('Re-opened', text, 'Close it');
    if (isMeant) this.known.set(history);
    return !!isMeant;
  }

  private now<T>(rte: string) {
    return this.colleagues.now(() => this.ask.list<T>(rte, { quiet: true }), this.entry);
  }

  private rte() {
    return route`admin/web/e-complaints/tickets/${this.details().tckt_id}/2`;
  }

  private async loadTicket() {
    await this.ask.load(this.stored, this.rte(), {
      failed: 'Failed to get grievance details. Please contact the administrator.',
    });
    const ticket = this.stored.value().at(0);
    if (ticket) this.entry.fill({ remarks: ticket.cmnt_tx ?? '', reason: ticket.rsn_id ?? '' });
  }
}
