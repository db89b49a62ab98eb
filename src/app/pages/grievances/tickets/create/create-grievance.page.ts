import {
  Component,
  afterNextRender,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  untracked,
  viewChild,
} from '@angular/core';
import { FormField, form, hidden, pattern, required, submit, validate } from '@angular/forms/signals';
import { addIcons } from '@app/providers/icons';
import searchOutline from '@icons/search-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { sameId } from '@app/providers/compare';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { Point } from '@app/providers/position/point';
import { Screens } from '@app/providers/screens/screens';
import { FormLocation } from '@app/providers/position/form-location';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { toUploadedFile } from '@app/town/photos/photo';
import { Photos } from '@app/town/photos/photos';
import { SupportAssignee, TicketApi } from '@app/town/tickets/ticket-api';
import { NewTicket, TicketCategory, TicketSource, TicketTopic } from '@app/town/tickets/tickets.records';
import { WardSvm } from '@app/town/ward-svm/ward-svm';
import { WardSvmComponent } from '@app/town/ward-svm/ward-svm.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Option } from '@app/ui/fields/fields';
import { createListedOptionValidator } from '@app/ui/fields/listed-option-validator';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { INTERNATIONAL_PHONE_PATTERN } from '@app/ui/text-field/normalise-input';
import { Citizen } from '../grievances.records';

addIcons({ searchOutline });

/** This app's id among the ticket sources. */
const THIS_APP_SOURCE_ID = 1000004;

const INVALID_PHONE_MESSAGE = 'Please enter valid phone number';
const CITIZEN_NOT_FOUND_MESSAGE = 'No citizen found with this mobile number.';

const EMPTY_CITIZEN = {
  ctzn_ph: '',
  ctzn_nm: '',
  addr_tx: '',
  tkt_srce_id: THIS_APP_SOURCE_ID as number | string,
  /** the citizen whom the search has found */
  found: null as (Citizen & { ctzn_ph: string }) | null,
};

/** Clears what the search has filled in. What the user has typed stays. */
const clearFoundCitizen = (it: typeof EMPTY_CITIZEN): typeof EMPTY_CITIZEN => ({
  ...it,
  ctzn_nm: it.ctzn_nm === it.found?.ctzn_nm ? '' : it.ctzn_nm,
  addr_tx: it.addr_tx === it.found?.addr_tx ? '' : it.addr_tx,
  found: null,
});

/** Form for a new ticket, raised for a citizen or by the staff. */
@Component({
  selector: 'app-create-grievance',
  imports: [UI_COMPONENTS, FormField, PhotoFieldComponent, WardSvmComponent],
  templateUrl: './create-grievance.page.html',
  styleUrl: './create-grievance.page.css',
})
export class CreateGrievancePage {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly tickets = inject(TicketApi);

  readonly ctgry = input<TicketCategory>();
  /** What the ticket is about: a sub-category, or a kind of work. */
  readonly sbCtgry = input.required<TicketTopic>();
  /** 0: an internal ticket; 1: a citizen's ticket. */
  readonly public_in = input<number>();

  private readonly categoryIds = computed(() => {
    const { tckt_ctgry_id, tckt_sb_ctgry_id } = this.sbCtgry();
    return {
      tckt_ctgry_id: (this.ctgry() ?? this.sbCtgry()).tckt_ctgry_id,
      tckt_sb_ctgry_id: tckt_sb_ctgry_id ?? tckt_ctgry_id,
    };
  });
  protected readonly isInternal = computed(() => sameId(this.public_in(), 0));
  protected readonly title = computed(() => {
    const name = this.sbCtgry().tckt_sb_ctgry_nm;
    return name ? `REPORT ${name}` : 'Create Grievance';
  });
  protected readonly detailRows = computed((): LabelRow[] => {
    const { optn_nm, tckt_sb_ctgry_nm } = this.sbCtgry();
    return [
      ['Category', optn_nm ?? this.ctgry()?.tckt_ctgry_nm],
      ...(optn_nm ? [] : [['Sub-category', tckt_sb_ctgry_nm] as const]),
    ];
  });

