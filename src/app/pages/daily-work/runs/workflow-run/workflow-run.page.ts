import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import addOutline from '@icons/add-outline.svg';
import mapOutline from '@icons/map-outline.svg';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isFlagSet, sameId } from '@app/providers/compare';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { Drafts } from '@app/providers/forms/drafts';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { Arrival, SentRequest } from '@app/providers/records/sent-request';
import { Photos } from '@app/town/photos/photos';
import { StagesComponent } from '@app/town/stages/stages.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { outOfRangeMessage } from '@app/pages/daily-work/fence';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { RunningTask, Runs, stagesRoute } from '@app/pages/daily-work/task-runs';
import { discardDrafts, stageDraftName, findDraftNames } from '@app/pages/daily-work/task-drafts';
import { WorkflowStage } from '@app/pages/daily-work/work.records';
import {
  isStageSaved,
  findIncompleteReason,
  maxPhotosOf,
  createSaveRequest,
  toStageItem,
  addTimes,
} from './save-stage';
import { WorkflowLocationPage } from './workflow-location.page';
import { WorkflowShowLocationPage } from './workflow-show-location.page';

addIcons({ addOutline, mapOutline });

type StageItem = ReturnType<typeof toStageItem>;

const NOT_LOADED_MESSAGE =
  'Not sent: the stages could not be loaded. What you entered is still here. Try again.';
const STAGE_REMOVED_MESSAGE = 'Not sent: this stage was taken out of the task. What you entered is kept.';

/**
 * The screen for doing a task, stage by stage. Each stage has its own draft, and is saved separately. Saving the last
 * one completes the run. See `Runs` and docs/sending.md.
 */
