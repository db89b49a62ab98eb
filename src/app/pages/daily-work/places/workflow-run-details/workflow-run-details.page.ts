import { Component, computed, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Session } from '@app/providers/api-service/session';
import { fillFromOtherKeys } from '@app/providers/legacy-values';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { pointOf } from '@app/providers/position/point';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { EscalationLevel, toEscalationLevels } from '@app/town/escalation-levels';
import { formatDate, localDay } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY_PATH, tagWithListRoute, taskScreenOf } from '@app/pages/daily-work/task-screens';
import { formatWardNames } from '../ward-names';
import { WorkflowTask } from '@app/pages/daily-work/work.records';
import { PlaceState, placesByDayRoute, createSharedPlaceState } from '@app/pages/daily-work/place-states';
import { LocationDetails, PreviousReport, TaskDay } from '../places.records';
import { TaskCardComponent } from '../task-card/task-card.component';
import { EscalateTaskComponent } from './escalate-task.component';

/** Shows one place of work, with its tasks and earlier reports. */
@Component({
  selector: 'app-workflow-run-details',
  imports: [UI_COMPONENTS, HomeButtonComponent, TaskCardComponent],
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

  protected readonly listAddress = `${SANITARY_PATH}/CategoryDetails`;
  private readonly openedPlace =
    openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/categoryRunDetails'>();
  protected readonly heading = computed(() => this.openedPlace()?.heading ?? 'Location');
  protected readonly place = computed(() => this.openedPlace()?.place);
  protected readonly state = rememberedChoice<PlaceState | undefined>(() => undefined);
  protected readonly isActive = computed(
    () => this.place()?.Status?.trim() === 'Active' && this.state() !== 'Inactive',
  );
  private readonly basePlaceState = createSharedPlaceState(
    this.api,
    () => this.openedPlace()!,
    () => this.state() ?? 'Active',
    () => this.svmPlacesRoute(),
  );
  private rereadState: PlaceState | null | undefined = null;
  private readonly sharedPlaceState: SharedRecord<PlaceState> = {
    ...this.basePlaceState,
    reread: async (reader) => (this.rereadState = await this.basePlaceState.reread(reader)),
  };
  protected readonly point = computed(() => pointOf(this.place()));
  protected readonly view = rememberedChoice<'Tasks' | 'map'>(() => 'Tasks');

  protected readonly details = new Loadable<LocationDetails[]>([]);
  protected readonly detailRows = computed(() =>
    this.details.value().flatMap((details): LabelRow[] => [
      ['Ward/\u200bSachivalayam', formatWardNames(details)],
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
      .map((image) => ({ url: fillFromOtherKeys(image, { atch_url_tx: 'atcht_url_tx' }).atch_url_tx })),
  );

  /** The list of the secretariat's places. */
  private readonly svmPlacesRoute = computed(() => {
    const [{ svm_nm } = {}]: LocationDetails[] = this.details.value();
    const svm = this.session.svmData()?.find((it) => it.svm_nm === svm_nm);
    return svm && placesByDayRoute(localDay(), this.openedPlace()!.kind, svm.svm_id);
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
    this.api.load(this.TaskDetails, runs, { convert: tagWithListRoute(runs) });
    this.api.load(this.details, route`wf/fncs/ctgry/dtls/${key}`);
    this.api.load(this.earlierReports, route`wf/fncs/ctgry/Previous/ticketsdtls/${key}`, { quiet: true });
    if (this.isActive())
      this.api.load(this.users, route`support/wflw/Escalations/users/${key}`, {
        convert: toEscalationLevels,
      });
  }

  protected startrun({ day, task }: { day: TaskDay; task: WorkflowTask }) {
    return this.screens.open(...taskScreenOf(task, day));
  }

  protected async escalate() {
    this.rereadState = null;
    const [place, detailRows, users, sharedPlaceState] = [
      this.place(),
      this.detailRows(),
      this.users,
      this.sharedPlaceState,
    ];
    const inputs = { place, detailRows, users, sharedPlaceState };
    if (await this.modals.open(EscalateTaskComponent, inputs)) this.state.set('Escalated');
    else await this.showLatestState();
  }

  protected async close() {
    this.rereadState = null;
    const place = this.place()!;
    const closed = await this.records.change({
      sender: place,
      record: this.sharedPlaceState,
      newValues: { state: 'Inactive' },
      action: { heading: 'Close it anyway?', confirmLabel: 'Close Work' },
      request: () => [route`wf/close/task/${place.wflw_blck_spt_ky}`],
      failed: 'The work could not be closed.',
    });
    if (!closed) return this.showLatestState();
    await this.messages.showAlert('Alert', 'Task has been ended', 'ok');
    await this.screens.navigateBack('/app/tabs/tickets');
  }

  /** Shows the latest state: a colleague may have escalated or closed the work. */
  private async showLatestState() {
    if (this.rereadState === undefined) await this.sharedPlaceState.reread(this.api.createFreshReader());
    if (this.rereadState) this.state.set(this.rereadState);
  }
}