  private readonly enteredValues = linkedSignal(() => ({
    ctzn_in: !this.isInternal(),
    citizen: EMPTY_CITIZEN,
    lng_dscn_tx: '',
  }));
  protected readonly photos = new Photos({ isOptional: () => true });
  protected readonly srceLst = new Loadable<Option[]>([]);
  protected readonly createForm = form(this.enteredValues, (path) => {
    hidden(path.citizen, { when: ({ valueOf }) => !valueOf(path.ctzn_in) });
    pattern(path.citizen.ctzn_ph, INTERNATIONAL_PHONE_PATTERN, { message: INVALID_PHONE_MESSAGE });
    required(path.citizen.ctzn_nm, { message: 'Please enter the name' });
    required(path.citizen.addr_tx, { message: 'Please enter the address' });
    validate(
      path.citizen.tkt_srce_id,
      createListedOptionValidator(this.srceLst, () => THIS_APP_SOURCE_ID),
    );
    required(path.lng_dscn_tx, {
      when: ({ valueOf }) => !valueOf(path.ctzn_in) && !this.photos.all().length,
      message: 'Please describe it or add a photo',
    });
  });
  protected readonly wardSvm = new WardSvm();
  private readonly formLocation = new FormLocation('once');
  protected readonly draftForm = new DraftForm(
    () => `new ticket ${Object.values(this.categoryIds()).join()}`,
    { entered: this.enteredValues, wardSvm: this.wardSvm, photos: this.photos, here: this.formLocation },
    {
      arrivalCheck: () =>
        this.tickets.arrivalCheckForNewTicket(this.isInternal() ? 0 : 1, this.categoryIds().tckt_ctgry_id),
      describe: () => {
        const { ctzn_in, citizen, lng_dscn_tx } = this.enteredValues();
        const { ctzn_nm, ctzn_ph, addr_tx } = ctzn_in ? citizen : EMPTY_CITIZEN;
        return [ctzn_nm, ctzn_ph, addr_tx, lng_dscn_tx].filter(Boolean).join(', ');
      },
    },
  );
  private readonly wardSvmField = viewChild.required(WardSvmComponent);

  private readonly assignees = new Loadable<SupportAssignee[]>([]);
  private readonly assignee = computed(() => this.assignees.value().at(0));
  protected readonly assigneeName = computed(() => {
    // Without the secretariat's code, the server can't tell who receives the ticket.
    const isWithoutCode = !!this.wardSvm.svm() && !this.svmCode();
    const isUnassigned = this.assignees.state() === 'ready' || this.assignees.isRefused() || isWithoutCode;
    return this.assignee()?.fst_nm ?? (isUnassigned ? 'Admin' : '–');
  });
  private readonly svmCode = computed(() => this.wardSvm.svm()?.svm_qdrn_cd);

  constructor() {
    effect(() => {
      const { found, ctzn_ph } = this.enteredValues().citizen;
      // If the phone number changes, remove the citizen that the search has found.
      if (found && found.ctzn_ph !== ctzn_ph)
        untracked(() =>
          this.enteredValues.update((it) => ({ ...it, citizen: clearFoundCitizen(it.citizen) })),
        );
    });
    effect(() => {
      this.svmCode();
      untracked(() => this.findAssignee());
    });
    // Load the sources last: few users choose one.
    afterNextRender(() => this.loadSources());
  }

  private loadSources() {
    return this.api.load(this.srceLst, 'support/grievances/srceLst', {
      quiet: true,
      convert: (all: TicketSource[] | null) =>
        (all ?? []).map(({ tckt_srce_id, tckt_srce_nm }) => ({ id: tckt_srce_id, name: tckt_srce_nm })),
    });
  }

