import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import addOutline from '@icons/add-outline.svg';
import mapOutline from '@icons/map-outline.svg';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId } from '@app/providers/same';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { Drafts } from '@app/providers/forms/drafts';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { Arrival, SentRequest } from '@app/providers/records/sent-request';
import { Photos } from '@app/town/photos/photos';
import { StagesComponent } from '@app/town/stages/stages.component';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { outOfRange } from '@app/pages/daily-work/fence';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { RunningTask, Runs, stagesOf } from '@app/pages/daily-work/run';
import { discardForms, stageForm, unsentForms } from '@app/pages/daily-work/unsent';
import { WorkflowStage } from '@app/pages/daily-work/work.records';
import { isSaved, missing, roomIn, savingOf, shown, timed } from './save-stage';
import { WorkflowLocationPage } from './workflow-location.page';
import { WorkflowShowLocationPage } from './workflow-show-location.page';

addIcons({ addOutline, mapOutline });

type ShownStage = ReturnType<typeof shown>;

const NOT_LOADED = 'Not sent: the stages could not be loaded. What you entered is still here. Try again.';
const GONE = 'Not sent: this stage was taken out of the task. What you entered is kept.';

/**
 * The screen for doing a task, stage by stage. Each stage has its own draft, and is saved separately. Saving the last
 * one completes the run. See `Runs` and docs/sending.md.
 */
@Component({
  selector: 'app-workflow-run',
  imports: [BLOCKS, StagesComponent],
  templateUrl: './workflow-run.page.html',
  styleUrl: './workflow-run.page.css',
})
export default class WorkflowRunPage {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly runs = inject(Runs);
  private readonly screens = inject(Screens);
  private readonly drafts = inject(Drafts);

  protected readonly list = `${SANITARY}/wflw`;
  private readonly opened = openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/workRun'>();
  protected readonly day = computed(() => this.opened()?.date ?? '');
  private readonly run = rememberedChoice<RunningTask | undefined>(() => undefined);
  protected readonly task = computed(
    () => (this.runStages().value().length && this.run()) || this.opened()?.wf,
  );
  protected readonly heading = computed(
    () => this.opened()?.ctgry?.fnce_ctgry_nm || this.task()?.wflw_nm || 'Task',
  );
  protected readonly about = computed((): LabelRow[] => [
    ['Task', this.task()?.wflw_nm],
    ['Schedule', this.task()?.schde_nm],
  ]);

  /** The task's stages as planned, before any work is saved. Shown until `runStages` is loaded. */
  private readonly taskStages = rememberedChoice(() => new Loadable<WorkflowStage[]>([]));
  /** The task's stages with the day's saved work. */
  private readonly runStages = rememberedChoice(() => new Loadable<WorkflowStage[]>([]));
  protected readonly loaded = computed(() =>
    this.runStages().isKnown() || this.taskStages().isEmpty() ? this.runStages() : this.taskStages(),
  );
  private loading?: Promise<void>;
  /** Names of the forms that have a draft. */
  private readonly unsent = signal<ReadonlySet<string>>(new Set());
  protected readonly stages = computed(() =>
    this.loaded()
      .value()
      .map((stage, i) => ({ ...shown(stage, i), unsent: this.unsent().has(this.formOf(stage)) })),
  );
  private readonly next = computed(() => this.stages().findIndex(({ done }) => !done));
  /** Index of the expanded stage; -1: none. Default: the next stage to do. */
  protected readonly current = linkedSignal<{ stages: readonly ShownStage[]; next: number }, number>({
    source: () => ({ stages: this.stages(), next: this.next() }),
    computation: ({ stages, next }, before) => {
      if (!before || (before.value === before.source.next && !untracked(this.draftForm.unsaved))) return next;
      const expandedId = before.source.stages[before.value]?.stage.stge_id;
      const isExpanded = (it?: ShownStage) => sameId(it?.stage.stge_id, expandedId);
      return isExpanded(stages[before.value]) ? before.value : stages.findIndex(isExpanded);
    },
  });
  private readonly stage = computed(() => this.stages()[this.current()]?.stage);
  /** Name of the expanded stage's draft. */
  private readonly form = computed(() => this.formOf(this.stage()));
  /** When the user expanded the stage. The work on it begins then. */
  private readonly expandedAt = linkedSignal({ source: this.form, computation: () => new Date() });
  protected readonly mayComplete = computed(
    () =>
      !this.isOver() &&
      this.stages().some(({ done }) => done) &&
      this.stages().every((it) => it.done || !it.required),
  );

  /** Whether the user can add places. The task's last stage says so. */
  protected readonly mayGrow = computed(() => {
    const last = this.taskStages().value().at(-1);
    return isSet(last?.nw_stge_in) && last?.eff_dt != null;
  });

