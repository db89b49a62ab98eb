import {
  Component,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { Session } from '@app/providers/api-service/session';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { SentRequest } from '@app/providers/records/sent-request';
import { sameValue } from '@app/providers/compare';
import { CreatedTicket, SupportAssignee, TicketApi } from '@app/town/tickets/ticket-api';
import { WardSvm } from '@app/town/ward-svm/ward-svm';
import { WardSvmComponent } from '@app/town/ward-svm/ward-svm.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field, Option, Values, isBlank } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';

const toOption = (name: string): Option => ({ id: name, name });

const FIELDS_BY_SECTION: Record<string, Field[]> = {
  Construction: [
    {
      key: 'cnstrctn_typ',
      label: 'Kind of construction',
      kind: 'choice',
      options: ['Deviation to the approved plan', 'Total UC'].map(toOption),
    },
    {
      key: 'cnstrctn_stg',
      label: 'Stage',
      kind: 'choice',
      options: ['Plinth', 'Footing', 'Slab', 'Completed'].map(toOption),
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
    { key: 'phone', label: 'Phone Number', kind: 'phone' },
  ],
};

/** The keys under which the server returns the fields. Used to check whether the form was saved. */
const SERVER_KEYS: Record<string, string> = {
  cnstrctn_typ: 'cnstrctn_typ',
  cnstrctn_stg: 'cnstrctn_stg',
  Owner: 'ownr_nm',
  Father: 'hsbnd_nm',
  age: 'ownr_age',
  phone: 'ownr_ph',
  Survey: 'srvy_nm',
  Locality: 'clny_nm',
  area: 'ste_ar',
  ULB: 'ulb',
  District: 'district',
};

/** Whether a stored row matches the form. */
function matchesFindings(storedRow: Values, findings: Values): boolean | undefined {
  const comparable = Object.entries(SERVER_KEYS).filter(([, serverKey]) => storedRow[serverKey] != null);
  return comparable.length
    ? comparable.every(([key, serverKey]) => sameValue(storedRow[serverKey], findings[key]))
    : undefined;
}

const createEmptyFindings = (value: '' | null): Values =>
  Object.fromEntries(
    Object.values(FIELDS_BY_SECTION)
      .flat()
      .map(({ key }) => [key, value]),
  );

/** A form about building works. Sending it creates a ticket, then saves the findings for it. */
@Component({
  selector: 'app-construction',
  imports: [UI_COMPONENTS, WardSvmComponent],
  templateUrl: './construction.component.html',
  styles: `
    app-fields,
    p {
      padding: 0 16px;
    }
  `,
})
export default class ConstructionComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  protected readonly workplace = inject(Session).workplace;
  private readonly screens = inject(Screens);
  private readonly tickets = inject(TicketApi);

  protected readonly category = openedRecord<'/app/tabs/tickets/Location-Monitoring/Construction'>();
  private readonly assignees = new Loadable<SupportAssignee[]>([]);

  protected readonly sections = Object.entries(FIELDS_BY_SECTION);
  protected readonly findings = signal(createEmptyFindings(''));
  /** The ward and secretariat of the site; undefined for users who have only one secretariat. */
  protected readonly wardSvm = Number(this.workplace()?.svm_id) ? undefined : new WardSvm();
  private readonly wardSvmField = viewChild(WardSvmComponent);
  private readonly fieldGroups = viewChildren(FieldsComponent);
  private readonly svm_id = computed(() => (this.wardSvm ? this.wardSvm.svm() : this.workplace())?.svm_id);
  /**
   * The ticket raised for this site, with the findings at that time. If saving them fails, the next attempt uses the
   * same ticket.
   */
  protected readonly createdTicket = signal<{ ticket: CreatedTicket; found: Values } | undefined>(undefined);
  protected readonly draftForm = new DraftForm(
    () => `building works ${this.category()?.tckt_ctgry_id} ${this.category()?.tckt_sb_ctgry_id}`,
    { found: this.findings, created: this.createdTicket, ...(this.wardSvm && { wardSvm: this.wardSvm }) },
    {
      keepsDraft: () => this.createLeaveWarning(),
      arrivalCheck: () => ({ run: (sent) => this.checkArrival(sent) }),
    },
  );

  /** The ticket's category and secretariat. They decide who gets the ticket. */
  private readonly assigneeQuery = computed(
    () => {
      const { tckt_ctgry_id, tckt_sb_ctgry_id } = this.category() ?? {};
      return { tckt_ctgry_id, tckt_sb_ctgry_id, svm_id: this.svm_id() };
    },
    { equal: sameValue },
  );

  constructor() {
    effect(() => {
      const assigneeQuery = this.assigneeQuery();
      const failed = 'Failed to fetch employees. Please contact the administrator.';
      if (assigneeQuery.tckt_ctgry_id && assigneeQuery.svm_id)
        untracked(() => this.tickets.loadAssignees(this.assignees, assigneeQuery, failed));
    });
  }

  protected selectCategory() {
    return this.screens.navigateRoot('/grievance/Category');
  }

  protected async submit() {
    if (Object.values(this.findings()).every(isBlank))
      return this.messages.toast('Nothing is entered yet: fill in the fields.', 4000);
    if (this.wardSvm && !(await this.wardSvm.prepareToSend(this.draftForm))) return;
    // Check from the bottom up: the focus ends at the topmost missing value.
    const sections = [...this.fieldGroups().toReversed(), this.wardSvmField()];
    if (sections.filter((part) => part && !part.complete()).length) return;
    if (!(await this.confirmSameSite())) return;
    const ticket = this.createdTicket()?.ticket ?? (await this.createTicket());
    if (!ticket) return;
    this.createdTicket.set({ ticket, found: this.findings() });
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['support/construction/form', { postdata: this.findings(), tckt_id: ticket }],
      failed: 'Failed to save construction form. Please contact the administrator.',
    });
    if (!saved) return;
    await this.tickets.showCreatedMessage(`Ticket id : ${ticket.insertId}`);
    this.draftForm.reset();
    this.draftForm.fill({ found: createEmptyFindings(null) });
    this.screens.navigateForward('/app/tabs/tickets/Escalated');
  }

  /** Returns a warning for users who leave before the ticket's findings are saved. */
  private createLeaveWarning(): string | undefined {
    const createdTicket = this.createdTicket();
    if (!createdTicket) return undefined;
    const [state, next] = this.draftForm.isUnconfirmed()
      ? ['may have been saved already', 'make sure']
      : ['is not saved yet', 'save it'];
    return `Ticket ${createdTicket.ticket.insertId} is raised. What was found on its site ${state}. Open the form again to ${next}.`;
  }

  /** If the user has changed the form, asks whether it is still about the same building site. */
  private async confirmSameSite(): Promise<boolean> {
    const createdTicket = this.createdTicket();
    if (!createdTicket || sameValue(createdTicket.found, this.findings())) return true;
    const text = `Ticket ${createdTicket.ticket.insertId} is raised for the site that you entered first. Is this the same site?`;
    const isSame = await this.messages.confirm('The same site?', text, 'Yes', 'No, another one');
    if (isSame === false) {
      this.createdTicket.set(undefined);
      this.draftForm.requestTracker.forgetRequest();
    }
    return isSame !== undefined;
  }

  /** After a lost reply, checks whether the findings are saved. */
  private async checkArrival({ body: { postdata, tckt_id } }: SentRequest) {
    if (!postdata) return undefined;
    const rte = route`support/construction/details/${tckt_id.insertId}`;
    const matches = (await this.api.createFreshReader().list<Values>(rte))?.map((stored) =>
      matchesFindings(stored, postdata),
    );
    if (matches?.includes(true)) return { data: undefined };
    return matches && !matches.includes(undefined) ? false : undefined;
  }

  private async createTicket() {
    if (!(await this.tickets.ensureAssigneesLoaded(this.assignees, this.draftForm))) return undefined;
    const { tckt_ctgry_id, tckt_sb_ctgry_id } = this.category()!;
    const { wrd_id } = (this.wardSvm ? this.wardSvm.ward() : this.workplace()) ?? {};
    const ticket = {
      tckt_ctgry_id,
      svm_id: this.svm_id(),
      tckt_sb_ctgry_id,
      sprt_usr_id: this.assignees.value().at(0)?.usr_id,
      tkt_srce_id: 15,
      wrd_id: wrd_id || 1,
    };
    return this.tickets.create(ticket, {
      sender: this.draftForm,
      keepsFormOpen: true,
      failed: 'Failed to create ticket. Please contact the administrator.',
    });
  }
}
