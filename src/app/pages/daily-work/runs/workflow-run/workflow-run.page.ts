import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import addOutline from '@icons/add-outline.svg';
import mapOutline from '@icons/map-outline.svg';
import { Ask } from '@app/providers/api-service/ask';
import type { Look } from '@app/providers/api-service/look';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId } from '@app/providers/same';
import { Cover } from '@app/providers/cover';
import { KeptEntries } from '@app/providers/forms/kept-entries';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere, opened } from '@app/providers/screens/screens';
import { Found, Sent } from '@app/providers/records/sent';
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

/** A stage as the screen lists it. */
type Listed = ReturnType<typeof shown>;

const NOT_LOADED = 'Not sent: the stages could not be loaded. What you entered is still here. Try again.';
const GONE = 'Not sent: this stage was taken out of the task. What you entered is kept.';

/**
 * One task, done stage by stage at its place. What was entered for a stage stays on the phone until the server
 * has it. The run is complete when all of them are saved, and may be when the required ones are.
 */
@Component({
  selector: 'app-workflow-run',
  imports: [BLOCKS, StagesComponent],
  templateUrl: './workflow-run.page.html',
  styleUrl: './workflow-run.page.css',
})
export class WorkflowRunPage {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly runs = inject(Runs);
  private readonly screens = inject(Screens);
  private readonly kept = inject(KeptEntries);

