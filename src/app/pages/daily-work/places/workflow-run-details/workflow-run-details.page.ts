import { Component, computed, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Session } from '@app/providers/api-service/session';
import { byEitherName } from '@app/providers/legacy-values';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { pointOf } from '@app/providers/position/point';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { EscalationLevel, escalationLevels } from '@app/town/escalation-levels';
import { formatDate, localDay } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY, listedBy, openTask } from '@app/pages/daily-work/open-task';
import { wardNames } from '../ward-names';
import { WorkflowTask } from '@app/pages/daily-work/work.records';
import { PlaceState, placesOn, workAt } from '@app/pages/daily-work/place-states';
import { LocationDetails, PreviousReport, TaskDay } from '../places.records';
import { TaskCardComponent } from '../task-card/task-card.component';
import { EscalateTaskComponent } from './escalate-task.component';

/** Shows one place of work, with its tasks and earlier reports. */
@Component({
  selector: 'app-workflow-run-details',
  imports: [BLOCKS, HomeButtonComponent, TaskCardComponent],
  templateUrl: './workflow-run-details.page.html',
  styleUrl: './workflow-run-details.page.css',
})
export default class WorkflowRunDetailsPage {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  protected readonly list = `${SANITARY}/CategoryDetails`;
  private readonly opened =
    openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/categoryRunDetails'>();
  protected readonly heading = computed(() => this.opened()?.heading ?? 'Location');
  protected readonly place = computed(() => this.opened()?.place);
  protected readonly state = rememberedChoice<PlaceState | undefined>(() => undefined);
  protected readonly isActive = computed(
    () => this.place()?.Status?.trim() === 'Active' && this.state() !== 'Inactive',
  );
  private readonly placeState = workAt(
    this.api,
    () => this.opened()!,
    () => this.state() ?? 'Active',
    () => this.nearList(),
  );
  private rereadState: PlaceState | null | undefined = null;
  private readonly work: SharedRecord<PlaceState> = {
    ...this.placeState,
    read: async (reader) => (this.rereadState = await this.placeState.read(reader)),
  };
  protected readonly at = computed(() => pointOf(this.place()));
  protected readonly view = rememberedChoice<'Tasks' | 'map'>(() => 'Tasks');

  protected readonly details = new Loadable<LocationDetails[]>([]);
  protected readonly about = computed(() =>
    this.details.value().flatMap((details): LabelRow[] => [
      ['Ward/\u200bSachivalayam', wardNames(details)],
      ['Category', details.fnce_ctgry_nm],
      ['Loaction', details.fnce_nm],
      ['Created By', details.fst_nm],
      ['Created On', formatDate(details.i_ts, 'dayInText')],
    ]),
  );
  protected readonly photos = computed(() =>
    this.details
      .value()
      .flatMap(({ images }) => images ?? [])
      .map((image) => ({ url: byEitherName(image, { atch_url_tx: 'atcht_url_tx' }).atch_url_tx })),
  );

  /** The list of the secretariat's places. */
  private readonly nearList = computed(() => {
    const [{ svm_nm } = {}]: LocationDetails[] = this.details.value();
    const svm = this.session.svmData()?.find((it) => it.svm_nm === svm_nm);
    return svm && placesOn(localDay(), this.opened()!.kind, svm.svm_id);
  });

  protected readonly TaskDetails = new Loadable<TaskDay[]>([]);
  protected readonly tasks = computed(() =>
    this.TaskDetails.value().flatMap((day) => (day.tasks ?? []).map((task) => ({ day, task }))),
  );

  private readonly earlierReports = new Loadable<PreviousReport[]>([]);
  protected readonly reports = computed(() =>
    this.earlierReports.value().map(({ images, wflw_rn_nte_tx, ...report }) => ({
      ...report,
      photos: (images ?? []).map(({ imge_dscrn_tx: url }) => ({ url })),
      comment: [['Comments', wflw_rn_nte_tx]] as LabelRow[],
    })),
  );

  private readonly users = new Loadable<EscalationLevel[]>([]);

  protected load() {
    const place = this.place();
    if (!place) return;
    const { wflw_blck_spt_ky: key, wflw_id } = place;
    const runs = route`wf/fncs/tckt/runs/${wflw_id}`;
    this.api.load(this.TaskDetails, runs, { convert: listedBy(runs) });
    this.api.load(this.details, route`wf/fncs/ctgry/dtls/${key}`);
    this.api.load(this.earlierReports, route`wf/fncs/ctgry/Previous/ticketsdtls/${key}`, { quiet: true });
    if (this.isActive())
      this.api.load(this.users, route`support/wflw/Escalations/users/${key}`, { convert: escalationLevels });
  }

  protected startrun({ day, task }: { day: TaskDay; task: WorkflowTask }) {
    return this.screens.open(...openTask(task, day));
  }

  protected async escalate() {
    this.rereadState = null;
    const [place, about, users, work] = [this.place(), this.about(), this.users, this.work];
    const shown = { place, about, users, work };
    if (await this.modals.open(EscalateTaskComponent, shown)) this.state.set('Escalated');
    else await this.renew();
  }

  protected async close() {
    this.rereadState = null;
    const place = this.place()!;
    const closed = await this.records.change({
      sender: place,
      record: this.work,
      newValues: { state: 'Inactive' },
      action: { header: 'Close it anyway?', confirmLabel: 'Close Work' },
      request: () => [route`wf/close/task/${place.wflw_blck_spt_ky}`],
      failed: 'The work could not be closed.',
    });
    if (!closed) return this.renew();
    await this.messages.tell('Alert', 'Task has been ended', 'ok');
    await this.screens.navigateBack('/app/tabs/tickets');
  }

  /** Shows the latest state: a colleague may have escalated or closed the work. */
  private async renew() {
    if (this.rereadState === undefined) await this.work.read(this.api.freshReader());
    if (this.rereadState) this.state.set(this.rereadState);
  }
}
