import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Drafts } from '@app/providers/forms/drafts';
import { Loadable } from '@app/providers/loadable';
import { Messages } from '@app/providers/messages';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { formatDate } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import { SANITARY_PATH, workScreenOf } from '@app/pages/daily-work/task-screens';
import { discardDrafts, findDraftNames } from '@app/pages/daily-work/task-drafts';
import { WorkflowStage } from '@app/pages/daily-work/work.records';

const formatTime = (time?: string | null) => formatDate(time, 'work');

/** The summary of a completed task, stage by stage. */
@Component({
  selector: 'app-workflow-details',
  imports: [UI_COMPONENTS],
  templateUrl: './workflow-details.page.html',
  styles: `
    p {
      margin: 8px 16px;
    }
  `,
})
export default class WorkflowDetailsPage {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);
  private readonly drafts = inject(Drafts);
  private readonly openedTask = openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/runDetails'>();

  protected readonly listAddress = `${SANITARY_PATH}/wflw`;
  protected readonly run = computed(() => this.openedTask()?.data);
  protected readonly startedAt = computed(() => formatTime(this.run()?.srtr_ts));
  protected readonly endedAt = computed(() => formatTime(this.run()?.end_ts));

  protected readonly loadableStages = new Loadable<WorkflowStage[]>([]);
  protected readonly stages = computed(() =>
    this.loadableStages.value().map((stage) => ({
      rows: [
        ['Ward', stage.wrd_nm],
        ['Sachivalayam', stage.svm_nm],
        ['Loaction', stage.wflw_nm],
        ['Start time', formatTime(stage.act_strt_ts)],
        ['End time', formatTime(stage.act_end_ts)],
      ] as LabelRow[],
      photos: (stage.images ?? []).map(({ imge_dscrn_tx: url, i_ts, wflw_img_lbl_nm }): RecordPhoto => ({
        url,
        caption: [formatTime(i_ts), wflw_img_lbl_nm].filter(Boolean).join('\n'),
        largeCaption: formatTime(i_ts),
      })),
      comment: stage.notes?.find((note) => note.wflw_rn_nte_tx)?.wflw_rn_nte_tx,
    })),
  );

  private readonly workScreen = computed(() => {
    const { data: wf, ...rest } = this.openedTask()!;
    return workScreenOf({ wf, ...rest });
  });
  /** Whether the user still has drafts for this task, for example because a colleague completed it first. */
  protected readonly hasDrafts = signal(false);

  protected load() {
    const run = this.run();
    if (!run) return;
    const id = run.wflw_rn_id;
    if (id) this.api.load(this.loadableStages, route`wf/run/${id}/complete/stages`);
    this.checkForDrafts();
  }

  protected openDrafts() {
    return this.screens.open(...this.workScreen());
  }

  protected async askToDiscardDrafts() {
    const why = 'It has not been sent yet.';
    if (!(await this.messages.confirm('Discard what you entered?', why, 'Discard', 'Keep'))) return;
    const [, { wf, date = '' }] = this.workScreen();
    await discardDrafts(this.drafts, wf, date);
    await this.checkForDrafts();
  }

  private async checkForDrafts() {
    const [, { wf, date = '' }] = this.workScreen();
    this.hasDrafts.set((await findDraftNames(this.drafts, wf, date)).size > 0);
  }
}
