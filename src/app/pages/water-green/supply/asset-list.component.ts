import { Component, booleanAttribute, input, signal, viewChild } from '@angular/core';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { BLOCKS } from '@app/ui/blocks';
import { AssetRowsComponent } from './asset-rows.component';
import { WaterAsset } from './assets';

addIcons({ add });

/** The screen with all assets of one kind, such as tanks. */
@Component({
  selector: 'app-asset-list',
  imports: [BLOCKS, AssetRowsComponent, IonRefresher, IonRefresherContent],
  template: `
    <app-page
      [defaultBack]="home() ? undefined : '/water-service'"
      [heading]="home() ? 'Water Service Management' : asset().title"
      (entered)="entered.set(entered() + 1)"
    >
      @if (!home()) {
        <ion-refresher
          #refresher
          slot="fixed"
          (ionRefresh)="entered.set(entered() + 1); refresher.complete()"
        >
          <ion-refresher-content />
        </ion-refresher>
      }
      <ng-content />
      <app-asset-rows [asset]="asset()" [home]="home()" [entered]="entered()" />
      <ion-fab slot="fixed" vertical="bottom" horizontal="end">
        <ion-fab-button aria-label="Add" (click)="rows().add()">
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
  readonly asset = input.required<WaterAsset<Row>>();
  /** Whether this is the first screen of the water supply. */
  readonly home = input(false, { transform: booleanAttribute });
  protected readonly entered = signal(0);
  protected readonly rows = viewChild.required(AssetRowsComponent);
}
