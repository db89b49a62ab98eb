import { Component, computed, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { formatDate, localDay, reverseDate } from '@app/providers/days';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { Messages } from '@app/providers/messages';
import { sameId } from '@app/providers/same';
import { FormDay } from '@app/town/record-form/form-day';
import { describeValues } from '@app/town/record-form/shared-form';
import { BLOCKS } from '@app/ui/blocks';
import { Field, Values, isNothing } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { plantOf } from './own-plants';
import { DayRecord, PlantDetails, UlbWaste } from './plants.records';
import {
  DaySoFar,
  HALF,
  Weighed,
  Weighing,
  Weights,
  errorOf,
  inDecimalsOf,
  leftBefore,
  leftOf,
  receives,
  requestOf,
  storedOf,
  weightsOf,
  written,
} from './weighing';
import { isLiquid } from './weights';

const WASTE: Record<number, string> = { 1: 'DRY WASTE', 2: 'WET WASTE', 3: 'MIXED WASTE' };
/** Labels of the weights if the form doesn't ask for the kind of waste. */
const NAMES = {
  previous: 'Previous Waste',
  collected: 'Collected Today',
  processed: 'Processed',
  left: 'Balance',
};
/** Labels of the weights, with their unit. */
const namesIn = (unit: string): typeof NAMES => ({
  previous: `Previous Unprocessed waste (in ${unit} )`,
  collected: `Recieved Waste (in ${unit} )`,
  processed: `Processed waste (in ${unit} )`,
  left: `Unprocessed waste (in ${unit} )`,
});
const WEIGHTS = ['collected', 'processed'] as const;
const REFUSED: never[] = [];
const sortedIds = (ids: readonly unknown[]) => ids.toSorted((a, b) => Number(a) - Number(b)).join();
const hasWeights = ({ unprcsd_wt }: UlbWaste) => unprcsd_wt !== undefined;
const MAX_WEIGHT = 100_000;

/** The day that the weights are for. */
interface WeighedDay {
  date: string;
  on?: (date: string) => WeighedDay;
}
const weighedOn = (date: string): WeighedDay => ({ date, on: weighedOn });

/** A modal to enter a day's weights: what a plant has received from a town, and processed. */
@Component({
  selector: 'app-weighing',
  imports: [BLOCKS],
  template: `
    <app-page heading="DATA ENTRY" [draftForm]="draftForm">
      @if (!types()) {
        <p>
          {{ formatDate(date()) }}. All entries need to be in {{ isInMLD() ? 'MLD' : 'Metric Tons(mt)' }}.
        </p>
      }
      <app-fields
        #fields
        [fields]="asked()"
        [choices]="{ wste_typ_id: kinds() }"
        [listOf]="types"
        [(values)]="typed"
        [slotBelow]="types() ? 'wste_typ_id' : 'ulb_id'"
      >
        <div below class="among">
          <app-label-rows colon [rows]="known()" />
          <app-load-note [loadable]="loaded" errorText="What is entered for this day could not be loaded." />
        </div>
      </app-fields>
      <app-label-rows colon [rows]="outcome()" />
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="save(fields.complete())">{{
          types() ? 'Submit' : 'SUBMIT'
        }}</ion-button>
      </ion-footer>
    </app-page>
  `,
  styles: `
    p {
      margin: 8px 16px;
      color: var(--app-ink-soft);
    }
    /* Cancels the padding of the surrounding fields. */
    .among {
      margin: 0 -16px;
    }
  `,
})
export class WeighingComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly plant = input.required<Weighing['plant']>();
  readonly ulbs = input.required<Weighing['ulbs']>();
  readonly types = input<Weighing['types']>();
  /** The day to enter weights for. Default: today. */
  readonly of = input(localDay());

  /** At midnight, an empty form moves to the new day. A form that asks for the kind of waste keeps its day. */
  private readonly form = linkedSignal((): WeighedDay =>
    this.of() === localDay() && !this.types() ? weighedOn(this.of()) : { date: this.of() },
  );
  protected readonly date = computed(() => this.form().date);
  protected readonly typed = signal<Values>({});
  /** What the user weighs: day, plant, town and kind of waste. Undefined while a choice is missing. */
  private readonly weighed = computed(
    (): Weighed | undefined => {
      const { ulb_id, wste_typ_id = this.types() ? undefined : this.plant().wste_typ_id } = this.typed();
      const isChosen = !isNothing(ulb_id) && !(this.types() && isNothing(wste_typ_id));
      return isChosen ? { date: this.date(), plnt_id: this.plant().plnt_id, ulb_id, wste_typ_id } : undefined;
    },
    { equal: (a, b) => JSON.stringify(a) === JSON.stringify(b) },
  );
  protected readonly loaded = new Loadable<DaySoFar | null>(null);
  private readonly day = computed(() => {
    const day = this.loaded.value();
    return day && day.of === this.weighed() ? day : undefined;
  });

  protected readonly formatDate = formatDate;
  protected readonly isInMLD = computed(() => isLiquid(this.plant()));
  protected readonly names = computed(() => {
    if (this.types()) return namesIn(this.isInMLD() ? 'MLD' : 'MTs');
    return this.date() === localDay() ? NAMES : { ...NAMES, collected: 'Collected' };
  });
  protected readonly kinds = computed(() =>
    (this.types()?.value() ?? []).map((it) => ({ id: it.wste_typ_id, name: it.wste_typ_nm })),
  );
  protected readonly asked = computed((): Field[] => [
    {
      key: 'ulb_id',
      label: 'Select ULB',
      kind: 'choice',
      options: this.ulbs().map(({ ulb_id, ulb_nm }) => ({ id: ulb_id, name: ulb_nm })),
      required: 'Please select ulb',
    },
    {
      key: 'wste_typ_id',
      label: 'Select waste type',
      kind: 'choice',
      asRadioButtons: true,
      required: 'Please select waste type',
      isVisible: () => !!this.types(),
    },
    ...WEIGHTS.map((key): Field => {
      const when = () => key !== 'collected' || receives(this.plant());
      return { key, label: this.names()[key], kind: 'number', max: MAX_WEIGHT, isVisible: when };
    }),
  ]);
  protected readonly known = computed((): LabelRow[] => {
    const day = this.day();
    const waste = this.types() ? undefined : WASTE[this.plant().wste_typ_id ?? 0];
    return [
      ...(waste ? ([['Waste', waste]] as const) : []),
      ...(this.types() ? ([['date', reverseDate(this.date())]] as const) : []),
      [this.names().previous, day?.previous ?? '–'],
    ];
  });
  protected readonly outcome = computed((): LabelRow[] => {
    const day = this.day();
    const left = day && leftOf(day, this.typed(), storedOf(day, this.plant()), this.plantAndTypes());
    const replaced = day && this.replaced(day);
    return [
      [this.names().left, Number.isFinite(Number(left ?? NaN)) ? left : '–'],
      ...(replaced ? ([['This replaces', replaced]] as const) : []),
    ];
  });
  private readonly plantAndTypes = computed(() => ({
    plant: this.plant(),
    types: this.types(),
  }));

  /** A key for each plant, town, day and kind of waste, so that `Records` doesn't mix up their weights. */
  private readonly weightsKey = computed(() => JSON.stringify(this.weighed()) ?? '');
  /** Lets `Records` notice if a colleague has entered other weights. */
  private readonly shared = computed((): SharedRecord<DaySoFar> => {
    const key = this.weightsKey();
    return {
      seenVersion: this.day,
      read: (reader) => this.reread(reader),
      values: (day) => {
        const sent = this.draftForm.unconfirmedRequest()?.changedValues?.[key] as Weights | undefined;
        const stored = inDecimalsOf(sent, storedOf(day, this.plant()));
        return day.entered ? { [key]: stored.some((it) => it !== null) ? stored : null } : {};
      },
      describe: (_, values) => written(this.weightsIn(values), this.plant()),
    };
  });
  private readonly draftName = computed(() => {
    const { plnt_id, wste_typ_id } = this.plant();
    const towns = sortedIds(this.ulbs().map(({ ulb_id }) => ulb_id));
    const day = this.form().on ? '' : ` ${this.date()}`;
    return `weights ${plnt_id} ${this.types() ? 'of a kind' : wste_typ_id} ${towns}${day}`;
  });
  private readonly isTyped = () => WEIGHTS.some((key) => !isNothing(this.typed()[key]));
  private readonly formDay = new FormDay(this.form, this.isTyped);
  protected readonly draftForm = new DraftForm(
    this.draftName,
    { typed: this.typed, day: this.formDay },
    {
      shared: this.shared,
      replaced: () => (this.isTyped() ? [this.weightsKey()] : []),
      describe: (touched) => describeValues({ fields: this.asked() }, {}, touched, this.typed()),
    },
  );

  constructor() {
    effect(() => {
      const typed = { ulb_id: this.ulbs().at(0)?.ulb_id };
      untracked(() => this.draftForm.fill({ typed }));
    });
    this.loaded.reload = () => this.load();
    effect(() => {
      this.weighed();
      untracked(() => this.load());
    });
  }

  private weightsIn(values: Values) {
    return (values[this.weightsKey()] as Weights | null | undefined) ?? storedOf({}, this.plant());
  }

  private replaced(day: DaySoFar) {
    if (!day.entered) return 'what was entered for this day, if anything';
    const stored = storedOf(day, this.plant());
    return stored.some(Boolean) && written(stored, this.plant());
  }

  private async load() {
    const weighed = this.weighed();
    this.loaded.clear();
    if (!weighed) return;
    const reader = this.api.freshReader();
    const day = await (this.of() === localDay() ? this.read(reader, this.ulbs()) : this.reread(reader));
    if (weighed === this.weighed()) this.loaded.setData(day);
  }

  private async reread(reader: FreshReader) {
    const ulb_ftls = [...this.ulbs()];
    if (!ulb_ftls.some(hasWeights)) return this.read(reader);
    const plants = await reader.list<Pick<PlantDetails, 'ulb_ftls'>>(plantOf(this.plant().plnt_id), {
      or: [{ ulb_ftls }],
    });
    const plant = plants?.at(0);
    return plants && (plant ? this.read(reader, plant.ulb_ftls ?? []) : null);
  }

  private async read(reader: FreshReader, ulbs: readonly UlbWaste[] = []): Promise<DaySoFar | undefined> {
    const of = this.weighed();
    if (!of) return undefined;
    const { date, wste_typ_id, ...post } = of;
    const readDay = async (post: object) => {
      const days = await reader.list<DayRecord>('admin/app/wasteprocessing/details', { post, or: REFUSED });
      // The server only lists the latest days. Older weights are unknown.
      const isInRange = date === localDay() || days?.some((it) => reverseDate(it.frmtd_dt) <= date);
      const entered = isInRange ? (days?.find((it) => reverseDate(it.frmtd_dt) === date) ?? {}) : undefined;
      return days && { entered: days === REFUSED ? undefined : entered };
    };
    const town = ulbs.find((it) => sameId(it.ulb_id, of.ulb_id) && hasWeights(it) && date === localDay());
    const readLeftBefore = async () => {
      const rte = route`admin/app/wasteprocessing/details/${date}`;
      const [before, all] = await Promise.all([
        reader.list<UlbWaste>(rte, { post, or: REFUSED }),
        readDay(post),
      ]);
      const previous = before === REFUSED ? undefined : before?.at(0)?.unprcsd_wt || 0;
      return before && all && { previous, all: all.entered };
    };
    const [ofKind, before] = await Promise.all([
      readDay({ ...post, wste_typ_id }),
      town ? { previous: undefined } : readLeftBefore(),
    ]);
    if (!ofKind || !before) return undefined;
    const previous = town ? leftBefore(town, ofKind.entered, this.plant()) : before.previous;
    return { of, ...ofKind, ...before, previous };
  }

  protected async save(typed: Values | undefined) {
    if (!typed) return;
    if (!this.isTyped()) return this.tell('Enter a weight, 0 if there was none.');
    if (!(await this.formDay.readyToSend())) return;
    const weightsWith = (values: Values) => weightsOf(typed, this.weightsIn(values));
    const mine = weightsWith(this.draftForm.seen.record());
    if (!this.day() && mine.includes(null)) return this.tell(HALF);
    const saved = await this.records.change({
      sender: this.draftForm,
      record: this.shared(),
      newValues: { [this.weightsKey()]: mine },
      request: (now, agreed) => {
        this.loaded.setData(now);
        const error = errorOf(now, weightsWith(agreed), this.plantAndTypes());
        if (error) return this.tell(error, 'failure');
        return [
          'admin/app/wasteprocessing',
          requestOf(now, typed, weightsWith(agreed), this.plantAndTypes()),
        ];
      },
      onKeepTheirs: () => this.modals.close(typed),
      done: 'Saved',
      failed: 'This could not be saved.',
      dismiss: true,
      ms: 4000,
    });
    if (saved) await this.modals.close(typed);
  }

  private tell(why: string, outcome?: 'failure') {
    this.messages.toast(why, 4000, { dismiss: true, outcome });
    return undefined;
  }
}
