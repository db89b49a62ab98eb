import { Component, OnInit, computed, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { Loadable } from '@app/providers/loadable';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { GateAssesmentsComponent } from './gate-assesments.component';
import { nextGate } from './next-gate';
import { GATES, RoadGate, RoadGateSummary, isSameGate } from './road-gates.records';

/** The gates of a road. Only the last gate can be removed. */
@Component({
  selector: 'app-gates',
  imports: [BLOCKS],
  template: `
    <app-page heading="Road-Gate Mapping" [subheading]="road().rd_nm">
      <app-label-rows colon [rows]="about()" />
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
  protected readonly about = computed((): LabelRow[] => [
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
    const highest = this.gates.value().length
      ? await this.highest()
      : { gate_nm: 'Gate-0', rd_id, rd_nm, svm_id, svm_nm };
    if (!highest) return;
    const newgte = nextGate(highest.gate_nm ?? '');
    if (newgte) return this.change('add', newgte, { ...highest, newgte });
    const last = highest.gate_nm ? `the last one, ${highest.gate_nm},` : 'the last one';
    return this.messages.toast(`No gate can be added: ${last} has no number. Please tell your office.`, 8000);
  }

  protected async remove() {
    const highest = await this.highest();
    if (highest) await this.change('remove', highest.gate_nm || 'the last gate', highest);
  }

  private async change(what: 'add' | 'remove', name: string, gate: RoadGate & { newgte?: string }) {
    const isAdded = what === 'add';
    const done = isAdded ? 'added' : 'removed';
    const isIt = (it: RoadGate) => (isAdded ? it.gate_nm === name : isSameGate(it, gate));
    const isThere = (gates: readonly RoadGate[]) => gates.some(isIt);
    const changed = await this.records.change<readonly RoadGate[], unknown>({
      sender: this,
      record: {
        seenVersion: () => (isAdded ? [] : [gate]),
        read: (reader) => reader.list<RoadGate>(GATES, { post: gate }),
        whyReadOnly: (gates) => (isThere(gates) === isAdded ? `Already ${done}: ${name}.` : undefined),
        values: (gates) => ({ [name]: isThere(gates) }),
        describe: () => name,
      },
      newValues: { [name]: isAdded },
      action: {
        header: 'Confirm!',
        question: `Do you want to ${what}  ${name} for road ${gate.rd_nm ?? ''}`,
        confirmLabel: 'Okay',
        isDestructive: !isAdded,
      },
      request: () => [`wrkMnt/dashboard/${isAdded ? 'addgte' : 'rmvgte'}`, gate],
      name,
      done: `Gate successfully ${done}`,
      failed: `The gate could not be ${done}.`,
      // The default text asks for another tap, which would add or remove another gate.
      unconfirmedAdvice:
        'The server has not confirmed it. It may be done already. Look at the gates before you tap again.',
    });
    await this.load(changed && gate);
  }

  /** Returns the road's gate with the highest number. */
  private async highest(): Promise<RoadGate | undefined> {
    const [gate] = this.gates.value();
    const options = { overlay: true, failed: 'The last gate could not be found.' };
    const found = await this.api.list<RoadGate>('wrkMnt/dashboard/getmaxgteid', { post: gate, ...options });
    // Colleagues have removed all gates, so reload the list.
    if (found !== undefined && !found?.length) await this.load();
    return found?.[0];
  }

  private load(post: object = this.road()) {
    return this.api.load(this.gates, GATES, { post });
  }
}
