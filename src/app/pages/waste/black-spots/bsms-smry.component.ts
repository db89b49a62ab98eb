import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { route } from '@app/providers/api-service/route';
import type { SentRequest } from '@app/providers/records/sent-request';
import { sameId } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { pointOf } from '@app/providers/position/point';
import { openedRecord } from '@app/providers/screens/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { currentDay } from '@app/ui/shown-day';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { MarkedDaysComponent } from '@app/ui/month/marked-days.component';
import { Modals } from '@app/ui/page/modals';
import { BlackSpotSummary } from '@app/town/screen-params.records';
import {
  MasterPhoto,
  MonitoredDay,
  MonitoringCounts,
  RunHistoryDay,
  RunPhotoSet,
  WardOutline,
} from './black-spots.records';
import {
  COMPLETED_MARK,
  PENDING_MARK,
  createDayMarks,
  canReplacePhotos,
  createPhotosForm,
  firstDayOf,
} from './monitoring';
import { parseWardOutline } from './spots';

const HISTORY_ROUTE = 'blckspt/blackspot/imges';

/** The summary of a black spot: its record, its inspections and their photos. */
@Component({
  selector: 'app-bsms-smry',
  imports: [UI_COMPONENTS, MarkedDaysComponent],
  templateUrl: './bsms-smry.component.html',
  styles: `
    app-area-map {
      height: 60vh;
    }
    app-month-calendar,
    .set {
      margin: 0 16px 16px;
    }
    .app-heading {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
  `,
})
export default class BsmsSmryComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);

  protected readonly spot = openedRecord<'/BlackSpotMonitoring/bsms-smry'>();
  protected readonly view = signal<'sumry' | 'map'>('sumry');
  protected readonly showsHistory = signal(false);

  private readonly counts = new Loadable<MonitoringCounts[]>([]);
  private readonly outline = new Loadable<WardOutline[]>([]);
  protected readonly monitoredDays = new Loadable<MonitoredDay[]>([]);
  protected readonly masterPhotos = new Loadable<MasterPhoto[]>([]);
  protected readonly history = new Loadable<RunHistoryDay[]>([]);

  protected readonly legend = [COMPLETED_MARK, PENDING_MARK];
  private readonly today = currentDay();
  protected readonly marks = computed(() => createDayMarks(this.monitoredDays.value(), this.today()));
  protected readonly firstMonth = computed(() => firstDayOf(this.monitoredDays.value()).slice(0, 7));
  protected readonly photosWithCaptions = computed(() =>
    this.masterPhotos.value().map(({ imge_url_tx, side_txt }) => ({ url: imge_url_tx, caption: side_txt })),
  );
  protected readonly spotPoint = computed(() => pointOf(this.spot()));
  protected readonly wardOutline = computed(() => parseWardOutline(this.outline.value().at(0)?.poly_fnce_tx));

  protected readonly about = computed((): LabelRow[] => {
    const spot = this.spot()!;
    const { count, dy_ct } = this.counts.value().at(0) ?? {};
    const monitored = this.counts.isKnown() ? `${count || 0}/${dy_ct || 0}` : '–';
    const rows: LabelRow[] = [
      ['BSID', spot.blck_spt_cd],
      ['Created On', spot.crte_ts],
      ['Created by', spot.crte_by],
      ['Mobile No', spot.mble_ph],
      ['Category', spot.blck_spt_ctgry_nm],
      ['Monitored days', monitored],
      ['Road name', spot.rd_nm],
      ['Landmark', spot.lndmrk_tx],
    ];
    return spot.aprv_sts ? [...rows, ['Status', spot.aprv_sts]] : rows;
  });

  constructor() {
    effect(() => {
      const spot = this.spot();
      if (spot) untracked(() => this.load(spot));
    });
    effect(() => {
      if (this.spot() && this.showsHistory()) untracked(() => this.loadHistory());
    });
  }

  protected readonly canReplacePhotos = canReplacePhotos;

  protected rowsOf({ img_ts, aprvl_sts_txt, aprvl_dt }: RunPhotoSet): LabelRow[] {
    const status = `${aprvl_sts_txt}${aprvl_dt ? ` on ${aprvl_dt}` : ''}`;
    return aprvl_sts_txt
      ? [
          ['Time', img_ts],
          ['Status', status],
        ]
      : [['Time', img_ts]];
  }

  protected photosOf = ({ images }: RunPhotoSet) =>
    (images ?? []).map(({ imge_url_tx }) => ({ url: imge_url_tx }));

  protected async replacePhotos(day: RunHistoryDay) {
    const code = this.spot()?.blck_spt_cd;
    const isSameRun = ({ blck_spt_rn_id }: RunHistoryDay) => sameId(blck_spt_rn_id, day.blck_spt_rn_id);
    const reread = async (reader: FreshReader, sent?: SentRequest) => {
      const latestDay = await reader.row(HISTORY_ROUTE, isSameRun, {
        post: this.createRequestBody(),
        fallback: day,
      });
      return latestDay && createPhotosForm(latestDay, code, sent);
    };
    await this.modals.open(RecordFormComponent, { form: { ...createPhotosForm(day, code), reread } });
    await this.loadHistory();
  }

  private load({ blck_spt_id, svm_id }: BlackSpotSummary) {
    const options = { post: { blck_spt_id } };
    this.api.load(this.monitoredDays, 'blckspt/blackspot/getdts', options);
    this.api.load(this.masterPhotos, 'blckspt/bsmw/imges', options);
    this.api.load(this.counts, 'blckspt/bsmw/dtcunts', options);
    if (Number(svm_id) > 0)
      this.api.load(this.outline, route`blckspt/blackspot/wrdbndry/list/${svm_id}`, { quiet: true });
  }

  private loadHistory() {
    return this.api.load(this.history, HISTORY_ROUTE, { post: this.createRequestBody() });
  }

  private createRequestBody() {
    return { blck_spt_id: this.spot()!.blck_spt_id };
  }
}
