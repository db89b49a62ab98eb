import { Component, OnInit, computed, inject, input, viewChild } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import type { Look } from '@app/providers/api-service/look';
import type { Under } from '@app/providers/records/shared';
import { Messages } from '@app/providers/messages';
import { Point, pointOf } from '@app/providers/position/point';
import { Whereabouts } from '@app/providers/position/whereabouts';
import { sameId } from '@app/providers/same';
import { OpenForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { BLOCKS } from '@app/ui/blocks';
import { Values, isNothing } from '@app/ui/fields/fields';
import { Modals } from '@app/ui/page/modals';
import { WaterAsset, addressOf, degrees, formOf, placeInText } from './assets';

/** Adds a plant, tank or tap, or changes one. Where it stands is chosen on a map. */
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
    /* At an address of its own it stands inside the screen. */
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
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  readonly asset = input.required<WaterAsset<Row>>();
  readonly record = input.required<Values>();
  /** Whether the user has chosen what a new one hangs on. */
  readonly isChosen = input(false);
  /** What it can hang on, if that is loaded. */
  readonly known = input<readonly Values[]>();
  /** A place in the same town. */
  readonly near = input<Point>();
  readonly back = input<string>();

  private readonly sheet = viewChild.required(RecordFormComponent);
  protected readonly here = new Whereabouts('once');
  protected readonly placeOf = pointOf;
  protected readonly degrees = degrees;
  protected readonly written = placeInText;
  protected readonly next = (id: string) => `${addressOf(this.asset())}/edit/${id}?tab=water-quality`;
  protected readonly isStored = computed(() => !!this.record()[this.asset().id]);
  protected readonly form = computed((): OpenForm => {
    const [its, record] = [this.asset(), this.record()];
    const form = {
      ...formOf(its, record, this.known()),
      follow: (record: Values) => this.check(record),
      missing: (record: Values) => (pointOf(record) ? undefined : ''),
      refused: (record: Values) => this.refused(record),
    };
    const isIt = (row: Values) => sameId(row[its.id], record[its.id]);
    const anew = async (look: Look) => {
      const row = await look.row(its.list, isIt, { or: record });
      return row && { ...formOf(its, row), whyNot: undefined };
    };
    const listed = () => ({
      rte: its.list,
      idOf: (row: Values) => row[its.id],
      nameOf: (row: Values) => its.nameOf(row as Row),
    });
    return this.isStored() ? { ...form, anew } : { ...form, listed, under: this.under() };
  });
  /** What it hangs on, as that was checked last. */
  private checked: unknown;

  ngOnInit() {
    if (!pointOf(this.record())) this.here.restore(undefined);
  }

  /** What a new one hangs on, which a colleague may have taken away. */
  private under(): Under<Values> | 'nothing' {
    const { after } = this.asset();
    if (!after) return 'nothing';
    const isIt = (row: Values) => sameId(row[after.id], this.sheet().record()[after.id]);
    return { seen: () => ({}), read: (look) => look.row(after.list, isIt) };
  }

  /** The server has the last word: without a reply nothing speaks against it here. */
  private async refused(record: Values) {
    const { list, refused } = this.asset();
    return refused?.(record, (await this.ask.look().list<Row>(list)) ?? []);
  }

  /** What it can't hang on is taken back as soon as it is chosen; silently if the form has only begun with it. */
  private async check(record: Values) {
    const { decides = '' } = this.asset();
    const [before, chosen] = [this.checked, record[decides]];
    this.checked = chosen;
    // One on record keeps what it hangs on until the user chooses another.
    const isFirst = before === undefined && this.isStored();
    if (isNothing(chosen) || chosen === before || isFirst) return;
    const why = await this.refused(record);
    if (!why || this.sheet().record()[decides] !== chosen) return;
    if (before !== undefined || this.isChosen()) this.messages.tell('Error', why, 'OK');
    this.sheet().entry.fill({ record: { [decides]: '' } });
    this.sheet().put({ [decides]: '' });
  }

  /** Where the user stands now; they may have walked since the form opened. */
  protected async moveHere() {
    const at = await this.here.takeAnew();
    if (!at) return;
    this.sheet().put(degrees(at));
    this.messages.toast('Location updated', 2000, { outcome: 'success' });
  }

  protected async cancel() {
    const { entry } = this.sheet();
    const isUnsure = entry.unsure();
    await this.modals.close(undefined, 'cancel');
    if (!entry.unsaved() && !isUnsure) this.messages.toast('Changes canceled', 2000);
  }
}
