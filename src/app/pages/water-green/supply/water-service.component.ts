import { Component, computed } from '@angular/core';
import { rememberedChoice } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { AssetListComponent } from './asset-list.component';
import { PLANTS, TANKS, TERMINALS, WaterAsset } from './assets';

const SEGMENTS = { filtrationPlants: PLANTS, overheadTanks: TANKS, consumerTerminals: TERMINALS };

/** The first screen of the water supply: all filtration plants, tanks and terminals. */
@Component({
  selector: 'app-water-service',
  imports: [BLOCKS, AssetListComponent],
  template: `
    <app-asset-list home [asset]="shown()">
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
  protected readonly selectedSegment = rememberedChoice<keyof typeof SEGMENTS>(() => 'filtrationPlants');
  protected readonly shown = computed(() => SEGMENTS[this.selectedSegment()] as WaterAsset<object>);
}

const LIST = '<app-asset-list [asset]="its" />';

@Component({ selector: 'app-filtration-plant', imports: [AssetListComponent], template: LIST })
export class FiltrationPlantComponent {
  protected readonly its = PLANTS;
}

@Component({ selector: 'app-overhead-tank', imports: [AssetListComponent], template: LIST })
export class OverheadTankComponent {
  protected readonly its = TANKS;
}

@Component({ selector: 'app-consumer-terminal', imports: [AssetListComponent], template: LIST })
export class ConsumerTerminalComponent {
  protected readonly its = TERMINALS;
}
