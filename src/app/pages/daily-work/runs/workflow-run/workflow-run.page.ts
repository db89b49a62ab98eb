import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from '@app/providers/icons';
import addOutline from '@icons/add-outline.svg';
import mapOutline from '@icons/map-outline.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { route } from '@app/providers/api-service/route';
import { isSet } from '@app/providers/api-service/same-id';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere, opened } from '@app/providers/screens';
import { Photos } from '@app/town/photos/photos';
import { statesOf } from '@app/town/stages/stages';
import { StagesComponent } from '@app/town/stages/stages.component';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { outOfRange } from '@app/pages/daily-work/fence';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { RunningTask, Runs, stagesOf } from '@app/pages/daily-work/run';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';
import { Taken, missing, restOf, savingOf, shown, timed } from './save-stage';
import { WorkflowLocationPage } from './workflow-location.page';
import { WorkflowShowLocationPage } from './workflow-show-location.page';

addIcons({ addOutline, mapOutline });

type Entered = [task: WorkflowTask, taken: readonly Taken[], comment: string | undefined];

/**
 * One task, done stage by stage at its place. What was entered for a stage stays on the phone until the server
 * has it. The run is complete when all of them are saved.
 */
@Component({
  selector: 'app-workflow-run',
  imports: [
    EmptyStateComponent,
    IonButton,
    IonFooter,
    IonIcon,
    LabelRowsComponent,
    LoadStateComponent,
    PageComponent,
    StagesComponent,
  ],
  templateUrl: './workflow-run.page.html',
  styleUrl: './workflow-run.page.css',
})
export class WorkflowRunPage {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly runs = inject(Runs);
  private readonly screens = inject(Screens);

  protected readonly list = `${SANITARY}/wflw`;
  private readonly opened = opened<'/app/tabs/tickets/Location-Monitoring/sanitary/workRun'>();
  protected readonly day = computed(() => this.opened()?.date ?? '');
  private readonly run = chosenHere<RunningTask | undefined>(() => undefined);
  /** It has its run as soon as the stages of that are there. */
  protected readonly task = computed(() => (this.begun().value().length && this.run()) || this.opened()?.wf);
  protected readonly heading = computed(
    () => this.opened()?.ctgry?.fnce_ctgry_nm || this.task()?.wflw_nm || 'Task',
  );
  protected readonly about = computed((): LabelRow[] => [
    ['Task', this.task()?.wflw_nm],
    ['Schedule', this.task()?.schde_nm],
  ]);

  /** The task's stages stand in for those of its run until they come. */
  private readonly planned = chosenHere(() => new Loaded<WorkflowStage[]>([]));
  private readonly begun = chosenHere(() => new Loaded<WorkflowStage[]>([]));
  protected readonly loaded = computed(() =>
    this.begun().isComing() && !this.planned().isEmpty() ? this.planned() : this.begun(),
  );
  protected readonly stages = computed(() => this.loaded().value().map(shown));
  private readonly next = computed(() => statesOf(this.stages()).indexOf('open'));
  protected readonly current = linkedSignal(() => this.next());
  private readonly stage = computed(() => this.stages()[this.current()]?.stage);
  /** When the unfolded stage was opened. */
  private readonly since = linkedSignal({
    source: () => this.stage()?.stge_id,
    computation: () => new Date(),
  });
  protected readonly isDone = computed(
    () => this.stages().length > 0 && this.stages().every((it) => it.done),
  );

  /** Only the last stage tells whether places may be added. */
  protected readonly mayGrow = computed(() => {
    const last = this.planned().value().at(-1);
    return isSet(last?.nw_stge_in) && last?.eff_dt != null;
  });

  protected readonly comment = signal<string | undefined>(undefined);
  protected readonly photos = new Photos({
    inline: true,
    limit: () => this.task()?.mx_img_ct,
    size: { width: 1000, height: 2000, quality: 100 },
    refuse: (here) => outOfRange(here, this.stage()!, this.task()!),
    off: 'Please allow GPS to access your location to Upload image',
    drop: (url) => this.drop(url),
  });
  protected readonly entry = new Entry(
    () => `${this.task()?.wflw_id} ${this.day()} ${this.stage()?.stge_id}`,
    { comment: this.comment, photos: this.photos },
    { stays: () => 'unasked' },
  );

  constructor() {
    effect(() => void this.since());
    effect(() => {
      const stored = this.stage()?.images ?? [];
      const photos = stored.flatMap(({ imge_dscrn_tx: url, i_ts }) =>
        url ? [{ url, taken: i_ts ? new Date(i_ts) : undefined }] : [],
      );
      untracked(() => this.photos.start(photos));
    });
    effect(() => {
      const stage = this.stage();
      if (stage?.wflw_rn_stge_id && this.entry.unsure()) untracked(() => this.forgetIfSaved(stage));
    });
  }