  /** Searches for a citizen by phone number, and fills in their name and address. */
  protected async findCitizen() {
    const { citizen } = this.createForm;
    const { ctzn_ph } = citizen().value();
    // Without a phone number, the search could find any citizen.
    if (!ctzn_ph || citizen.ctzn_ph().invalid()) return this.messages.toast(INVALID_PHONE_MESSAGE, 3000);
    const reply = await this.api.getReply<Citizen[]>('admin/web/customer/search', {
      post: { ctzn_ph },
      overlay: true,
      failed: 'The search needs a connection. Please fill in the details.',
    });
    if (!reply) return;
    // For an unknown citizen, the server may send an empty record instead of a list.
    const found = reply.status === 200 && Array.isArray(reply.data) ? reply.data.at(0) : undefined;
    if (!found)
      this.messages.toast(CITIZEN_NOT_FOUND_MESSAGE, 3000, { hasDismissButton: true, outcome: 'news' });
    citizen().value.update((it) => {
      const typed = clearFoundCitizen(it);
      return {
        ...typed,
        ctzn_nm: found?.ctzn_nm || typed.ctzn_nm,
        addr_tx: found?.addr_tx || typed.addr_tx,
        found: found ? { ...found, ctzn_ph } : null,
      };
    });
  }

  protected submitData() {
    this.enteredValues.update((it) => ({
      ...it,
      citizen: { ...it.citizen, ctzn_nm: it.citizen.ctzn_nm.trim(), addr_tx: it.citizen.addr_tx.trim() },
      lng_dscn_tx: it.lng_dscn_tx.trim(),
    }));
    return submit(this.createForm, {
      action: async () => {
        if ((await this.wardSvm.prepareToSend(this.draftForm)) && this.wardSvmField().complete())
          await this.createTicket();
      },
      onInvalid: (form) => form().errorSummary()[0].fieldTree().focusBoundControl(),
    });
  }

  private async findAssignee() {
    const failed = 'Failed to get employee information. Please contact the administrator.';
    const { tckt_sb_ctgry_id } = this.categoryIds();
    const svm_id = this.svmCode();
    if (svm_id) return this.tickets.loadAssignees(this.assignees, { tckt_sb_ctgry_id, svm_id }, failed);
    // Aborts the request for the previous secretariat.
    this.api.abortRequest(this.assignees);
    this.assignees.clear();
  }

  private async createTicket() {
    const find = () => this.findAssignee();
    if (!(await this.tickets.ensureAssigneesLoaded(this.assignees, this.draftForm, find))) return;
    const location = await this.formLocation.getRequired('Location Alert! Error Fetching Location', {
      ms: 3000,
      hasDismissButton: true,
    });
    const photos = location && (await this.photos.prepareToSend());
    if (!photos) return;
    const created = await this.tickets.create(this.ticketCreateData(location, photos), {
      sender: this.draftForm,
      failed: 'Failed to create grievance ticket. Please contact the administrator.',
    });
    if (!created) return;
    await this.tickets.showCreatedMessage(`Ticket id : ${created.insertId}`);
    await this.modals.close();
    this.screens.navigateRoot(this.isInternal() ? 'app/tabs/tickets/Escalated' : 'app/tabs/grievances');
  }

  private ticketCreateData({ lat, lng }: Partial<Point>, photos: { url: string }[]): NewTicket {
    const { ctzn_in, citizen, lng_dscn_tx } = this.enteredValues();
    const { ctzn_ph, ctzn_nm, addr_tx, tkt_srce_id, found } = ctzn_in ? citizen : EMPTY_CITIZEN;
    const assignee = this.assignee();
    const ward = this.wardSvm.ward();
    return {
      attachments: photos.map(toUploadedFile),
      ctzn_id: found?.ctzn_ph === ctzn_ph ? found.ctzn_id : '',
      ctzn_ph,
      ctzn_nm,
      addr_tx,
      lng_dscn_tx,
      sprt_tm_id: assignee?.tm_id,
      sprt_usr_id: assignee?.usr_id,
      pstn_id: assignee?.pstn_id,
      sprt_usr_nm: assignee?.fst_nm ?? '',
      ctzn_in: ctzn_in ? 1 : 0,
      svm_id: this.wardSvm.svm()?.svm_id,
      ...this.categoryIds(),
      tkt_srce_id,
      wrd_id: ward?.wrd_id ?? 1,
      wrd_nu: ward?.wrd_nu ?? '',
      lat,
      lng,
    };
  }
}
