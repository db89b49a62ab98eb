import { Component, computed } from '@angular/core';
import { rememberedChoice } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AssetListComponent } from './asset-list.component';
import { PLANTS, TANKS, TERMINALS, WaterAssetKind } from './assets';

const KINDS_BY_SEGMENT = { filtrationPlants: PLANTS, overheadTanks: TANKS, consumerTerminals: TERMINALS };

/** The first screen of the water supply: all filtration plants, tanks and terminals. */
@Component({
  selector: 'app-water-service',
  imports: [UI_COMPONENTS, AssetListComponent],
  template: `
    <app-asset-list isStartScreen [assetKind]="selectedKind()">
      <app-segments
        [labels]="{
          filtrationPlants: 'Filtration Plants',
          overheadTanks: 'OHTs',
          consumerTerminals: 'Terminals',
        }"
        [(value)]="selectedSegment"
      />
    </app-asset-list>
  `,
})
export class WaterServiceComponent {
  protected readonly selectedSegment = rememberedChoice<keyof typeof KINDS_BY_SEGMENT>(
    () => 'filtrationPlants',
  );
  protected readonly selectedKind = computed(
    () => KINDS_BY_SEGMENT[this.selectedSegment()] as WaterAssetKind<object>,
  );
}

const LIST_TEMPLATE = '<app-asset-list [assetKind]="assetKind" />';

@Component({ selector: 'app-filtration-plant', imports: [AssetListComponent], template: LIST_TEMPLATE })
export class FiltrationPlantComponent {
  protected readonly assetKind = PLANTS;
}

@Component({ selector: 'app-overhead-tank', imports: [AssetListComponent], template: LIST_TEMPLATE })
export class OverheadTankComponent {
  protected readonly assetKind = TANKS;
}

@Component({ selector: 'app-consumer-terminal', imports: [AssetListComponent], template: LIST_TEMPLATE })
export class ConsumerTerminalComponent {
  protected readonly assetKind = TERMINALS;
}
