import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId } from '@app/providers/api-service/same-id';
import { Entry } from '@app/providers/entry';
import { pointOf } from '@app/providers/point';
import { PhotoPreviewsComponent } from '@app/town/photos/photo-previews.component';
import { Photos } from '@app/town/photos/photos';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { writtenDay } from '@app/ui/days';
import { PointMapComponent } from '@app/ui/map/point-map.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { changing } from '../pothole-forms';
import { PotholeRecord } from '../potholes.records';
import { PHOTOS, mayReplace } from './pothole-photos';

/** One pothole: where it is, how it looked, how it looks repaired. */
@Component({
  selector: 'app-pothole',
  imports: [IonButton, PageComponent, PhotoPreviewsComponent, PhotoStripComponent, PointMapComponent],
  templateUrl: './pothole.component.html',
  styles: `
    p {
      margin: 8px 16px;
    }
    .sizes {
      display: flex;
      flex-wrap: wrap;
      gap: 0 16px;
      font-weight: 600;
    }
    app-point-map {
      height: 35vh;
    }
    .others {
      display: flex;
      justify-content: space-between;
      margin: 8px 16px;
    }
    .photos {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(136px, 1fr));
      gap: 16px;
      margin: 16px;
    }
    section {
      display: flex;
      flex-direction: column;
      gap: 4px;
    }
    app-photo-strip {
      grid-template-columns: 1fr;
      padding: 0;
    }
    app-photo-previews {
      padding: 8px 16px;
    }
  `,
})
export class PotholeComponent {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);

  readonly pothole = input.required<PotholeRecord>();
  readonly rd_id = input<number>();

  /** With what was saved since. */
  protected readonly shown = linkedSignal(() => this.pothole());
  protected readonly place = computed(() => pointOf(this.shown()));
  /** Those that there are, and those that can be taken. */
  protected readonly photos = computed(() =>
    PHOTOS.map((photo) => {
      const url = this.shown()[photo.url];
      const caption = `uploaded on ${writtenDay(this.shown()[photo.time], 'M/d/yy, h:mm a')}`;
      const change = mayReplace(photo, this.shown()) ? 'Update Image' : undefined;
      return {
        ...photo,
        shown: url ? [{ url, title: photo.title, caption }] : [],
        button: url ? change : photo.add,
      };
    }).filter(({ shown, button }) => shown.length || button),
  );

  /** On its way to the server, or still to be sent. */
  protected readonly taken = new Photos({ limit: 1 });
  protected readonly entry = new Entry(() => `photo of pothole ${this.pothole().pthle_id}`, {
    taken: this.taken,
  });

  protected readonly isSet = isSet;
  protected readonly sameId = sameId;

  protected async take(title: string) {
    if (await this.taken.take('camera', title)) await this.store();
  }

  /** The photo stays in sight until the server has it. */
  protected async store() {
    const [photo] = (await this.taken.settled()) ?? [];
    if (!photo) return;
    const { url, time } = PHOTOS.find(({ title }) => title === photo.slot)!;
    const body = { [url]: photo.url, pthle_id: this.pothole().pthle_id };
    const stored = await this.ask.send('wrkMnt/Updatepothole', body, {
      from: this.entry,
      done: 'Pothole Image Updated successfully',
      failed: 'The photo could not be saved.',
      ms: 4000,
    });
    if (!stored) return;
    this.entry.begin();
    this.shown.update((it) => ({ ...it, [url]: photo.url, [time]: new Date().toISOString() }));
  }

  protected async edit() {
    const changed = await this.modals.open(RecordFormComponent, { of: changing(this.shown()) });
    if (changed) this.shown.update((it) => ({ ...it, ...changed }));
  }

  protected async delete() {
    const deleted = await this.ask.send(
      route`admin/app/delete/potholes/${this.pothole().pthle_id}`,
      undefined,
      {
        method: 'GET',
        from: this,
        done: 'Pothole deleated successfully',
        failed: 'The pothole could not be deleted.',
        ms: 4000,
      },
    );
    if (deleted) await this.modals.close();
  }

  protected async resubmit() {
    const body = { rd_id: this.rd_id(), pthle_id: this.pothole().pthle_id };
    const sent = await this.ask.send('wrkMnt/resubmit/pothole', body, {
      from: this,
      done: 'Pothole re-submitted',
      failed: 'The pothole could not be re-submitted.',
      ms: 4000,
    });
    if (sent) await this.modals.close();
  }
}
