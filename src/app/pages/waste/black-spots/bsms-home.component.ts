import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import filter from '@icons/filter.svg';
import mapOutline from '@icons/map-outline.svg';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { isFlagSet, sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import type { Flag } from '@app/providers/api-service/session.records';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Drafts } from '@app/providers/forms/drafts';
import { Loadable, removeRows } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import type { Values } from '@app/ui/fields/fields';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { Modals } from '@app/ui/page/modals';
import { BlackSpotSummary } from '@app/town/screen-params.records';
import {
  BlackSpotCardCounts,
  Spot,
  SpotCategory,
  SpotRoad,
  SpotRow,
  SpotToEdit,
  StatusCard,
  SpotsRequest,
} from './black-spots.records';
import { findSpotIdsWithDraft } from './inspection';
import { InspectionComponent } from './inspection.component';
import { SpotCardComponent } from './spot-card.component';
import { Grouping, CARD_FILTERS, SpotGroup, groupSpots, combineRows } from './spots';
import { NO_FILTER, SpotsFilter, SpotsFilterComponent } from './spots-filter.component';
import { SpotsMapComponent } from './spots-map.component';
import { SPOTS_ROUTE, StoredSpots } from './stored-spots';

addIcons({ add, filter, mapOutline, refresh });

/** A line in the list: a black spot, or a group's heading. */
interface ListRow {
  key: string;
  number?: number;
  group: SpotGroup;
  spot?: Spot;
}