  ionViewWillEnter() {
    const task = this.task();
    if (!task) return;
    if (!isSet(task.today_wrk_start_in))
      this.ask.load(this.planned(), route`wf/stages/${task.wflw_id}/${this.day()}`);
    this.load();
  }

  /** Saves the unfolded stage. With the last one that was missing the run is complete. */
  protected async save() {
    const opened = this.since();
    const unfolded = this.stage()!;
    const task = this.task()!;
    const taken = await this.photos.settled();
    if (!taken) return;
    const stage = timed(unfolded, opened, taken);
    const why = missing(stage, task, taken.length);
    this.messages.toast(why, 3000);
    if (why || !(await this.send(stage, task, taken, this.comment()))) return;

    this.ask.drop(this.begun()); // it may not know of this one yet
    this.change((it) => (it.stge_id === stage.stge_id ? { ...it, stge_cmpltn: true } : it));
    this.current.set(this.next());
    if (this.isDone()) {
      await this.complete(stage.wflw_rn_stge_id ? undefined : 'Task details are saved');
    } else {
      this.messages.toast(`Saved. Next: ${this.stages()[this.next()]?.name}`, 3000, { outcome: 'success' });
      await this.load();
    }
  }

  /** Reports the run as complete. That can be repeated until the server has confirmed it. */
  protected async complete(outcome = 'Task Successfully Completed') {
    if (!(await this.runs.complete(this.run()!))) return;
    await this.messages.tell(outcome, '', 'OK');
    await this.screens.navigateBack(this.list);
  }

  protected async addNewStage() {
    await this.modals.open(WorkflowLocationPage, { wf: this.task() });
    await this.load();
  }

  protected openmap(data: WorkflowStage) {
    return this.modals.open(WorkflowShowLocationPage, { data });
  }

  /** Loads the run's stages; it begins now if there is none. */
  private async load() {
    const begun = this.begun();
    const run = await this.runs.start(this.opened()!.wf, this.day());
    if (begun !== this.begun()) return; // another task was opened meanwhile
    if (run) {
      this.run.set(run);
      await this.ask.load(begun, stagesOf(run));
    } else {
      begun.again = () => this.load();
      begun.take(undefined);
    }
  }

  /** True once the server has all of it, also when only its reply was lost. */
  private async send(stage: WorkflowStage, ...entered: Entered): Promise<boolean> {
    let saving: ReturnType<typeof restOf> = savingOf(stage, ...entered);
    if (this.entry.unsure()) {
      const known = await this.known(stage);
      if (known?.wflw_rn_stge_id) saving = restOf(known, stage, ...entered);
      if (!saving) return this.hasAll();
      if (known) this.entry.answered();
    }
    const failed = 'The stage could not be saved.';
    if (await this.ask.send(...saving, { from: this.entry, failed })) return true;
    if (!this.entry.unsure()) return false;
    const known = await this.known(stage);
    return !!known?.wflw_rn_stge_id && !restOf(known, stage, ...entered) && this.hasAll();
  }

  /** The app was closed before a reply came, and the server has all that came back with it. */
  private forgetIfSaved(stage: WorkflowStage) {
    const taken = this.photos.all().map((photo) => ({ ...photo.data(), url: photo.data().image }));
    if (restOf(stage, stage, this.task()!, taken, this.comment())) return;
    this.hasAll();
    this.entry.begin();
    this.messages.toast('What you entered was saved.', 3000, { outcome: 'success' });
  }

  private hasAll(): true {
    this.entry.close();
    return true;
  }

  /** The stage as the server has it now. Undefined when nobody can tell. */
  private async known({ stge_id }: WorkflowStage): Promise<WorkflowStage | undefined> {
    const stages = await this.ask.list<WorkflowStage>(stagesOf(this.run()!), { cover: true });
    return stages?.find((it) => it.stge_id === stge_id);
  }

  /** Deletes a photo that the server has. */
  private async drop(url: string): Promise<boolean> {
    const isIt = (it: { imge_dscrn_tx?: string }) => it.imge_dscrn_tx === url;
    const photo = this.stage()!.images!.find(isIt)!;
    const { imge_id } = photo;
    if (!(await this.messages.confirm('', 'Do you  want to delete ?', 'Yes', 'No'))) return false;
    const deleted = await this.ask.send(route`wf/run/stage/image/${imge_id}`, undefined, {
      method: 'GET',
      from: photo,
      failed: 'The photo could not be deleted.',
      unsure: () => this.load(),
    });
    if (deleted)
      this.change((it) => ({ ...it, images: it.images?.filter((other) => other.imge_id !== imge_id) }));
    return !!deleted;
  }

  private change(how: (stage: WorkflowStage) => WorkflowStage) {
    this.begun().value.update((all) => all.map(how));
    this.runs.keep(this.begun().value());
  }
}
