import { Location } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { Session } from '../../../providers/api-service/session';
import { NewTicket } from '../../../town/tickets/tickets.records';
import { CreatedTicket, SupportAssignee, TicketApi } from '../../../town/tickets/ticket-api';
import { BackButtonComponent } from '../../../ui/back-button/back-button.component';
import { EmptyStateComponent } from '../../../ui/empty-state/empty-state.component';
import { Field, Option, Values } from '../../../ui/fields/fields';
import { FieldsComponent } from '../../../ui/fields/fields.component';
import { TicketCategory } from '../grievances.records';

const named = (name: string): Option => ({ id: name, name });

/** What is found on a building site, as the server stores it. */
const FIELDS: Record<string, Field[]> = {
  Construction: [
    {
      key: 'cnstrctn_typ',
      label: 'Kind of construction',
      kind: 'choice',
      options: ['Deviation to the approved plan', 'Total UC'].map(named),
    },
    {
      key: 'cnstrctn_stg',
      label: 'Stage',
      kind: 'choice',
      options: ['Plinth', 'Footing', 'Slab', 'Completed'].map(named),
    },
  ],
  Deviations: [
    { key: 'No_Deviation', label: 'No Deviation', kind: 'box' },
    { key: 'All_Deviation', label: 'Deviation on all sides', kind: 'box' },
    { key: 'Setback', label: 'Setback', kind: 'box' },
    { key: 'Additional_floors', label: 'Additional floors', kind: 'box' },
    { key: 'Road_winding', label: 'Road widening', kind: 'box' },
    { key: 'Buildup_area', label: 'Built-up area', kind: 'box' },
    { key: 'parking', label: 'Parking', kind: 'box' },
    { key: 'Land_Misuse', label: 'Misuse of land', kind: 'box' },
  ],
  Owner: [
    { key: 'Owner', label: 'Name of the owner' },
    { key: 'Father', label: 'Father/Husband Name' },
    { key: 'Address', label: 'Address' },
    { key: 'age', label: 'Age' },
  ],
  Site: [
    { key: 'District', label: 'District' },
    { key: 'ULB', label: 'ULB' },
    { key: 'Survey', label: 'Survey Number' },
    { key: 'Village', label: 'Village' },
    { key: 'DoorNo', label: 'Door Number' },
    { key: 'Locality', label: 'Locality' },
    { key: 'Street', label: 'Street Name' },
    { key: 'area', label: 'Area' },
    { key: 'phone', label: 'Phone Number', kind: 'tel' },
  ],
};

/** What was never touched is sent as an empty text. */
const EMPTY: Values = Object.fromEntries(
  Object.values(FIELDS)
    .flat()
    .map(({ key }) => [key, '']),
);

/** Raises a ticket about building works, and saves what was found on the site with it. */
@Component({
  selector: 'app-construction',
  imports: [
    BackButtonComponent,
    EmptyStateComponent,
    FieldsComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
  templateUrl: './construction.component.html',
  styleUrl: './construction.component.css',
})
export class ConstructionComponent {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly tickets = inject(TicketApi);
  private readonly nav = inject(NavController);
  private readonly place = inject(Session).workplace;

  /** The sub-category that the ticket is about, and its category when it was chosen there. */
  protected readonly about = (inject(Location).getState() ?? {}) as {
    val?: { tckt_ctgry_id?: number; tckt_sb_ctgry_id?: number };
    ctgry?: TicketCategory;
  };

  protected readonly parts = Object.entries(FIELDS);
  protected readonly found = signal(EMPTY);

  private employees?: Promise<SupportAssignee | null | undefined>;
  /** The ticket of this form while the form itself isn't saved: the next try saves only that. */
  private created?: CreatedTicket;

  constructor() {
    if (this.about.val) this.employees = this.getemployees();
  }

  /** In place of this screen, which would still be the empty one when the choice leads here. */
  protected selectCategory() {
    return this.nav.navigateRoot('/grievance/Category');
  }

  protected async submit() {
    this.created ??= await this.tickets.create(
      this.ticketCreateData(await this.assignee()),
      this,
      'Failed to create ticket. Please contact the administrator.',
    );
    if (!this.created || !(await this.saveform(this.created))) return;
    await this.tickets.confirmCreated(`Ticket id : ${this.created.insertId}`);
    this.created = undefined;
    this.found.set(EMPTY);
    this.nav.navigateForward('app/tabs/tickets/Escalated');
  }

  /** Who was found when the form opened, else looked up again. */
  private async assignee() {
    return (await this.ask.cover(this.employees!)) ?? this.ask.cover((this.employees = this.getemployees()));
  }

  private getemployees() {
    const { tckt_ctgry_id, tckt_sb_ctgry_id } = this.about.val!;
    return this.tickets.findAssignee(
      { tckt_ctgry_id, tckt_sb_ctgry_id, svm_id: this.place()?.svm_id },
      this,
      'Failed to fetch employees. Please contact the administrator.',
    );
  }

  private saveform(created: CreatedTicket) {
    const request = this.api.post('support/construction/form', { postdata: this.found(), tckt_id: created });
    const failed = 'Failed to save construction form. Please contact the administrator.';
    return this.ask.done(request, { once: this, failed });
  }

  private ticketCreateData(assignee?: SupportAssignee | null): NewTicket {
    const { val, ctgry } = this.about;
    return {
      attachments: [],
      tckt_ctgry_id: (ctgry ?? val)?.tckt_ctgry_id,
      svm_id: this.place()?.svm_id,
      tckt_sb_ctgry_id: val?.tckt_sb_ctgry_id,
      sprt_usr_id: assignee?.usr_id,
      tckt_type_id: 2,
      tkt_srce_id: 15,
      wrd_id: this.place()?.wrd_id || 1,
    };
  }
}
