import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { namesAny } from '@app/providers/same';
import { pointOf } from '@app/providers/position/point';
import { openedRecord } from '@app/providers/screens/screens';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { BLOCKS } from '@app/ui/blocks';
import type { Values } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { DogStageRow } from './dogs.records';
import { formOf, isStored, nextStep, withStep } from './steps';

const STAGES = [
  { id: 1, on: 'Captured on', at: 'cptrd_svm' },
  { id: 2, on: 'Completed on', at: 'strlzd_vcntd_svm_nm' },
  { id: 3, on: 'Released on', at: 'rlsd_svm_nm' },
] as const;

/** Shows a dog's stages from capture to release, with a button for the next step. */
@Component({
  selector: 'app-dbc-smry',
  imports: [BLOCKS],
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
  protected readonly rows = new Loadable<DogStageRow[]>([]);
  protected readonly view = signal<'timeline' | 'map'>('timeline');

  private readonly rowOf = (id: number, rows: readonly DogStageRow[] = this.rows.value()) =>
    rows.findLast((it) => Number(it.dg_stg_id) === id);
  protected readonly about = computed((): LabelRow[] => {
    const { dg_no, dg_cd, gndr_nm, kennel } = this.rowOf(1) ?? {};
    return [
      ['Tag No', dg_no],
      ['Code', dg_cd],
      ['Gender', gndr_nm],
      ['Days in kennel', kennel || 1],
    ];
  });
  protected readonly stages = computed(() =>
    STAGES.map(({ id, on, at }) => {
      const row = this.rowOf(id);
      const isDone = row?.dg_sts === 'completed';
      return {
        name: `${row?.stg_nm ?? ''} (Stage-${id})`,
        isDone,
        rows: isDone ? ([[on, row.stg_dt] as const, ['Location', row[at]] as const] as LabelRow[]) : [],
        photos: isDone
          ? [
              { url: row.imge_url_tx, caption: 'Photo' },
              { url: row.knl_sts === 'completed' ? row.knl_img_url_tx : null, caption: 'In the kennel' },
            ]
          : [],
      };
    }),
  );
  protected readonly step = computed(() => nextStep(this.rows.value()));
  protected readonly places = computed(() => {
    const it = this.rows.value().at(0) ?? ({} as DogStageRow);
    return [
      { text: 'Captured Location', pin: 'maploc', at: pointOf({ lat: it.cptrd_lat, lng: it.cptrd_lng }) },
      {
        text: 'vaccinated Location',
        pin: 'map_marker',
        at: pointOf({ lat: it.strlzd_vcntd_lat, lng: it.strlzd_vcntd_lng }),
      },
      { text: 'Released Location', pin: 'gps', at: pointOf({ lat: it.rlsd_lat, lng: it.rlsd_lng }) },
    ];
  });

  constructor() {
    effect(() => {
      if (this.dog()) untracked(() => this.load());
    });
  }

  /** Opens the form for the dog's next step. Sends nothing if a colleague was quicker. */
  protected async goOn() {
    const step = this.step()!;
    const { dogId } = this.dog()!;
    const { dg_cd, dg_no } = this.rowOf(1) ?? {};
    const read = (reader: FreshReader) => reader.list<DogStageRow>(this.rte());
    const form: SavableForm = {
      ...formOf(dogId, step, this.rowOf(step.stage)),
      subheading: [dg_cd, dg_no].filter(Boolean).join(', '),
      parent: {
        seenVersion: this.rows.value,
        read,
        whyReadOnly: (rows: DogStageRow[]) =>
          isStored(step, this.rowOf(step.stage, rows))
            ? 'This stage is already saved. Nothing was sent this time.'
            : undefined,
      },
      arrivalCheck: () => ({
        run: async ({ photos }) => {
          const rows = await read(this.api.freshReader());
          return rows && namesAny(rows, photos) && { data: undefined };
        },
      }),
    };
    const saved = await this.modals.open<RecordFormComponent, Values>(RecordFormComponent, { form });
    // Show the step as completed at once: the reload might fail.
    if (saved) this.rows.value.update((rows) => withStep(rows, step, saved));
    await this.load();
  }

  private load() {
    return this.api.load(this.rows, this.rte());
  }

  private rte() {
    return route`anmlbrth/getdgdtls/${this.dog()!.dogId}`;
  }
}
