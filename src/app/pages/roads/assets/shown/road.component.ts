import { Component, input, signal } from '@angular/core';
import { PlaceLineComponent } from '@app/pages/roads/place-line.component';
import { BLOCKS } from '@app/ui/blocks';
import { AssetsComponent } from './assets.component';
import { AssetScope } from './asset-kind';
import { Road, kindOf } from './asset.records';

@Component({
  selector: 'app-road',
  imports: [BLOCKS, AssetsComponent, PlaceLineComponent],
  template: `
    <app-page [heading]="road().rd_nm" [subheading]="kindOf(road(), scope().its.road)" [(search)]="search">
      <app-place-line [place]="scope()" />
      <app-assets #assets [scope]="scope()" [road]="road()" [search]="search()" />
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="assets.add()">{{
          scope().its.texts.add
        }}</ion-button>
      </ion-footer>
    </app-page>
  `,
})
export class RoadComponent {
  readonly scope = input.required<AssetScope>();
  readonly road = input.required<Road>();

  protected readonly kindOf = kindOf;
  protected readonly search = signal('');
}
