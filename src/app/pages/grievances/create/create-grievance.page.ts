import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { FormField, form, hidden, pattern, required, submit } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { searchOutline } from 'ionicons/icons';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { sameId } from '../../../providers/api-service/same-id';
import { SvmItem } from '../../../providers/api-service/session.records';
import { SvmInUse } from '../../../providers/api-service/svm-in-use';
import { NewTicket } from '../../../town/tickets/tickets.records';
import { LocationService } from '../../../providers/location.service';
import { Point } from '../../../providers/point';
import { SupportAssignee, TicketApi } from '../../../town/tickets/ticket-api';
import { LabelRow, LabelRowsComponent } from '../../../ui/label-rows/label-rows.component';
import { ModalFrameComponent } from '../../../ui/modal-frame/modal-frame.component';
import { Modals } from '../../../ui/modal-frame/modals';
import { PhotoFieldComponent } from '../../../town/photos/photo-field.component';
import { Photos, uploaded } from '../../../town/photos/photos';
import { SearchSelectComponent } from '../../../ui/search-select/search-select.component';
import { TextAreaComponent } from '../../../ui/text-area/text-area.component';
import { TextFieldComponent } from '../../../ui/text-field/text-field.component';
import { Ward, WardSvmComponent } from '../../../town/ward-svm/ward-svm.component';
import { Citizen, TicketCategory, TicketSource, TicketSubCategory } from '../grievances.records';
import { PHONE } from './phone';

addIcons({ searchOutline });

/** Tickets come from this app unless another source is picked. */
const THIS_APP = 1000004;

const NOBODY = { ctzn_ph: '', ctzn_nm: '', addr_tx: '', source: null as TicketSource | null };

/** What a ticket is about: a sub-category, or a work option, which has only a category. */
type About = Partial<TicketSubCategory> & { optn_nm?: string };

/** Raises a ticket: for whom, what, where, with photos. Who receives it is looked up. */
@Component({
  selector: 'app-create-grievance',
  imports: [
    FormField,
    IonButton,
    IonFooter,
    IonIcon,
    IonItem,
    IonToggle,
    IonToolbar,
    LabelRowsComponent,
    ModalFrameComponent,
    PhotoFieldComponent,
    SearchSelectComponent,
    TextAreaComponent,
    TextFieldComponent,
    TranslatePipe,
    WardSvmComponent,
  ],
  templateUrl: './create-grievance.page.html',
  styleUrl: './create-grievance.page.css',
})
export class CreateGrievancePage implements OnInit {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly tickets = inject(TicketApi);
  private readonly location = inject(LocationService);
  private readonly modals = inject(Modals);
  private readonly nav = inject(NavController);
  private readonly svm = inject(SvmInUse);

  readonly ctgry = input<TicketCategory>();
  readonly sbCtgry = input.required<About>();
  /** 0: an internal ticket */
  readonly public_in = input<number>();

  protected readonly internal = computed(() => sameId(this.public_in(), 0));
  protected readonly title = computed(() => {
    const name = this.sbCtgry().tckt_sb_ctgry_nm;
    return name ? `REPORT ${name}` : 'Create Grievance';
  });

  private readonly entered = signal({
    ctzn_in: true,
    citizen: NOBODY,
    svm: null as SvmItem | null,
    lng_dscn_tx: '',
  });
  protected readonly createForm = form(this.entered, (path) => {
    hidden(path.citizen, { when: ({ valueOf }) => !valueOf(path.ctzn_in) });
    pattern(path.citizen.ctzn_ph, PHONE, { message: 'Please enter valid phone number' });
    required(path.citizen.ctzn_nm, { message: 'Please enter the name' });
    required(path.citizen.addr_tx, { message: 'Please enter the address' });
    required(path.svm, { message: 'Please select the Sachivalayam' });
  });
  protected readonly unsaved = computed(() => {
    const { citizen, lng_dscn_tx } = this.createForm;
    return citizen().dirty() || lng_dscn_tx().dirty() || !!this.photos.all().length;
  });

  protected readonly selctdWrd = signal<Ward | null>(null);
  protected readonly srceLst = signal<TicketSource[]>([]);
  protected readonly photos = new Photos();
  private readonly employees = signal<SupportAssignee | undefined>(undefined);
  /** The citizen that was found, and by which number. */
  private known?: { ctzn_id: number | string; ctzn_ph: string };
  private place?: Promise<Point | undefined>;

  protected readonly about = computed<LabelRow[]>(() => {
    const { optn_nm, tckt_sb_ctgry_nm } = this.sbCtgry();
    const category: LabelRow[] = optn_nm
      ? [['Category', optn_nm]]
      : [
          ['Category', this.ctgry()?.tckt_ctgry_nm],
          ['Sub-category', tckt_sb_ctgry_nm],
        ];
    return [...category, ['Assigned to', this.employees()?.fst_nm ?? 'Admin']];
  });

