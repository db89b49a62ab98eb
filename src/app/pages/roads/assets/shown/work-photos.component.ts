import { Component, computed, inject, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { sameId } from '@app/providers/same';
import { Owner } from '@app/providers/api-service/svm-in-use';
import { Cover } from '@app/providers/cover';
import { Loaded } from '@app/providers/loaded';
import { RecordForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { Values } from '@app/ui/fields/fields';
import { Modals } from '@app/ui/page/modals';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { overRow } from '@app/pages/roads/row-now';
import { Work } from './asset.records';
import { AFTER, BEFORE } from './shapes';
import { changeOf, finishing, replacing } from './work-photos';

const WAITS_FOR_PHOTOS = 9;

/** The photos of a work, before and after; the last ones end it. */
@Component({
  selector: 'app-work-photos',
  imports: [IonButton, PhotoStripComponent],
  template: `
    <app-photo-strip [photos]="photos()" />
    @if (!isComplete() && isWaiting()) {
      <ion-button class="app-next" expand="block" (click)="finish()">Upload final images</ion-button>
    }
    <ion-button class="app-next" fill="outline" expand="block" (click)="replace()">Update Image</ion-button>
  `,
})
export class WorkPhotosComponent {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly modals = inject(Modals);

  readonly work = model.required<Work>();
  /** Where the work was opened. */
  readonly list = input.required<Loaded<Work[]>>();
  /** Whose work it is. */
  readonly owner = input<Owner>();
  /** The work may be further now, also when no reply came. */
  readonly closed = output();

  protected readonly photos = computed(() =>
    [...BEFORE, ...AFTER].map(({ caption, photo }) => ({ caption, url: this.work()[photo] as string })),
  );
  protected readonly isComplete = computed(() => AFTER.every(({ photo }) => this.work()[photo]));
  protected readonly isWaiting = computed(() => sameId(this.work().wrk_sts_id, WAITS_FOR_PHOTOS));

  /** A colleague may have taken them since. */
  private renew() {
    return this.cover.over(async () => this.list().again?.());
  }

  protected async finish() {
    await this.renew();
    if (!this.isComplete()) await this.take(finishing);
    this.closed.emit();
  }

  /** The final photos once they are there, else the first ones. */
  protected async replace() {
    await this.renew();
    const pair = this.isComplete() ? 'fnl' : 'intl';
    let told: Promise<unknown> | undefined;
    // The photos are saved: what becomes of the log is no reason to send them again.
    const after = (taken: Values) => {
      const change = changeOf(this.work(), taken, pair);
      told = change && this.ask.get('wrkMnt/tckt', { post: change, refused: 'err', ms: 4000 });
    };
    await this.take((work) => ({ ...replacing(work, pair), after }));
    await told;
    this.closed.emit();
  }

  private async take(form: (work: Work) => RecordForm) {
    const row = { list: this.list(), isIt: ({ wrk_id }: Work) => sameId(wrk_id, this.work().wrk_id) };
    const of = { ...overRow(row, this.work(), form), owner: this.owner() };
    const taken = await this.modals.open<RecordFormComponent, Values>(RecordFormComponent, { form: of });
    if (taken) this.work.update((work) => ({ ...work, ...taken }));
  }
}
