import { Location } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { FormField, form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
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
import { TextFieldComponent } from '../../../ui/text-field/text-field.component';
import { TicketCategory } from '../grievances.records';

/** A box that was never touched holds an empty text. */
const UNTOUCHED = '' as '' | boolean;

/** What is found on a building site, as the server stores it. */
const EMPTY = {
  cnstrctn_typ: '',
  cnstrctn_stg: '',
  phone: '',
  Owner: '',
  Father: '',
  Address: '',
  age: '',
  District: '',
  ULB: '',
  Survey: '',
  Village: '',
  DoorNo: '',
  Locality: '',
  Street: '',
  area: '',
  No_Deviation: UNTOUCHED,
  All_Deviation: UNTOUCHED,
  Setback: UNTOUCHED,
  Additional_floors: UNTOUCHED,
  Road_winding: UNTOUCHED,
  Buildup_area: UNTOUCHED,
  parking: UNTOUCHED,
  Land_Misuse: UNTOUCHED,
};

/** Raises a ticket about building works, and saves what was found on the site with it. */
@Component({
  selector: 'app-construction',
  imports: [
    BackButtonComponent,
    EmptyStateComponent,
    FormField,
    IonButton,
    IonButtons,
    IonCheckbox,
    IonContent,
    IonHeader,
    IonItem,
    IonList,
    IonSelect,
    IonSelectOption,
    IonTitle,
    IonToolbar,
    TextFieldComponent,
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

  private readonly found = signal(EMPTY);
  protected readonly selectnForm = form(this.found);

  protected readonly choices = [
    ['cnstrctn_typ', 'Kind of construction', ['Deviation to the approved plan', 'Total UC']],
    ['cnstrctn_stg', 'Stage', ['Plinth', 'Footing', 'Slab', 'Completed']],
  ] as const;
  protected readonly deviations = [
    ['No_Deviation', 'No Deviation'],
    ['All_Deviation', 'Deviation on all sides'],
    ['Setback', 'Setback'],
    ['Additional_floors', 'Additional floors'],
    ['Road_winding', 'Road widening'],
    ['Buildup_area', 'Built-up area'],
    ['parking', 'Parking'],
    ['Land_Misuse', 'Misuse of land'],
  ] as const;
  protected readonly owner = [
    ['Owner', 'Name of the owner'],
    ['Father', 'Father/Husband Name'],
    ['Address', 'Address'],
    ['age', 'Age'],
  ] as const;
  protected readonly site = [
    ['District', 'District'],
    ['ULB', 'ULB'],
    ['Survey', 'Survey Number'],
    ['Village', 'Village'],
    ['DoorNo', 'Door Number'],
    ['Locality', 'Locality'],
    ['Street', 'Street Name'],
    ['area', 'Area'],
  ] as const;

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
