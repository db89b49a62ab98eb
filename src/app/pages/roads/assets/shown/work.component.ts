import { AfterViewInit, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { RecordList } from '@app/providers/records/arrival-checks';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { Session } from '@app/providers/api-service/session';
import { sameValue } from '@app/providers/compare';
import { DraftForm } from '@app/providers/forms/draft-form';
import type { SentRequest } from '@app/providers/records/sent-request';
import { Loadable } from '@app/providers/loadable';
import { PhotoPreviewsComponent } from '@app/town/photos/photo-previews.component';
import { Photos } from '@app/town/photos/photos';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values } from '@app/ui/fields/fields';
import { searchRows } from '@app/ui/search-rows';
import { TimelineEntry } from '@app/ui/timeline/timeline.component';
import { AreaNamesComponent } from '@app/pages/roads/area-names.component';
import { AssetsComponent } from './assets.component';
import { createTimelineRequest } from './forms';
import { AssetContext, WorkTab } from './asset-kind';
import { Work, WorkStep } from './asset.records';
import { WorkPhotosComponent } from './work-photos.component';

const toTimelineEntry = (step: WorkStep): TimelineEntry => ({
  items: [
    {
      title: step.ky_nm,
      oldValue: step.prvsname,
      newValue: step.crntname,
      file: step.atcht_url_tx,
      textBelow: step.lng_dscn_tx,
    },
  ],
  person: step.fst_nm,
  date: step.chng_dt,
});

/** The modal with a work: its assets, and a timeline with steps and comments. */
@Component({
  selector: 'app-work',
  imports: [UI_COMPONENTS, AssetsComponent, PhotoPreviewsComponent, AreaNamesComponent, WorkPhotosComponent],
  template: `
    <app-page
      #page
      [heading]="work().wrk_nm"
      [subheading]="work().rd_nm"
      [draftForm]="draftForm"
      [(search)]="search"
    >
      <ion-toolbar>
        @if (context().assetKind.showsAreaInWorks) {
          <app-area-names [area]="context()" />
        }
        <app-segments
          [labels]="{ details: 'Details', timeline: 'Timeline' }"
          [(value)]="selectedTab"
          (valueChange)="context().lastWorkTab.set($event); page.scrollToTop()"
        />
      </ion-toolbar>
      <div [hidden]="selectedTab() !== 'details'">
        <app-work-photos [context]="context()" [work]="work()" (closed)="load(); assets.load()" />
        <app-assets #assets [context]="context()" [work]="work()" [search]="search()" />
        @if (context().assetKind.allowsAddingInWorks || work().rd_nm) {
          <ion-button class="app-next" fill="outline" expand="block" (click)="assets.add()">{{
            context().assetKind.texts.addLabel
          }}</ion-button>
        }
      </div>
      @if (selectedTab() === 'timeline') {
        <app-load-state [loadable]="steps" [visibleRows]="visibleSteps()" empty="No History">
          <app-timeline [entries]="entries()" [opensPictures]="false" />
        </app-load-state>
      }
      @if (selectedTab() === 'timeline') {
        <ion-footer class="app-bar">
          <app-photo-previews [photos]="photos" />
          <app-comment-bar
            [(text)]="text"
            (textChange)="setValuesForNextForm({ cmnt_txt: '' })"
            [attachmentCount]="photos.all().length"
            (attachTapped)="photos.addPhoto('camera')"
            (submitted)="saveComment()"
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

  readonly context = input.required<AssetContext>();
  readonly work = input.required<Work>();

  protected readonly search = signal('');
  protected readonly steps = new Loadable<WorkStep[]>([]);
  protected readonly visibleSteps = computed(() =>
    searchRows(this.steps.value(), this.search(), (it) => [
      it.ky_nm,
      it.prvsname,
      it.crntname,
      it.lng_dscn_tx,
      it.fst_nm,
    ]),
  );
  protected readonly entries = computed(() => this.visibleSteps().map(toTimelineEntry));

  protected readonly text = signal('');
  protected readonly photos = new Photos({ limit: 1, isOptional: () => true });
  protected readonly draftForm = new DraftForm(
    () => `comment on work ${this.work().wrk_id}`,
    { text: this.text, photos: this.photos },
    {
      draftOwner: () => this.context().svm?.svm_id,
      arrivalCheck: (checks) => checks.forNewRecord(() => this.createCommentRecordList()),
    },
  );
  protected readonly selectedTab = linkedSignal<boolean, WorkTab>({
    source: () => this.draftForm.hasUnsavedChanges(),
    computation: (isBegun, before) =>
      isBegun ? 'timeline' : (before?.value ?? this.context().lastWorkTab()),
  });

  /** Requests the timeline after the assets, because the user sees the assets first. */
  ngAfterViewInit() {
    this.load();
  }

  protected load() {
    if (!this.work().wrk_id) return this.steps.setData([]);
    const { rte, post } = this.createCommentRecordList();
    return this.api.load(this.steps, rte, { post, messageMs: 4000 });
  }

  private createCommentRecordList(): RecordList<WorkStep> {
    const [rte, post] = createTimelineRequest(this.work());
    // Steps without a text aren't comments. A comment that is only a photo is found by that photo.
    const hasSameText = ({ lng_dscn_tx }: WorkStep, { body }: SentRequest) =>
      !!body.cmnt_txt?.trim() && sameValue(lng_dscn_tx, body.cmnt_txt);
    const userName = this.session.user()?.fst_nm;
    return {
      rte,
      post,
      idOf: (step) => JSON.stringify(step),
      nameOf: ({ lng_dscn_tx, fst_nm, chng_dt }) => [lng_dscn_tx, fst_nm, chng_dt].filter(Boolean).join(', '),
      isSimilar: hasSameText,
      isOwn: (step, sent) => !!userName && sameValue(step.fst_nm, userName) && hasSameText(step, sent),
    };
  }

  protected async saveComment() {
    const photos = await this.photos.prepareToSend();
    if (!photos) return;
    if (!this.text().trim() && !photos.length)
      return this.messages.toast('Please add comment.', 2000, { hasDismissButton: true });
    const { assetKind, valuesForNextForm } = this.context();
    const { cmnt_txt, atcht_url_tx } = valuesForNextForm();
    const defaultPhoto = this.photos.removedSlots.size ? '' : atcht_url_tx;
    const comment = {
      wrk_id: this.work().wrk_id,
      cmnt_txt: this.text() || cmnt_txt,
      atcht_url_tx: photos[0]?.url ?? defaultPhoto,
    };
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['wrkMnt/work/add/cmnt', comment],
      failed: 'The comment could not be saved.',
      messageMs: 4000,
    });
    if (!saved) return;
    this.setValuesForNextForm({ cmnt_txt: '', atcht_url_tx: '', [assetKind.locations[0].photo]: '' });
    this.draftForm.reset();
    await this.load();
  }

  /** Sets default values for the next comment or asset. */
  protected setValuesForNextForm(values: Values) {
    this.context().valuesForNextForm.update((known) => ({ ...known, ...values }));
  }
}
