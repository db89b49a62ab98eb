import { Component, computed, inject, input, output } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { sameId } from '@app/providers/compare';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { RecordForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values } from '@app/ui/fields/fields';
import { latestRow } from '@app/ui/latest-row';
import { Modals } from '@app/ui/page/modals';
import { updateRowInList, createRereadableForm } from '@app/pages/roads/opened-row';
import { AssetContext } from './asset-kind';
import { Work } from './asset.records';
import { createWorkListRequest } from './forms';
import { PHOTOS_AFTER_REPAIR, PHOTOS_BEFORE_REPAIR } from './asset-settings';
import { createPhotoLogEntry, createFinalPhotosForm, createReplacePhotosForm } from './work-photos';
import { isSameWork } from './works';

const WAITING_FOR_PHOTOS_STATUS = 9;

/** The photos of a work, such as a repair. Saving the final photos completes the work. */
@Component({
  selector: 'app-work-photos',
  imports: [UI_COMPONENTS],
  template: `
    @if (context().assetKind.hasWorkPhotos) {
      <app-photo-strip [photos]="photos()" />
      <ion-button class="app-next" fill="outline" expand="block" (click)="replacePhotos()"
        >Update Image</ion-button
      >
      @if (!hasFinalPhotos() && isWaitingForPhotos()) {
        <ion-button class="app-next" expand="block" (click)="addFinalPhotos()"
          >Upload final images</ion-button
        >
      }
    }
  `,
})
export class WorkPhotosComponent {
  private readonly overlay = inject(LoadingOverlay);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly context = input.required<AssetContext>();
  readonly work = input.required<Work>();
  /** Emits when a form was closed and the work may have changed. */
  readonly closed = output();

  private readonly isThisWork = (work: Work) => isSameWork(work, this.work());
  private readonly latestWork = latestRow(() => this.context().works, this.isThisWork, this.work);
  protected readonly photos = computed(() =>
    [...PHOTOS_BEFORE_REPAIR, ...PHOTOS_AFTER_REPAIR].map(({ caption, photo }) => ({
      caption,
      url: this.latestWork()[photo] as string,
    })),
  );
  protected readonly hasFinalPhotos = computed(() =>
    PHOTOS_AFTER_REPAIR.every(({ photo }) => this.latestWork()[photo]),
  );
  protected readonly isWaitingForPhotos = computed(() =>
    sameId(this.latestWork().wrk_sts_id, WAITING_FOR_PHOTOS_STATUS),
  );

  protected addFinalPhotos() {
    return this.openFormAndReload(async () => {
      if (!this.hasFinalPhotos()) await this.openPhotoForm(createFinalPhotosForm);
    });
  }

  protected replacePhotos() {
    return this.openFormAndReload(async () => {
      const pair = this.hasFinalPhotos() ? 'fnl' : 'intl';
      let logged: Promise<unknown> | undefined;
      // Logs the change on the server. The user needn't know if that fails.
      const logChange = (newPhotos: Values) => {
        const change = createPhotoLogEntry(this.latestWork(), newPhotos, pair);
        const quietOptions = {
          overlay: false,
          failed: '',
          unconfirmedAdvice: '',
          refusalText: 'err',
          messageMs: 4000,
        };
        logged = change && this.records.send('wrkMnt/tckt', change, { sender: change, ...quietOptions });
      };
      await this.openPhotoForm((work) => ({ ...createReplacePhotosForm(work, pair), afterSave: logChange }));
      await logged;
    });
  }

  private async openFormAndReload(openForm: () => Promise<unknown>) {
    const { works, reload } = this.context();
    const worksBefore = works.value();
    if (works.state() !== 'ready') await this.overlay.showDuring(async () => works.reload?.());
    await openForm();
    if (works.value() === worksBefore) return;
    reload();
    this.closed.emit();
  }

  private async openPhotoForm(createForm: (work: Work) => RecordForm) {
    const openedRow = {
      list: this.context().works,
      listRequest: createWorkListRequest(this.context()),
      isSameRow: this.isThisWork,
    };
    const form = {
      ...createRereadableForm(openedRow, this.latestWork(), createForm),
      owner: this.context().svm,
    };
    const newPhotos = await this.modals.open<RecordFormComponent, Values>(RecordFormComponent, { form });
    if (newPhotos) updateRowInList(openedRow, (work) => ({ ...work, ...newPhotos }));
  }
}
