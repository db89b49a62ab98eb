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
import { sameId } from '@app/providers/compare';
import { FormDay } from '@app/town/record-form/form-day';
import { describeValues } from '@app/town/record-form/shared-form';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field, Values, isBlank } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { plantRoute } from './own-plants.routes';
import { PlantDay, PlantDetails, UlbWaste } from './plants.records';
import {
  StoredDay,
  MISSING_WEIGHT_MESSAGE,
  WeightsId,
  WeighingInputs,
  Weights,
  findError,
  restoreDecimals,
  calculateWasteLeftBeforeToday,
  calculateWasteLeftAfterEntry,
  receivesWaste,
  createRequestBody,
  storedWeightsOf,
  mergeWeights,
  describeWeights,
} from './weighing';
import { isLiquid } from './weights';

const WASTE_NAMES: Record<number, string> = { 1: 'DRY WASTE', 2: 'WET WASTE', 3: 'MIXED WASTE' };
/** Labels of the weights if the form doesn't ask for the kind of waste. */
const DEFAULT_LABELS = {
  previous: 'Previous Waste',
  collected: 'Collected Today',
  processed: 'Processed',
  left: 'Balance',
};
/** Labels of the weights, with their unit. */
const createLabelsWithUnit = (unit: string): typeof DEFAULT_LABELS => ({
  previous: `Previous Unprocessed waste (in ${unit} )`,
  collected: `Recieved Waste (in ${unit} )`,
  processed: `Processed waste (in ${unit} )`,
  left: `Unprocessed waste (in ${unit} )`,
});
const WEIGHT_KEYS = ['collected', 'processed'] as const;
const REFUSED_LIST: never[] = [];
const joinSortedIds = (ids: readonly unknown[]) => ids.toSorted((a, b) => Number(a) - Number(b)).join();
const hasWeights = ({ unprcsd_wt }: UlbWaste) => unprcsd_wt !== undefined;
const MAX_WEIGHT = 100_000;

/** The day that the weights are for. */
interface DatedForm {
  date: string;
  formForDay?: (date: string) => DatedForm;
}
const createDatedForm = (date: string): DatedForm => ({ date, formForDay: createDatedForm });

