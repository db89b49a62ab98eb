import { Component, booleanAttribute, computed, effect, inject, input, untracked } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import beakerOutline from '@icons/beaker-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/same';
import { Loadable } from '@app/providers/loadable';
import { distance, pointOf } from '@app/providers/position/point';
import { Screens } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { Values } from '@app/ui/fields/fields';
import { PLANTS, TANKS, TERMINALS, WaterAsset, addressOf } from './assets';
import { EntityType } from './water.records';

addIcons({ beakerOutline });

/** The list of one kind of asset, with buttons to test the water. */
@Component({
  selector: 'app-asset-rows',
  imports: [BLOCKS],
  template: `
    @if (!rows().isEmpty() && next() !== asset()) {
      <app-empty-state [text]="'No ' + next().title">
        <p>{{ first() }}</p>
        <ion-button (click)="add(next())">Add {{ next().name }}</ion-button>
      </app-empty-state>
    }
    <app-load-state [loadable]="rows()" [empty]="'No ' + next().title">
      <p ifEmpty>{{ home() ? asset().empty : first() }}</p>
      <ion-button ifEmpty (click)="add(next())">Add {{ next().name }}</ion-button>
      <div *appVirtualFor="let row of rows().value(); track idOf; height: 150" class="app-beside">
        <button type="button" class="app-row" (click)="open(row)">
          @if (imageOf(row); as image) {
            <img appPhoto loading="lazy" alt="" [src]="image" />
          }
          <span class="known">
            <strong>{{ asset().nameOf(row) }}</strong>
            @for (line of home() ? asset().aboutAtHome(row) : asset().aboutInList(row); track line[0]) {
              @if (line[1]) {
                <span>{{ line[0] }}: {{ line[1] }}</span>
              }
            }
            @for (text of linksOf(row); track text) {
              <span>{{ text }}</span>
            }
          </span>
        </button>
        <ion-button fill="clear" [attr.aria-label]="'Tests: ' + asset().nameOf(row)" (click)="test(row)">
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

  readonly asset = input.required<WaterAsset<Row>>();
  /** Whether the list is on the first screen of the water supply. */
  readonly home = input(false, { transform: booleanAttribute });
  /** Counts the user's visits to the screen. Each visit reloads the list. */
  readonly entered = input.required<number>();

  private readonly lists: Readonly<Record<EntityType, Loadable<Values[]>>> = {
    plant: new Loadable<Values[]>([]),
    tank: new Loadable<Values[]>([]),
    terminal: new Loadable<Values[]>([]),
  };
  protected readonly rows = computed(() => this.lists[this.asset().type] as unknown as Loadable<Row[]>);
  protected readonly idOf = (row: Row) => row[this.asset().id];
  protected readonly imageOf = (row: Row) => (row as { imageUrl?: string }).imageUrl;
  /** The kind of asset that the user can add if the list is empty. */
  protected readonly next = computed((): WaterAsset<never> => {
    const asset = this.asset() as WaterAsset<never>;
    const lacks = ({ type }: WaterAsset<never>) =>
      this.lists[type].isEmpty() && this.lists[type].state() === 'ready';
    const feeders = this.home() ? [] : [asset.after?.after, asset.after];
    return feeders.find((it) => it && lacks(it)) ?? asset;
  });
  protected readonly first = computed(() => {
    const name = this.next().name.toLowerCase();
    if (this.next() === this.asset()) return `Add your first ${name} to get started`;
    return `You need to add ${/^[aeiou]/.test(name) ? 'an' : 'a'} ${name} before adding ${this.asset().title.toLowerCase()}`;
  });

  constructor() {
    effect(() => {
      if (this.entered()) untracked(() => this.load());
    });
  }

  private load() {
    const shown = this.asset().type;
    for (const { type, list } of [PLANTS, TANKS, TERMINALS]) {
      this.api.load(this.lists[type], list, { quiet: type !== shown });
      if (type === shown && !this.home()) return;
    }
  }

  /** Returns a line about connected assets, such as a tank's number of terminals. */
  protected linksOf(row: Row): string[] {
    const { id, feeds, after, distance: away } = this.asset();
    const values = row as Values;
    if (this.home()) {
      const fed = feeds && this.lists[feeds.type];
      if (fed?.state() !== 'ready') return [];
      return [feeds!.count(fed.value().filter((it) => sameId(it[id], values[id])).length)];
    }
    const feeder =
      after && this.lists[after.type].value().find((it) => sameId(it[after.id], values[after.id]));
    const [here, there] = [pointOf(values), pointOf(feeder)];
    return away && here && there ? [away((distance(here, there) / 1000).toFixed(2))] : [];
  }

  add({ path }: { path: string } = this.asset()) {
    return this.screens.open(`${addressOf({ path })}/new`);
  }

  protected open(row: Row) {
    return this.screens.open(`${addressOf(this.asset())}${route`/edit/${String(this.idOf(row))}`}`);
  }

  protected test(row: Row) {
    const { type } = this.asset();
    return this.screens.open(route`/water-service/water-quality-test/new/${type}/${String(this.idOf(row))}`);
  }
}
