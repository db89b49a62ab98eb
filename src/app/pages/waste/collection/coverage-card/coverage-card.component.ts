import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { SvmItem } from '@app/providers/api-service/session.records';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { newlyOpenedRecord, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { onNewDay } from '@app/ui/shown-day';
import { GateCoverageCounts, SecretariatGates } from '../collection.records';
import { createCoverageRows } from './coverage';

/** Shows how many gates the waste collection has covered. */
@Component({
  selector: 'app-coverage-card',
  imports: [UI_COMPONENTS],
  template: `
    <ion-card>
      <ng-content />
      <app-load-state [loadable]="coverage">
        <h2>
          <img alt="" src="assets/app-icons/garbage-truck.png" />
          {{ heading() || coverage.value()?.svm_nm }}
        </h2>
        <dl>
          @for (row of coverageRows(); track row.label) {
            <div>
              <dt>
                {{ row.label }} <span>{{ row.percent }}</span>
              </dt>
              <dd [style.--length]="row.counts.length">
                {{ row.counts }}
                <small>Covered/<wbr />Total</small>
              </dd>
            </div>
          }
        </dl>
      </app-load-state>
    </ion-card>
  `,
  styleUrl: './coverage-card.component.css',
})
export class CoverageCardComponent {
  private readonly api = inject(Api);
  private readonly currentSvm = inject(CurrentSecretariat).svm;
  private readonly openedGates = openedRecord<'/app/tabs/d2dcollections/garbageDtls'>();
  private readonly newlyOpenedGates = newlyOpenedRecord<SecretariatGates>();

  /** The card's heading. Default: the secretariat's name. */
  readonly heading = input('');
  /** The secretariat to show. Default: the one that the screen was opened with, or `CurrentSecretariat`. */
  readonly svm = input<SvmItem>();

  readonly coverage = new Loadable<GateCoverageCounts | undefined>(undefined);
  protected readonly coverageRows = computed(() => createCoverageRows(this.coverage.value() ?? {}));

  private readonly svmOfCard = computed(
    () => this.svm() ?? this.openedGates()?.svm ?? this.currentSvm() ?? { svm_id: 0, svm_qdrn_cd: '0' },
  );

  constructor() {
    effect(() => {
      const counts = this.svm() ? undefined : this.newlyOpenedGates()?.handlerData?.[0];
      const svm = this.svmOfCard();
      untracked(() => (counts ? this.coverage.setData(counts) : this.load(svm)));
    });
    onNewDay(() => this.load(this.svmOfCard()));
  }

  private load({ svm_id, svm_qdrn_cd }: Pick<SvmItem, 'svm_id' | 'svm_qdrn_cd'>) {
    return this.api.load(this.coverage, route`wf/workMontoring/fechdata/${svm_id}/${svm_qdrn_cd}`, {
      post: { hndlr_tx: 'door_to_door_collection' },
      convert: (counts: GateCoverageCounts[] | null) => counts?.[0],
    });
  }
}
