import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { mentionsAnyFile } from '@app/providers/compare';
import { pointOf } from '@app/providers/position/point';
import { openedRecord } from '@app/providers/screens/screens';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import type { Values } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { DogStageRow } from './dogs.records';
import { createStepForm, isStepSaved, findNextStep, addSavedStep } from './steps';

const STAGES = [
  { id: 1, dateLabel: 'Captured on', locationKey: 'cptrd_svm' },
  { id: 2, dateLabel: 'Completed on', locationKey: 'strlzd_vcntd_svm_nm' },
  { id: 3, dateLabel: 'Released on', locationKey: 'rlsd_svm_nm' },
] as const;

/** Shows a dog's stages from capture to release, with a button for the next step. */
@Component({
  selector: 'app-dbc-smry',
  imports: [UI_COMPONENTS],
  templateUrl: './dbc-smry.component.html',
  styles: `
    app-area-map {
      height: 60vh;
    }
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      padding: 16px 16px 4px;
    }
    h2 {
      flex: 1 1 min-content;
      margin: 0;
      font-size: 1.125rem;
      font-weight: 700;
      overflow-wrap: break-word;
    }
  `,
})
export default class DbcSmryComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);

  protected readonly dog = openedRecord<'/dog-birth-control/dbc-smry'>();
  protected readonly stageRows = new Loadable<DogStageRow[]>([]);
  protected readonly view = signal<'timeline' | 'map'>('timeline');

  private readonly rowOfStage = (id: number, rows: readonly DogStageRow[] = this.stageRows.value()) =>
    rows.findLast((it) => Number(it.dg_stg_id) === id);
  protected readonly dogRows = computed((): LabelRow[] => {
    const { dg_no, dg_cd, gndr_nm, kennel } = this.rowOfStage(1) ?? {};
    return [
      ['Tag No', dg_no],
      ['Code', dg_cd],
      ['Gender', gndr_nm],
      ['Days in kennel', kennel || 1],
    ];
  });
  protected readonly stages = computed(() =>
    STAGES.map(({ id, dateLabel, locationKey }) => {
      const row = this.rowOfStage(id);
      const isDone = row?.dg_sts === 'completed';
      return {
        name: `${row?.stg_nm ?? ''} (Stage-${id})`,
        isDone,
        rows: isDone
          ? ([[dateLabel, row.stg_dt] as const, ['Location', row[locationKey]] as const] as LabelRow[])
          : [],
        photos: isDone
          ? [
              { url: row.imge_url_tx, caption: 'Photo' },
              { url: row.knl_sts === 'completed' ? row.knl_img_url_tx : null, caption: 'In the kennel' },
            ]
          : [],
      };
    }),
  );
  protected readonly nextStep = computed(() => findNextStep(this.stageRows.value()));
  protected readonly mapPins = computed(() => {
    const dog = this.stageRows.value().at(0) ?? ({} as DogStageRow);
    return [
      {
        text: 'Captured Location',
        picture: 'maploc',
        point: pointOf({ lat: dog.cptrd_lat, lng: dog.cptrd_lng }),
      },
      {
        text: 'vaccinated Location',
        picture: 'map_marker',
        point: pointOf({ lat: dog.strlzd_vcntd_lat, lng: dog.strlzd_vcntd_lng }),
      },
      { text: 'Released Location', picture: 'gps', point: pointOf({ lat: dog.rlsd_lat, lng: dog.rlsd_lng }) },
    ];
  });

  constructor() {
    effect(() => {
      if (this.dog()) untracked(() => this.load());
    });
  }

  /** Opens the form for the dog's next step. Sends nothing if a colleague was quicker. */
  protected async openStepForm() {
    const step = this.nextStep()!;
    const { dogId } = this.dog()!;
    const { dg_cd, dg_no } = this.rowOfStage(1) ?? {};
    const reread = (reader: FreshReader) => reader.list<DogStageRow>(this.rte());
    const form: SavableForm = {
      ...createStepForm(dogId, step, this.rowOfStage(step.stage)),
      subheading: [dg_cd, dg_no].filter(Boolean).join(', '),
      parent: {
        seenVersion: this.stageRows.value,
        reread,
        whyReadOnly: (rows: DogStageRow[]) =>
          isStepSaved(step, this.rowOfStage(step.stage, rows))
            ? 'This stage is already saved. Nothing was sent this time.'
            : undefined,
      },
      arrivalCheck: () => ({
        run: async ({ photos }) => {
          const rows = await reread(this.api.createFreshReader());
          return rows && mentionsAnyFile(rows, photos) && { data: undefined };
        },
      }),
    };
    const saved = await this.modals.open<RecordFormComponent, Values>(RecordFormComponent, { form });
    // Show the step as completed at once: the reload might fail.
    if (saved) this.stageRows.value.update((rows) => addSavedStep(rows, step, saved));
    await this.load();
  }

  private load() {
    return this.api.load(this.stageRows, this.rte());
  }

  private rte() {
    return route`anmlbrth/getdgdtls/${this.dog()!.dogId}`;
  }
}
