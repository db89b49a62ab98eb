import { Component, input, signal } from '@angular/core';
import { AreaNamesComponent } from '@app/pages/roads/area-names.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AssetsComponent } from './assets.component';
import { AssetContext } from './asset-kind';
import { Road, describeRoadType } from './asset.records';

@Component({
  selector: 'app-road',
  imports: [UI_COMPONENTS, AssetsComponent, AreaNamesComponent],
  template: `
    <app-page
      [heading]="road().rd_nm"
      [subheading]="describeRoadType(road(), context().assetKind.roadTypeSuffix)"
      [(search)]="search"
    >
      <app-area-names [area]="context()" />
      <app-assets #assets [context]="context()" [road]="road()" [search]="search()" />
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="assets.add()">{{
          context().assetKind.texts.addLabel
        }}</ion-button>
      </ion-footer>
    </app-page>
  `,
})
export class RoadComponent {
  readonly context = input.required<AssetContext>();
  readonly road = input.required<Road>();

  protected readonly describeRoadType = describeRoadType;
  protected readonly search = signal('');
}
