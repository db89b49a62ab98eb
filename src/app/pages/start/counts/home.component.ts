import { Component, computed, inject } from '@angular/core';
import { translate } from '@ngx-translate/core';
import { addIcons } from '@app/providers/icons';
import documentTextOutline from '@icons/document-text-outline.svg';
import listOutline from '@icons/list-outline.svg';
import peopleOutline from '@icons/people-outline.svg';
import refresh from '@icons/refresh.svg';
import trendingUpOutline from '@icons/trending-up-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { isRole } from '@app/providers/roles';
import { isFlagSet } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { DeviceApp } from '@app/providers/device/app';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { TranslateConfigService } from '@app/providers/translate-config.service';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ChartSeries } from '@app/ui/chart-box/chart-box.component';
import { localDay } from '@app/providers/days';
import { onNewDay } from '@app/ui/shown-day';
import { formatNumber, sum } from '@app/ui/sums';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { TaskDayCounts, TaskListParams } from '@app/town/screen-params.records';
import { AttendanceCount, GateScanCounts, CollectionStaffCounts, OverallCounts } from './home.records';

addIcons({ documentTextOutline, listOutline, peopleOutline, refresh, trendingUpOutline });

const EXIT_QUESTION = {
  en: ['Confirm!', 'Do you want to exit the app?', 'Okay', 'Cancel'],
  te: ['నిర్ధారించండి!', 'మీరు అనువర్తనం నుండి నిష్క్రమించాలనుకుంటున్నారా?', 'అవును', 'క్యాన్సిల్'],
} as const;

const TASKS_ADDRESS = '/app/tabs/tickets/Location-Monitoring/sanitary';

/** Figures about the user's work: tickets, tasks, staff and door-to-door collection. */
@Component({
  selector: 'app-home',
  imports: [UI_COMPONENTS],
  templateUrl: './home.component.html',
  styleUrl: './home.component.css',
})
export default class HomeComponent {
  private readonly api = inject(Api);
  protected readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly messages = inject(Messages);
  private readonly deviceApp = inject(DeviceApp);
  private readonly language = inject(TranslateConfigService).getSelectedLanguage();
  private backButtonSubscription?: { unsubscribe(): void };

  protected readonly tickets = [
    {
      heading: 'Grievances',
      icon: 'document-text-outline',
      url: '/app/tabs/grievances',
      rte: 'admin/app/e-complaints/overall-counts/2',
      failed: 'Failed to fetch complaints data in home. Please contact the administrator.',
      counts: new Loadable<OverallCounts[]>([]),
    },
    {
      heading: 'Escalations',
      icon: 'trending-up-outline',
      url: '/app/tabs/grievances/Escalated',
      rte: 'admin/app/escalations/overall-counts/2',
      failed: 'Failed to fetch escalations data. Please contact the administrator.',
      counts: new Loadable<OverallCounts[]>([]),
    },
  ];

  protected readonly taskcountdata = new Loadable<TaskDayCounts[]>([]);
  protected readonly dayLabels = computed(() => this.taskcountdata.value().map(({ frmtd_dt }) => frmtd_dt));
  protected readonly taskChartSeries = computed((): ChartSeries[] => {
    const days = this.taskcountdata.value();
    return [
      { label: 'Assigned Tasks', values: days.map((day) => day.Totalcount ?? 0), colour: 'secondary' },
      { label: 'Completed Tasks', values: days.map((day) => day.Completedcount ?? 0), colour: 'success' },
    ];
  });
  private readonly assignedLabel = translate('Assigned');
  protected readonly taskFigures = computed((): Figure[] => {
    const { Totalcount = 0, Completedcount = 0 } = this.taskcountdata.value().at(-1) ?? {};
    return [
      {
        label: `${this.assignedLabel()} (Today)`,
        value: formatNumber(Totalcount),
        onTap: () => this.openTasks(1),
      },
      { label: 'Completed (Today)', value: formatNumber(Completedcount), onTap: () => this.openTasks(2) },
      {
        label: 'Pending (Today)',
        value: formatNumber(Totalcount - Completedcount),
        onTap: () => this.openTasks(3),
      },
    ];
  });

  protected readonly attendanceCounts = new Loadable<AttendanceCount[]>([]);
  protected readonly attendanceFigures = computed((): Figure[] => {
    const rows = this.attendanceCounts.value();
    const total = sum(rows.map(({ tot_emp }) => tot_emp));
    const present = sum(rows.map(({ prsnt_ct }) => prsnt_ct));
    return [
      { label: 'Total', value: formatNumber(total) },
      { label: 'Present', value: formatNumber(present) },
      { label: 'Absent', value: formatNumber(total - present) },
    ];
  });

