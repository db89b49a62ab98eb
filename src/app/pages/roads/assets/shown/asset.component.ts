import { Component, computed, inject, input } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { sameId } from '@app/providers/compare';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { Loadable, removeRows } from '@app/providers/loadable';
import type { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { sharedRecordOf } from '@app/town/record-form/shared-form';
import { formatDate } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field, Values, toLabelRows } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { latestRow } from '@app/ui/latest-row';
import { Modals } from '@app/ui/page/modals';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import { prefixCapitalWorkId } from '@app/pages/roads/roads.records';
import { OpenedRow, isRowDeleted, updateRowInList, createRereadableForm } from '@app/pages/roads/opened-row';
import {
  WORK_STATUS_FIELD,
  createAssetListRequest,
  describeAsset,
  createEditAssetForm,
  optionsByKeyOf,
  createDeleteRequest,
  assetPointOf,
  createRepairForm,
  withSavedValues,
  toAssetLabelRows,
} from './forms';
import { AssetContext } from './asset-kind';
import { Asset, Road, Work, describeRoadType } from './asset.records';
import { WorkPhotosComponent } from './work-photos.component';

/** The modal with one asset, to change or delete it, or to order its repair. */
@Component({
  selector: 'app-asset',
  imports: [UI_COMPONENTS, WorkPhotosComponent],
  templateUrl: './asset.component.html',
  styles: `
    app-area-map {
      height: 35vh;
    }
    .whole {
      flex-basis: 100%;
    }
  `,
})
export class AssetComponent {
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly context = input.required<AssetContext>();
  readonly asset = input.required<Asset>();
  readonly list = input.required<Loadable<Asset[]>>();
  /** The road or the work that the asset was opened from. */
  readonly road = input<Road>();
  readonly work = input<Work>();

  protected readonly describeRoadType = describeRoadType;

  private readonly openedRow = computed((): OpenedRow<Asset> => {
    const idOf = (asset: Asset) => prefixCapitalWorkId(asset[this.context().assetKind.idKey], asset);
    return {
      list: this.list(),
      listRequest: createAssetListRequest(this.context(), (this.road() ?? this.work())!),
      isSameRow: (asset) => sameId(idOf(asset), idOf(this.asset())),
    };
  });
  protected readonly latestAsset = latestRow(
    this.list,
    (asset) => this.openedRow().isSameRow(asset),
    this.asset,
  );

  protected readonly summaryRows = computed((): LabelRow[] => {
    const { assetKind, ulb, svm } = this.context();
    const asset = this.latestAsset();
    return [
      ['ULB', ulb?.ulb_nm],
      ['Sachivalayam', svm?.svm_nm],
      ['Road Name', asset.rd_nm],
      ...toAssetLabelRows(this.context(), assetKind.detailFields ?? assetKind.fields, asset),
      ...toLabelRows(asset.pthle_sts_nm ? [WORK_STATUS_FIELD] : [], asset),
    ];
  });
  protected readonly pins = computed(() =>
    this.context().assetKind.locations.flatMap((location) => {
      const point = assetPointOf(this.context(), this.latestAsset(), location);
      return point ? [{ name: location.name, point }] : [];
    }),
  );
  protected readonly zoom = computed(() => (this.context().assetKind.locations.length > 1 ? 20 : 18));
  protected readonly photos = computed(() =>
    this.context().assetKind.locations.map(({ name, photo, photoHeading, uploadTimeKey }): RecordPhoto => {
      const uploaded = this.latestAsset()[uploadTimeKey] as string | undefined;
      return {
        url: this.latestAsset()[photo] as string,
        title: photoHeading,
        caption: `${name && `${name} Image `}uploaded on ${this.latestAsset().i_ts ?? '–'}`,
        largeCaption: uploaded ? `Uploaded on ${formatDate(uploaded, 'upload')}` : '',
      };
    }),
  );

  private createForm(...extraFields: readonly Field[]) {
    return createRereadableForm(this.openedRow(), this.latestAsset(), (asset) => {
      const form = createEditAssetForm(this.context(), asset, this.road());
      return { ...form, fields: [...form.fields!, ...extraFields] };
    });
  }

  protected async edit() {
    const { assetKind, optionLists } = this.context();
    if (assetKind.optionList?.reloadsOnEdit) optionLists.reload?.();
    const changed = await this.openForm(() => this.createForm());
    if (changed) updateRowInList(this.openedRow(), (asset) => withSavedValues(assetKind, asset, changed));
  }

  protected repair(road: Road) {
    return this.openForm(() => createRepairForm(this.context(), road, this.latestAsset(), this.openedRow()));
  }

  /** Opens a form. If the asset was deleted, tells the user instead. */
  private async openForm(createForm: () => SavableForm): Promise<Values | undefined> {
    if (await this.overlay.showDuring(() => isRowDeleted(this.openedRow()))) {
      this.messages.toast('This was already deleted.', 4000, { outcome: 'failure' });
      await this.modals.close();
      return undefined;
    }
    const assetsBefore = this.list().value();
    const saved: Values | undefined = await this.modals.open(RecordFormComponent, { form: createForm() });
    // Reload even if no reply came: the change may have arrived.
    if (saved || this.list().value() !== assetsBefore) this.reload();
    return saved;
  }

  protected reload() {
    this.list().reload?.();
    this.context().reload();
  }

  protected async delete() {
    const deleted = await this.records.change({
      sender: this,
      record: sharedRecordOf(this.createForm(WORK_STATUS_FIELD), () =>
        optionsByKeyOf(this.context(), this.latestAsset()),
      ),
      newValues: null,
      action: {
        heading: 'Confirm Delete',
        question: `Do you want to delete ${describeAsset(this.context(), this.latestAsset())}?`,
        confirmLabel: 'Delete',
      },
      request: () => createDeleteRequest(this.context(), this.latestAsset()),
      done: this.context().assetKind.texts.deletedMessage,
      hasDismissButton: true,
      failed: 'This could not be deleted.',
      onUnconfirmed: () => this.reload(),
      messageMs: 4000,
    });
    if (!deleted) return;
    removeRows(this.list(), this.openedRow().isSameRow);
    this.reload();
    await this.modals.close();
  }
}
