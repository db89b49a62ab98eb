import { Component, computed, inject, input } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { sameId } from '@app/providers/same';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { Loadable, removeRows } from '@app/providers/loadable';
import type { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { sharedRecordOf } from '@app/town/record-form/shared-form';
import { formatDate } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { Field, Values, rowsOf } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { listedRow } from '@app/ui/listed-row';
import { Modals } from '@app/ui/page/modals';
import { idAmongWorks } from '@app/pages/roads/roads.records';
import { RowOf, isGone, keepSaved, overRow } from '@app/pages/roads/row-now';
import {
  WORK_STATUS,
  assetsOf,
  calledIn,
  changing,
  choicesOf,
  deletion,
  placeOf,
  repairing,
  savedAs,
  toldOf,
} from './forms';
import { AssetScope } from './asset-kind';
import { Asset, Road, Work, kindOf } from './asset.records';
import { WorkPhotosComponent } from './work-photos.component';

/** The modal with one asset, to change or delete it, or to order its repair. */
@Component({
  selector: 'app-asset',
  imports: [BLOCKS, WorkPhotosComponent],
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

  readonly scope = input.required<AssetScope>();
  readonly asset = input.required<Asset>();
  readonly list = input.required<Loadable<Asset[]>>();
  /** The road or the work that the asset was opened from. */
  readonly road = input<Road>();
  readonly work = input<Work>();

  protected readonly kindOf = kindOf;

  private readonly row = computed((): RowOf<Asset> => {
    const idOf = (asset: Asset) => idAmongWorks(asset[this.scope().its.id], asset);
    return {
      list: this.list(),
      asked: assetsOf(this.scope(), (this.road() ?? this.work())!),
      isIt: (asset) => sameId(idOf(asset), idOf(this.asset())),
    };
  });
  protected readonly shown = listedRow(this.list, (asset) => this.row().isIt(asset), this.asset);

  protected readonly rows = computed((): LabelRow[] => {
    const { its: config, ulb, svm } = this.scope();
    const asset = this.shown();
    return [
      ['ULB', ulb?.ulb_nm],
      ['Sachivalayam', svm?.svm_nm],
      ['Road Name', asset.rd_nm],
      ...toldOf(this.scope(), config.rows ?? config.fields, asset),
      ...rowsOf(asset.pthle_sts_nm ? [WORK_STATUS] : [], asset),
    ];
  });
  protected readonly places = computed(() =>
    this.scope().its.ends.flatMap((end) => {
      const at = placeOf(this.scope(), this.shown(), end);
      return at ? [{ name: end.name, at }] : [];
    }),
  );
  protected readonly nearest = computed(() => (this.scope().its.ends.length > 1 ? 20 : 18));
  protected readonly photos = computed(() =>
    this.scope().its.ends.map(({ name, photo, title, time }) => {
      const uploaded = this.shown()[time] as string | undefined;
      return {
        url: this.shown()[photo] as string,
        title,
        caption: `${name && `${name} Image `}uploaded on ${this.shown().i_ts ?? '–'}`,
        large: uploaded ? `Uploaded on ${formatDate(uploaded, 'upload')}` : '',
      };
    }),
  );

  private form(...more: readonly Field[]) {
    return overRow(this.row(), this.shown(), (asset) => {
      const form = changing(this.scope(), asset, this.road());
      return { ...form, fields: [...form.fields!, ...more] };
    });
  }

  protected async edit() {
    const { its: config, lists } = this.scope();
    if (config.list?.isRenewed) lists.reload?.();
    const changed = await this.open(() => this.form());
    if (changed) keepSaved(this.row(), (asset) => savedAs(config, asset, changed));
  }

  protected repair(road: Road) {
    return this.open(() => repairing(this.scope(), road, this.shown(), this.row()));
  }

  /** Opens a form. If the asset was deleted, tells the user instead. */
  private async open(formOf: () => SavableForm): Promise<Values | undefined> {
    if (await this.overlay.showDuring(() => isGone(this.row()))) {
      this.messages.toast('This was already deleted.', 4000, { outcome: 'failure' });
      await this.modals.close();
      return undefined;
    }
    const seen = this.list().value();
    const saved: Values | undefined = await this.modals.open(RecordFormComponent, { form: formOf() });
    // Reload even if no reply came: the change may have arrived.
    if (saved || this.list().value() !== seen) this.renew();
    return saved;
  }

  protected renew() {
    this.list().reload?.();
    this.scope().renew();
  }

  protected async delete() {
    const deleted = await this.records.change({
      sender: this,
      record: sharedRecordOf(this.form(WORK_STATUS), () => choicesOf(this.scope(), this.shown())),
      newValues: null,
      action: {
        header: 'Confirm Delete',
        question: `Do you want to delete ${calledIn(this.scope(), this.shown())}?`,
        confirmLabel: 'Delete',
      },
      request: () => deletion(this.scope(), this.shown()),
      done: this.scope().its.texts.deleted,
      dismiss: true,
      failed: 'This could not be deleted.',
      onUnconfirmed: () => this.renew(),
      ms: 4000,
    });
    if (!deleted) return;
    removeRows(this.list(), this.row().isIt);
    this.renew();
    await this.modals.close();
  }
}
