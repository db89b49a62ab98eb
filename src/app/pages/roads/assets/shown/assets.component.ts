import { Component, OnInit, computed, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { isFlagSet } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values, toLabelRows } from '@app/ui/fields/fields';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { prefixCapitalWorkId } from '@app/pages/roads/roads.records';
import { AssetComponent } from './asset.component';
import { createNewAssetForm, createAssetListRequest, createEmptyValues } from './forms';
import { AssetContext } from './asset-kind';
import { Asset, Road, Work } from './asset.records';

/** Lists the assets on a road, such as drains, or those in a repair. */
@Component({
  selector: 'app-assets',
  imports: [UI_COMPONENTS],
  template: `
    @if (road() && context().assetKind.capitalWorkForm.showsHouseCount) {
      <p>Number of houses connected-{{ assets.isKnown() ? assets.value().at(0)?.['count'] || 0 : '–' }}</p>
    }
    <app-load-state
      [loadable]="assets"
      [visibleRows]="visibleAssets()"
      [empty]="'No ' + context().assetKind.title + ' yet'"
    >
      <button
        *appVirtualFor="let it of visibleAssets(); track 'id'; height: 110"
        type="button"
        class="app-row"
        (click)="openAsset(it.asset)"
      >
        <span class="head">
          <strong>{{ it.rows[0][0] }} {{ it.rows[0][1] }}</strong>
          @if (it.asset.pthle_sts_nm; as status) {
            <app-status-badge [name]="status" />
          }
          @if (isFlagSet(it.asset.wrk_aprvd_in)) {
            <app-status-badge name="Approved" />
          }
        </span>
        @for (row of it.rows.slice(1); track row[0]) {
          <span>{{ row[0] }} {{ row[1] }}</span>
        }
        <small>Created By {{ it.asset.fst_nm }} on {{ it.asset.i_ts }}</small>
      </button>
    </app-load-state>
  `,
  styles: `
    p {
      margin: 12px 16px;
      color: var(--app-ink-soft);
    }
  `,
})
export class AssetsComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);

  readonly context = input.required<AssetContext>();
  readonly road = input<Road>();
  readonly work = input<Work>();
  readonly search = input<string>();
  private readonly roadOrWork = computed(() => (this.road() ?? this.work())!);

  protected readonly isFlagSet = isFlagSet;
  protected readonly assets = new Loadable<Asset[]>([]);
  protected readonly visibleAssets = computed(() =>
    searchRows(this.assets.value(), this.search(), (asset) => [
      asset.fst_nm,
      ...toLabelRows(this.context().assetKind.listFields, asset).map(([, value]) => value),
    ]).map((asset) => ({
      id: prefixCapitalWorkId(asset[this.context().assetKind.idKey], asset),
      asset,
      rows: toLabelRows(this.context().assetKind.listFields, asset),
    })),
  );

  ngOnInit() {
    this.load();
  }

  async add() {
    const form = createNewAssetForm(this.context(), this.roadOrWork());
    const saved = await this.modals.open<RecordFormComponent, Values>(RecordFormComponent, { form });
    if (saved)
      this.context().valuesForNextForm.update((values) => ({
        ...values,
        ...createEmptyValues(this.context().assetKind),
      }));
    this.load();
    this.context().reload();
  }

  load() {
    const [rte, post] = createAssetListRequest(this.context(), this.roadOrWork());
    return this.api.load(this.assets, rte, { post, messageMs: 4000 });
  }

  protected openAsset(asset: Asset) {
    const inputs = {
      context: this.context(),
      road: this.road(),
      work: this.work(),
      asset,
      list: this.assets,
    };
    return this.modals.open(AssetComponent, inputs);
  }
}
