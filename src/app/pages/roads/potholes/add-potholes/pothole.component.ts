import { Component, computed, inject, input } from '@angular/core';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId } from '@app/providers/same';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { pointOf } from '@app/providers/position/point';
import { PhotoPreviewsComponent } from '@app/town/photos/photo-previews.component';
import { Photos } from '@app/town/photos/photos';
import type { RecordForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { sharedRecordOf } from '@app/town/record-form/shared-form';
import { formatDate } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { listedRow } from '@app/ui/listed-row';
import { Modals } from '@app/ui/page/modals';
import { CHANGED, changing, potholesOf } from '../pothole-forms';
import { RowOf, isGone, keepSaved, overRow } from '@app/pages/roads/row-now';
import { PotholeRecord, SurveyRow } from '../potholes.records';
import { PHOTOS, mayReplace, slotOf } from './pothole-photos';

const isRejected = ({ aprve_in }: PotholeRecord) => sameId(aprve_in, 0);
const isPending = (pothole: PotholeRecord) =>
  !isSet(pothole.aprve_in) && !isRejected(pothole) && !isSet(pothole.d_in);

const allValues = (pothole: PotholeRecord): RecordForm => {
  const { record, ...form } = changing(pothole);
  const photos = PHOTOS.map(({ title, url }) => ({ caption: title, photo: url }));
  const urls = PHOTOS.map(({ url }) => [url, pothole[url]]);
  return { ...form, photos, record: { ...record, ...Object.fromEntries(urls), aprve_in: pothole.aprve_in } };
};

/** The modal with one pothole: its size, location and photos. */
@Component({
  selector: 'app-pothole',
  imports: [BLOCKS, PhotoPreviewsComponent],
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
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly pothole = input.required<PotholeRecord>();
  readonly list = input.required<Loadable<PotholeRecord[]>>();
  readonly road = input.required<SurveyRow>();

  private readonly row = computed((): RowOf<PotholeRecord> => {
    const { pthle_id, d_in } = this.pothole();
    return {
      list: this.list(),
      asked: potholesOf(this.road()),
      // Deleted potholes stay in the list, with `d_in` set. Without comparing it, they could still be edited.
      isIt: (it) => sameId(it.pthle_id, pthle_id) && isSet(it.d_in) === isSet(d_in),
    };
  });
  protected readonly shown = listedRow(this.list, (it) => this.row().isIt(it), this.pothole);
  protected readonly place = computed(() => pointOf(this.shown()));
  protected readonly photos = computed(() =>
    PHOTOS.map((photo) => {
      const url = this.shown()[photo.url];
      const uploaded = formatDate(this.shown()[photo.time], 'upload');
      const [caption, large] = [`uploaded on ${uploaded}`, `Uploaded on ${uploaded}`];
      const change = mayReplace(photo, this.shown()) ? 'Update Image' : undefined;
      return {
        ...photo,
        shown: url ? [{ url, title: photo.title, caption, large }] : [],
        button: url ? change : photo.add,
      };
    }).filter(({ shown, button }) => shown.length || button),
  );

  protected readonly taken = new Photos({ limit: 1 });
  protected readonly draftForm = new DraftForm(
    () => `photo of pothole ${this.pothole().pthle_id}`,
    { taken: this.taken },
    {
      shared: () => this.sharedPothole(),
      replaced: () => this.taken.all().map((photo) => slotOf(photo.data()).url),
    },
  );

  protected readonly isSet = isSet;
  protected readonly isPending = isPending;
  protected readonly isRejected = isRejected;

  /** Whether a photo other than `title` is still being taken. */
  protected isOtherComing(title: string) {
    return this.taken.expected() && !this.taken.coming().includes(title);
  }

  protected async take(title: string) {
    if (await this.taken.take('camera', title)) await this.store();
  }

  protected async store() {
    const [photo] = (await this.taken.readyToSend()) ?? [];
    if (!photo) return;
    const slot = slotOf(photo);
    const { url, time } = slot;
    const stored = await this.records.change({
      sender: this.draftForm,
      record: this.sharedPothole((it) => (it[url] ? mayReplace(slot, it) : !!slot.add)),
      newValues: { [url]: photo.url },
      request: () => ['wrkMnt/Updatepothole', { [url]: photo.url, pthle_id: this.pothole().pthle_id }],
      onKeepTheirs: () => this.draftForm.reset(),
      done: 'Pothole Image Updated successfully',
      failed: 'The photo could not be saved.',
      ms: 4000,
    });
    if (!stored) return;
    this.draftForm.reset();
    keepSaved(this.row(), (it) => ({ ...it, [url]: photo.url, [time]: new Date().toISOString() }));
  }

  /** Lets `Records` check before each save whether the pothole can still be changed. */
  private sharedPothole(isOpen: (pothole: PotholeRecord) => boolean = () => true) {
    const whyNot = (now: PotholeRecord) => (isOpen(now) ? undefined : CHANGED);
    return sharedRecordOf(overRow(this.row(), this.shown(), allValues, whyNot), () => ({}));
  }

  protected async edit() {
    const whyNot = ({ aprve_in }: PotholeRecord) => (isSet(aprve_in) ? CHANGED : undefined);
    if ((await this.overlay.showDuring(() => isGone(this.row()))) || whyNot(this.shown()))
      return this.messages.toast(CHANGED, 4000, { outcome: 'failure' });
    const form = overRow(this.row(), this.shown(), changing, whyNot);
    const changed = await this.modals.open(RecordFormComponent, { form });
    if (changed) keepSaved(this.row(), (it) => ({ ...it, ...changed }));
  }

  protected async delete() {
    const { pthle_id } = this.pothole();
    const deleted = await this.records.change({
      sender: this,
      record: this.sharedPothole(isPending),
      newValues: null,
      action: {
        header: 'Confirm Delete',
        question: `Do you want to delete Road Repair Works ID : ${pthle_id}?`,
        confirmLabel: 'Delete',
      },
      request: () => [route`admin/app/delete/potholes/${pthle_id}`],
      done: 'Pothole deleated successfully',
      failed: 'The pothole could not be deleted.',
      ms: 4000,
    });
    if (deleted) await this.modals.close(deleted);
  }

  protected async resubmit() {
    const body = { rd_id: this.road().rd_id, pthle_id: this.pothole().pthle_id };
    const sent = await this.records.change({
      sender: this,
      record: this.sharedPothole(isRejected),
      newValues: { aprve_in: null },
      action: { confirmLabel: 'Re-submit' },
      request: () => ['wrkMnt/resubmit/pothole', body],
      done: 'Pothole re-submitted',
      failed: 'The pothole could not be re-submitted.',
      ms: 4000,
    });
    if (sent) await this.modals.close(sent);
  }
}