  protected readonly isOver = rememberedChoice(() => isSet(this.opened()?.wf.today_wrk_end_in));

  protected readonly comment = signal('');
  /** Whether the user has edited the comment. An edited comment is sent even if it is empty. */
  private readonly isTyped = linkedSignal({ source: this.form, computation: () => false });
  protected readonly photos = new Photos({
    inline: true,
    limit: () => roomIn(this.stage(), this.task()),
    size: { width: 1000, height: 2000, quality: 100 },
    refuse: (here) => outOfRange(here, this.stage()!, this.task()!),
    off: 'Please allow GPS to access your location to Upload image',
    drop: (url) => this.drop(url),
  });
  protected readonly draftForm = new DraftForm(
    this.form,
    { comment: this.comment, photos: this.photos },
    { stays: () => 'unasked', whose: 'user', arrivalCheck: () => ({ run: (sent) => this.find(sent) }) },
  );

  constructor() {
    // Read `expandedAt` at once: the first reading sets the time.
    effect(() => void this.expandedAt());
    effect(() => {
      this.current();
      untracked(() => this.findUnsent());
    });
    effect(() => {
      const stored = this.stage()?.images ?? [];
      const photos = stored.flatMap(({ imge_dscrn_tx: url, i_ts }) => (url ? [{ url, taken: i_ts }] : []));
      untracked(() => this.photos.start(photos));
    });
  }

  protected async enter() {
    const task = this.task();
    if (!task) return;
    if (!isSet(task.today_wrk_start_in))
      this.api.load(this.taskStages(), route`wf/stages/${task.wflw_id}/${this.day()}`, { quiet: true });
    await this.load();
    const draftAt = this.firstUnsent();
    if (draftAt >= 0 && this.current() === this.next() && !this.draftForm.unsaved())
      this.current.set(draftAt);
  }

