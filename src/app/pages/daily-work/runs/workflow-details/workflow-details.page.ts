import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Drafts } from '@app/providers/forms/drafts';
import { Loadable } from '@app/providers/loadable';
import { Messages } from '@app/providers/messages';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { formatDate } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { SANITARY, openWork } from '@app/pages/daily-work/open-task';
import { discardForms, unsentForms } from '@app/pages/daily-work/unsent';
import { WorkflowStage } from '@app/pages/daily-work/work.records';

const written = (time?: string | null) => formatDate(time, 'work');

/** The summary of a completed task, stage by stage. */
@Component({
  selector: 'app-workflow-details',
  imports: [BLOCKS],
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
  private readonly opened = openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/runDetails'>();

  protected readonly list = `${SANITARY}/wflw`;
  protected readonly run = computed(() => this.opened()?.data);
  protected readonly began = computed(() => written(this.run()?.srtr_ts));
  protected readonly ended = computed(() => written(this.run()?.end_ts));

  protected readonly loaded = new Loadable<WorkflowStage[]>([]);
  protected readonly stages = computed(() =>
    this.loaded.value().map((stage) => ({
      rows: [
        ['Ward', stage.wrd_nm],
        ['Sachivalayam', stage.svm_nm],
        ['Loaction', stage.wflw_nm],
        ['Start time', written(stage.act_strt_ts)],
        ['End time', written(stage.act_end_ts)],
      ] as LabelRow[],
      photos: (stage.images ?? []).map(({ imge_dscrn_tx: url, i_ts, wflw_img_lbl_nm }) => ({
        url,
        caption: [written(i_ts), wflw_img_lbl_nm].filter(Boolean).join('\n'),
        large: written(i_ts),
      })),
      comment: stage.notes?.find((note) => note.wflw_rn_nte_tx)?.wflw_rn_nte_tx,
    })),
  );

  private readonly work = computed(() => {
    const { data: wf, ...of } = this.opened()!;
    return openWork({ wf, ...of });
  });
  /** Whether the user still has drafts for this task, for example because a colleague completed it first. */
  protected readonly unsent = signal(false);

  protected load() {
    const run = this.run();
    if (!run) return;
    const id = run.wflw_rn_id;
    if (id) this.api.load(this.loaded, route`wf/run/${id}/complete/stages`);
    this.findUnsent();
  }

  protected show() {
    return this.screens.open(...this.work());
  }

  protected async discard() {
    const why = 'It has not been sent yet.';
    if (!(await this.messages.confirm('Discard what you entered?', why, 'Discard', 'Keep'))) return;
    const [, { wf, date = '' }] = this.work();
    await discardForms(this.drafts, wf, date);
    await this.findUnsent();
  }

  private async findUnsent() {
    const [, { wf, date = '' }] = this.work();
    this.unsent.set((await unsentForms(this.drafts, wf, date)).size > 0);
  }
}