  protected readonly list = `${SANITARY}/wflw`;
  private readonly opened = opened<'/app/tabs/tickets/Location-Monitoring/sanitary/workRun'>();
  protected readonly day = computed(() => this.opened()?.date ?? '');
  private readonly run = chosenHere<RunningTask | undefined>(() => undefined);
  /** A task has its run as soon as the run's stages are there. */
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
    this.begun().isKnown() || this.planned().isEmpty() ? this.begun() : this.planned(),
  );
  /** The latest load of the run. */
  private loading?: Promise<void>;
  /** The forms of the task that hold something. */
  private readonly unsent = signal<ReadonlySet<string>>(new Set());
  protected readonly stages = computed(() =>
    this.loaded()
      .value()
      .map((stage, i) => ({ ...shown(stage, i), unsent: this.unsent().has(this.formOf(stage)) })),
  );
  private readonly next = computed(() => this.stages().findIndex(({ done }) => !done));
  /** The index of the unfolded one. What the user has unfolded or types into stays, wherever a newer list has it. */
  protected readonly current = linkedSignal<{ stages: readonly Listed[]; next: number }, number>({
    source: () => ({ stages: this.stages(), next: this.next() }),
    computation: ({ stages, next }, before) => {
      if (!before || (before.value === before.source.next && !untracked(this.entry.unsaved))) return next;
      const unfolded = before.source.stages[before.value]?.stage.stge_id;
      const isIt = (it?: Listed) => sameId(it?.stage.stge_id, unfolded);
      return isIt(stages[before.value]) ? before.value : stages.findIndex(isIt);
    },
  });
  private readonly stage = computed(() => this.stages()[this.current()]?.stage);
  /** Tells the form of the unfolded stage from those of other stages, tasks and days. */
  private readonly form = computed(() => this.formOf(this.stage()));
  /** When the unfolded stage was opened. */
  private readonly since = linkedSignal({ source: this.form, computation: () => new Date() });
  protected readonly mayComplete = computed(
    () =>
      !this.isOver() &&
      this.stages().some(({ done }) => done) &&
      this.stages().every((it) => it.done || !it.required),
  );

  /** Only the last stage tells whether places may be added. */
  protected readonly mayGrow = computed(() => {
    const last = this.planned().value().at(-1);
    return isSet(last?.nw_stge_in) && last?.eff_dt != null;
  });

  /** Whether the run was complete before all that the user has entered was sent. They may still send it. */
  protected readonly isOver = chosenHere(() => isSet(this.opened()?.wf.today_wrk_end_in));

  protected readonly comment = signal('');
  /** An emptied comment is sent as one, but is nothing to keep. */
  private readonly isTyped = linkedSignal({ source: this.form, computation: () => false });
  protected readonly photos = new Photos({
    inline: true,
    limit: () => roomIn(this.stage(), this.task()),
    size: { width: 1000, height: 2000, quality: 100 },
    refuse: (here) => outOfRange(here, this.stage()!, this.task()!),
    off: 'Please allow GPS to access your location to Upload image',
    drop: (url) => this.drop(url),
  });
  protected readonly entry = new Entry(
    this.form,
    { comment: this.comment, photos: this.photos },
    { stays: () => 'unasked', whose: 'user', finder: () => ({ find: (sent) => this.find(sent) }) },
  );

  constructor() {
    // It is the time at which the stage is unfolded, not that of its saving.
    effect(() => void this.since());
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
      this.ask.load(this.planned(), route`wf/stages/${task.wflw_id}/${this.day()}`, { quiet: true });
    await this.load();
    // on with what was begun, unless the user has chosen already
    const begun = this.firstUnsent();
    if (begun >= 0 && this.current() === this.next() && !this.entry.unsaved()) this.current.set(begun);
  }

  /** Saves the unfolded stage. With the last one that was missing the run is complete. */
  protected async save() {
    const opened = this.since();
    if (!(await this.isListed())) return;
    const unfolded = this.stage()!;
    // as its list has it, with its run
    const task = { ...this.opened()!.wf, wflw_rn_id: this.task()!.wflw_rn_id };
    const photos = await this.photos.settled();
    if (!photos) return;
    const isStored = ({ url }: { url: string }) => unfolded.images?.some((it) => it.imge_dscrn_tx === url);
    const taken = photos.filter((it) => !isStored(it));
    const why = missing(timed(unfolded, opened, taken), task, photos.length);
    this.messages.toast(why, 3000);
    if (why) return;
    const comment = this.comment() || (this.isTyped() ? '' : undefined);
    let isThere = false;
    const saved = await this.records.add({
      from: this.entry,
      under: {
        seen: () => ({ stage: unfolded, isOver: false }),
        read: async (look) => {
          const over = this.runs.isOver(look, this.opened()!, task);
          const now = await this.stageNow(look, unfolded.stge_id);
          const isOver = await over;
          // A run that is over may not list its stages any more.
          const stage = isOver && now === null ? unfolded : now;
          return isOver === undefined ? undefined : stage && { stage, isOver };
        },
      },
      request: async ({ stage, isOver }) => {
        if (isOver && !(await this.maySendLate())) return undefined;
        const saving = savingOf(timed(stage, opened, taken), task, { taken, comment }, this.entry.doubt());
        isThere = !saving;
        return saving;
      },
      failed: 'The stage could not be saved.',
    });
    if (isThere) this.entry.close();
    else if (!saved) return;

    this.ask.drop(this.begun()); // it may not know of this one yet
    this.change((it) => (sameId(it.stge_id, unfolded.stge_id) ? { ...it, stge_cmpltn: true } : it));
    await this.goOn();
    const next = this.stages()[this.current()];
    if (!next) return this.complete(unfolded.wflw_rn_stge_id ? undefined : 'Task details are saved');
    this.messages.toast(`Saved. Next: ${next.name}`, 3000, { outcome: 'success' });
    await this.load();
    this.runs.keep(this.begun().value()); // now with what was just saved
  }

  /** Waits for the run's stages. False when the unfolded one isn't among them, and the user has been told. */
  private async isListed() {
    const [begun, form] = [this.begun(), this.form()];
    if (begun.isKnown()) return true;
    const load = async () => (begun.state() === 'loading' ? this.loading : this.load());
    await this.cover.beforeSending(load, this.entry);
    // With nothing entered, another stage may have unfolded.
    const at = this.stages().findIndex(({ stage }) => this.formOf(stage) === form);
    if (at >= 0) this.current.set(at);
    const isUnread = this.run() && !begun.isKnown();
    const why = isUnread ? NOT_LOADED : at < 0 ? GONE : undefined;
    this.messages.toast(why, 5000, { outcome: 'failure' });
    return !why;
  }

  /** What was entered and isn't saved is deleted with the end of the run. */
  protected async finish() {
    await this.findUnsent();
    const isHeld = (i: number) => i === this.current() && this.entry.unsaved();
    const left = this.stages().filter(({ unsent }, i) => unsent || isHeld(i));
    const names = left.map(({ name }) => name).join(', ');
    const why = `What you entered for ${names} was not saved. It will be deleted.`;
    if (!left.length || (await this.messages.confirm('Complete without it?', why, 'Delete and complete')))
      await this.complete();
  }

  protected write(comment = '') {
    this.comment.set(comment);
    this.isTyped.set(true);
  }

  /** Reports the run as complete. That can be repeated until the server has confirmed it. */
  private async complete(outcome = 'Task Successfully Completed') {
    if (!this.isOver() && !(await this.runs.complete(this.opened()!, this.run()!))) return;
    this.entry.close();
    // What was entered for a stage that the office has taken out stays.
    await discardForms(this.kept, this.task()!, this.day(), this.loaded().value());
    await this.messages.tell(outcome, '', 'OK');
    await this.screens.navigateBack(this.list);
  }

  /** A colleague may have completed the run while the user was at it. */
  private async maySendLate() {
    const why = 'Do you want to send what you entered anyway?';
    if (!this.isOver() && (await this.messages.confirm('This task is already complete', why, 'Send')))
      this.isOver.set(true);
    return this.isOver();
  }

  /** Unfolds the next stage to be done, else one for which something is entered that isn't sent. */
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
    if (task) this.unsent.set(await unsentForms(this.kept, task, this.day()));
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

  /** Loads the run's stages; it begins now if there is none. */
  private async loadRun() {
    const begun = this.begun();
    const run = await this.runs.start(this.opened()!, this.day());
    if (begun !== this.begun()) return; // another task was opened meanwhile
    if (run) {
      this.run.set(run);
      await this.ask.load(begun, stagesOf(run));
      await this.findUnsent();
    } else {
      begun.again = () => this.load();
      begun.take(undefined);
    }
  }

  /** The stage as the server has it now: null if it is gone, undefined when that can't be read. */
  private async stageNow(look: Look, stge_id: number) {
    const run = this.run() ?? (await this.runs.start(this.opened()!, this.day()));
    const or = this.begun().value();
    const stages = run && (await look.list<WorkflowStage>(stagesOf(run), { or }));
    return stages && (stages.findLast((it) => sameId(it.stge_id, stge_id)) ?? null);
  }

  private async find(sent: Sent): Promise<Found> {
    const look = this.ask.look();
    const now = await this.stageNow(look, this.stage()!.stge_id);
    if (!now || look.isRefused) return undefined;
    const isThere = isSaved(now, sent);
    // It is looked for as its stage is unfolded again: the list still has that as it was before.
    if (isThere && !this.entry.unsure()) this.load();
    return isThere && { data: undefined };
  }

  /** Deletes a photo that the server has. */
  private async drop(url: string): Promise<boolean> {
    const { stge_id, images } = this.stage()!;
    const photo = images!.find((it) => it.imge_dscrn_tx === url)!;
    const { imge_id } = photo;
    const deleted = await this.records.change({
      from: photo,
      of: {
        seen: () => photo,
        read: async (look) => {
          const stage = await this.stageNow(look, stge_id);
          return stage && (stage.images?.find((it) => sameId(it.imge_id, imge_id)) ?? null);
        },
        values: () => ({}),
        words: () => '',
      },
      to: null,
      step: { header: '', question: 'Do you  want to delete ?', yes: 'Yes', no: 'No' },
      request: () => [route`wf/run/stage/image/${imge_id}`],
      failed: 'The photo could not be deleted.',
    });
    if (deleted)
      this.change((it) => ({ ...it, images: it.images?.filter((other) => !sameId(other.imge_id, imge_id)) }));
    return !!deleted;
  }

  private change(how: (stage: WorkflowStage) => WorkflowStage) {
    this.begun().value.update((all) => all.map(how));
    this.runs.keep(this.begun().value());
  }
}