  /** Saves the expanded stage. After the last one, completes the run. */
  protected async save() {
    const openedAt = this.expandedAt();
    if (!(await this.isListed())) return;
    const expanded = this.stage()!;
    // Send the task as the server listed it: `this.task()` may contain a start time set by this phone.
    const task = { ...this.opened()!.wf, wflw_rn_id: this.task()!.wflw_rn_id };
    const photos = await this.photos.readyToSend();
    if (!photos) return;
    const isStored = ({ url }: { url: string }) => expanded.images?.some((it) => it.imge_dscrn_tx === url);
    const taken = photos.filter((it) => !isStored(it));
    const why = missing(timed(expanded, openedAt, taken), task, photos.length);
    this.messages.toast(why, 3000);
    if (why) return;
    const comment = this.comment() || (this.isTyped() ? '' : undefined);
    let isStoredAlready = false;
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: {
        seenVersion: () => ({ stage: expanded, isOver: false }),
        read: async (reader) => {
          const over = this.runs.isOver(reader, this.opened()!, task);
          const now = await this.stageNow(reader, expanded.stge_id);
          const isOver = await over;
          // For completed runs, the server may list no stages.
          const stage = isOver && now === null ? expanded : now;
          return isOver === undefined ? undefined : stage && { stage, isOver };
        },
      },
      request: ({ stage, isOver }) => {
        if (isOver) this.isOver.set(true);
        const saving = savingOf(
          timed(stage, openedAt, taken),
          task,
          { taken, comment },
          this.draftForm.unconfirmedRequest(),
        );
        isStoredAlready = !saving;
        return saving;
      },
      failed: 'The stage could not be saved.',
    });
    if (isStoredAlready) this.draftForm.close();
    else if (!saved) return;

    // Stop loading the stages: a reply from before the save might show this stage as unsaved.
    this.api.drop(this.runStages());
    this.change((it) => (sameId(it.stge_id, expanded.stge_id) ? { ...it, stge_cmpltn: true } : it));
    await this.goOn();
    const next = this.stages()[this.current()];
    if (!next) return this.complete(expanded.wflw_rn_stge_id ? undefined : 'Task details are saved');
    this.messages.toast(`Saved. Next: ${next.name}`, 3000, { outcome: 'success' });
    await this.load();
    this.runs.keep(this.runStages().value());
  }

  /** If the expanded stage isn't loaded or no longer exists, tells the user and returns false. */
  private async isListed() {
    const [stages, form] = [this.runStages(), this.form()];
    if (stages.isKnown()) return true;
    const load = async () => (stages.state() === 'loading' ? this.loading : this.load());
    await this.overlay.beforeSending(load, this.draftForm);
    // Loading may have expanded another stage: return to the one being saved.
    const index = this.stages().findIndex(({ stage }) => this.formOf(stage) === form);
    if (index >= 0) this.current.set(index);
    const isUnread = this.run() && !stages.isKnown();
    const why = isUnread ? NOT_LOADED : index < 0 ? GONE : undefined;
    this.messages.toast(why, 5000, { outcome: 'failure' });
    return !why;
  }

  protected async finish() {
    await this.findUnsent();
    const isEdited = (i: number) => i === this.current() && this.draftForm.unsaved();
    const unsaved = this.stages().filter(({ unsent }, i) => unsent || isEdited(i));
    const names = unsaved.map(({ name }) => name).join(', ');
    const why = `What you entered for ${names} was not saved. It will be deleted.`;
    if (!unsaved.length || (await this.messages.confirm('Complete without it?', why, 'Delete and complete')))
      await this.complete();
  }

  protected write(comment = '') {
    this.comment.set(comment);
    this.isTyped.set(true);
  }

  private async complete(outcome = 'Task Successfully Completed') {
    if (!this.isOver() && !(await this.runs.complete(this.opened()!, this.run()!))) return;
    this.draftForm.close();
    // The message `GONE` promises users that drafts of removed stages are kept. So delete only the others.
    await discardForms(this.drafts, this.task()!, this.day(), this.loaded().value());
    await this.messages.tell(outcome, '', 'OK');
    await this.screens.navigateBack(this.list);
  }

  /** Expands the next stage to do. If all are done, expands the first with a draft. */
  private async goOn() {
    await this.findUnsent();
    const open = this.isOver() ? -1 : this.next();
    this.current.set(open < 0 ? this.firstUnsent() : open);
  }

  private firstUnsent() {
    return this.stages().findIndex(({ unsent }) => unsent);
  }

  private async findUnsent() {
    const task = this.task();
    if (task) this.unsent.set(await unsentForms(this.drafts, task, this.day()));
  }

  private formOf(stage?: WorkflowStage) {
    return stageForm(this.task() ?? {}, this.day(), stage?.stge_id);
  }

  protected async addNewStage() {
    const run = this.run();
    await this.modals.open(WorkflowLocationPage, { wf: this.task(), list: run && stagesOf(run) });
    await this.load();
  }

  protected openmap(data: WorkflowStage) {
    return this.modals.open(WorkflowShowLocationPage, { data });
  }

  private load() {
    return (this.loading = this.loadRun());
  }

  private async loadRun() {
    const stages = this.runStages();
    const run = await this.runs.start(this.opened()!, this.day());
    // The user may have opened another task.
    if (stages !== this.runStages()) return;
    if (run) {
      this.run.set(run);
      await this.api.load(stages, stagesOf(run));
      await this.findUnsent();
    } else {
      stages.reload = () => this.load();
      stages.setData(undefined);
    }
  }

  private async stageNow(reader: FreshReader, stge_id: number) {
    const run = this.run() ?? (await this.runs.start(this.opened()!, this.day()));
    const or = this.runStages().value();
    const stages = run && (await reader.list<WorkflowStage>(stagesOf(run), { or }));
    return stages && (stages.findLast((it) => sameId(it.stge_id, stge_id)) ?? null);
  }

  private async find(sent: SentRequest): Promise<Arrival> {
    const reader = this.api.freshReader();
    const now = await this.stageNow(reader, this.stage()!.stge_id);
    if (!now || reader.isRefused) return undefined;
    const hasArrived = isSaved(now, sent);
    if (hasArrived && !this.draftForm.unsure()) this.load();
    return hasArrived && { data: undefined };
  }

  /** Deletes a stored photo from the server. */
  private async drop(url: string): Promise<boolean> {
    const { stge_id, images } = this.stage()!;
    const photo = images!.find((it) => it.imge_dscrn_tx === url)!;
    const { imge_id } = photo;
    const deleted = await this.records.change({
      sender: photo,
      record: {
        seenVersion: () => photo,
        read: async (reader) => {
          const stage = await this.stageNow(reader, stge_id);
          return stage && (stage.images?.find((it) => sameId(it.imge_id, imge_id)) ?? null);
        },
        values: () => ({}),
        describe: () => '',
      },
      newValues: null,
      action: { header: '', question: 'Do you  want to delete ?', confirmLabel: 'Yes', cancelLabel: 'No' },
      request: () => [route`wf/run/stage/image/${imge_id}`],
      failed: 'The photo could not be deleted.',
    });
    if (deleted)
      this.change((it) => ({ ...it, images: it.images?.filter((other) => !sameId(other.imge_id, imge_id)) }));
    return !!deleted;
  }

  private change(update: (stage: WorkflowStage) => WorkflowStage) {
    this.runStages().value.update((all) => all.map(update));
    this.runs.keep(this.runStages().value());
  }
}
