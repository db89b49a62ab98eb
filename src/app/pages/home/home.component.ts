import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, translate } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { documentTextOutline, listOutline, peopleOutline, refresh, trendingUpOutline } from 'ionicons/icons';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask } from '../../providers/api-service/ask';
import { Loaded } from '../../providers/loaded';
import { Messages } from '../../providers/api-service/messages';
import { isSet } from '../../providers/api-service/same-id';
import { isRole } from '../../providers/api-service/roles';
import { Session } from '../../providers/api-service/session';
import { DeviceApp } from '../../providers/device/app';
import { TranslateConfigService } from '../../providers/translate-config.service';
import { ChartBoxComponent, ChartSeries } from '../../ui/chart-box/chart-box.component';
import { localDay } from '../../ui/days';
import { Figure, FigureCardsComponent } from '../../ui/figure-cards/figure-cards.component';
import { LoadStateComponent } from '../../ui/load-state/load-state.component';
import { HomeCardComponent } from './home-card/home-card.component';
import { AttendanceCount, GateDay, GateStaffDay, OverallCounts, TaskDayCount } from './home.records';

addIcons({ documentTextOutline, listOutline, peopleOutline, refresh, trendingUpOutline });

/** Asked before the phone's back button leaves the app: heading, question, yes, no. */
const EXIT = {
  en: ['Confirm!', 'Do you want to exit the app?', 'Okay', 'Cancel'],
  te: ['నిర్ధారించండి!', 'మీరు అనువర్తనం నుండి నిష్క్రమించాలనుకుంటున్నారా?', 'అవును', 'క్యాన్సిల్'],
} as const;

/** The user's work in figures: tickets, tasks, staff and door-to-door collection. */
@Component({
  selector: 'app-home',
  imports: [
    ChartBoxComponent,
    FigureCardsComponent,
    HomeCardComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonMenuButton,
    IonTitle,
    IonToolbar,
    LoadStateComponent,
    TranslatePipe,
  ],
  templateUrl: './home.component.html',
  styleUrl: './home.component.css',
})
export class HomeComponent {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly nav = inject(NavController);
  private readonly session = inject(Session);
  private readonly messages = inject(Messages);
  private readonly app = inject(DeviceApp);
  private readonly language = inject(TranslateConfigService).getSelectedLanguage();
  private backButton?: { unsubscribe(): void };

  protected readonly tickets = [
    {
      heading: 'Grievances',
      icon: 'document-text-outline',
      url: '/app/tabs/grievances',
      rte: 'admin/app/e-complaints/overall-counts/2',
      failed: 'Failed to fetch complaints data in home. Please contact the administrator.',
      counts: new Loaded<OverallCounts | null>(null),
    },
    {
      heading: 'Escalations',
      icon: 'trending-up-outline',
      url: '/app/tabs/grievances/Escalated',
      rte: 'admin/app/escalations/overall-counts/2',
      failed: 'Failed to fetch escalations data. Please contact the administrator.',
      counts: new Loaded<OverallCounts | null>(null),
    },
  ];

  protected readonly taskcountdata = new Loaded<TaskDayCount[]>([]);
  protected readonly days = computed(() => this.taskcountdata.value().map(({ frmtd_dt }) => frmtd_dt));
  protected readonly taskLines = computed<ChartSeries[]>(() => [
    {
      label: 'Assigned Tasks',
      values: this.taskcountdata.value().map(({ Totalcount }) => Totalcount ?? 0),
      colour: 'secondary',
    },
    {
      label: 'Completed Tasks',
      values: this.taskcountdata.value().map(({ Completedcount }) => Completedcount ?? 0),
      colour: 'success',
    },
  ]);
  private readonly assigned = translate('Assigned');
  /** The list ends with today. */
  private readonly todaytaskscount = computed(() => this.taskcountdata.value().at(-1));
  protected readonly today = computed<Figure[]>(() => {
    const { Totalcount = 0, Completedcount = 0 } = this.todaytaskscount() ?? {};
    return [
      { label: `${this.assigned()} (Today)`, value: Totalcount, tap: () => this.tasks(1) },
      { label: 'Completed (Today)', value: Completedcount, tap: () => this.tasks(2) },
      { label: 'Pending (Today)', value: Totalcount - Completedcount, tap: () => this.tasks(3) },
    ];
  });

  private readonly staff = signal<AttendanceCount[] | undefined>(undefined);
  protected readonly attendance = computed<Figure[]>(() => {
    const staff = this.staff();
    const total = staff?.reduce((sum, { tot_emp = 0 }) => sum + tot_emp, 0) ?? 0;
    const present = staff?.reduce((sum, { prsnt_ct = 0 }) => sum + prsnt_ct, 0) ?? 0;
    return [
      { label: 'Total', value: staff ? total : '-' },
      { label: 'Present', value: staff ? present : '-' },
      { label: 'Absent', value: staff ? total - present : '-' },
    ];
  });