  ngOnInit() {
    this.createForm.ctzn_in().value.set(!this.internal());
    const svm = this.svm.svm();
    // A district user's place holds a list of ids: none of them is chosen yet.
    if (Number(svm?.svm_id)) this.createForm.svm().value.set(svm);
    this.findAssignee();
    this.loadSources();
    this.place = this.location.getLocationCoordinates();
  }

  /** Fills in a citizen who has called before. */
  protected async searchCstmr() {
    const { ctzn_ph } = this.entered().citizen;
    const reply = await this.ask.old(this.api.post<Citizen[]>('admin/web/customer/search', { ctzn_ph }), {
      failed: 'The search needs a connection. Please fill in the details.',
    });
    if (!reply) return;
    const found = reply.status === 200 ? reply.data?.at(0) : undefined;
    if (!found) this.api.showToast('No citizen found with this mobile number.', 3000);
    this.known = found && { ctzn_id: found.ctzn_id, ctzn_ph };
    this.createForm.citizen.ctzn_nm().value.set(found?.ctzn_nm ?? '');
    this.createForm.citizen.addr_tx().value.set(found?.addr_tx ?? '');
  }

  /** Looks up who receives the tickets of the secretariat. */
  protected async findAssignee() {
    const { svm } = this.entered();
    this.employees.set(undefined);
    if (!svm) return;
    const { tckt_sb_ctgry_id, tckt_ctgry_id } = this.sbCtgry();
    const assignee = await this.tickets.findAssignee(
      { tckt_sb_ctgry_id: tckt_sb_ctgry_id ?? tckt_ctgry_id, svm_id: svm.svm_qdrn_cd },
      this,
      'Failed to get employee information. Please contact the administrator.',
    );
    if (assignee && this.entered().svm === svm) this.employees.set(assignee);
  }

  protected submitData() {
    return submit(this.createForm, {
      action: () => this.send(),
      onInvalid: (form) => form().errorSummary()[0].fieldTree().focusBoundControl(),
    });
  }

  private async send() {
    // Nobody may have been found only because the form was opened without a network.
    if (!this.employees()) await this.ask.cover(this.findAssignee());
    const place = (await this.ask.cover(this.place!)) ?? (await this.locateAgain());
    const photos = place && (await this.photos.settled());
    if (!photos) return;
    const created = await this.tickets.create(
      this.ticketCreateData(place, photos),
      this,
      'Failed to create grievance ticket. Please contact the administrator.',
    );
    if (!created) return;
    await this.tickets.confirmCreated(`Ticket id : ${created.insertId}`);
    await this.modals.close();
    this.nav.navigateRoot(this.internal() ? 'app/tabs/tickets/Escalated' : 'app/tabs/grievances');
  }

  private locateAgain() {
    this.place = this.location.getLocationCoordinates();
    return this.ask.cover(this.place);
  }

  private async loadSources() {
    const request = this.api.get<TicketSource[]>('support/grievances/srceLst');
    const sources = (await this.ask.data(request, { overlay: false, refused: '' })) ?? [];
    this.srceLst.set(sources);
    const thisApp = sources.find(({ tckt_srce_id }) => sameId(tckt_srce_id, THIS_APP));
    this.createForm.citizen.source().value.set(thisApp ?? null);
  }

  private ticketCreateData({ lat, lng }: Point, photos: { url: string }[]): NewTicket {
    const { ctzn_in, citizen, svm, lng_dscn_tx } = this.entered();
    const { ctzn_ph, ctzn_nm, addr_tx, source } = ctzn_in ? citizen : NOBODY;
    const about = this.sbCtgry();
    const assignee = this.employees();
    const ward = this.selctdWrd();
    return {
      attachments: photos.map(uploaded),
      ctzn_id: this.known && this.known.ctzn_ph === ctzn_ph ? this.known.ctzn_id : '',
      ctzn_ph,
      ctzn_nm,
      addr_tx,
      lng_dscn_tx,
      sprt_tm_id: assignee?.tm_id,
      sprt_usr_id: assignee?.usr_id,
      pstn_id: assignee?.pstn_id,
      sprt_usr_nm: assignee?.fst_nm ?? '',
      tckt_ctgry_id: (this.ctgry() ?? about).tckt_ctgry_id,
      ctzn_in: ctzn_in ? 1 : 0,
      svm_id: svm?.svm_id,
      tckt_sb_ctgry_id: about.tckt_sb_ctgry_id ?? about.tckt_ctgry_id,
      tckt_type_id: 2,
      tkt_srce_id: source?.tckt_srce_id ?? THIS_APP,
      wrd_id: ward?.wrd_id ?? 1,
      wrd_nu: ward?.wrd_nu ?? '',
      lat,
      lng,
    };
  }
}
