import { Component, computed, inject, input, output } from '@angular/core';
import { Records } from '@app/providers/api-service/records';
import { sameId } from '@app/providers/same';
import { Cover } from '@app/providers/cover';
import { RecordForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { BLOCKS } from '@app/ui/blocks';
import { Values } from '@app/ui/fields/fields';
import { listedRow } from '@app/ui/listed-row';
import { Modals } from '@app/ui/page/modals';
import { overRow } from '@app/pages/roads/row-now';
import { AssetScope } from './asset-kind';
import { Work } from './asset.records';
import { AFTER, BEFORE } from './shapes';
import { changeOf, finishing, replacing } from './work-photos';

const WAITS_FOR_PHOTOS = 9;

/** The photos of a work, before and after; the last ones end it. */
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
  private readonly cover = inject(Cover);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly scope = input.required<AssetScope>();
  readonly work = input.required<Work>();
  /** The work may be further now, also when no reply came. */
  readonly closed = output();

  private readonly isIt = ({ wrk_id }: Work) => sameId(wrk_id, this.work().wrk_id);
  private readonly now = listedRow(() => this.scope().works, this.isIt, this.work);
  protected readonly photos = computed(() =>
    [...BEFORE, ...AFTER].map(({ caption, photo }) => ({ caption, url: this.now()[photo] as string })),
  );
  protected readonly isComplete = computed(() => AFTER.every(({ photo }) => this.now()[photo]));
  protected readonly isWaiting = computed(() => sameId(this.now().wrk_sts_id, WAITS_FOR_PHOTOS));

  /** A colleague may have taken them since. */
  private look() {
    return this.cover.over(async () => this.scope().works.again?.());
  }

  private end() {
    this.scope().renew();
    this.closed.emit();
  }

  protected async finish() {
    await this.look();
    if (!this.isComplete()) await this.take(finishing);
    this.end();
  }

  /** The final photos once they are there, else the first ones. */
  protected async replace() {
    await this.look();
    const pair = this.isComplete() ? 'fnl' : 'intl';
    let told: Promise<unknown> | undefined;
    // The photos are saved: what becomes of the log is no reason to send them again.
    const after = (taken: Values) => {
      const change = changeOf(this.now(), taken, pair);
      const quiet = { cover: false, failed: '', doubt: '', refused: 'err', ms: 4000 };
      told = change && this.records.send('wrkMnt/tckt', change, { from: change, ...quiet });
    };
    await this.take((work) => ({ ...replacing(work, pair), after }));
    await told;
    this.end();
  }

  private async take(formOf: (work: Work) => RecordForm) {
    const row = { list: this.scope().works, isIt: this.isIt };
    const form = { ...overRow(row, this.now(), formOf), owner: this.scope().svm };
    const taken = await this.modals.open<RecordFormComponent, Values>(RecordFormComponent, { form });
    if (taken) this.now.update((work) => ({ ...work, ...taken }));
  }
}
