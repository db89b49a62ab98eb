import { AfterViewInit, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { RecordList } from '@app/providers/records/arrival-checks';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { Session } from '@app/providers/api-service/session';
import { sameValue } from '@app/providers/same';
import { DraftForm } from '@app/providers/forms/draft-form';
import type { SentRequest } from '@app/providers/records/sent-request';
import { Loadable } from '@app/providers/loadable';
import { PhotoPreviewsComponent } from '@app/town/photos/photo-previews.component';
import { Photos } from '@app/town/photos/photos';
import { BLOCKS } from '@app/ui/blocks';
import { Values } from '@app/ui/fields/fields';
import { matching } from '@app/ui/matching';
import { TimelineEntry } from '@app/ui/timeline/timeline.component';
import { PlaceLineComponent } from '@app/pages/roads/place-line.component';
import { AssetsComponent } from './assets.component';
import { stepsOf } from './forms';
import { AssetScope, WorkPart } from './asset-kind';
import { Work, WorkStep } from './asset.records';
import { WorkPhotosComponent } from './work-photos.component';

const entryOf = (step: WorkStep): TimelineEntry => ({
  items: [
    {
      title: step.ky_nm,
      from: step.prvsname,
      to: step.crntname,
      file: step.atcht_url_tx,
      below: step.lng_dscn_tx,
    },
  ],
  person: step.fst_nm,
  date: step.chng_dt,
});

/** The modal with a work: its assets, and a timeline with steps and comments. */
@Component({
  selector: 'app-work',
  imports: [BLOCKS, AssetsComponent, PhotoPreviewsComponent, PlaceLineComponent, WorkPhotosComponent],
  template: `
    <app-page
      #page
      [heading]="work().wrk_nm"
      [subheading]="work().rd_nm"
      [draftForm]="draftForm"
      [(search)]="search"
    >
      <ion-toolbar>
        @if (scope().its.placesWorks) {
          <app-place-line [place]="scope()" />
        }
        <app-segments
          [labels]="{ details: 'Details', timeline: 'Timeline' }"
          [(value)]="view"
          (valueChange)="scope().part.set($event); page.toTop()"
        />
      </ion-toolbar>
      <div [hidden]="view() !== 'details'">
        <app-work-photos [scope]="scope()" [work]="work()" (closed)="load(); assets.load()" />
        <app-assets #assets [scope]="scope()" [work]="work()" [search]="search()" />
        @if (scope().its.addsToWorks || work().rd_nm) {
          <ion-button class="app-next" fill="outline" expand="block" (click)="assets.add()">{{
            scope().its.texts.add
          }}</ion-button>
        }
      </div>
      @if (view() === 'timeline') {
        <app-load-state [loadable]="steps" [visibleRows]="shown()" empty="No History">
          <app-timeline [entries]="entries()" [opens]="false" />
        </app-load-state>
      }
      @if (view() === 'timeline') {
        <ion-footer class="app-bar">
          <app-photo-previews [photos]="photos" />
          <app-comment-bar
            [(text)]="text"
            (textChange)="leave({ cmnt_txt: '' })"
            [attached]="photos.all().length"
            (attach)="photos.take('camera')"
            (sent)="comment()"
          />
        </ion-footer>
      }
    </app-page>
  `,
  styles: `
    app-timeline {
      display: block;
      margin-top: 16px;
    }
  `,
})
export class WorkComponent implements AfterViewInit {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly session = inject(Session);

  readonly scope = input.required<AssetScope>();
  readonly work = input.required<Work>();

  protected readonly search = signal('');
  protected readonly steps = new Loadable<WorkStep[]>([]);
  protected readonly shown = computed(() =>
    matching(this.steps.value(), this.search(), (it) => [
      it.ky_nm,
      it.prvsname,
      it.crntname,
      it.lng_dscn_tx,
      it.fst_nm,
    ]),
  );
  protected readonly entries = computed(() => this.shown().map(entryOf));

  protected readonly text = signal('');
  protected readonly photos = new Photos({ limit: 1, optional: () => true });
  protected readonly draftForm = new DraftForm(
    () => `comment on work ${this.work().wrk_id}`,
    { text: this.text, photos: this.photos },
    {
      whose: () => this.scope().svm?.svm_id,
      arrivalCheck: (checks) => checks.forNew(() => this.inHistory()),
    },
  );
  protected readonly view = linkedSignal<boolean, WorkPart>({
    source: () => this.draftForm.unsaved(),
    computation: (isBegun, before) => (isBegun ? 'timeline' : (before?.value ?? this.scope().part())),
  });

  /** Requests the timeline after the assets, because the user sees the assets first. */
  ngAfterViewInit() {
    this.load();
  }

  protected load() {
    if (!this.work().wrk_id) return this.steps.setData([]);
    const { rte, post } = this.inHistory();
    return this.api.load(this.steps, rte, { post, ms: 4000 });
  }

  private inHistory(): RecordList<WorkStep> {
    const [rte, post] = stepsOf(this.work());
    // Steps without a text aren't comments. A comment that is only a photo is found by that photo.
    const isLike = ({ lng_dscn_tx }: WorkStep, { body }: SentRequest) =>
      !!body.cmnt_txt?.trim() && sameValue(lng_dscn_tx, body.cmnt_txt);
    const me = this.session.user()?.fst_nm;
    return {
      rte,
      post,
      idOf: (step) => JSON.stringify(step),
      nameOf: ({ lng_dscn_tx, fst_nm, chng_dt }) => [lng_dscn_tx, fst_nm, chng_dt].filter(Boolean).join(', '),
      isSimilar: isLike,
      isOwn: (step, sent) => !!me && sameValue(step.fst_nm, me) && isLike(step, sent),
    };
  }

  protected async comment() {
    const photos = await this.photos.readyToSend();
    if (!photos) return;
    if (!this.text().trim() && !photos.length)
      return this.messages.toast('Please add comment.', 2000, { dismiss: true });
    const { its: config, left } = this.scope();
    const { cmnt_txt, atcht_url_tx } = left();
    const noPhoto = this.photos.removed.size ? '' : atcht_url_tx;
    const comment = {
      wrk_id: this.work().wrk_id,
      cmnt_txt: this.text() || cmnt_txt,
      atcht_url_tx: photos[0]?.url ?? noPhoto,
    };
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['wrkMnt/work/add/cmnt', comment],
      failed: 'The comment could not be saved.',
      ms: 4000,
    });
    if (!saved) return;
    this.leave({ cmnt_txt: '', atcht_url_tx: '', [config.ends[0].photo]: '' });
    this.draftForm.reset();
    await this.load();
  }

  /** Sets default values for the next comment or asset. */
  protected leave(values: Values) {
    this.scope().left.update((left) => ({ ...left, ...values }));
  }
}