  protected readonly collectionAddress = '/app/tabs/d2dcollections';
  protected readonly gates = new Loadable<GateScanCounts[]>([]);
  protected readonly gateFigures = computed(() =>
    percentageFigures(
      'Gates scanned',
      this.gates.value().map((day) => [day.scnd_gts, day.tot_gts]),
    ),
  );
  protected readonly collectionStaff = new Loadable<CollectionStaffCounts[]>([]);
  protected readonly collectionStaffFigures = computed(() =>
    percentageFigures(
      'Staff present',
      this.collectionStaff.value().map((day) => [day.pr_cnt, day.tot_cnt]),
    ),
  );

  constructor() {
    // When a new day begins, clear the figures: yesterday's would look like today's.
    const counts = [
      ...this.tickets.map((it) => it.counts),
      this.taskcountdata,
      this.gates,
      this.collectionStaff,
    ];
    onNewDay(() => counts.forEach((it: Loadable<unknown>) => it.clear()));
  }

  protected loadAll() {
    for (const kind of this.tickets) this.load(kind);
    this.api.load(this.taskcountdata, 'wf/user/tasks/counts', { quiet: true });
    const post = {
      curdate: localDay(),
      ulb_id: this.session.account()?.clnts?.[0]?.ulb_id ?? null,
      svm_id: null,
    };
    this.api.load(this.attendanceCounts, 'kruv/attendnace/counts', { post, quiet: true });
    this.getgtesData();
  }

  ionViewDidEnter() {
    this.backButtonSubscription = this.deviceApp.onBackButton(0, () => this.presentAlertConfirm());
  }

  ionViewWillLeave() {
    this.backButtonSubscription?.unsubscribe();
  }

  protected load({ counts, rte }: (typeof this.tickets)[number]) {
    return this.api.load(counts, rte, { quiet: true });
  }

  protected ticketChartSeries({
    tl_opn_ct = 0,
    tl_clsd_ct = 0,
    tl_escld_ct = 0,
  }: OverallCounts): ChartSeries[] {
    return [
      {
        label: 'Tickets',
        sliceNames: ['Open', 'Closed', 'Escalated'],
        values: [tl_opn_ct, tl_clsd_ct, tl_escld_ct],
        colour: ['warning', 'success', 'danger'],
      },
    ];
  }

  protected ticketFigures({ dy_opn_ct = 0, tl_opn_ct = 0, tl_escld_ct = 0 }: OverallCounts): Figure[] {
    return [
      { label: 'Opened today', value: formatNumber(dy_opn_ct) },
      { label: 'Open', value: formatNumber(tl_opn_ct) },
      { label: 'Escalated', value: formatNumber(tl_escld_ct) },
    ];
  }

  /** `segment`: 1 all of today's tasks, 2 completed, 3 pending. */
  protected openTasks(segment: 1 | 2 | 3) {
    if (isRole('sanitationOfficer', this.session.role()))
      return this.screens.open(`${TASKS_ADDRESS}/reports`);
    const data = this.taskcountdata.value().at(-1);
    const tasks: TaskListParams = { date: data?.frmtd_dt, day: data?.day_nm, data, segment };
    return this.screens.open(`${TASKS_ADDRESS}/wflw`, tasks);
  }

  private async presentAlertConfirm() {
    const [heading, question, yes, no] = EXIT_QUESTION[this.language()];
    if (await this.messages.confirm(heading, question, yes, no)) this.deviceApp.exit();
  }

  /** Loads the figures about the door-to-door collection, if the user may see them. */
  private async getgtesData() {
    this.gates.reload = () => this.getgtesData();
    this.gates.state.set('loading');
    const reply = await this.api.getReply<GateScanCounts[]>('external/zelt/gates-scan', {
      keepsEmptyRows: true,
    });
    const maySee = isFlagSet(reply?.perm?.[0]?.slct_in);
    const withoutData = reply?.status === 200 ? null : undefined;
    this.gates.setData(maySee ? reply!.data : withoutData);
    if (!maySee) return;
    const options = { quiet: true, keepsEmptyRows: true, acceptsAnyStatus: true };
    this.api.load(this.collectionStaff, 'external/zelt/attendance', options);
  }
}

/** Returns the percentages for today (`days[0]`) and yesterday. */
function percentageFigures(label: string, days: [part: number, whole: number][]): Figure[] {
  return ['today', 'yesterday'].map((day, i) => {
    const [part, whole] = days[i] ?? [];
    return {
      label: `${label} ${day}`,
      value: Number(whole) ? `${((part! / whole) * 100).toFixed(2)}%` : '-',
    };
  });
}
