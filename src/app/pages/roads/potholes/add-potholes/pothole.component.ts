import { Component, computed, inject, input } from '@angular/core';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { isFlagSet, sameId } from '@app/providers/compare';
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
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { latestRow } from '@app/ui/latest-row';
import { Modals } from '@app/ui/page/modals';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import { CHANGED_MESSAGE, createEditPotholeForm, createPotholeListRequest } from '../pothole-forms';
import { OpenedRow, isRowDeleted, updateRowInList, createRereadableForm } from '@app/pages/roads/opened-row';
import { PotholeRecord, RoadOrWork } from '../potholes.records';
import { PHOTO_SLOTS, canReplace, slotOf } from './pothole-photos';

const isRejected = ({ aprve_in }: PotholeRecord) => sameId(aprve_in, 0);
const isPending = (pothole: PotholeRecord) =>
  !isFlagSet(pothole.aprve_in) && !isRejected(pothole) && !isFlagSet(pothole.d_in);

const createFormWithPhotos = (pothole: PotholeRecord): RecordForm => {
  const { record, ...form } = createEditPotholeForm(pothole);
  const photos = PHOTO_SLOTS.map(({ title, urlKey }) => ({ caption: title, photo: urlKey }));
  const urls = PHOTO_SLOTS.map(({ urlKey }) => [urlKey, pothole[urlKey]]);
  return { ...form, photos, record: { ...record, ...Object.fromEntries(urls), aprve_in: pothole.aprve_in } };
};

/** The modal with one pothole: its size, location and photos. */
@Component({
  selector: 'app-pothole',
  imports: [UI_COMPONENTS, PhotoPreviewsComponent],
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
  readonly road = input.required<RoadOrWork>();

  private readonly openedRow = computed((): OpenedRow<PotholeRecord> => {
    const { pthle_id, d_in } = this.pothole();
    return {
      list: this.list(),
      listRequest: createPotholeListRequest(this.road()),
      // Deleted potholes stay in the list, with `d_in` set. Without comparing it, they could still be edited.
      isSameRow: (it) => sameId(it.pthle_id, pthle_id) && isFlagSet(it.d_in) === isFlagSet(d_in),
    };
  });
  protected readonly latestPothole = latestRow(
    this.list,
    (it) => this.openedRow().isSameRow(it),
    this.pothole,
  );
  protected readonly point = computed(() => pointOf(this.latestPothole()));
  protected readonly photoSlots = computed(() =>
    PHOTO_SLOTS.map((photo) => {
      const url = this.latestPothole()[photo.urlKey];
      const uploaded = formatDate(this.latestPothole()[photo.timeKey], 'upload');
      const [caption, largeCaption] = [`uploaded on ${uploaded}`, `Uploaded on ${uploaded}`];
      const changeLabel = canReplace(photo, this.latestPothole()) ? 'Update Image' : undefined;
      return {
        ...photo,
        storedPhotos: url ? [{ url, title: photo.title, caption, largeCaption } satisfies RecordPhoto] : [],
        buttonLabel: url ? changeLabel : photo.addLabel,
      };
    }).filter(({ storedPhotos, buttonLabel }) => storedPhotos.length || buttonLabel),
  );

  protected readonly newPhoto = new Photos({ limit: 1 });
  protected readonly draftForm = new DraftForm(
    () => `photo of pothole ${this.pothole().pthle_id}`,
    { taken: this.newPhoto },
    {
      sharedRecord: () => this.sharedPothole(),
      additionalChangedKeys: () => this.newPhoto.all().map((photo) => slotOf(photo.data()).urlKey),
    },
  );

  protected readonly isFlagSet = isFlagSet;
  protected readonly isPending = isPending;
  protected readonly isRejected = isRejected;

  /** Whether a photo other than `title` is still being taken. */
  protected isTakingAnotherPhoto(title: string) {
    return this.newPhoto.isPhotoExpected() && !this.newPhoto.pendingSlots().includes(title);
  }

  protected async takePhoto(title: string) {
    if (await this.newPhoto.addPhoto('camera', title)) await this.savePhoto();
  }

  protected async savePhoto() {
    const [photo] = (await this.newPhoto.prepareToSend()) ?? [];
    if (!photo) return;
    const slot = slotOf(photo);
    const { urlKey, timeKey } = slot;
    const saved = await this.records.change({
      sender: this.draftForm,
      record: this.sharedPothole((it) => (it[urlKey] ? canReplace(slot, it) : !!slot.addLabel)),
      newValues: { [urlKey]: photo.url },
      request: () => ['wrkMnt/Updatepothole', { [urlKey]: photo.url, pthle_id: this.pothole().pthle_id }],
      onKeepTheirs: () => this.draftForm.reset(),
      done: 'Pothole Image Updated successfully',
      failed: 'The photo could not be saved.',
      messageMs: 4000,
    });
    if (!saved) return;
    this.draftForm.reset();
    updateRowInList(this.openedRow(), (it) => ({
      ...it,
      [urlKey]: photo.url,
      [timeKey]: new Date().toISOString(),
    }));
  }

  /** Lets `Records` check before each save whether the pothole can still be changed. */
  private sharedPothole(isChangeable: (pothole: PotholeRecord) => boolean = () => true) {
    const whyReadOnly = (now: PotholeRecord) => (isChangeable(now) ? undefined : CHANGED_MESSAGE);
    return sharedRecordOf(
      createRereadableForm(this.openedRow(), this.latestPothole(), createFormWithPhotos, whyReadOnly),
      () => ({}),
    );
  }

  protected async edit() {
    const whyReadOnly = ({ aprve_in }: PotholeRecord) => (isFlagSet(aprve_in) ? CHANGED_MESSAGE : undefined);
    if (
      (await this.overlay.showDuring(() => isRowDeleted(this.openedRow()))) ||
      whyReadOnly(this.latestPothole())
    )
      return this.messages.toast(CHANGED_MESSAGE, 4000, { outcome: 'failure' });
    const form = createRereadableForm(
      this.openedRow(),
      this.latestPothole(),
      createEditPotholeForm,
      whyReadOnly,
    );
    const changed = await this.modals.open(RecordFormComponent, { form });
    if (changed) updateRowInList(this.openedRow(), (it) => ({ ...it, ...changed }));
  }

  protected async delete() {
    const { pthle_id } = this.pothole();
    const deleted = await this.records.change({
      sender: this,
      record: this.sharedPothole(isPending),
      newValues: null,
      action: {
        heading: 'Confirm Delete',
        question: `Do you want to delete Road Repair Works ID : ${pthle_id}?`,
        confirmLabel: 'Delete',
      },
      request: () => [route`admin/app/delete/potholes/${pthle_id}`],
      done: 'Pothole deleated successfully',
      failed: 'The pothole could not be deleted.',
      messageMs: 4000,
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
      messageMs: 4000,
    });
    if (sent) await this.modals.close(sent);
  }
}