@Component({
  selector: 'app-workflow-run',
  imports: [UI_COMPONENTS, StagesComponent],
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

  protected readonly listAddress = `${SANITARY_PATH}/wflw`;
  private readonly openedTask = openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/workRun'>();
  protected readonly day = computed(() => this.openedTask()?.date ?? '');
  private readonly run = rememberedChoice<RunningTask | undefined>(() => undefined);
  protected readonly task = computed(
    () => (this.runStages().value().length && this.run()) || this.openedTask()?.wf,
  );
  protected readonly heading = computed(
    () => this.openedTask()?.ctgry?.fnce_ctgry_nm || this.task()?.wflw_nm || 'Task',
  );
  protected readonly detailRows = computed((): LabelRow[] => [
    ['Task', this.task()?.wflw_nm],
    ['Schedule', this.task()?.schde_nm],
  ]);

  /** The task's stages as planned, before any work is saved. Shown until `runStages` is loaded. */
  private readonly plannedStages = rememberedChoice(() => new Loadable<WorkflowStage[]>([]));
  /** The task's stages with the day's saved work. */
  private readonly runStages = rememberedChoice(() => new Loadable<WorkflowStage[]>([]));
  protected readonly loadableStages = computed(() =>
    this.runStages().isKnown() || this.plannedStages().isEmpty() ? this.runStages() : this.plannedStages(),
  );
  private loading?: Promise<void>;
  /** Names of the forms that have a draft. */
  private readonly draftNames = signal<ReadonlySet<string>>(new Set());
  protected readonly stages = computed(() =>
    this.loadableStages()
      .value()
      .map((stage, i) => ({
        ...toStageItem(stage, i),
        hasDraft: this.draftNames().has(this.draftNameOf(stage)),
      })),
  );
  private readonly nextStageIndex = computed(() => this.stages().findIndex(({ isSaved }) => !isSaved));
  /** Index of the expanded stage; -1: none. Default: the next stage to do. */
  protected readonly expandedIndex = linkedSignal<
    { stages: readonly StageItem[]; nextStageIndex: number },
    number
  >({
    source: () => ({ stages: this.stages(), nextStageIndex: this.nextStageIndex() }),
    computation: ({ stages, nextStageIndex }, previous) => {
      if (
        !previous ||
        (previous.value === previous.source.nextStageIndex && !untracked(this.draftForm.hasUnsavedChanges))
      )
        return nextStageIndex;
      const expandedId = previous.source.stages[previous.value]?.stage.stge_id;
      const isExpanded = (it?: StageItem) => sameId(it?.stage.stge_id, expandedId);
      return isExpanded(stages[previous.value]) ? previous.value : stages.findIndex(isExpanded);
    },
  });
  private readonly expandedStage = computed(() => this.stages()[this.expandedIndex()]?.stage);
  /** Name of the expanded stage's draft. */
  private readonly draftName = computed(() => this.draftNameOf(this.expandedStage()));
  /** When the user expanded the stage. The work on it begins then. */
  private readonly expandedAt = linkedSignal({ source: this.draftName, computation: () => new Date() });
  protected readonly canComplete = computed(
    () =>
      !this.isComplete() &&
      this.stages().some(({ isSaved }) => isSaved) &&
      this.stages().every((it) => it.isSaved || !it.isRequired),
  );

  /** Whether the user can add places. The task's last stage says so. */
  protected readonly canAddPlaces = computed(() => {
    const last = this.plannedStages().value().at(-1);
    return isFlagSet(last?.nw_stge_in) && last?.eff_dt != null;
  });

  protected readonly isComplete = rememberedChoice(() => isFlagSet(this.openedTask()?.wf.today_wrk_end_in));

  protected readonly comment = signal('');
  /** Whether the user has edited the comment. An edited comment is sent even if it is empty. */
  private readonly hasEditedComment = linkedSignal({ source: this.draftName, computation: () => false });
  protected readonly photos = new Photos({
    sendsPhotosInline: true,
    limit: () => maxPhotosOf(this.expandedStage(), this.task()),
    size: { width: 1000, height: 2000, quality: 100 },
    whyNotAllowed: (location) => outOfRangeMessage(location, this.expandedStage()!, this.task()!),
    locationOffText: 'Please allow GPS to access your location to Upload image',
    deleteStoredPhoto: (url) => this.deletePhoto(url),
  });
  protected readonly draftForm = new DraftForm(
    this.draftName,
    { comment: this.comment, photos: this.photos },
    {
      keepsDraft: () => 'unasked',
      draftOwner: 'user',
      arrivalCheck: () => ({ run: (sent) => this.checkArrival(sent) }),
    },
  );

  constructor() {
    // Read `expandedAt` at once: the first reading sets the time.
    effect(() => void this.expandedAt());
    effect(() => {
      this.expandedIndex();
      untracked(() => this.loadDraftNames());
    });
    effect(() => {
      const stored = this.expandedStage()?.images ?? [];
      const photos = stored.flatMap(({ imge_dscrn_tx: url, i_ts }) => (url ? [{ url, taken: i_ts }] : []));
      untracked(() => this.photos.setStoredPhotos(photos));
    });
  }

  protected async loadAndExpandDraft() {
    const task = this.task();
    if (!task) return;
    if (!isFlagSet(task.today_wrk_start_in))
      this.api.load(this.plannedStages(), route`wf/stages/${task.wflw_id}/${this.day()}`, { quiet: true });
    await this.load();
    const draftIndex = this.indexOfFirstDraft();
    if (
      draftIndex >= 0 &&
      this.expandedIndex() === this.nextStageIndex() &&
      !this.draftForm.hasUnsavedChanges()
    )
      this.expandedIndex.set(draftIndex);
  }

  /** Saves the expanded stage. After the last one, completes the run. */
  protected async save() {
    const openedAt = this.expandedAt();
    if (!(await this.ensureStageExists())) return;
    const expanded = this.expandedStage()!;
    // Send the task as the server listed it: `this.task()` may contain a start time set by this phone.
    const task = { ...this.openedTask()!.wf, wflw_rn_id: this.task()!.wflw_rn_id };
    const photos = await this.photos.prepareToSend();
    if (!photos) return;
    const isStored = ({ url }: { url: string }) => expanded.images?.some((it) => it.imge_dscrn_tx === url);
    const newPhotos = photos.filter((it) => !isStored(it));
    const why = findIncompleteReason(addTimes(expanded, openedAt, newPhotos), task, photos.length);
    this.messages.toast(why, 3000);
    if (why) return;
    const comment = this.comment() || (this.hasEditedComment() ? '' : undefined);
    let isStoredAlready = false;
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: {
        seenVersion: () => ({ stage: expanded, isComplete: false }),
        reread: async (reader) => {
          const completion = this.runs.isCompleteOnServer(reader, this.openedTask()!, task);
          const latestStage = await this.readLatestStage(reader, expanded.stge_id);
          const isComplete = await completion;
          // For completed runs, the server may list no stages.
          const stage = isComplete && latestStage === null ? expanded : latestStage;
          return isComplete === undefined ? undefined : stage && { stage, isComplete };
        },
      },
      request: ({ stage, isComplete }) => {
        if (isComplete) this.isComplete.set(true);
        const saveRequest = createSaveRequest(
          addTimes(stage, openedAt, newPhotos),
          task,
          { newPhotos, comment },
          this.draftForm.unconfirmedRequest(),
        );
        isStoredAlready = !saveRequest;
        return saveRequest;
      },
      failed: 'The stage could not be saved.',
    });
    if (isStoredAlready) this.draftForm.close();
    else if (!saved) return;

    // Stop loading the stages: a reply from before the save might show this stage as unsaved.
    this.api.abortRequest(this.runStages());
    this.updateStages((it) => (sameId(it.stge_id, expanded.stge_id) ? { ...it, stge_cmpltn: true } : it));
    await this.expandNextStage();
    const nextStage = this.stages()[this.expandedIndex()];
    if (!nextStage) return this.complete(expanded.wflw_rn_stge_id ? undefined : 'Task details are saved');
    this.messages.toast(`Saved. Next: ${nextStage.name}`, 3000, { outcome: 'success' });
    await this.load();
    this.runs.storeStages(this.runStages().value());
  }

  /** If the expanded stage isn't loaded or no longer exists, tells the user and returns false. */
  private async ensureStageExists() {
    const [stages, draftName] = [this.runStages(), this.draftName()];
    if (stages.isKnown()) return true;
    const load = async () => (stages.state() === 'loading' ? this.loading : this.load());
    await this.overlay.waitBeforeSending(load, this.draftForm);
    // Loading may have expanded another stage: return to the one being saved.
    const index = this.stages().findIndex(({ stage }) => this.draftNameOf(stage) === draftName);
    if (index >= 0) this.expandedIndex.set(index);
    const isUnread = this.run() && !stages.isKnown();
    const why = isUnread ? NOT_LOADED_MESSAGE : index < 0 ? STAGE_REMOVED_MESSAGE : undefined;
    this.messages.toast(why, 5000, { outcome: 'failure' });
    return !why;
  }

  protected async askToComplete() {
    await this.loadDraftNames();
    const isEdited = (i: number) => i === this.expandedIndex() && this.draftForm.hasUnsavedChanges();
    const unsaved = this.stages().filter(({ hasDraft }, i) => hasDraft || isEdited(i));
    const names = unsaved.map(({ name }) => name).join(', ');
    const why = `What you entered for ${names} was not saved. It will be deleted.`;
    if (!unsaved.length || (await this.messages.confirm('Complete without it?', why, 'Delete and complete')))
      await this.complete();
  }

  protected setComment(comment = '') {
    this.comment.set(comment);
    this.hasEditedComment.set(true);
  }

  private async complete(outcome = 'Task Successfully Completed') {
    if (!this.isComplete() && !(await this.runs.complete(this.openedTask()!, this.run()!))) return;
    this.draftForm.close();
    // `STAGE_REMOVED_MESSAGE` promises users that drafts of removed stages are kept. So delete only the others.
    await discardDrafts(this.drafts, this.task()!, this.day(), this.loadableStages().value());
    await this.messages.showAlert(outcome, '', 'OK');
    await this.screens.navigateBack(this.listAddress);
  }

  /** Expands the next stage to do. If all are done, expands the first with a draft. */
  private async expandNextStage() {
    await this.loadDraftNames();
    const nextStageIndex = this.isComplete() ? -1 : this.nextStageIndex();
    this.expandedIndex.set(nextStageIndex < 0 ? this.indexOfFirstDraft() : nextStageIndex);
  }

  private indexOfFirstDraft() {
    return this.stages().findIndex(({ hasDraft }) => hasDraft);
  }

  private async loadDraftNames() {
    const task = this.task();
    if (task) this.draftNames.set(await findDraftNames(this.drafts, task, this.day()));
  }

  private draftNameOf(stage?: WorkflowStage) {
    return stageDraftName(this.task() ?? {}, this.day(), stage?.stge_id);
  }

  protected async addNewStage() {
    const run = this.run();
    await this.modals.open(WorkflowLocationPage, { wf: this.task(), placesRoute: run && stagesRoute(run) });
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
    const run = await this.runs.start(this.openedTask()!, this.day());
    // The user may have opened another task.
    if (stages !== this.runStages()) return;
    if (run) {
      this.run.set(run);
      await this.api.load(stages, stagesRoute(run));
      await this.loadDraftNames();
    } else {
      stages.reload = () => this.load();
      stages.setData(undefined);
    }
  }

  private async readLatestStage(reader: FreshReader, stge_id: number) {
    const run = this.run() ?? (await this.runs.start(this.openedTask()!, this.day()));
    const fallback = this.runStages().value();
    const stages = run && (await reader.list<WorkflowStage>(stagesRoute(run), { fallback }));
    return stages && (stages.findLast((it) => sameId(it.stge_id, stge_id)) ?? null);
  }

  private async checkArrival(sent: SentRequest): Promise<Arrival> {
    const reader = this.api.createFreshReader();
    const latestStage = await this.readLatestStage(reader, this.expandedStage()!.stge_id);
    if (!latestStage || reader.isRefused) return undefined;
    const hasArrived = isStageSaved(latestStage, sent);
    if (hasArrived && !this.draftForm.isUnconfirmed()) this.load();
    return hasArrived && { data: undefined };
  }

  /** Deletes a stored photo from the server. */
  private async deletePhoto(url: string): Promise<boolean> {
    const { stge_id, images } = this.expandedStage()!;
    const photo = images!.find((it) => it.imge_dscrn_tx === url)!;
    const { imge_id } = photo;
    const deleted = await this.records.change({
      sender: photo,
      record: {
        seenVersion: () => photo,
        reread: async (reader) => {
          const stage = await this.readLatestStage(reader, stge_id);
          return stage && (stage.images?.find((it) => sameId(it.imge_id, imge_id)) ?? null);
        },
        values: () => ({}),
        describe: () => '',
      },
      newValues: null,
      action: { heading: '', question: 'Do you  want to delete ?', confirmLabel: 'Yes', cancelLabel: 'No' },
      request: () => [route`wf/run/stage/image/${imge_id}`],
      failed: 'The photo could not be deleted.',
    });
    if (deleted)
      this.updateStages((it) => ({
        ...it,
        images: it.images?.filter((other) => !sameId(other.imge_id, imge_id)),
      }));
    return !!deleted;
  }

  private updateStages(update: (stage: WorkflowStage) => WorkflowStage) {
    this.runStages().value.update((all) => all.map(update));
    this.runs.storeStages(this.runStages().value());
  }
}
