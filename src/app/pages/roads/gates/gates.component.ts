import { Component, OnInit, computed, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { GateAssesmentsComponent } from './gate-assesments.component';
import { incrementGateName } from './next-gate';
import { GATES_ROUTE, RoadGate, RoadGateSummary, isSameGate } from './road-gates.records';

/** The gates of a road. Only the last gate can be removed. */
@Component({
  selector: 'app-gates',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Road-Gate Mapping" [subheading]="road().rd_nm">
      <app-label-rows hasColons [rows]="summaryRows()" />
      @if (gates.isKnown()) {
        <div class="app-buttons">
          <ion-button (click)="add()">Add Gate</ion-button>
          @if (gates.value().length) {
            <ion-button fill="outline" (click)="remove()">Remove Gate</ion-button>
          }
        </div>
      }
      <app-load-state [loadable]="gates" empty="No Gates for current road">
        <h2 class="app-heading">Mapped Gates:</h2>
        @for (gate of gates.value(); track gate.gate_id) {
          <button type="button" class="app-row" (click)="open(gate)">
            <span>
              {{ $index + 1 }}. Gate Name (Assesments mapped):
              <strong>{{ gate.gate_nm || '–' }} ({{ gate.asmntcnt }})</strong>
            </span>
          </button>
        }
      </app-load-state>
    </app-page>
  `,
  styleUrl: './road-gates.css',
})
export class GatesComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly road = input.required<RoadGateSummary>();

  protected readonly gates = new Loadable<RoadGate[]>([]);
  protected readonly summaryRows = computed((): LabelRow[] => [
    ['Sachivalayam Name', this.road().svm_nm || 'N/A'],
    ['Road ID', this.road().rd_id || 'N/A'],
    ['Total Gates', this.gates.isKnown() ? this.gates.value().length : '–'],
  ]);

  ngOnInit() {
    return this.load();
  }

  protected async open(gate: RoadGate) {
    await this.modals.open(GateAssesmentsComponent, { gate });
    await this.load();
  }

  protected async add() {
    const { rd_id, rd_nm, svm_id, svm_nm } = this.road();
    const highestGate = this.gates.value().length
      ? await this.readHighestGate()
      : { gate_nm: 'Gate-0', rd_id, rd_nm, svm_id, svm_nm };
    if (!highestGate) return;
    const newgte = incrementGateName(highestGate.gate_nm ?? '');
    if (newgte) return this.change('add', newgte, { ...highestGate, newgte });
    const lastGateText = highestGate.gate_nm ? `the last one, ${highestGate.gate_nm},` : 'the last one';
    return this.messages.toast(
      `No gate can be added: ${lastGateText} has no number. Please tell your office.`,
      8000,
    );
  }

  protected async remove() {
    const highestGate = await this.readHighestGate();
    if (highestGate) await this.change('remove', highestGate.gate_nm || 'the last gate', highestGate);
  }

  private async change(action: 'add' | 'remove', name: string, gate: RoadGate & { newgte?: string }) {
    const isAdded = action === 'add';
    const doneVerb = isAdded ? 'added' : 'removed';
    const isChangedGate = (it: RoadGate) => (isAdded ? it.gate_nm === name : isSameGate(it, gate));
    const isInList = (gates: readonly RoadGate[]) => gates.some(isChangedGate);
    const changed = await this.records.change<readonly RoadGate[], unknown>({
      sender: this,
      record: {
        seenVersion: () => (isAdded ? [] : [gate]),
        reread: (reader) => reader.list<RoadGate>(GATES_ROUTE, { post: gate }),
        whyReadOnly: (gates) => (isInList(gates) === isAdded ? `Already ${doneVerb}: ${name}.` : undefined),
        values: (gates) => ({ [name]: isInList(gates) }),
        describe: () => name,
      },
      newValues: { [name]: isAdded },
      action: {
        heading: 'Confirm!',
        question: `Do you want to ${action}  ${name} for road ${gate.rd_nm ?? ''}`,
        confirmLabel: 'Okay',
        isDestructive: !isAdded,
      },
      request: () => [`wrkMnt/dashboard/${isAdded ? 'addgte' : 'rmvgte'}`, gate],
      messageHeading: name,
      done: `Gate successfully ${doneVerb}`,
      failed: `The gate could not be ${doneVerb}.`,
      // The default text asks for another tap, which would add or remove another gate.
      unconfirmedAdvice:
        'The server has not confirmed it. It may be done already. Look at the gates before you tap again.',
    });
    await this.load(changed && gate);
  }

  /** Returns the road's gate with the highest number. */
  private async readHighestGate(): Promise<RoadGate | undefined> {
    const [gate] = this.gates.value();
    const options = { overlay: true, failed: 'The last gate could not be found.' };
    const found = await this.api.list<RoadGate>('wrkMnt/dashboard/getmaxgteid', { post: gate, ...options });
    // Colleagues have removed all gates, so reload the list.
    if (found !== undefined && !found?.length) await this.load();
    return found?.[0];
  }

  private load(post: object = this.road()) {
    return this.api.load(this.gates, GATES_ROUTE, { post });
  }
}
