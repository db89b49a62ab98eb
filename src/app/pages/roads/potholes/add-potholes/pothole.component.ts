import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId } from '@app/providers/api-service/same-id';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { pointOf } from '@app/providers/point';
import { PhotoPreviewsComponent } from '@app/town/photos/photo-previews.component';
import { Photos } from '@app/town/photos/photos';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { writtenDay } from '@app/ui/written-day';
import { PointMapComponent } from '@app/ui/map/point-map.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { changing } from '../pothole-forms';
import { PotholeRecord } from '../potholes.records';
import { PHOTOS, mayReplace } from './pothole-photos';

const STORED = 'Pothole Image Updated successfully';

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
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  readonly pothole = input.required<PotholeRecord>();
  /** Where it was opened. */
  readonly list = input.required<Loaded<PotholeRecord[]>>();
  readonly rd_id = input<number>();

  /** As the list has it since it was loaded again, or with what was saved until then. */
  protected readonly shown = linkedSignal(() => {
    const { pthle_id } = this.pothole();
    return (
      this.list()
        .value()
        .find((it) => sameId(it.pthle_id, pthle_id)) ?? this.pothole()
    );
  });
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
      done: STORED,
      failed: 'The photo could not be saved.',
      ms: 4000,
      unsure: () => this.lookFor(url, photo.url),
    });
    if (!stored) return;
    this.entry.begin();
    this.shown.update((it) => ({ ...it, [url]: photo.url, [time]: new Date().toISOString() }));
  }

  /** A photo that has arrived although no reply came isn't sent again. */
  private async lookFor(key: keyof PotholeRecord, photo: string) {
    await this.list().again?.();
    if (this.shown()[key] !== photo) return;
    this.messages.toast(STORED, 4000, { outcome: 'success' });
    this.entry.close();
    this.entry.begin();
  }

  /** A colleague may have changed it since: the form begins with what holds now. */
  protected async edit() {
    await this.cover.over(async () => this.list().again?.());
    const changed = await this.modals.open(RecordFormComponent, { of: changing(this.shown()) });
    if (changed) this.shown.update((it) => ({ ...it, ...changed }));
    // It may have been saved although no reply came.
    this.list().again?.();
  }

  protected async delete() {
    const question = `Do you want to delete Road Repair Works ID : ${this.pothole().pthle_id}?`;
    if (!(await this.messages.confirm('Confirm Delete', question, 'Delete'))) return;
    const deleted = await this.ask.send(
      route`admin/app/delete/potholes/${this.pothole().pthle_id}`,
      undefined,
      {
        method: 'GET',
        from: this,
        done: 'Pothole deleated successfully',
        failed: 'The pothole could not be deleted.',
        ms: 4000,
        // the list tells whether it is gone
        unsure: () => this.modals.close(),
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
      unsure: () => this.modals.close(),
    });
    if (sent) await this.modals.close();
  }
}
