import { Component, OnInit, computed, inject, input, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { ParentRecord } from '@app/providers/records/shared-record';
import { Messages } from '@app/providers/messages';
import { Point, pointOf } from '@app/providers/position/point';
import { FormLocation } from '@app/providers/position/form-location';
import { sameId } from '@app/providers/compare';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values, isBlank } from '@app/ui/fields/fields';
import { Modals } from '@app/ui/page/modals';
import { WaterAssetKind, addressOf, roundPoint, createAssetForm, formatPoint } from './assets';

/** The form to add or change a plant, tank or terminal. */
@Component({
  selector: 'app-asset-form',
  imports: [UI_COMPONENTS, RecordFormComponent],
  template: `
    <app-record-form #formView [form]="form()" [back]="back()" [next]="isStored() ? undefined : next">
      @if (isStored()) {
        <app-status-badge above name="Edit Mode" tone="info" />
      }
      <div beforePhotos>
        @let point = pointOf(formView.record());
        @if (formView.showsErrors() && !point) {
          <p class="app-error" role="alert">Please select a location on the map</p>
        }
        <app-place-picker
          [point]="point"
          [initialCentre]="
            formLocation.location() ?? (formLocation.isMissing() ? fallbackMapCentre() : undefined)
          "
          [zoom]="formLocation.isMissing() && !point ? 15 : 18"
          (selected)="formView.setValues(roundPoint($event))"
        />
        @if (point) {
          <p>{{ formatPoint(point) }}</p>
        }
        <ion-button fill="outline" expand="block" (click)="moveToUserLocation()">Where I am</ion-button>
      </div>
      @if (isStored()) {
        <ion-button class="app-next" fill="outline" expand="block" (click)="cancel()">
          Cancel Editing
        </ion-button>
      }
    </app-record-form>
  `,
  styles: `
    /* Outside a modal, the host element must not take part in the layout. */
    :host:not(.ion-page) {
      display: contents;
    }
    div {
      padding: 0 16px 16px;
    }
    p {
      margin: 4px 0;
    }
    app-status-badge {
      margin: 12px 16px 0;
    }
    div ion-button {
      margin: 12px 0 0;
    }
  `,
})
export class AssetFormComponent<Row extends object> implements OnInit {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  readonly assetKind = input.required<WaterAssetKind<Row>>();
  readonly record = input.required<Values>();
  /** Whether the user came from the screen of the plant or tank that feeds this asset. */
  readonly isOpenedFromFeeder = input(false);
  /** The plants or tanks that can feed this asset. */
  readonly feeders = input<readonly Values[]>();
  /** Where the map starts if the user's location is unknown. */
  readonly fallbackMapCentre = input<Point>();
  readonly back = input<string>();

  private readonly recordForm = viewChild.required(RecordFormComponent);
  protected readonly formLocation = new FormLocation('once');
  protected readonly pointOf = pointOf;
  protected readonly roundPoint = roundPoint;
  protected readonly formatPoint = formatPoint;
  protected readonly next = (id: string) => `${addressOf(this.assetKind())}/edit/${id}?tab=water-quality`;
  protected readonly isStored = computed(() => !!this.record()[this.assetKind().id]);
  protected readonly form = computed((): SavableForm => {
    const [kind, record] = [this.assetKind(), this.record()];
    const form = {
      ...createAssetForm(kind, record, this.feeders()),
      onChange: (record: Values) => this.checkSelectedFeeder(record),
      findIncompleteReason: (record: Values) => (pointOf(record) ? undefined : ''),
      findRefusalReason: (record: Values) => this.findRefusalReason(record),
    };
    const isSameAsset = (row: Values) => sameId(row[kind.id], record[kind.id]);
    const reread = async (reader: FreshReader) => {
      const row = await reader.row(kind.list, isSameAsset, { fallback: record });
      return row && { ...createAssetForm(kind, row), whyReadOnly: undefined };
    };
    const listWithNewRecord = () => ({
      rte: kind.list,
      idOf: (row: Values) => row[kind.id],
      nameOf: (row: Values) => kind.nameOf(row as Row),
    });
    return this.isStored()
      ? { ...form, reread }
      : { ...form, listWithNewRecord, parent: this.parentRecord() };
  });
  private lastCheckedValue: unknown;

  ngOnInit() {
    if (!pointOf(this.record())) this.formLocation.restore(undefined);
  }

  /** Checks before a save whether the plant or tank that feeds the new asset still exists. */
  private parentRecord(): ParentRecord<Values> | 'none' {
    const { feederKind } = this.assetKind();
    if (!feederKind) return 'none';
    const isFeeder = (row: Values) => sameId(row[feederKind.id], this.recordForm().record()[feederKind.id]);
    return { seenVersion: () => ({}), reread: (reader) => reader.row(feederKind.list, isFeeder) };
  }

  /** Returns why the record can't be saved, such as a tank with 3 terminals already. */
  private async findRefusalReason(record: Values) {
    const { list, findRefusalReason } = this.assetKind();
    return findRefusalReason?.(record, (await this.api.createFreshReader().list<Row>(list)) ?? []);
  }

  /** Clears the chosen tank if it already has 3 terminals. */
  private async checkSelectedFeeder(record: Values) {
    const { checkedFieldKey = '' } = this.assetKind();
    const [previous, selected] = [this.lastCheckedValue, record[checkedFieldKey]];
    this.lastCheckedValue = selected;
    // Don't clear the tank of a stored terminal when its form opens.
    const isFirst = previous === undefined && this.isStored();
    if (isBlank(selected) || selected === previous || isFirst) return;
    const why = await this.findRefusalReason(record);
    if (!why || this.recordForm().record()[checkedFieldKey] !== selected) return;
    if (previous !== undefined || this.isOpenedFromFeeder()) this.messages.showAlert('Error', why, 'OK');
    this.recordForm().draftForm.fill({ record: { [checkedFieldKey]: '' } });
    this.recordForm().setValues({ [checkedFieldKey]: '' });
  }

  protected async moveToUserLocation() {
    const userLocation = await this.formLocation.setToUserLocation();
    if (!userLocation) return;
    this.recordForm().setValues(roundPoint(userLocation));
    this.messages.toast('Location updated', 2000, { outcome: 'success' });
  }

  protected async cancel() {
    const { draftForm } = this.recordForm();
    const isUnsure = draftForm.isUnconfirmed();
    await this.modals.close(undefined, 'cancel');
    if (!draftForm.hasUnsavedChanges() && !isUnsure) this.messages.toast('Changes canceled', 2000);
  }
}
