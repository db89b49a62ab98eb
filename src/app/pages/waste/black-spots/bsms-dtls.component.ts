import { Component, computed, inject, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { isAt } from '@app/providers/api-service/roles';
import { Session } from '@app/providers/api-service/session';
import { Loaded } from '@app/providers/loaded';
import { Screens } from '@app/providers/screens';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { DayFiguresComponent } from '@app/ui/day-figures/day-figures.component';
import { localDay } from '@app/ui/days';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { AreaSpotCounts, BlackSpotCardCounts } from './black-spots.records';

/** How many black spots there were on a day, by town and by secretariat; a secretariat leads to its spots. */
@Component({
  selector: 'app-bsms-dtls',
  imports: [AreaTableComponent, DayFiguresComponent, PageComponent],
  template: `
    <app-page
      heading="Black Spot Counts"
      back="/app/tabs/tickets"
      [up]="isInside() ? leaveTown : undefined"
      [(search)]="search"
      (entered)="load()"
    >
      <app-day-figures
        heading="Black Spots"
        [max]="today"
        [of]="counts"
        [figures]="figures()"
        [(day)]="day"
        (confirmed)="load()"
        (refreshed)="load()"
      />
      <app-area-table
        [heading]="town() ? 'Sachivalayam wise BSMS' : 'ULB wise BSMS'"
        [within]="isInside() ? 'ULB : ' + town()!.ulb_nm : ''"
        [columns]="columns()"
        [of]="places"
        [rows]="places.value()"
        [search]="search()"
        (opened)="open($event)"
        (back)="leaveTown()"
      />
    </app-page>
  `,
})
export class BsmsStateUlbWseDtlsComponent {
  private readonly ask = inject(Ask);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  protected readonly today = localDay();
  protected readonly day = signal(this.today);
  protected readonly search = signal('');
  protected readonly counts = new Loaded<BlackSpotCardCounts[]>([]);
  protected readonly places = new Loaded<AreaSpotCounts[]>([]);

  /** The town that a user of the whole state has opened. */
  private readonly chosen = signal<AreaSpotCounts | undefined>(undefined);
  protected readonly town = computed(() => {
    const own = this.session.workplace();
    return this.chosen() ?? (own?.ulb_id ? own : undefined);
  });
  protected readonly isInside = computed(() => !!this.chosen() && isAt('state', this.session.role()));

  protected readonly columns = computed((): AreaColumn<AreaSpotCounts>[] => [
    this.town() ? ['Sachivalayam', 'svm_nm'] : ['ULB', 'ulb_nm'],
    ['Total', 'ttl_blck_spt_ct'],
    ['Active', 'blck_spt_ct'],
    ['Green', 'ttl_grn_blck_spt_ct'],
  ]);
  protected readonly figures = computed((): Figure[] => {
    const its = this.counts.value().at(0);
    const figure = (label: string, key: keyof BlackSpotCardCounts) => ({
      label,
      value: its && (its[key] ?? 0),
    });
    return [
      figure('Master Blackspots', 'ttl_blck_spt_ct'),
      figure('Active Blackspots', 'blck_spt_ct'),
      figure('Greenspots', 'ttl_grn_blck_spt_ct'),
      figure('Attended', 'atnd_ct'),
      figure('Pending', 'pndng_ct'),
      figure('Rejected', 'rjct_ct'),
      figure(this.town() ? 'SVMs attended' : 'ULBs attended', 'ulb_atnd'),
      figure(this.town() ? 'SVMs not attended' : 'ULBs not attended', 'nt_atnd_cnt'),
    ];
  });

  protected load() {
    const ulb_id = this.town()?.ulb_id ?? null;
    const post = { svm_id: null, rd_id: [], blck_spt_ctgry_id: [], ulb_id, date: this.day() };
    this.ask.load(this.counts, 'blckspt/blackspot/roads/counts/state', { post, refused: '' });
    const rte = ulb_id ? 'blckspt/blackspot/svms/counts' : 'blckspt/blackspot/ulbs/counts';
    return this.ask.load(this.places, rte, { post, ms: 4000 });
  }

  protected open(place: AreaSpotCounts) {
    const town = this.town();
    if (!town) return this.show(place);
    const { svm_id, svm_nm } = place;
    const { ulb_id, ulb_nm } = town;
    return this.screens.open('/BlackSpotMonitoring', { svm_id, svm_nm, ulb_id, ulb_nm });
  }

  protected leaveTown = () => this.show();

  private show(town?: AreaSpotCounts) {
    this.chosen.set(town);
    this.search.set('');
    return this.load();
  }
}
