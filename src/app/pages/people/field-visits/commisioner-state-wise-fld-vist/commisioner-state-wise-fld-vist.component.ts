import { Component, computed, inject, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere, opened } from '@app/providers/screens';
import { VISIT_CLASSES, VisitClass, visitClasses, visitFigures } from '@app/town/visit-classes';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { DayFiguresComponent } from '@app/ui/day-figures/day-figures.component';
import { localDay } from '@app/ui/days';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { CmsnrVisitItem } from '../field-visits.records';

const isAway = ({ excptn_ky }: CmsnrVisitItem) => Number(excptn_ky) > 0;
const classesOf = (row: CmsnrVisitItem) => visitClasses(row, isAway(row));

/** Which commissioners were out on a day. Each figure shows those it counts; a name leads to the visits. */
@Component({
  selector: 'app-commisioner-state-wise-fld-vist',
  imports: [AreaTableComponent, DayFiguresComponent, PageComponent],
  template: `
    <app-page heading="Field Visits" back="/app/tabs/tickets" [(search)]="search">
      <app-day-figures
        heading="Commissioners"
        [max]="today()"
        [of]="rows"
        [figures]="figures()"
        [(day)]="day"
        (confirmed)="load()"
        (refreshed)="load()"
      />
      <app-area-table
        heading="ULB wise field visit"
        [columns]="columns"
        [of]="rows"
        [rows]="shown()"
        [search]="search()"
        (opened)="open($event)"
      />
    </app-page>
  `,
})
export class CommisionerStateWiseFldVistComponent {
  private readonly ask = inject(Ask);
  private readonly screens = inject(Screens);
  /** Which of the figures was tapped on the dashboard, counted from 1. */
  private readonly opened = opened<{ card?: number }>();

  protected readonly today = localDay;
  protected readonly day = chosenHere(localDay);
  protected readonly search = signal('');
  private readonly chosen = chosenHere((): VisitClass | undefined => {
    const from = this.opened();
    return from && VISIT_CLASSES[(from.card || 1) - 1];
  });

  protected readonly rows = new Loaded<CmsnrVisitItem[] | undefined>(undefined);
  protected readonly shown = computed(() => {
    const chosen = this.chosen() ?? 'all';
    return (this.rows.value() ?? []).filter((row) => classesOf(row).includes(chosen));
  });
  protected readonly figures = computed((): Figure[] => {
    const rows = this.rows.value();
    return visitFigures(rows ?? [], classesOf).map(({ of, label, value }) => ({
      label,
      value: rows && value,
      wide: of === 'all',
      chosen: of === this.chosen(),
      tap: () => this.chosen.set(of),
    }));
  });
  protected readonly columns: AreaColumn<CmsnrVisitItem>[] = [
    ['ULB', 'ulb_nm'],
    ['Visits', 'visits'],
    ['Leave / Exception', (row) => (isAway(row) && row.dscn_tx !== 'NULL' ? row.dscn_tx : '')],
  ];

  ionViewWillEnter() {
    this.load();
  }

  protected load() {
    return this.ask.load(this.rows, 'CmsnrVst/allcmsnrs', {
      post: { date: this.day() },
      as: (rows: CmsnrVisitItem[] | null) => [...(rows ?? [])].sort(byName),
    });
  }

  protected open(data: CmsnrVisitItem) {
    return this.screens.open('/app/tabs/commisioners/field/visit/ulb-wise', { data, date: this.day() });
  }
}

const byName = (a: CmsnrVisitItem, b: CmsnrVisitItem) =>
  (a.ulb_nm ?? '').localeCompare(b.ulb_nm ?? '', undefined, { sensitivity: 'accent' });