/** A secretariat's black spots, with today's inspections. */
@Component({
  selector: 'app-bsms-home',
  imports: [UI_COMPONENTS, SpotCardComponent],
  templateUrl: './bsms-home.component.html',
  styleUrl: './bsms-home.component.css',
})
export default class BsmsHomeComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly storedSpots = inject(StoredSpots);
  private readonly drafts = inject(Drafts);
  private readonly currentSecretariat = inject(CurrentSecretariat);
  /** The secretariat that the user has tapped on the screen "Black Spot Counts". */
  protected readonly openedSecretariat = openedRecord<'/BlackSpotMonitoring'>();

  protected readonly wasOpenedFromScreen = computed(() =>
    this.screens.wasOpenedFromScreen('/BlackSpotMonitoring'),
  );

  protected readonly counts = new Loadable<BlackSpotCardCounts[]>([]);
  protected readonly spots = new Loadable<Spot[]>([]);
  private readonly roads = new Loadable<SpotRoad[]>([]);
  private readonly categories = new Loadable<SpotCategory[]>([]);

  /** Ids of the spots with an unsent draft of today's inspection. */
  protected readonly idsWithDraft = signal<ReadonlySet<string>>(new Set());
  protected readonly selectedCard = rememberedChoice<StatusCard>(() => 'Total');
  private loadedCard?: StatusCard;
  protected readonly grouping = rememberedChoice<Grouping>(() => 'road');
  protected readonly filter = rememberedChoice<SpotsFilter>(() => NO_FILTER);

  private readonly svm = computed(() => this.openedSecretariat() ?? this.currentSecretariat.svm());
  /** Users of a whole town must choose a secretariat before they can add a spot. */
  protected readonly canAdd = computed(
    () => isFlagSet(this.session.role()?.bsms_add_in) && Number(this.svm()?.svm_id) > 0,
  );
  protected readonly areaText = computed(() => {
    const town = this.openedSecretariat()?.ulb_nm ?? this.session.workplace()?.ulb_nm;
    // No line break before the number in names such as "Gandhi Nagar-1".
    const svm = this.svm()?.svm_nm?.replace(/-(?=\d+$)/, '-\u2060');
    return [town && `ULB - ${town}`, svm && `WS - ${svm}`].filter(Boolean).join(',\n');
  });
  protected readonly filterText = computed(() => {
    const { roads, categories } = this.filter();
    const names = [...roads.map(({ rd_nm }) => rd_nm), ...categories.map((it) => it.blck_spt_ctgry_nm)];
    return names.join(', ');
  });
  protected readonly noFilter = NO_FILTER;
  private readonly requestBody = computed(() => ({
    svm_id: this.openedSecretariat()?.svm_id ?? this.currentSecretariat.id(),
    rd_id: this.filter().roads.map(({ rd_id }) => rd_id),
    blck_spt_ctgry_id: this.filter().categories.map(({ blck_spt_ctgry_id }) => blck_spt_ctgry_id),
  }));

  protected readonly figures = computed((): Figure[] => {
    const counts = this.counts.value().at(0);
    const figure = (card: StatusCard, label: string, key: keyof BlackSpotCardCounts): Figure => ({
      label,
      value: counts ? (counts[key] ?? 0) : '–',
      isSelected: this.selectedCard() === card,
      onTap: () => this.selectCard(card),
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

  protected readonly listRows = computed((): ListRow[] =>
    groupSpots(this.spots.value(), this.grouping()).flatMap((group, i) => [
      { key: `group ${group.id}`, number: i + 1, group },
      ...group.spots.map((spot) => ({ key: `spot ${spot.blck_spt_id}`, group, spot })),
    ]),
  );
  protected readonly heightOf = ({ spot }: ListRow) => (!spot ? 56 : isFlagSet(spot.sbmt_in) ? 780 : 335);

  protected load() {
    const loading = this.loadCountsAndSpots();
    this.api.load(this.roads, 'blckspt/blackspot/roads/list', { quiet: true });
    this.api.load(this.categories, 'blckspt/blackspot/category/list', { quiet: true });
    return loading;
  }

  private async updateIdsWithDraft() {
    this.idsWithDraft.set(findSpotIdsWithDraft(await this.drafts.readPartNames()));
  }

  private loadCountsAndSpots() {
    this.loadCounts();
    return this.loadSpots();
  }

  private loadCounts() {
    this.api.load(this.counts, 'blckspt/blackspot/roads/counts', { post: this.requestBody(), quiet: true });
  }

  private loadSpots() {
    this.updateIdsWithDraft();
    const card = this.selectedCard();
    // Most cards send the same request, so the list would show the previous card's spots until the reply comes.
    if (card !== this.loadedCard) this.spots.clear();
    this.loadedCard = card;
    const post: SpotsRequest = { ...this.requestBody(), slctCard: card === 'Rejected' ? card : 'Total' };
    return this.api.load<Spot[], SpotRow[]>(this.spots, SPOTS_ROUTE, {
      post,
      convert: (rows) => combineRows((rows ?? []).filter(CARD_FILTERS[card] ?? (() => true))),
    });
  }

  private selectCard(card: StatusCard) {
    this.selectedCard.set(card);
    this.loadSpots();
    this.loadCounts();
  }

  protected async openFilter() {
    const newFilter = await this.modals.open<SpotsFilterComponent, SpotsFilter>(SpotsFilterComponent, {
      roads: this.roads,
      categories: this.categories,
      filter: this.filter(),
    });
    if (newFilter) await this.applyFilter(newFilter);
  }

  protected applyFilter(filter: SpotsFilter) {
    this.filter.set(filter);
    return this.loadCountsAndSpots();
  }

  protected openMap() {
    return this.modals.open(SpotsMapComponent, { spots: this.spots, openFilter: () => this.openFilter() });
  }

  protected async inspect(spot: Spot) {
    const answers = await this.modals.open<InspectionComponent, Values>(InspectionComponent, { spot });
    // Show the spot as inspected at once: reloading the list may be slow.
    if (answers) {
      const inspectedSpot: Spot = { ...spot, sbmt_in: 1, cln_in: answers['cln_sts'] as Flag };
      this.spots.value.update((spots) => spots.map((it) => (it === spot ? inspectedSpot : it)));
    }
    await this.loadCountsAndSpots();
  }

  protected showOnMap(spot: Spot) {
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
      record: this.storedSpots.recordToDelete(spot),
      newValues: null,
      action: {
        heading: 'Confirm Delete',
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
