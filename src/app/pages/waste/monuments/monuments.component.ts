import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { RereadForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { parseAmount } from '@app/ui/sums';
import { Modals } from '@app/ui/page/modals';
import { onNewDay } from '@app/ui/shown-day';
import { Monument, MonumentDay } from './monuments.records';

const DAYS_ROUTE = 'admin/app/monuments/details';

/** The form for the weight of a monument's waste on one day. */
const createWeightForm = (monument: Monument, day: MonumentDay): RereadForm => ({
  name: `monument ${monument.mnmnt_id} ${day.dt}`,
  heading: monument.mnmnt_nm,
  submitLabel: 'save',
  whyReadOnly: sameId(day.edit_in, 1)
    ? undefined
    : `${day.frmtd_dt} ${parseAmount(day.rcvd_wt) ? `is already entered: ${day.rcvd_wt} MTs` : "can't be entered any more"}.`,
  record: { rcvd_wt: parseAmount(day.rcvd_wt) ? `${day.rcvd_wt}` : '' },
  // If the weight is 0, `procsd_in` says whether a user has entered it.
  storedValues: { rcvd_wt: parseAmount(day.rcvd_wt) || Number(day.procsd_in) ? `${day.rcvd_wt ?? 0}` : '' },
  about: () => [['Date', day.frmtd_dt]],
  fields: [
    {
      key: 'rcvd_wt',
      label: 'Recieved Waste (in MTs)',
      placeholder: "weight(MT's)",
      kind: 'number',
      max: 10_000,
      required: 'Enter the weight',
    },
  ],
  request: ({ rcvd_wt }) => [
    'admin/app/monuments/save/details',
    { mnmnt_id: monument.mnmnt_id, rcvd_wt, entry_dt: day.dt },
  ],
  texts: { done: 'Saved', hasDismissButton: true },
});

/** Waste received from a monument, by day. */
@Component({
  selector: 'app-monument-days',
  imports: [UI_COMPONENTS],
  template: `
    <app-page [heading]="monument().mnmnt_nm">
      <app-load-state [loadable]="days">
        @for (day of days.value(); track day.dt) {
          @if (sameId(day.edit_in, 1)) {
            <button type="button" class="app-row" (click)="enterWeight(day)">
              <span class="head">
                <strong>{{ day.frmtd_dt }}</strong>
                <span>{{ sameId(day.procsd_in, 0) ? '(NOT UPDATED)' : '' }} {{ day.day_nm }}</span>
              </span>
              <span
                >Recieved Waste (in MTs)
                <b>{{ parseAmount(day.rcvd_wt) ? day.rcvd_wt : 'Enter Weight' }}</b></span
              >
            </button>
          } @else {
            <div class="app-row">
              <span class="head">
                <strong>{{ day.frmtd_dt }}</strong>
                <span>{{ sameId(day.procsd_in, 0) ? '(NOT UPDATED)' : '' }} {{ day.day_nm }}</span>
              </span>
              @if (sameId(day.edit_in, 0)) {
                <span
                  >Recieved Waste (in MTs) <b>{{ day.rcvd_wt || 0 }}</b></span
                >
              }
            </div>
          }
        }
      </app-load-state>
    </app-page>
  `,
  styles: `
    .app-row {
      box-sizing: border-box;
    }
  `,
})
export class MonumentDaysComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);

  readonly monument = input.required<Monument>();
  protected readonly days = new Loadable<MonumentDay[]>([]);
  protected readonly sameId = sameId;
  protected readonly parseAmount = parseAmount;

  constructor() {
    onNewDay(() => this.load());
  }

  ngOnInit() {
    this.load();
  }

  private load() {
    return this.api.load(this.days, DAYS_ROUTE, { post: this.createRequestBody(), messageMs: 4000 });
  }

  private createRequestBody() {
    return { mnmnt_id: this.monument().mnmnt_id };
  }

  protected async enterWeight(day: MonumentDay) {
    const reread = async (reader: FreshReader) => {
      const latestDay = await reader.row<MonumentDay>(DAYS_ROUTE, ({ dt }) => dt === day.dt, {
        post: this.createRequestBody(),
        fallback: day,
      });
      return latestDay && createWeightForm(this.monument(), latestDay);
    };
    await this.modals.open(RecordFormComponent, {
      form: { ...createWeightForm(this.monument(), day), reread },
    });
    await this.load();
  }
}

@Component({
  selector: 'app-monuments',
  imports: [UI_COMPONENTS],
  template: `
    <app-page menu heading="MONUMENTS LIST" [subheading]="townName()" [(search)]="search" (entered)="load()">
      <p>
        Number of Museum & Monuments :
        <strong>{{ monuments.isKnown() ? monuments.value().length : '–' }}</strong>
      </p>
      <app-load-state
        [loadable]="monuments"
        [visibleRows]="visibleMonuments()"
        empty="No Museum & Monuments Attached to ULB"
      >
        @for (monument of visibleMonuments(); track monument.mnmnt_id) {
          <button type="button" class="app-row" (click)="open(monument)">
            <strong>{{ monument.mnmnt_nm || '–' }}</strong>
          </button>
        }
      </app-load-state>
    </app-page>
  `,
  styles: `
    p {
      margin: 12px 16px;
      text-transform: uppercase;
    }
    .app-row {
      text-transform: uppercase;
      min-height: 56px;
      justify-content: center;
    }
  `,
})
export default class MonumentsComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly workplace = inject(Session).workplace;

  protected readonly monuments = new Loadable<Monument[]>([]);
  protected readonly search = signal('');
  protected readonly visibleMonuments = computed(() =>
    searchRows(this.monuments.value(), this.search(), (it) => [it.mnmnt_nm]),
  );
  protected readonly townName = computed(() =>
    this.workplace()?.ulb_nm?.replace(/(^|\s)\p{Ll}/gu, (letter) => letter.toUpperCase()),
  );

  protected load() {
    return this.api.load(this.monuments, 'admin/app/monuments/list', { messageMs: 4000 });
  }

  protected open(monument: Monument) {
    return this.modals.open(MonumentDaysComponent, { monument });
  }
}
