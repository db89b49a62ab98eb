import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet, namesAny, sameId } from '@app/providers/same';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { pointOf } from '@app/providers/position/point';
import { PhotoPreviewsComponent } from '@app/town/photos/photo-previews.component';
import { Photos } from '@app/town/photos/photos';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { writtenDay } from '@app/providers/days';
import { PointMapComponent } from '@app/ui/map/point-map.component';
import { listedRow } from '@app/ui/listed-row';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { CHANGED, changing } from '../pothole-forms';
import { RowOf, lookAt, overRow, rowNow } from '@app/pages/roads/row-now';
import { PotholeRecord } from '../potholes.records';
import { PHOTOS, mayReplace, slotOf } from './pothole-photos';

const isRejected = ({ aprve_in }: PotholeRecord) => sameId(aprve_in, 0);
const isPending = (pothole: PotholeRecord) => !isSet(pothole.aprve_in) && !isRejected(pothole);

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
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 8.5rem * var(--app-zoom)), 1fr));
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
  private readonly colleagues = inject(Colleagues);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  readonly pothole = input.required<PotholeRecord>();
  /** Where it was opened. */
  readonly list = input.required<Loaded<PotholeRecord[]>>();
  readonly rd_id = input<number>();

  /** Deleted ones stay in the list. */
  private readonly row = computed((): RowOf<PotholeRecord> => {
    const { pthle_id, d_in } = this.pothole();
    return {
      list: this.list(),
      isIt: (it) => sameId(it.pthle_id, pthle_id) && isSet(it.d_in) === isSet(d_in),
    };
  });
  protected readonly shown = listedRow(this.list, (it) => this.row().isIt(it), this.pothole);
  protected readonly place = computed(() => pointOf(this.shown()));
  /** The photos that there are, and those that can be taken. */
  protected readonly photos = computed(() =>
    PHOTOS.map((photo) => {
      const url = this.shown()[photo.url];
      const uploaded = writtenDay(this.shown()[photo.time], 'upload');
      const [caption, large] = [`uploaded on ${uploaded}`, `Uploaded on ${uploaded}`];
      const change = mayReplace(photo, this.shown()) ? 'Update Image' : undefined;
      return {
        ...photo,
        shown: url ? [{ url, title: photo.title, caption, large }] : [],
        button: url ? change : photo.add,
      };
    }).filter(({ shown, button }) => shown.length || button),
  );

  /** On its way to the server, or still to be sent. */
  protected readonly taken = new Photos({ limit: 1 });
  protected readonly entry = new Entry(
    () => `photo of pothole ${this.pothole().pthle_id}`,
    { taken: this.taken },
    {
      look: () => lookAt(this.row(), (it, { photos }) => namesAny(it, photos)),
      record: () => ({ ...this.shown() }),
      replaced: () => this.taken.all().map((photo) => slotOf(photo.data()).url),
    },
  );

  protected readonly isSet = isSet;
  protected readonly isPending = isPending;
  protected readonly isRejected = isRejected;

  protected async take(title: string) {
    if (await this.taken.take('camera', title)) await this.store();
  }

  /** The photo stays in sight until the server has it. */
  protected async store() {
    const [photo] = (await this.taken.settled()) ?? [];
    if (!photo) return;
    const slot = slotOf(photo);
    const { url, time, title } = slot;
    const now = await this.now((it) => (it[url] ? mayReplace(slot, it) : !!slot.add));
    if (!now) return;
    const entered = { [url]: photo.url };
    const leave = () => this.entry.begin();
    const change = { entered, said: () => title, from: this.entry, leave };
    const agreed = await this.colleagues.agreed(change, { [url]: now[url] });
    if (!agreed) return;
    const body = { ...agreed, pthle_id: this.pothole().pthle_id };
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

  /** As the server has it, if this can still be done to it. */
  private async now(may: (pothole: PotholeRecord) => boolean): Promise<PotholeRecord | undefined> {
    const now = await this.colleagues.now(() => rowNow(this.row()), this.entry);
    if (!now || may(now)) return now;
    this.tellChanged();
    return undefined;
  }

  private tellChanged() {
    this.messages.toast(CHANGED, 4000, { outcome: 'failure' });
  }

  /** A colleague may have changed it since: the form begins with what holds now. */
  protected async edit() {
    const now = await this.cover.over(() => rowNow(this.row()));
    if (now === null || isSet(now?.aprve_in)) return this.tellChanged();
    const form = overRow(this.row(), this.shown(), changing);
    const changed = await this.modals.open(RecordFormComponent, { form });
    if (changed) this.shown.update((it) => ({ ...it, ...changed }));
    this.list().again?.();
  }

  protected async delete() {
    const { pthle_id } = this.pothole();
    const question = `Do you want to delete Road Repair Works ID : ${pthle_id}?`;
    if (!(await this.messages.confirm('Confirm Delete', question, 'Delete'))) return;
    if (!(await this.now(isPending))) return;
    const deleted = await this.ask.send(route`admin/app/delete/potholes/${pthle_id}`, undefined, {
      from: this,
      done: 'Pothole deleated successfully',
      failed: 'The pothole could not be deleted.',
      ms: 4000,
      look: lookAt(this.row(), (it) => !it),
    });
    if (deleted) await this.modals.close();
  }

  protected async resubmit() {
    if (!(await this.now(isRejected))) return;
    const body = { rd_id: this.rd_id(), pthle_id: this.pothole().pthle_id };
    const sent = await this.ask.send('wrkMnt/resubmit/pothole', body, {
      from: this,
      done: 'Pothole re-submitted',
      failed: 'The pothole could not be re-submitted.',
      ms: 4000,
      look: lookAt(this.row(), (it) => !it || !isRejected(it)),
    });
    if (sent) await this.modals.close();
  }
}
