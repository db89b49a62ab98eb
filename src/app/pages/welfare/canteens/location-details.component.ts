import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import documentText from '@icons/document-text.svg';
import { Api } from '@app/providers/api-service/api';
import { Session } from '@app/providers/api-service/session';
import { sameId } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { formatDate, localDay, reverseDate } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { currentDay } from '@app/ui/shown-day';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Mark } from '@app/ui/month/marked-days.component';
import { CanteenStage, PhotoPair } from './canteens.records';
import { createSiteHistoryRequest } from './site-forms';

addIcons({ documentText });

/** Id of the stage in which users take photos of the site. */
const PHOTO_STAGE_ID = 3;
const VISITED_MARK: Mark = { label: 'Photos taken', symbol: '✓', tone: 'success' };

const photosOf = (pairs: readonly PhotoPair[]) =>
  pairs.flatMap(({ imge_url_tx, imge2_url_tx, img_ts }) => [
    { url: imge_url_tx, caption: `Exterior Image ${img_ts ?? ''}` },
    { url: imge2_url_tx, caption: `Interior Image ${img_ts ?? ''}` },
  ]);

/** Shows the stages of a canteen's site, with the photos of each visit. */
@Component({
  selector: 'app-location-details',
  imports: [UI_COMPONENTS],
  template: `
    <app-page back="/app/tabs/kavelo-canteen" [heading]="heading()" (entered)="load()">
      @if (site()) {
        <app-label-rows [rows]="siteRows()" />
        <h2 class="app-heading">Timeline</h2>
        <app-load-state [loadable]="stages" empty="No History">
          <ol>
            @for (stage of stages.value(); track stage.wrk_sts_id) {
              <li>
                <header>
                  <strong>Stage : {{ stage.sts_nm }}</strong>
                  @if (isCurrent(stage)) {
                    <app-status-badge name="Current Stage" tone="success" />
                  }
                </header>
                <time>{{ formatDate(stage.strt_dt || stage.end_dt, 'dayOfStage') }}</time>
                @if (isPhotoStage(stage)) {
                  <app-month-calendar
                    [marks]="marks()"
                    [legend]="[visitedMark]"
                    [earliest]="monthOf(stage.strt_dt)"
                    [latest]="monthOf(stage.end_dt || today())"
                    [(selectedDay)]="selectedDay"
                  />
                  <app-photo-strip hasTwoColumns [photos]="photos()" />
                  @if (photosByDay().size) {
                    <ion-button fill="outline" (click)="isHistoryOpen.set(true)">
                      <ion-icon slot="start" name="document-text" aria-hidden="true" />
                      History
                    </ion-button>
                  }
                }
              </li>
            }
          </ol>
        </app-load-state>
        <app-sheet heading="Grounded (In Progress )" [(open)]="isHistoryOpen">
          <h2 class="app-heading">History</h2>
          @for (visit of photosByDay(); track visit[0]) {
            <h3>{{ formatDate(visit[0], 'dayInDashes') }}</h3>
            <app-photo-strip hasTwoColumns [photos]="photosOf(visit[1])" />
          }
        </app-sheet>
      } @else {
        <app-empty-state text="Choose a canteen from the list." />
      }
    </app-page>
  `,
  styles: `
    ol {
      margin: 0;
      padding: 0 16px 16px;
      list-style: none;
    }
    li {
      padding: 12px 0 12px 16px;
      border-inline-start: 3px solid var(--ion-color-primary);
    }
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
    }
    app-photo-strip {
      padding-inline: 0;
    }
    app-sheet h2 {
      margin: 8px 0;
    }
    h3 {
      margin: 12px 0 0;
      font-size: 1rem;
    }
  `,
})
export default class LocationDetailsComponent {
  private readonly api = inject(Api);

  protected readonly site = openedRecord<'/app/tabs/kavelo-canteen/details'>();
  protected readonly stages = new Loadable<CanteenStage[]>([]);
  protected readonly visitedMark = VISITED_MARK;
  protected readonly formatDate = formatDate;
  protected readonly monthOf = (day?: string | null) => formatDate(day, 'server').slice(0, 7);
  protected readonly today = currentDay();
  protected readonly photosOf = photosOf;
  /** Whether the sheet with all photos is open. */
  protected readonly isHistoryOpen = signal(false);
  private readonly user = inject(Session).user;

  protected readonly heading = computed(() => {
    const code = this.site()?.lctn_cd;
    return code ? `Kavelo Canteen (${code})` : 'Kavelo Canteen';
  });
  protected readonly siteRows = computed((): LabelRow[] => {
    const { lctn_nm, svm_nm, sts_nm, asgn_dt } = this.site()!;
    return [
      ['Location', [lctn_nm, svm_nm].filter(Boolean).join(', ')],
      ['Current Stage', this.stages.value().find(this.isCurrent)?.sts_nm ?? sts_nm],
      ['Assigned', [this.user()?.fst_nm, asgn_dt].filter(Boolean).join(' from ')],
    ];
  });

  /** All photos by day, such as `2026-12-05`. */
  protected readonly photosByDay = computed(() => {
    const days = this.stages.value().find(this.isPhotoStage)?.attachments ?? [];
    return new Map(
      days.flatMap(({ img_dt, images }) => (img_dt ? [[reverseDate(img_dt), images ?? []] as const] : [])),
    );
  });
  protected readonly marks = computed(() =>
    Object.fromEntries([...this.photosByDay().keys()].map((day) => [day, VISITED_MARK])),
  );
  /** The day whose photos are shown. Default: today, if it has photos. */
  protected readonly selectedDay = linkedSignal<string | undefined>(
    computed(() => (this.photosByDay().has(localDay()) ? localDay() : '')),
  );
  protected readonly photos = computed(() =>
    photosOf(this.photosByDay().get(this.selectedDay() ?? '') ?? []),
  );

  protected isPhotoStage = ({ wrk_sts_id }: CanteenStage) => sameId(wrk_sts_id, PHOTO_STAGE_ID);
  protected isCurrent = ({ wrk_sts_id, crnt_wrk_sts_id }: CanteenStage) =>
    sameId(wrk_sts_id, crnt_wrk_sts_id);

  protected load() {
    const site = this.site();
    if (!site) return;
    const [rte, post] = createSiteHistoryRequest(site);
    this.api.load(this.stages, rte, { post, messageMs: 4000 });
  }
}
