import { Component, booleanAttribute, input, signal, viewChild } from '@angular/core';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AssetRowsComponent } from './asset-rows.component';
import { WaterAssetKind } from './assets';

addIcons({ add });

/** The screen with all assets of one kind, such as tanks. */
@Component({
  selector: 'app-asset-list',
  imports: [UI_COMPONENTS, AssetRowsComponent, IonRefresher, IonRefresherContent],
  template: `
    <app-page
      [defaultBack]="isStartScreen() ? undefined : '/water-service'"
      [heading]="isStartScreen() ? 'Water Service Management' : assetKind().title"
      (entered)="visitCount.set(visitCount() + 1)"
    >
      @if (!isStartScreen()) {
        <ion-refresher
          #refresher
          slot="fixed"
          (ionRefresh)="visitCount.set(visitCount() + 1); refresher.complete()"
        >
          <ion-refresher-content />
        </ion-refresher>
      }
      <ng-content />
      <app-asset-rows
        [assetKind]="assetKind()"
        [isStartScreen]="isStartScreen()"
        [visitCount]="visitCount()"
      />
      <ion-fab slot="fixed" vertical="bottom" horizontal="end">
        <ion-fab-button aria-label="Add" (click)="assetRows().add()">
          <ion-icon name="add" aria-hidden="true" />
        </ion-fab-button>
      </ion-fab>
    </app-page>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class AssetListComponent<Row extends object> {
  readonly assetKind = input.required<WaterAssetKind<Row>>();
  /** Whether this is the first screen of the water supply. */
  readonly isStartScreen = input(false, { transform: booleanAttribute });
  protected readonly visitCount = signal(0);
  protected readonly assetRows = viewChild.required(AssetRowsComponent);
}
