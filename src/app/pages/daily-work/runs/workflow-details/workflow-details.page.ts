import { Component, computed, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { Loaded } from '@app/providers/loaded';
import { opened } from '@app/providers/screens/screens';
import { writtenDay } from '@app/providers/days';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { WorkflowStage } from '@app/pages/daily-work/work.records';

const written = (time?: string | null) => writtenDay(time, 'work');

/** What was done in a run that is over: when, where, the photos and a comment. */
@Component({
  selector: 'app-workflow-details',
  imports: [EmptyStateComponent, LabelRowsComponent, LoadStateComponent, PageComponent, PhotoStripComponent],
  templateUrl: './workflow-details.page.html',
  styles: `
    p {
      margin: 8px 16px;
    }
  `,
})
export class WorkflowDetailsPage {
  private readonly ask = inject(Ask);
  private readonly opened = opened<'/app/tabs/tickets/Location-Monitoring/sanitary/runDetails'>();

  protected readonly list = `${SANITARY}/wflw`;
  protected readonly run = computed(() => this.opened()?.data);
  protected readonly began = computed(() => written(this.run()?.srtr_ts));
  protected readonly ended = computed(() => written(this.run()?.end_ts));

  protected readonly loaded = new Loaded<WorkflowStage[]>([]);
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
        caption: [written(i_ts), wflw_img_lbl_nm].filter(Boolean).join(', '),
      })),
      comment: stage.notes?.find((note) => note.wflw_rn_nte_tx)?.wflw_rn_nte_tx,
    })),
  );

  protected load() {
    const id = this.run()?.wflw_rn_id;
    if (id) this.ask.load(this.loaded, route`wf/run/${id}/complete/stages`);
  }
}
