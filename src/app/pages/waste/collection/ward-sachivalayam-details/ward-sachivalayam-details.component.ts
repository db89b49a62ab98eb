import { Component, computed, inject, viewChildren } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { Session } from '@app/providers/api-service/session';
import { SvmItem } from '@app/providers/api-service/session.records';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { SecretariatGates } from '../collection.records';
import { CoverageCardComponent } from '../coverage-card/coverage-card.component';

addIcons({ chevronForward });

/** How many gates are covered in each of the user's secretariats. */
@Component({
  selector: 'app-ward-sachivalayam-details',
  imports: [UI_COMPONENTS, CoverageCardComponent],
  template: `
    <app-page menu heading="Ward Secretariats" (entered)="reloadCards()">
      <app-coverage-card
        *appVirtualFor="let svm of svms(); track 'svm_id'; height: 320"
        heading="Door to Door Collection"
        [svm]="svm"
      >
        <button type="button" (click)="open(svm)">
          {{ svm.svm_nm }}
          <ion-icon name="chevron-forward" aria-hidden="true" />
        </button>
      </app-coverage-card>
      @if (!svms().length) {
        <app-empty-state text="No secretariat belongs to your position." />
      }
    </app-page>
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      width: 100%;
      min-height: 56px;
      padding: 8px 16px;
      border-bottom: 1px solid var(--app-line);
      font-weight: 700;
      color: var(--ion-color-primary);
      background: var(--app-success-soft);
    }
  `,
})
export default class WardSachivalayamDetailsComponent {
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  private readonly cards = viewChildren(CoverageCardComponent);
  protected readonly svms = computed(() => this.session.workplace()?.svmData ?? []);

  protected reloadCards() {
    for (const { coverage } of this.cards()) if (!coverage.pendingRequest) coverage.reload?.();
  }

  protected open(svm: SvmItem) {
    const gates: SecretariatGates = { svm };
    return this.screens.open('/app/tabs/d2dcollections/garbageDtls', gates);
  }
}
