import { Component, input, output } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PlantDay, PlantRecord } from './plants.records';
import { isLiquid, wasteLeftOrZero } from './weights';

@Component({
  selector: 'app-day-cards',
  imports: [UI_COMPONENTS],
  template: `
    <ng-container *appVirtualFor="let day of days(); track 'frmtd_dt'; height: 140">
      @if (canEnterWeights() && day === days()[0]) {
        <button type="button" class="app-row" (click)="opened.emit(day)">
          <span class="head">
            <strong>{{ day.frmtd_dt }}</strong> <span>{{ describeStatus(day) }} {{ day.day_nm }}</span>
          </span>
          <app-figure-cards [figures]="figuresOf(day)" />
        </button>
      } @else {
        <div class="app-row">
          <span class="head">
            <strong>{{ day.frmtd_dt }}</strong> <span>{{ describeStatus(day) }} {{ day.day_nm }}</span>
          </span>
          <app-figure-cards [figures]="figuresOf(day)" />
        </div>
      }
    </ng-container>
  `,
  styles: `
    .app-row {
      box-sizing: border-box;
    }
  `,
  // Makes the list focusable, so that the keyboard can scroll it.
  host: { tabindex: '0' },
})
export class DayCardsComponent {
  readonly days = input.required<readonly PlantDay[]>();
  readonly plant = input.required<Pick<PlantRecord, 'plnt_ctgry_id'> | undefined>();
  /** Whether the user can enter the weights of the latest day. */
  readonly canEnterWeights = input(false);
  readonly opened = output<PlantDay>();

  protected describeStatus({ procsd_in, ulb_ct }: PlantDay) {
    if (!Number(procsd_in)) return '(NOT UPDATED)';
    return Number(ulb_ct) > 1 ? `${ulb_ct} ULBs UPDATED` : '';
  }

  protected figuresOf(day: PlantDay): Figure[] {
    const unit = `(in ${isLiquid(this.plant()) ? 'MLD' : 'MTs'})`;
    return [
      { label: `Recieved Waste\n${unit}`, value: day.gnrtd_wt || 0 },
      { label: `Processed waste\n${unit}`, value: day.prcsnd_wt || 0 },
      { label: 'Unprocessed waste\n(Left over )', value: wasteLeftOrZero(day.unprcsd_wt) },
    ];
  }
}
