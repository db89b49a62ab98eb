import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import filter from '@icons/filter.svg';
import mapOutline from '@icons/map-outline.svg';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import type { Flag } from '@app/providers/api-service/session.records';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { Drafts } from '@app/providers/forms/drafts';
import { Loadable, removeRows } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import type { Values } from '@app/ui/fields/fields';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { Modals } from '@app/ui/page/modals';
import { BlackSpotSummary } from '@app/town/handed.records';
import {
  BlackSpotCardCounts,
  Spot,
  SpotCategory,
  SpotRoad,
  SpotRow,
  SpotToEdit,
  SpotsCard,
  SpotsRequest,
} from './black-spots.records';
import { begunToday } from './inspection';
import { InspectionComponent } from './inspection.component';
import { SpotCardComponent } from './spot-card.component';
import { Grouping, MEANT, SpotGroup, groupsOf, spotsOf } from './spots';
import { ALL_SPOTS, SpotsFilter, SpotsFilterComponent } from './spots-filter.component';
import { SpotsMapComponent } from './spots-map.component';
import { SPOTS, StoredSpots } from './stored-spots';

addIcons({ add, filter, mapOutline, refresh });

/** A line in the list: a black spot, or a group's heading. */
interface Line {
  key: string;
  number?: number;
  group: SpotGroup;
  spot?: Spot;
}

