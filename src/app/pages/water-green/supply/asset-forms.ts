import { Component, Directive, input } from '@angular/core';
import { AssetRecordComponent, NewAssetComponent } from './asset-record.component';
import { PLANTS, TANKS, TERMINALS } from './assets';

const IMPORTS = [AssetRecordComponent, NewAssetComponent];
const TEMPLATE = `
  @if (id(); as id) {
    <app-asset-record [assetKind]="assetKind" [id]="id" [tab]="tab()" />
  } @else {
    <app-new-asset [assetKind]="assetKind" />
  }
`;

@Directive()
abstract class AssetScreen {
  /** the asset's id in the address; undefined for a new one */
  readonly id = input<string>();
  readonly tab = input<string>();
}

@Component({ selector: 'app-filtration-plant-form', imports: IMPORTS, template: TEMPLATE })
export class FiltrationPlantFormComponent extends AssetScreen {
  protected readonly assetKind = PLANTS;
}

@Component({ selector: 'app-overhead-tank-form', imports: IMPORTS, template: TEMPLATE })
export class OverheadTankFormComponent extends AssetScreen {
  protected readonly assetKind = TANKS;
}

@Component({ selector: 'app-consumer-terminal-form', imports: IMPORTS, template: TEMPLATE })
export class ConsumerTerminalFormComponent extends AssetScreen {
  protected readonly assetKind = TERMINALS;
}
