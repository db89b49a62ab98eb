import { Component, computed, inject, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { sameId } from '@app/providers/api-service/same-id';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { Modals } from '@app/ui/page/modals';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { Work } from './register.records';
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
  private readonly modals = inject(Modals);

  readonly work = model.required<Work>();
  /** A form for photos was closed. They may have been saved although no reply came. */
  readonly closed = output();

  protected readonly photos = computed(() =>
    [...BEFORE, ...AFTER].map(({ caption, photo }) => ({ caption, url: this.work()[photo] as string })),
  );
  protected readonly isComplete = computed(() => AFTER.every(({ photo }) => this.work()[photo]));
  protected readonly isWaiting = computed(() => sameId(this.work().wrk_sts_id, WAITS_FOR_PHOTOS));

  protected async finish() {
    const taken = await this.modals.open(RecordFormComponent, { of: finishing(this.work()) });
    if (taken) this.work.update((work) => ({ ...work, ...taken }));
    this.closed.emit();
  }

  /** The final photos once they are there, else the first ones. */
  protected async replace() {
    const before = this.work();
    const pair = this.isComplete() ? 'fnl' : 'intl';
    const taken = await this.modals.open(RecordFormComponent, { of: replacing(before, pair) });
    this.closed.emit();
    if (!taken) return;
    const after = { ...before, ...taken };
    this.work.set(after);
    const change = changeOf(before, after, pair);
    // The photos are saved: what becomes of the log is no reason to send them again.
    if (change) this.ask.post('wrkMnt/tckt', change, { refused: 'err', ms: 4000 });
  }
}
