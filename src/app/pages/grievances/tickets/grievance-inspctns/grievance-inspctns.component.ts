import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet, sameValue } from '@app/providers/same';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { Sent } from '@app/providers/forms/sent';
import { EscalationLevel, escalationLevels, escalationTo } from '@app/town/escalation-levels';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos, inline } from '@app/town/photos/photos';
import { inHistory } from '@app/town/tickets/history';
import { ChoiceComponent } from '@app/ui/fields/choice.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { StatusBadgeComponent } from '@app/ui/status-badge/status-badge.component';
import { TextAreaComponent } from '@app/ui/text-area/text-area.component';
import { TicketEditRecord } from '../edit-grievance/ticket-closing';
import { TicketDetails } from '../grievances.records';

/** Whether it is escalated to that user, at that level. */
function isEscalatedSo(now: readonly TicketEditRecord[] | null, { body }: Sent): boolean {
  const level = `lvl${body.escltnLvl}_usr_id` as 'lvl1_usr_id';
  return now?.[0]?.tckt_sts_nm === 'Escalated' && sameValue(now[0][level], body.escltnuser);
}

/** Escalates a ticket to a user of a higher level, or records inspections of it. */
@Component({
  selector: 'app-grievance-inspctns',
  imports: [
    ChoiceComponent,
    IonButton,
    IonFooter,
    LabelRowsComponent,
    LoadStateComponent,
    PageComponent,
    PhotoFieldComponent,
    StatusBadgeComponent,
    TextAreaComponent,
  ],
  templateUrl: './grievance-inspctns.component.html',
  styles: `
    .field {
      display: block;
      margin: 16px;
    }
  `,
})
export class GrievanceInspctnsComponent implements OnInit {
  private readonly ask = inject(Ask);
  private readonly colleagues = inject(Colleagues);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  readonly details = input.required<TicketDetails>();
  readonly type = input.required<'Escalate' | 'Inspections'>();

  protected readonly escalates = computed(() => this.type() === 'Escalate');
  protected readonly rows = computed((): LabelRow[] => [
    ['Category', this.details().tckt_sb_ctgry_nm],
    ['Sachivalayam', this.details().svm_nm],
    ['Comment', this.details().lng_dscn_tx],
  ]);
  protected readonly users = new Loaded<EscalationLevel[]>([]);
  protected readonly escalatedTo = computed(() => escalationTo(this.users.value(), this.level()));

  protected readonly level = signal<number | string>('');
  protected readonly comment = signal('');
  protected readonly photos = new Photos({ limit: 1, inline: true });
  protected readonly entry = new Entry(
    () => `${this.type()} ticket ${this.details().tckt_id}`,
    { level: this.level, comment: this.comment, photos: this.photos },
    {
      of: 'user',
      look: (looks) => {
        const { tckt_id } = this.details();
        return this.escalates()
          ? looks.forChange(route`admin/web/e-complaints/tickets/${tckt_id}/2`, isEscalatedSo)
          : looks.forNew(() => inHistory(tckt_id));
      },
    },
  );

  ngOnInit() {
    if (!this.escalates()) return;
    this.ask.load(this.users, route`support/ticket/Escalations/users/${this.details().tckt_id}`, {
      as: escalationLevels,
    });
  }

  protected async save() {
    const { id, usr_id, name } = this.escalatedTo()!;
    if (!(await this.mayEscalate(name))) return;
    const body = { escltnuser: String(usr_id), escltnLvl: id, tckt_id: this.details().tckt_id };
    const saved = await this.ask.send('support/ticket/Escalations', body, {
      from: this.entry,
      done: 'Ticket escalated successfully',
      dismiss: true,
      failed: 'Failed to escalate the ticket. Please try again.',
    });
    if (saved) await this.modals.close();
  }

  /** Whether it is still open, and where it was; else the user decides anew. */
  private async mayEscalate(to: string): Promise<boolean> {
    const { tckt_id, prsnt_escln_user: before } = this.details();
    const rte = route`support/ticket/details/${tckt_id}`;
    const read = async () => (await this.ask.list<TicketDetails>(rte, { quiet: true }))?.at(0);
    const ticket = await this.colleagues.now(read, this.entry);
    if (!ticket) return false;
    if (isSet(ticket.clse_in)) {
      this.messages.toast('This ticket was closed meanwhile.', 5000);
      this.entry.close();
      await this.modals.close();
      return false;
    }
    const now = ticket.prsnt_escln_user;
    // What was sent without a reply is the user's own.
    const level = this.entry.doubt()?.body.escltnLvl;
    const sent = this.users.value().find(({ id }) => id === level)?.name;
    if (!now || [before, to, sent].includes(now)) return true;
    const text = `It was escalated to ${now} meanwhile. Escalate it to ${to} all the same?`;
    return !!(await this.messages.confirm('Escalated already', text, 'Escalate'));
  }

  /** Saves an inspection and stays for the next one. */
  protected async inspections() {
    const cmnt_tx = this.comment();
    if (!cmnt_tx.trim()) return this.messages.toast('Please add comment.', 2000, { dismiss: true });
    const photos = await this.photos.settled();
    if (!photos) return;
    const { tckt_id } = this.details();
    const body = { atchmnts: photos.map(inline), cmnt_tx, tckt_id, lat: null, lng: null, inspct_in: 1 };
    const saved = await this.ask.send(route`support/grievances/tickets/${tckt_id}/comment`, body, {
      from: this.entry,
      done: 'Comment saved successfully.',
      dismiss: true,
      failed: 'Session got expired/ Internet connection lost, please check.',
      ms: 2000,
    });
    if (saved) this.entry.begin();
  }
}
