import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import removeCircle from '@icons/remove-circle.svg';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { sameId } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { ChoicesComponent } from '@app/ui/search-select/choices.component';
import {
  GATES_ROUTE,
  GateAssessment,
  RoadAssessmentOption,
  RoadGate,
  isSameGate,
} from './road-gates.records';

addIcons({ removeCircle });

const GATE_ASSESSMENTS_ROUTE = 'wrkMnt/dashboard/getgtewseasmnt';
/** Route that lists the assessments on the gate's road that have no gate yet. */
const ASSESSMENTS_WITHOUT_GATE_ROUTE = 'wrkMnt/dashboard/getasmntforslctdrd';
type AssessmentId = GateAssessment['asmnt_id'];

/** States of an assessment, worded as messages to the user. */
const AT_THIS_GATE = 'This assessment is already at this gate.';
const AT_NO_GATE = 'This assessment was already removed from this gate.';
const AT_ANOTHER_GATE = 'This assessment is already at another gate.';

/** The property assessments of a gate. The first one is the primary assessment. */
@Component({
  selector: 'app-gate-assesments',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Assesments Mapping" [subheading]="gate().gate_nm">
      <app-label-rows hasColons [rows]="summaryRows()" />
      <ion-button class="app-next" expand="block" (click)="add()">Add Assesments</ion-button>
      <app-load-state [loadable]="assessments" empty="No Assesments for current Gate">
        <h2 class="app-heading">Mapped Assesments:</h2>
        @for (it of assessments.value(); track it.asmnt_id) {
          <div class="app-row line">
            <span>
              {{ $index + 1 }}. Assesment Number : {{ it.asmnt_nu }} -{{ $first ? 'Primary' : 'Secondary' }}
              Assesment
            </span>
            <ion-button
              fill="clear"
              color="danger"
              [attr.aria-label]="'Remove ' + (it.asmnt_nu ?? '')"
              (click)="remove(it)"
            >
              <ion-icon slot="icon-only" name="remove-circle" aria-hidden="true" />
            </ion-button>
          </div>
        }
      </app-load-state>
    </app-page>
  `,
  styleUrl: './road-gates.css',
})
export class GateAssesmentsComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly gate = input.required<RoadGate>();

  protected readonly assessments = new Loadable<GateAssessment[]>([]);
  private readonly search = signal('');
  protected readonly summaryRows = computed((): LabelRow[] => [
    ['Sachivalayam Name', `${this.gate().svm_nm || 'N/A'} ${this.gate().gate_nm || 'N/A'}`],
    ['Road Name', this.gate().rd_nm || 'N/A'],
    ['Total Assesments', this.assessments.isKnown() ? this.assessments.value().length : '–'],
  ]);

  ngOnInit() {
    return this.load();
  }

  protected async add() {
    const { gate_id: gt_id, gate_nm, rd_id, rd_nm, svm_nm } = this.gate();
    const options = await this.api.list<RoadAssessmentOption>(ASSESSMENTS_WITHOUT_GATE_ROUTE, {
      post: this.gate(),
      overlay: true,
      failed: 'The assessments of this road could not be loaded.',
    });
    if (options === undefined) return;
    await this.modals.open(ChoicesComponent, {
      heading: 'Assesment-Gate Mapping',
      subheading: `Road Name:${rd_nm ?? ''}\nGate:${gate_nm ?? ''}`,
      options: signal(options.map(({ asmnt_id, asmnt_nu }) => ({ id: String(asmnt_id), name: asmnt_nu }))),
      search: this.search,
      empty: 'No Assesments for current road',
      submit: async (id?: string) => {
        const option = options.find(({ asmnt_id }) => String(asmnt_id) === id);
        if (!option) {
          this.messages.toast('Please select assesment number', 3000);
          return false;
        }
        const { asmnt_id, asmnt_nu } = option;
        const body = { slctdasmnt: asmnt_id, gt_id, rd_id, rd_nm, svm_nm };
        return this.saveMapping(
          `add  ${asmnt_nu ?? ''} for gate ${gate_nm ?? ''}`,
          'mpasmnt',
          body,
          asmnt_id,
        );
      },
    });
  }

  protected async remove({ asmnt_id, asmnt_nu, gate_id: gt_id, rd_id, rd_nm, svm_nm }: GateAssessment) {
    const body = { asmnt_id, gt_id, rd_id, rd_nm, svm_nm };
    await this.saveMapping(
      `remove  ${asmnt_nu ?? ''} for road ${rd_nm ?? ''}`,
      'rmvunmpasmntgte',
      body,
      asmnt_id,
    );
  }

  private async saveMapping(
    actionText: string,
    rte: 'mpasmnt' | 'rmvunmpasmntgte',
    body: object,
    asmnt_id: AssessmentId,
  ) {
    const [stateBefore, stateAfter, doneVerb] =
      rte === 'mpasmnt'
        ? ([AT_NO_GATE, AT_THIS_GATE, 'mapped'] as const)
        : ([AT_THIS_GATE, AT_NO_GATE, 'unmapped'] as const);
    const key = `${asmnt_id}`;
    const sent = await this.records.change({
      sender: this,
      record: {
        seenVersion: () => stateBefore,
        reread: (reader) => this.rereadState(asmnt_id, stateBefore, reader),
        whyReadOnly: (state) => (state === stateBefore ? undefined : state),
        values: (state) => ({ [key]: state }),
        describe: () => '',
      },
      newValues: { [key]: stateAfter },
      action: {
        heading: 'Confirm!',
        question: `Do you want to ${actionText}`,
        confirmLabel: 'Okay',
        isDestructive: stateAfter === AT_NO_GATE,
      },
      request: () => [`wrkMnt/dashboard/${rte}`, body],
      done: `Assesment successfully ${doneVerb}`,
      failed: `The assessment could not be ${doneVerb}.`,
    });
    this.load(sent && body);
    return !!sent;
  }

  /** Returns a message that says where the assessment is now, such as `AT_THIS_GATE`. */
  private async rereadState(
    asmnt_id: AssessmentId,
    stateBefore: string,
    reader: FreshReader,
  ): Promise<string | undefined> {
    const [post, shownRow] = [this.gate(), { asmnt_id }];
    const [gates, atThisGate, atNoGate] = await Promise.all([
      reader.list<RoadGate>(GATES_ROUTE, { post, fallback: [post] }),
      reader.list<{ asmnt_id?: AssessmentId }>(GATE_ASSESSMENTS_ROUTE, {
        post,
        fallback: stateBefore === AT_THIS_GATE ? [shownRow] : [],
      }),
      reader.list<{ asmnt_id?: AssessmentId }>(ASSESSMENTS_WITHOUT_GATE_ROUTE, {
        post,
        fallback: stateBefore === AT_NO_GATE ? [shownRow] : [],
      }),
    ]);
    if (!gates || !atThisGate || !atNoGate) return undefined;
    if (!gates.some((gate) => isSameGate(gate, post)))
      return `${post.gate_nm || 'This gate'} was already removed.`;
    const isSameAssessment = (row: { asmnt_id?: AssessmentId }) => sameId(row.asmnt_id, asmnt_id);
    if (atThisGate.some(isSameAssessment)) return AT_THIS_GATE;
    return atNoGate.some(isSameAssessment) ? AT_NO_GATE : AT_ANOTHER_GATE;
  }

  private load(post: object = this.gate()) {
    return this.api.load<GateAssessment[]>(this.assessments, GATE_ASSESSMENTS_ROUTE, {
      post,
      convert: (rows) => (rows ?? []).filter(({ asmnt_id }) => asmnt_id),
    });
  }
}