/** A modal to enter a day's weights: what a plant has received from a town, and processed. */
@Component({
  selector: 'app-weighing',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="DATA ENTRY" [draftForm]="draftForm">
      @if (!wasteTypes()) {
        <p>
          {{ formatDate(date()) }}. All entries need to be in
          {{ isLiquidWaste() ? 'MLD' : 'Metric Tons(mt)' }}.
        </p>
      }
      <app-fields
        #fields
        [fields]="formFields()"
        [optionsByKey]="{ wste_typ_id: wasteTypeOptions() }"
        [loadableOf]="wasteTypes"
        [(values)]="formValues"
        [contentBelowFieldKey]="wasteTypes() ? 'wste_typ_id' : 'ulb_id'"
      >
        <div below class="among">
          <app-label-rows hasColons [rows]="rowsAboveWeights()" />
          <app-load-note
            [loadable]="dayLoadable"
            errorText="What is entered for this day could not be loaded."
          />
        </div>
      </app-fields>
      <app-label-rows hasColons [rows]="rowsBelowWeights()" />
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="save(fields.complete())">{{
          wasteTypes() ? 'Submit' : 'SUBMIT'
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

  readonly plant = input.required<WeighingInputs['plant']>();
  readonly ulbs = input.required<WeighingInputs['ulbs']>();
  readonly wasteTypes = input<WeighingInputs['wasteTypes']>();
  /** The day to enter weights for. Default: today. */
  readonly selectedDate = input(localDay());

  /** At midnight, an empty form moves to the new day. A form that asks for the kind of waste keeps its day. */
  private readonly form = linkedSignal((): DatedForm =>
    this.selectedDate() === localDay() && !this.wasteTypes()
      ? createDatedForm(this.selectedDate())
      : { date: this.selectedDate() },
  );
  protected readonly date = computed(() => this.form().date);
  protected readonly formValues = signal<Values>({});
  /** What the user weighs: day, plant, town and kind of waste. Undefined while a choice is missing. */
  private readonly weightsId = computed(
    (): WeightsId | undefined => {
      const { ulb_id, wste_typ_id = this.wasteTypes() ? undefined : this.plant().wste_typ_id } =
        this.formValues();
      const isComplete = !isBlank(ulb_id) && !(this.wasteTypes() && isBlank(wste_typ_id));
      return isComplete
        ? { date: this.date(), plnt_id: this.plant().plnt_id, ulb_id, wste_typ_id }
        : undefined;
    },
    { equal: (a, b) => JSON.stringify(a) === JSON.stringify(b) },
  );
  protected readonly dayLoadable = new Loadable<StoredDay | null>(null);
  private readonly storedDay = computed(() => {
    const loadedDay = this.dayLoadable.value();
    return loadedDay && loadedDay.id === this.weightsId() ? loadedDay : undefined;
  });

  protected readonly formatDate = formatDate;
  protected readonly isLiquidWaste = computed(() => isLiquid(this.plant()));
  protected readonly labels = computed(() => {
    if (this.wasteTypes()) return createLabelsWithUnit(this.isLiquidWaste() ? 'MLD' : 'MTs');
    return this.date() === localDay() ? DEFAULT_LABELS : { ...DEFAULT_LABELS, collected: 'Collected' };
  });
  protected readonly wasteTypeOptions = computed(() =>
    (this.wasteTypes()?.value() ?? []).map((it) => ({ id: it.wste_typ_id, name: it.wste_typ_nm })),
  );
  protected readonly formFields = computed((): Field[] => [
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
      isVisible: () => !!this.wasteTypes(),
    },
    ...WEIGHT_KEYS.map((key): Field => {
      const isVisible = () => key !== 'collected' || receivesWaste(this.plant());
      return { key, label: this.labels()[key], kind: 'number', max: MAX_WEIGHT, isVisible };
    }),
  ]);
  protected readonly rowsAboveWeights = computed((): LabelRow[] => {
    const storedDay = this.storedDay();
    const wasteName = this.wasteTypes() ? undefined : WASTE_NAMES[this.plant().wste_typ_id ?? 0];
    return [
      ...(wasteName ? ([['Waste', wasteName]] as const) : []),
      ...(this.wasteTypes() ? ([['date', reverseDate(this.date())]] as const) : []),
      [this.labels().previous, storedDay?.previousWaste ?? '–'],
    ];
  });
  protected readonly rowsBelowWeights = computed((): LabelRow[] => {
    const storedDay = this.storedDay();
    const wasteLeft =
      storedDay &&
      calculateWasteLeftAfterEntry(
        storedDay,
        this.formValues(),
        storedWeightsOf(storedDay, this.plant()),
        this.plantAndWasteTypes(),
      );
    const replacedWeights = storedDay && this.describeReplacedWeights(storedDay);
    return [
      [this.labels().left, Number.isFinite(Number(wasteLeft ?? NaN)) ? wasteLeft : '–'],
      ...(replacedWeights ? ([['This replaces', replacedWeights]] as const) : []),
    ];
  });
  private readonly plantAndWasteTypes = computed(() => ({
    plant: this.plant(),
    wasteTypes: this.wasteTypes(),
  }));

  /** A key for each plant, town, day and kind of waste, so that `Records` doesn't mix up their weights. */
  private readonly weightsKey = computed(() => JSON.stringify(this.weightsId()) ?? '');
  /** Lets `Records` notice if a colleague has entered other weights. */
  private readonly sharedDay = computed((): SharedRecord<StoredDay> => {
    const key = this.weightsKey();
    return {
      seenVersion: this.storedDay,
      reread: (reader) => this.rereadStoredDay(reader),
      values: (day) => {
        const sentWeights = this.draftForm.unconfirmedRequest()?.changedValues?.[key] as Weights | undefined;
        const storedWeights = restoreDecimals(sentWeights, storedWeightsOf(day, this.plant()));
        return day.enteredWeights
          ? { [key]: storedWeights.some((it) => it !== null) ? storedWeights : null }
          : {};
      },
      describe: (_, values) => describeWeights(this.weightsFrom(values), this.plant()),
    };
  });
  private readonly draftName = computed(() => {
    const { plnt_id, wste_typ_id } = this.plant();
    const ulbIds = joinSortedIds(this.ulbs().map(({ ulb_id }) => ulb_id));
    const daySuffix = this.form().formForDay ? '' : ` ${this.date()}`;
    return `weights ${plnt_id} ${this.wasteTypes() ? 'of a kind' : wste_typ_id} ${ulbIds}${daySuffix}`;
  });
  private readonly hasTypedWeights = () => WEIGHT_KEYS.some((key) => !isBlank(this.formValues()[key]));
  private readonly formDay = new FormDay(this.form, this.hasTypedWeights);
  protected readonly draftForm = new DraftForm(
    this.draftName,
    { typed: this.formValues, day: this.formDay },
    {
      sharedRecord: this.sharedDay,
      additionalChangedKeys: () => (this.hasTypedWeights() ? [this.weightsKey()] : []),
      describe: (touched) => describeValues({ fields: this.formFields() }, {}, touched, this.formValues()),
    },
  );

  constructor() {
    effect(() => {
      const startValues = { ulb_id: this.ulbs().at(0)?.ulb_id };
      untracked(() => this.draftForm.fill({ typed: startValues }));
    });
    this.dayLoadable.reload = () => this.load();
    effect(() => {
      this.weightsId();
      untracked(() => this.load());
    });
  }

  private weightsFrom(values: Values) {
    return (values[this.weightsKey()] as Weights | null | undefined) ?? storedWeightsOf({}, this.plant());
  }

  private describeReplacedWeights(day: StoredDay) {
    if (!day.enteredWeights) return 'what was entered for this day, if anything';
    const storedWeights = storedWeightsOf(day, this.plant());
    return storedWeights.some(Boolean) && describeWeights(storedWeights, this.plant());
  }

  private async load() {
    const requestedId = this.weightsId();
    this.dayLoadable.clear();
    if (!requestedId) return;
    const reader = this.api.createFreshReader();
    const day = await (this.selectedDate() === localDay()
      ? this.readStoredDay(reader, this.ulbs())
      : this.rereadStoredDay(reader));
    if (requestedId === this.weightsId()) this.dayLoadable.setData(day);
  }

  private async rereadStoredDay(reader: FreshReader) {
    const ulb_ftls = [...this.ulbs()];
    if (!ulb_ftls.some(hasWeights)) return this.readStoredDay(reader);
    const plants = await reader.list<Pick<PlantDetails, 'ulb_ftls'>>(plantRoute(this.plant().plnt_id), {
      fallback: [{ ulb_ftls }],
    });
    const plant = plants?.at(0);
    return plants && (plant ? this.readStoredDay(reader, plant.ulb_ftls ?? []) : null);
  }

  private async readStoredDay(
    reader: FreshReader,
    ulbs: readonly UlbWaste[] = [],
  ): Promise<StoredDay | undefined> {
    const id = this.weightsId();
    if (!id) return undefined;
    const { date, wste_typ_id, ...post } = id;
    const readDay = async (post: object) => {
      const days = await reader.list<PlantDay>('admin/app/wasteprocessing/details', {
        post,
        fallback: REFUSED_LIST,
      });
      // The server only lists the latest days. Older weights are unknown.
      const isInRange = date === localDay() || days?.some((it) => reverseDate(it.frmtd_dt) <= date);
      const enteredDay = isInRange
        ? (days?.find((it) => reverseDate(it.frmtd_dt) === date) ?? {})
        : undefined;
      return days && { enteredWeights: days === REFUSED_LIST ? undefined : enteredDay };
    };
    const ulb = ulbs.find((it) => sameId(it.ulb_id, id.ulb_id) && hasWeights(it) && date === localDay());
    const readLeftBefore = async () => {
      const rte = route`admin/app/wasteprocessing/details/${date}`;
      const [daysBefore, allKinds] = await Promise.all([
        reader.list<UlbWaste>(rte, { post, fallback: REFUSED_LIST }),
        readDay(post),
      ]);
      const previousWaste = daysBefore === REFUSED_LIST ? undefined : daysBefore?.at(0)?.unprcsd_wt || 0;
      return daysBefore && allKinds && { previousWaste, enteredTotals: allKinds.enteredWeights };
    };
    const [selectedKind, otherWeights] = await Promise.all([
      readDay({ ...post, wste_typ_id }),
      ulb ? { previousWaste: undefined } : readLeftBefore(),
    ]);
    if (!selectedKind || !otherWeights) return undefined;
    const previousWaste = ulb
      ? calculateWasteLeftBeforeToday(ulb, selectedKind.enteredWeights, this.plant())
      : otherWeights.previousWaste;
    return { id, ...selectedKind, ...otherWeights, previousWaste };
  }

  protected async save(completeValues: Values | undefined) {
    if (!completeValues) return;
    if (!this.hasTypedWeights()) return this.showMessage('Enter a weight, 0 if there was none.');
    if (!(await this.formDay.prepareToSend())) return;
    const mergeTypedWeights = (values: Values) => mergeWeights(completeValues, this.weightsFrom(values));
    const ownWeights = mergeTypedWeights(this.draftForm.seenRecord.values());
    if (!this.storedDay() && ownWeights.includes(null)) return this.showMessage(MISSING_WEIGHT_MESSAGE);
    const isSaved = await this.records.change({
      sender: this.draftForm,
      record: this.sharedDay(),
      newValues: { [this.weightsKey()]: ownWeights },
      request: (latestDay, agreed) => {
        this.dayLoadable.setData(latestDay);
        const error = findError(latestDay, mergeTypedWeights(agreed), this.plantAndWasteTypes());
        if (error) return this.showMessage(error, 'failure');
        return [
          'admin/app/wasteprocessing',
          createRequestBody(latestDay, completeValues, mergeTypedWeights(agreed), this.plantAndWasteTypes()),
        ];
      },
      onKeepTheirs: () => this.modals.close(completeValues),
      done: 'Saved',
      failed: 'This could not be saved.',
      hasDismissButton: true,
      messageMs: 4000,
    });
    if (isSaved) await this.modals.close(completeValues);
  }

  private showMessage(text: string, outcome?: 'failure') {
    this.messages.toast(text, 4000, { hasDismissButton: true, outcome });
    return undefined;
  }
}