/** A secretariat's black spots, with today's inspections. */
@Component({
  selector: 'app-bsms-home',
  imports: [BLOCKS, SpotCardComponent],
  templateUrl: './bsms-home.component.html',
  styleUrl: './bsms-home.component.css',
})
export default class BsmsHomeComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly stored = inject(StoredSpots);
  private readonly drafts = inject(Drafts);
  private readonly inUse = inject(CurrentSecretariat);
  /** The secretariat that the user has tapped on the screen "Black Spot Counts". */
  protected readonly handed = openedRecord<'/BlackSpotMonitoring'>();

  protected readonly isLedTo = computed(() => this.screens.isLedTo('/BlackSpotMonitoring'));

  protected readonly counts = new Loadable<BlackSpotCardCounts[]>([]);
  protected readonly spots = new Loadable<Spot[]>([]);
  private readonly roads = new Loadable<SpotRoad[]>([]);
  private readonly categories = new Loadable<SpotCategory[]>([]);

  /** Ids of the spots with an unsent draft of today's inspection. */
  protected readonly begun = signal<ReadonlySet<string>>(new Set());
  protected readonly card = rememberedChoice<SpotsCard>(() => 'Total');
  private listedCard?: SpotsCard;
  protected readonly grouping = rememberedChoice<Grouping>(() => 'road');
  protected readonly filter = rememberedChoice<SpotsFilter>(() => ALL_SPOTS);

  private readonly svm = computed(() => this.handed() ?? this.inUse.svm());
  /** Users of a whole town must choose a secretariat before they can add a spot. */
  protected readonly mayAdd = computed(
    () => isSet(this.session.role()?.bsms_add_in) && Number(this.svm()?.svm_id) > 0,
  );
  protected readonly place = computed(() => {
    const town = this.handed()?.ulb_nm ?? this.session.workplace()?.ulb_nm;
    // No line break before the number in names such as "Gandhi Nagar-1".
    const svm = this.svm()?.svm_nm?.replace(/-(?=\d+$)/, '-\u2060');
    return [town && `ULB - ${town}`, svm && `WS - ${svm}`].filter(Boolean).join(',\n');
  });
  protected readonly filtered = computed(() => {
    const { roads, categories } = this.filter();
    const names = [...roads.map(({ rd_nm }) => rd_nm), ...categories.map((it) => it.blck_spt_ctgry_nm)];
    return names.join(', ');
  });
  protected readonly allSpots = ALL_SPOTS;
  private readonly filterBody = computed(() => ({
    svm_id: this.handed()?.svm_id ?? this.inUse.id(),
    rd_id: this.filter().roads.map(({ rd_id }) => rd_id),
    blck_spt_ctgry_id: this.filter().categories.map(({ blck_spt_ctgry_id }) => blck_spt_ctgry_id),
  }));

  protected readonly figures = computed((): Figure[] => {
    const counts = this.counts.value().at(0);
    const figure = (card: SpotsCard, label: string, key: keyof BlackSpotCardCounts): Figure => ({
      label,
      value: counts ? (counts[key] ?? 0) : '–',
      isSelected: this.card() === card,
      onTap: () => this.choose(card),
    });
    return [
      figure('Total', 'Master Blackspots', 'ttl_blck_spt_ct'),
      figure('Active', 'Active Blackspots', 'blck_spt_ct'),
      figure('Green', 'Greenspots', 'ttl_grn_blck_spt_ct'),
      figure('Attended', 'Attended', 'atnd_ct'),
      figure('Pending', 'Pending', 'pndng_ct'),
      figure('Rejected', 'Rejected', 'rjct_ct'),
    ];
  });

  protected readonly lines = computed((): Line[] =>
    groupsOf(this.spots.value(), this.grouping()).flatMap((group, i) => [
      { key: `group ${group.id}`, number: i + 1, group },
      ...group.spots.map((spot) => ({ key: `spot ${spot.blck_spt_id}`, group, spot })),
    ]),
  );
  protected readonly heightOf = ({ spot }: Line) => (!spot ? 56 : isSet(spot.sbmt_in) ? 780 : 335);

  protected load() {
    const listed = this.loadCountsAndSpots();
    this.api.load(this.roads, 'blckspt/blackspot/roads/list', { quiet: true });
    this.api.load(this.categories, 'blckspt/blackspot/category/list', { quiet: true });
    return listed;
  }

  private async findBegun() {
    this.begun.set(begunToday(await this.drafts.names()));
  }

  private loadCountsAndSpots() {
    this.loadCounts();
    return this.loadSpots();
  }

  private loadCounts() {
    this.api.load(this.counts, 'blckspt/blackspot/roads/counts', { post: this.filterBody(), quiet: true });
  }

  private loadSpots() {
    this.findBegun();
    const card = this.card();
    // Most cards send the same request, so the list would show the previous card's spots until the reply comes.
    if (card !== this.listedCard) this.spots.clear();
    this.listedCard = card;
    const post: SpotsRequest = { ...this.filterBody(), slctCard: card === 'Rejected' ? card : 'Total' };
    return this.api.load<Spot[], SpotRow[]>(this.spots, SPOTS, {
      post,
      convert: (rows) => spotsOf((rows ?? []).filter(MEANT[card] ?? (() => true))),
    });
  }

  private choose(card: SpotsCard) {
    this.card.set(card);
    this.loadSpots();
    this.loadCounts();
  }

  protected async openFilter() {
    const chosen = await this.modals.open<SpotsFilterComponent, SpotsFilter>(SpotsFilterComponent, {
      roads: this.roads,
      categories: this.categories,
      filter: this.filter(),
    });
    if (chosen) await this.narrow(chosen);
  }

  protected narrow(filter: SpotsFilter) {
    this.filter.set(filter);
    return this.loadCountsAndSpots();
  }

  protected openMap() {
    return this.modals.open(SpotsMapComponent, { spots: this.spots, narrow: () => this.openFilter() });
  }

  protected async inspect(spot: Spot) {
    const entered = await this.modals.open<InspectionComponent, Values>(InspectionComponent, { spot });
    // Show the spot as inspected at once: reloading the list may be slow.
    if (entered) {
      const inspected: Spot = { ...spot, sbmt_in: 1, cln_in: entered['cln_sts'] as Flag };
      this.spots.value.update((spots) => spots.map((it) => (it === spot ? inspected : it)));
    }
    await this.loadCountsAndSpots();
  }

  protected locate(spot: Spot) {
    return this.screens.open('/BlackSpotMonitoring/bsms-map', spot);
  }

  protected openSummary(spot: Spot) {
    const summary: BlackSpotSummary = { ...spot, aprv_sts: undefined };
    return this.screens.open('/BlackSpotMonitoring/bsms-smry', summary);
  }

  protected add() {
    const { svm_id, svm_nm } = this.svm()!;
    return this.screens.open('/BlackSpotMonitoring/add', { svm_id, svm_nm });
  }

  protected edit({ svm_id, svm_nm, blck_spt_id, blck_spt_edt_in, blck_spt_rng }: Spot) {
    const spot: SpotToEdit = { svm_id, svm_nm, blck_spt_id, blck_spt_edt_in, blck_spt_rng };
    return this.screens.open('/BlackSpotMonitoring/add', spot);
  }

  protected async delete(spot: Spot) {
    const deleted = await this.records.change({
      sender: spot,
      record: this.stored.deleted(spot),
      newValues: null,
      action: {
        header: 'Confirm Delete',
        question: `Are you sure you want to inactive blackspot ${spot.blck_spt_cd ?? ''}?`,
        confirmLabel: 'OK',
      },
      request: () => [route`blckspt/blackspot/Transction/inactive/${spot.blck_spt_id}`],
      failed: 'Failed to inactive blackspot',
      done: 'Blackspot inactivated successfully',
      showsServerMessage: true,
    });
    if (deleted) removeRows(this.spots, ({ blck_spt_id }) => sameId(blck_spt_id, spot.blck_spt_id));
    await this.load();
  }
}
