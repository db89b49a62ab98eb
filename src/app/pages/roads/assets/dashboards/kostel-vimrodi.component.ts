import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { RoadArea } from '@app/pages/roads/roads.records';
import { ASSET_KINDS } from '@app/pages/roads/assets/kinds';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { CountCard, CountCardComponent } from './count-card.component';
import { AmenityCounts, ProgrammeCounts } from './dashboards.records';
import { POTHOLE_LABELS, formatCount, figuresOf, formatKm } from './figures';

addIcons({ refresh });

/** Cards of public places: title, picture, keys of the figure in the reply, address. */
const AMENITY_CARDS = [
  ['Water Bodies', 'river', 'waterBodies', 'ttl_wtr_bdy_cnt', '/water-bodies'],
  ['Public Wells', 'well', 'publicWells', 'ttl_pblc_wl_cnt', '/public-wells'],
  ['Parks', 'park', 'parks', 'ttl_prk_cnt', '/parks'],
] as const;

const ROAD_CARDS = [
  ['Roads', 'road', 'Total', { total: 'Total', MUNCIPAL: 'Municipal Roads', other_dprt: 'Other Department' }],
  [
    'Municipal Roads',
    'road2',
    'Municipal',
    { MUNCIPAL: 'Total', bt: 'BT', cc: 'CC', wbm: 'WBM', gravel: 'Gravel' },
  ],
  [
    'Other Department',
    'road2',
    'Other Department',
    { other_dprt: 'Total', rb: 'R&B', nh: 'NH', pr: 'PR', others: 'Others' },
  ],
] as const;

/** The screen "Roads and Assets": cards with figures, which open other screens. */
@Component({
  selector: 'app-kostel-vimrodi',
  imports: [UI_COMPONENTS, CountCardComponent],
  template: `
    <app-page menu heading="Roads and Assets" (entered)="load()">
      <ion-button end aria-label="Refresh" (click)="load()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
      <app-load-note [loadable]="amenities" />
      @for (card of amenityCards(); track card.title) {
        <app-count-card [card]="card" />
      }
      <app-load-note [loadable]="counts" />
      @for (card of roadCards(); track card.title) {
        <app-count-card [card]="card" />
      }
      <ion-button class="app-next" fill="outline" expand="block" (click)="screens.open('/green-coverage')">
        Green Coverage
      </ion-button>
    </app-page>
  `,
})
export default class KostelVimrodiComponent {
  private readonly api = inject(Api);
  private readonly currentSecretariat = inject(CurrentSecretariat);
  private readonly workplace = inject(Session).workplace;
  protected readonly screens = inject(Screens);

  protected readonly amenities = new Loadable<AmenityCounts | undefined>(undefined);
  protected readonly amenityCards = computed((): CountCard[] => {
    const sums = this.amenities.value();
    return AMENITY_CARDS.map(([title, pictureName, part, total, address]) => ({
      title,
      pictureName,
      figures: figuresOf({ [total]: 'Total' }, sums && (sums[part] ?? {})),
      open: () => this.screens.open(address),
    }));
  });

  protected readonly counts = new Loadable<ProgrammeCounts | undefined>(undefined);
  protected readonly roadCards = computed((): CountCard[] => {
    const sets = this.counts.value();
    const [potholes, roads, assets] = [0, 1, 5].map((index) => sets && (sets[index]?.[0] ?? {}));
    return [
      ...ROAD_CARDS.map(([title, pictureName, road, lengths]) => ({
        title,
        pictureName,
        figures: figuresOf(lengths, roads, formatKm),
        open: () => this.screens.open('/kostelvimrodi/roadsData', { road }),
      })),
      {
        title: 'Potholes/\u200bRRWs',
        pictureName: 'pothole',
        figures: figuresOf(POTHOLE_LABELS, potholes),
        open: () => this.openPotholes(),
      },
      ...(sets && !sets[5]?.length ? [] : ASSET_KINDS).flatMap(({ totalCard, rte, title }) => {
        if (!totalCard) return [];
        const { totalKey, unit, heading = title, nameInTownFigures = title } = totalCard;
        return {
          title: heading,
          pictureName: rte,
          figures: figuresOf(
            {
              [totalKey]: 'Total',
              [`m${totalKey}`]: 'Municipal Roads',
              [`o${totalKey}`]: 'Other Department',
            },
            assets,
            unit === 'pieces' ? formatCount : formatKm,
          ),
          open: () => this.openAssets(rte, nameInTownFigures),
        };
      }),
    ];
  });

  protected load() {
    const failed = 'The figures could not be loaded.';
    const { ulb_id } = this.workplace() ?? {};
    this.api.load<ProgrammeCounts | undefined, ProgrammeCounts>(this.counts, 'wrkMnt/dashboard/counts', {
      post: {},
      convert: (sets) => sets ?? [],
      failed,
      messageMs: 4000,
    });
    this.api.load<AmenityCounts | undefined, AmenityCounts>(this.amenities, 'wrkMnt/counts/dashboard', {
      post: { ulb_id, svm_id: this.currentSecretariat.id() },
      convert: (sums) => sums ?? {},
      failed,
      messageMs: 4000,
    });
  }

  private openAssets(rte: string, txt: string) {
    const svm = this.currentSecretariat.svm();
    if (!svm) return this.screens.open('/kostelvimrodi/dashboard', { rte, txt });
    const { ulb_id, ulb_nm } = this.workplace() ?? {};
    const area: RoadArea = { ulb: { ulb_id, ulb_nm }, svm };
    return this.screens.open(`/kostelvimrodi/${rte}`, area);
  }

  /** Don't use `CurrentSecretariat` here: users of a whole town see the figures by town, even if they have selected a
   * secretariat. */
  private openPotholes() {
    const { ulb_id, ulb_nm, svm_id, svm_nm } = this.workplace() ?? {};
    if (!svm_id) return this.screens.open('/kostelvimrodi/potholesData');
    const area: RoadArea = { ulb: { ulb_id, ulb_nm }, svm: { svm_id, svm_nm } };
    return this.screens.open('/potholes/PotholesDetails', area);
  }
}
