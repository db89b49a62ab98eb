import { Component, computed, inject, input, output } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { sameId } from '@app/providers/same';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { RecordForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { BLOCKS } from '@app/ui/blocks';
import { Values } from '@app/ui/fields/fields';
import { listedRow } from '@app/ui/listed-row';
import { Modals } from '@app/ui/page/modals';
import { keepSaved, overRow } from '@app/pages/roads/row-now';
import { AssetScope } from './asset-kind';
import { Work } from './asset.records';
import { worksOf } from './forms';
import { AFTER, BEFORE } from './shapes';
import { changeOf, finishing, replacing } from './work-photos';
import { isSameWork } from './works';

const WAITS_FOR_PHOTOS = 9;

/** The photos of a work, such as a repair. Saving the final photos completes the work. */
@Component({
  selector: 'app-work-photos',
  imports: [BLOCKS],
  template: `
    @if (scope().its.hasWorkPhotos) {
      <app-photo-strip [photos]="photos()" />
      <ion-button class="app-next" fill="outline" expand="block" (click)="replace()">Update Image</ion-button>
      @if (!isComplete() && isWaiting()) {
        <ion-button class="app-next" expand="block" (click)="finish()">Upload final images</ion-button>
      }
    }
  `,
})
export class WorkPhotosComponent {
  private readonly overlay = inject(LoadingOverlay);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly scope = input.required<AssetScope>();
  readonly work = input.required<Work>();
  /** Emits when a form was closed and the work may have changed. */
  readonly closed = output();

  private readonly isIt = (work: Work) => isSameWork(work, this.work());
  private readonly latest = listedRow(() => this.scope().works, this.isIt, this.work);
  protected readonly photos = computed(() =>
    [...BEFORE, ...AFTER].map(({ caption, photo }) => ({ caption, url: this.latest()[photo] as string })),
  );
  protected readonly isComplete = computed(() => AFTER.every(({ photo }) => this.latest()[photo]));
  protected readonly isWaiting = computed(() => sameId(this.latest().wrk_sts_id, WAITS_FOR_PHOTOS));

  protected finish() {
    return this.open(async () => {
      if (!this.isComplete()) await this.take(finishing);
    });
  }

  protected replace() {
    return this.open(async () => {
      const pair = this.isComplete() ? 'fnl' : 'intl';
      let logged: Promise<unknown> | undefined;
      // Logs the change on the server. The user needn't know if that fails.
      const after = (taken: Values) => {
        const change = changeOf(this.latest(), taken, pair);
        const quiet = {
          overlay: false,
          failed: '',
          unconfirmedAdvice: '',
          refusedWithoutReason: 'err',
          ms: 4000,
        };
        logged = change && this.records.send('wrkMnt/tckt', change, { sender: change, ...quiet });
      };
      await this.take((work) => ({ ...replacing(work, pair), afterSave: after }));
      await logged;
    });
  }

  private async open(take: () => Promise<unknown>) {
    const { works, renew } = this.scope();
    const seen = works.value();
    if (works.state() !== 'ready') await this.overlay.showDuring(async () => works.reload?.());
    await take();
    if (works.value() === seen) return;
    renew();
    this.closed.emit();
  }

  private async take(formOf: (work: Work) => RecordForm) {
    const row = { list: this.scope().works, asked: worksOf(this.scope()), isIt: this.isIt };
    const form = { ...overRow(row, this.latest(), formOf), owner: this.scope().svm };
    const taken = await this.modals.open<RecordFormComponent, Values>(RecordFormComponent, { form });
    if (taken) keepSaved(row, (work) => ({ ...work, ...taken }));
  }
}
