import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { Api } from '@app/providers/api-service/api';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/compare';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { iconOf } from './plant-icons';
import { CategorySummary } from './plants.records';
import { sumWeights } from './weights';

addIcons({ chevronForward });

const formatTotal = (total: number) => total.toLocaleString('en-US', { maximumFractionDigits: 3 });

/** Labels of the three totals, by the plants' category. */
const WEIGHT_LABELS: Record<number, [received: string, processed: string, left: string]> = {
  1: ['Waste Received', 'Waste Treated', 'Balance to be Treated'],
  2: ['Existing Legacy Waste at dumpsite', 'Processed Today', 'Balance at dumpsite'],
  3: ['Processed Yesterday', 'Processed Today', 'Remaining'],
};

/** Today's weights of all plants in the state, by category. */
@Component({
  selector: 'app-wp-state-home',
  imports: [UI_COMPONENTS],
  template: `
    <app-page menu heading="Waste Management" [subheading]="townName()" (entered)="load()">
      <app-load-state [loadable]="summary" empty="No plants yet">
        @for (category of cards(); track category.name) {
          <ion-card>
            <h2><ion-icon [name]="category.icon" aria-hidden="true" /> {{ category.name }}</h2>
            @for (option of category.options; track $index) {
              @if (option.name) {
                <h3>{{ option.name }}</h3>
              }
              <app-figure-cards [figures]="option.figures" />
              @for (plant of option.plants; track plant.hndlr_tx) {
                <button type="button" (click)="screens.open('/wastemanagment/selectplant', plant)">
                  {{ plant.plnt_type_nm }} <ion-icon name="chevron-forward" aria-hidden="true" />
                </button>
              }
            }
          </ion-card>
        }
      </app-load-state>
    </app-page>
  `,
  styles: `
    ion-card {
      padding: 12px 8px 4px;
    }
    h2,
    h3 {
      margin: 0 8px 8px;
      font-size: 1.125rem;
      font-weight: 700;
    }
    h3 {
      font-size: 1rem;
    }
    h2 ion-icon {
      vertical-align: -3px;
    }
    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      width: 100%;
      min-height: 52px;
      padding: 4px 8px;
      border-top: 1px solid var(--app-line);
      font-weight: 600;
    }
  `,
})
export default class WpStateHomeComponent {
  private readonly api = inject(Api);
  private readonly session = inject(Session);
  protected readonly screens = inject(Screens);

  protected readonly summary = new Loadable<CategorySummary[]>([]);
  protected readonly townName = computed(() =>
    this.session.account()?.clnts?.at(0)?.ulb_id ? this.session.workplace()?.ulb_nm : undefined,
  );
  protected readonly cards = computed(() =>
    this.summary.value().map(({ plnt_ctgry_id, plnt_ctgry_nm, options }) => ({
      name: plnt_ctgry_nm,
      icon: iconOf({ plnt_ctgry_id }),
      options: (options ?? []).map(({ wste_typ_nm, wste_unt_nm, plants }) => {
        const { received, processed, left } = sumWeights(plants ?? []);
        const labels = WEIGHT_LABELS[plnt_ctgry_id] ?? [];
        return {
          name: sameId(plnt_ctgry_id, 2) ? '' : wste_typ_nm,
          plants: WEIGHT_LABELS[plnt_ctgry_id] ? plants : [],
          figures: labels.map((label, i): Figure => {
            const value = `${formatTotal([received, processed, left][i])} ${wste_unt_nm ?? ''}`.trim();
            return { label, value };
          }),
        };
      }),
    })),
  );

  protected load() {
    return this.api.load(this.summary, 'admin/app/wasteprocessing/dep-summary', { messageMs: 4000 });
  }
}
