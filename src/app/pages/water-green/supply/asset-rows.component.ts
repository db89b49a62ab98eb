import { Component, booleanAttribute, computed, effect, inject, input, untracked } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import beakerOutline from '@icons/beaker-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { distance, pointOf } from '@app/providers/position/point';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values } from '@app/ui/fields/fields';
import { PLANTS, TANKS, TERMINALS, WaterAssetKind, addressOf } from './assets';
import { EntityType } from './water.records';

addIcons({ beakerOutline });

/** The list of one kind of asset, with buttons to test the water. */
@Component({
  selector: 'app-asset-rows',
  imports: [UI_COMPONENTS],
  template: `
    @if (!rows().isEmpty() && kindToAdd() !== assetKind()) {
      <app-empty-state [text]="'No ' + kindToAdd().title">
        <p>{{ addFirstText() }}</p>
        <ion-button (click)="add(kindToAdd())">Add {{ kindToAdd().name }}</ion-button>
      </app-empty-state>
    }
    <app-load-state [loadable]="rows()" [empty]="'No ' + kindToAdd().title">
      <p ifEmpty>{{ isStartScreen() ? assetKind().emptyText : addFirstText() }}</p>
      <ion-button ifEmpty (click)="add(kindToAdd())">Add {{ kindToAdd().name }}</ion-button>
      <div *appVirtualFor="let row of rows().value(); track idOf; height: 150" class="app-beside">
        <button type="button" class="app-row" (click)="open(row)">
          @if (imageOf(row); as image) {
            <img appPhoto loading="lazy" alt="" [src]="image" />
          }
          <span class="known">
            <strong>{{ assetKind().nameOf(row) }}</strong>
            @for (
              line of isStartScreen() ? assetKind().startScreenRows(row) : assetKind().listRows(row);
              track line[0]
            ) {
              @if (line[1]) {
                <span>{{ line[0] }}: {{ line[1] }}</span>
              }
            }
            @for (text of describeConnections(row); track text) {
              <span>{{ text }}</span>
            }
          </span>
        </button>
        <ion-button
          fill="clear"
          [attr.aria-label]="'Tests: ' + assetKind().nameOf(row)"
          (click)="addWaterTest(row)"
        >
          <span class="tests"><ion-icon name="beaker-outline" aria-hidden="true" />Tests</span>
        </ion-button>
      </div>
    </app-load-state>
  `,
  styles: `
    app-load-state {
      display: block;
      padding-bottom: 88px;
    }
    .app-row {
      flex-flow: row wrap;
      justify-content: start;
      gap: 12px;
    }
    .known {
      display: flex;
      flex-direction: column;
      gap: 2px;
    }
    .tests {
      display: grid;
      justify-items: center;
      gap: 2px;
      font-size: 0.9375rem;
    }
    .tests ion-icon {
      font-size: 24px;
    }
    img {
      width: 64px;
      height: 64px;
      border-radius: var(--app-radius);
      object-fit: cover;
    }
  `,
})
export class AssetRowsComponent<Row extends object> {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);

  readonly assetKind = input.required<WaterAssetKind<Row>>();
  /** Whether the list is on the first screen of the water supply. */
  readonly isStartScreen = input(false, { transform: booleanAttribute });
  /** Counts the user's visits to the screen. Each visit reloads the list. */
  readonly visitCount = input.required<number>();

  private readonly assetsByType: Readonly<Record<EntityType, Loadable<Values[]>>> = {
    plant: new Loadable<Values[]>([]),
    tank: new Loadable<Values[]>([]),
    terminal: new Loadable<Values[]>([]),
  };
  protected readonly rows = computed(
    () => this.assetsByType[this.assetKind().type] as unknown as Loadable<Row[]>,
  );
  protected readonly idOf = (row: Row) => row[this.assetKind().id];
  protected readonly imageOf = (row: Row) => (row as { imageUrl?: string }).imageUrl;
  /** The kind of asset that the user can add if the list is empty. */
  protected readonly kindToAdd = computed((): WaterAssetKind<never> => {
    const kind = this.assetKind() as WaterAssetKind<never>;
    const isMissing = ({ type }: WaterAssetKind<never>) =>
      this.assetsByType[type].isEmpty() && this.assetsByType[type].state() === 'ready';
    const feeders = this.isStartScreen() ? [] : [kind.feederKind?.feederKind, kind.feederKind];
    return feeders.find((it) => it && isMissing(it)) ?? kind;
  });
  protected readonly addFirstText = computed(() => {
    const name = this.kindToAdd().name.toLowerCase();
    if (this.kindToAdd() === this.assetKind()) return `Add your first ${name} to get started`;
    return `You need to add ${/^[aeiou]/.test(name) ? 'an' : 'a'} ${name} before adding ${this.assetKind().title.toLowerCase()}`;
  });

  constructor() {
    effect(() => {
      if (this.visitCount()) untracked(() => this.load());
    });
  }

  private load() {
    const listedType = this.assetKind().type;
    for (const { type, list } of [PLANTS, TANKS, TERMINALS]) {
      this.api.load(this.assetsByType[type], list, { quiet: type !== listedType });
      if (type === listedType && !this.isStartScreen()) return;
    }
  }

  /** Returns a line about connected assets, such as a tank's number of terminals. */
  protected describeConnections(row: Row): string[] {
    const { id, fedKind, feederKind, describeDistance } = this.assetKind();
    const values = row as Values;
    if (this.isStartScreen()) {
      const fedAssets = fedKind && this.assetsByType[fedKind.type];
      if (fedAssets?.state() !== 'ready') return [];
      return [fedKind!.describeCount(fedAssets.value().filter((it) => sameId(it[id], values[id])).length)];
    }
    const feeder =
      feederKind &&
      this.assetsByType[feederKind.type]
        .value()
        .find((it) => sameId(it[feederKind.id], values[feederKind.id]));
    const [assetPoint, feederPoint] = [pointOf(values), pointOf(feeder)];
    return describeDistance && assetPoint && feederPoint
      ? [describeDistance((distance(assetPoint, feederPoint) / 1000).toFixed(2))]
      : [];
  }

  add({ path }: { path: string } = this.assetKind()) {
    return this.screens.open(`${addressOf({ path })}/new`);
  }

  protected open(row: Row) {
    return this.screens.open(`${addressOf(this.assetKind())}${route`/edit/${String(this.idOf(row))}`}`);
  }

  protected addWaterTest(row: Row) {
    const { type } = this.assetKind();
    return this.screens.open(route`/water-service/water-quality-test/new/${type}/${String(this.idOf(row))}`);
  }
}