  private readonly ttlgtesData = signal<GateDay[]>([]);
  private readonly ttlatdnceData = signal<GateStaffDay[]>([]);
  protected readonly collection = computed<Figure[]>(() => {
    const gates = this.ttlgtesData().map(({ scnd_gts, tot_gts }) => percent(scnd_gts, tot_gts));
    const staff = this.ttlatdnceData().map(({ pr_cnt, tot_cnt }) => percent(pr_cnt, tot_cnt));
    return [
      { label: 'Gates scanned today', value: gates[0] ?? '-' },
      { label: 'Gates scanned yesterday', value: gates[1] ?? '-' },
      { label: 'Staff present today', value: staff[0] ?? '-' },
      { label: 'Staff present yesterday', value: staff[1] ?? '-' },
    ];
  });

  constructor() {
    this.attendanceCrdCounts();
  }

  ionViewWillEnter() {
    for (const kind of this.tickets) this.loadCounts(kind);
    this.gettasks();
    this.getgtesData();
  }

  ionViewDidEnter() {
    this.backButton = this.app.onBackButton(0, () => this.presentAlertConfirm());
  }

  ionViewWillLeave() {
    this.backButton?.unsubscribe();
  }

  protected loadCounts({ counts, rte, failed }: (typeof this.tickets)[number]) {
    const as = (data: OverallCounts[] | null) => data?.[0] ?? {};
    return this.ask.load(counts, rte, { as, failed, refused: '' });
  }

  protected ring({ tl_opn_ct = 0, tl_clsd_ct = 0, tl_escld_ct = 0 }: OverallCounts): ChartSeries[] {
    return [
      {
        label: 'Tickets',
        names: ['Open', 'Closed', 'Escalated'],
        values: [tl_opn_ct, tl_clsd_ct, tl_escld_ct],
        colour: ['secondary', 'success', 'danger'],
      },
    ];
  }

  protected cells({ dy_opn_ct = 0, tl_opn_ct = 0, tl_escld_ct = 0 }: OverallCounts): Figure[] {
    return [
      { label: 'Opened today', value: dy_opn_ct },
      { label: 'Open', value: tl_opn_ct },
      { label: 'Escalated', value: tl_escld_ct },
    ];
  }

  protected gettasks() {
    return this.ask.loadOld(this.taskcountdata, this.api.get('wf/user/tasks/counts'), {
      failed: 'Failed to fetch tasks counts. Please contact the administrator.',
      refused: '',
    });
  }

  protected open(url: string) {
    this.nav.navigateRoot(url);
  }

  protected tasks(val: number) {
    const sanitary = '/app/tabs/tickets/Location-Monitoring/sanitary';
    const data = this.todaytaskscount();
    if (isRole('sanitationOfficer', this.session.role())) this.nav.navigateForward(`${sanitary}/reports`);
    else if (data) {
      const { frmtd_dt: date, day_nm: day } = data;
      this.nav.navigateForward(`${sanitary}/wflw`, { state: { val, date, day, data } });
    }
  }

  private async presentAlertConfirm() {
    const [heading, question, yes, no] = EXIT[this.language()];
    if (await this.messages.confirm(heading, question, yes, no)) this.app.exit();
  }

  private async attendanceCrdCounts() {
    const staff = await this.ask.data(
      this.api.post<AttendanceCount[]>('kruv/attendnace/counts', {
        curdate: localDay(),
        ulb_id: this.session.record()?.clnts?.[0]?.ulb_id ?? null,
        svm_id: null,
      }),
      {
        failed: 'Failed to fetch attendance counts in home. Please contact the administrator.',
        refused: '',
        overlay: false,
      },
    );
    if (staff) this.staff.set(staff);
  }

  /** Gates are shown to those who may see them, and their staff with them. */
  private async getgtesData() {
    const gates = await this.ask.old(this.api.get<GateDay[]>('external/zelt/gates-scan'), {
      failed: 'Failed to fetch gates scan data. Please contact the administrator.',
      overlay: false,
    });
    if (!isSet(gates?.perm?.[0]?.slct_in)) return;
    this.ttlgtesData.set(gates?.data ?? []);
    const staff = await this.ask.old(this.api.get<GateStaffDay[]>('external/zelt/attendance'), {
      failed: 'Failed to fetch attendance data in home. Please contact the administrator.',
      overlay: false,
    });
    this.ttlatdnceData.set(staff?.data ?? []);
  }
}

function percent(part: number, all: number) {
  return all ? `${((part / all) * 100).toFixed(2)}%` : '-';
}
