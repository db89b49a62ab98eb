import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { FormField, form, pattern, required, submit } from '@angular/forms/signals';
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
import { Session } from '../../../providers/api-service/session';
import { SvmItem } from '../../../providers/api-service/session.records';
import { SvmInUse } from '../../../providers/api-service/svm-in-use';
import { GrievancesData } from '../../../providers/grievances-data/grievances-data';
import { NewTicket } from '../../../providers/grievances-data/tickets.records';
import { LocationService } from '../../../providers/location.service';
import { Place } from '../../../providers/place';
import { SupportAssignee, TicketApi } from '../../../providers/ticket-api';
import { LabelRow, LabelRowsComponent } from '../../../ui/label-rows/label-rows.component';
import { ModalFrameComponent } from '../../../ui/modal-frame/modal-frame.component';
import { Modals } from '../../../ui/modal-frame/modals';
import { PhotoFieldComponent } from '../../../ui/photo-field/photo-field.component';
import { Photos, uploaded } from '../../../ui/photo-field/photos';
import { SearchSelectComponent } from '../../../ui/search-select/search-select.component';
import { TextAreaComponent } from '../../../ui/text-area/text-area.component';
import { TextFieldComponent } from '../../../ui/text-field/text-field.component';
import { Citizen, TicketCategory, TicketSource, TicketSubCategory, Ward } from '../grievances.records';
import { PHONE } from './phone';

addIcons({ searchOutline });

/** Tickets come from this app unless another source is picked. */
const THIS_APP = 1000004;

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
  ],
  templateUrl: './create-grievance.page.html',
  styleUrl: './create-grievance.page.css',
})
export class CreateGrievancePage implements OnInit {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly data = inject(GrievancesData);
  private readonly tickets = inject(TicketApi);
  private readonly location = inject(LocationService);
  private readonly modals = inject(Modals);
  private readonly nav = inject(NavController);
  private readonly user = inject(Session);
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

  private readonly typed = signal({
    ctzn_in: true,
    ctzn_ph: '',
    ctzn_id: '' as number | string,
    ctzn_nm: '',
    addr_tx: '',
    lng_dscn_tx: '',
    tkt_srce_id: THIS_APP,
  });
  protected readonly createForm = form(this.typed, (path) => {
    const forCitizen = () => this.typed().ctzn_in;
    pattern(path.ctzn_ph, PHONE, { message: 'Please enter valid phone number' });
    required(path.ctzn_nm, { when: forCitizen, message: 'Please enter the name' });
    required(path.addr_tx, { when: forCitizen, message: 'Please enter the address' });
  });

  protected readonly wardsLst = signal<Ward[]>([]);
  protected readonly selctdWrd = signal<Ward | null>(null);
  /** What can be chosen: the secretariats of the ward. */
  protected readonly sachivlymLst = signal<SvmItem[]>([]);
  protected readonly selectdSvm = signal<SvmItem | null>(null);
  protected readonly srceLst = signal<TicketSource[]>([]);
  protected readonly photos = new Photos();
  private readonly employees = signal<SupportAssignee | undefined>(undefined);
  private place?: Promise<Place | undefined>;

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
    this.onsvmChng(this.svm.svm());
    this.loadWards();
    this.loadSources();
    this.place = this.location.getLocationCoordinates();
  }

  /** Fills in a citizen who has called before. */
  protected async searchCstmr() {
    const { ctzn_ph } = this.typed();
    const found = await this.ask.data(this.api.post<Citizen[]>('admin/web/customer/search', { ctzn_ph }), {
      refused: '',
      failed: 'The search needs a connection. Please fill in the details.',
    });
    if (found === undefined) return;
    const [{ ctzn_id, ctzn_nm, addr_tx }] = found?.length
      ? found
      : [{ ctzn_id: '', ctzn_nm: '', addr_tx: '' }];
    if (!found?.length) this.api.showToast('No citizen found with this mobile number.', 3000);
    this.typed.update((typed) => ({ ...typed, ctzn_id, ctzn_nm, addr_tx }));
  }

  protected async wrdChnge(ward: Ward | null) {
    this.selctdWrd.set(ward);
    this.sachivlymLst.set([]);
    if (!ward) return;
    const request = this.data.schvlymFnctn<SvmItem[]>(ward);
    const svms = await this.ask.data(request, { latest: this.sachivlymLst, overlay: false, refused: '' });
    if (!svms) return;
    this.sachivlymLst.set(svms);
    const own = svms.find(({ svm_id }) => sameId(svm_id, this.user.place()?.svm_id));
    if (own) this.onsvmChng(own);
  }

  /** Takes the secretariat, and looks up who receives its tickets. */
  protected async onsvmChng(svm: SvmItem | null) {
    this.selectdSvm.set(svm);
    this.employees.set(undefined);
    const { tckt_sb_ctgry_id, tckt_ctgry_id } = this.sbCtgry();
    const assignee = await this.tickets.findAssignee(
      { tckt_sb_ctgry_id: tckt_sb_ctgry_id ?? tckt_ctgry_id, svm_id: svm?.svm_qdrn_cd },
      this,
      'Failed to get employee information. Please contact the administrator.',
    );
    if (assignee) this.employees.set(assignee);
  }

  protected submitData() {
    return submit(this.createForm, {
      action: () => this.send(),
      onInvalid: (form) => form().errorSummary()[0].fieldTree().focusBoundControl(),
    });
  }

  private async send() {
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

  private async loadWards() {
    const wards = await this.ask.data(this.data.getWards<Ward[]>(), { overlay: false, refused: '' });
    this.wardsLst.set(wards ?? []);
    const own = wards?.find(({ wrd_id }) => sameId(wrd_id, this.user.place()?.wrd_id));
    if (own) this.wrdChnge(own);
  }

  private async loadSources() {
    const request = this.api.get<TicketSource[]>('support/grievances/srceLst');
    this.srceLst.set((await this.ask.data(request, { overlay: false, refused: '' })) ?? []);
  }

  private ticketCreateData({ lat, lng }: Place, photos: string[]): NewTicket {
    const { ctzn_in, ctzn_id, ctzn_ph, ctzn_nm, addr_tx, lng_dscn_tx, tkt_srce_id } = this.typed();
    const about = this.sbCtgry();
    const assignee = this.employees();
    const ward = this.selctdWrd();
    return {
      attachments: photos.map(uploaded),
      ctzn_id,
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
      svm_id: this.selectdSvm()?.svm_id,
      tckt_sb_ctgry_id: about.tckt_sb_ctgry_id ?? about.tckt_ctgry_id,
      tckt_type_id: 2,
      tkt_srce_id,
      wrd_id: ward?.wrd_id ?? 1,
      wrd_nu: ward?.wrd_nu ?? '',
      lat,
      lng,
    };
  }
}
