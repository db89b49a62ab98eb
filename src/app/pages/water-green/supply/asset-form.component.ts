import { Component, OnInit, computed, inject, input, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { ParentRecord } from '@app/providers/records/shared-record';
import { Messages } from '@app/providers/messages';
import { Point, pointOf } from '@app/providers/position/point';
import { FormLocation } from '@app/providers/position/form-location';
import { sameId } from '@app/providers/same';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { BLOCKS } from '@app/ui/blocks';
import { Values, isNothing } from '@app/ui/fields/fields';
import { Modals } from '@app/ui/page/modals';
import { WaterAsset, addressOf, degrees, formOf, placeInText } from './assets';

/** The form to add or change a plant, tank or terminal. */
@Component({
  selector: 'app-asset-form',
  imports: [BLOCKS, RecordFormComponent],
  template: `
    <app-record-form #sheet [form]="form()" [back]="back()" [next]="isStored() ? undefined : next">
      @if (isStored()) {
        <app-status-badge above name="Edit Mode" as="info" />
      }
      <div beforePhotos>
        @let at = placeOf(sheet.record());
        @if (sheet.asked() && !at) {
          <p class="app-error" role="alert">Please select a location on the map</p>
        }
        <app-place-picker
          [at]="at"
          [near]="here.at() ?? (here.missing() ? near() : undefined)"
          [zoom]="here.missing() && !at ? 15 : 18"
          (picked)="sheet.put(degrees($event))"
        />
        @if (at) {
          <p>{{ written(at) }}</p>
        }
        <ion-button fill="outline" expand="block" (click)="moveHere()">Where I am</ion-button>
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

  readonly asset = input.required<WaterAsset<Row>>();
  readonly record = input.required<Values>();
  /** Whether the user came from the screen of the plant or tank that feeds this asset. */
  readonly isChosen = input(false);
  /** The plants or tanks that can feed this asset. */
  readonly known = input<readonly Values[]>();
  /** Where the map starts if the user's location is unknown. */
  readonly near = input<Point>();
  readonly back = input<string>();

  private readonly recordForm = viewChild.required(RecordFormComponent);
  protected readonly here = new FormLocation('once');
  protected readonly placeOf = pointOf;
  protected readonly degrees = degrees;
  protected readonly written = placeInText;
  protected readonly next = (id: string) => `${addressOf(this.asset())}/edit/${id}?tab=water-quality`;
  protected readonly isStored = computed(() => !!this.record()[this.asset().id]);
  protected readonly form = computed((): SavableForm => {
    const [asset, record] = [this.asset(), this.record()];
    const form = {
      ...formOf(asset, record, this.known()),
      onChange: (record: Values) => this.check(record),
      whyIncomplete: (record: Values) => (pointOf(record) ? undefined : ''),
      whyRefused: (record: Values) => this.refused(record),
    };
    const isIt = (row: Values) => sameId(row[asset.id], record[asset.id]);
    const reread = async (reader: FreshReader) => {
      const row = await reader.row(asset.list, isIt, { or: record });
      return row && { ...formOf(asset, row), whyReadOnly: undefined };
    };
    const listed = () => ({
      rte: asset.list,
      idOf: (row: Values) => row[asset.id],
      nameOf: (row: Values) => asset.nameOf(row as Row),
    });
    return this.isStored() ? { ...form, reread } : { ...form, recordList: listed, parent: this.parent() };
  });
  private lastChecked: unknown;

  ngOnInit() {
    if (!pointOf(this.record())) this.here.restore(undefined);
  }

  /** Checks before a save whether the plant or tank that feeds the new asset still exists. */
  private parent(): ParentRecord<Values> | 'none' {
    const { after } = this.asset();
    if (!after) return 'none';
    const isIt = (row: Values) => sameId(row[after.id], this.recordForm().record()[after.id]);
    return { seenVersion: () => ({}), read: (reader) => reader.row(after.list, isIt) };
  }

  /** Returns why the record can't be saved, such as a tank with 3 terminals already. */
  private async refused(record: Values) {
    const { list, refused } = this.asset();
    return refused?.(record, (await this.api.freshReader().list<Row>(list)) ?? []);
  }

  /** Clears the chosen tank if it already has 3 terminals. */
  private async check(record: Values) {
    const { decides = '' } = this.asset();
    const [before, chosen] = [this.lastChecked, record[decides]];
    this.lastChecked = chosen;
    // Don't clear the tank of a stored terminal when its form opens.
    const isFirst = before === undefined && this.isStored();
    if (isNothing(chosen) || chosen === before || isFirst) return;
    const why = await this.refused(record);
    if (!why || this.recordForm().record()[decides] !== chosen) return;
    if (before !== undefined || this.isChosen()) this.messages.tell('Error', why, 'OK');
    this.recordForm().draftForm.fill({ record: { [decides]: '' } });
    this.recordForm().put({ [decides]: '' });
  }

  protected async moveHere() {
    const at = await this.here.takeAnew();
    if (!at) return;
    this.recordForm().put(degrees(at));
    this.messages.toast('Location updated', 2000, { outcome: 'success' });
  }

  protected async cancel() {
    const { draftForm } = this.recordForm();
    const isUnsure = draftForm.unsure();
    await this.modals.close(undefined, 'cancel');
    if (!draftForm.unsaved() && !isUnsure) this.messages.toast('Changes canceled', 2000);
  }
}
