import { Component, signal, viewChild } from '@angular/core';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { chosenHere } from '@app/providers/screens';
import { PageComponent } from '@app/ui/page/page.component';
import { SegmentsComponent } from '@app/ui/segments/segments.component';
import { AssetRowsComponent } from './asset-rows.component';
import { PLANTS, TANKS, TERMINALS } from './assets';

addIcons({ add });

const FRAME = `
  <ion-fab slot="fixed" vertical="bottom" horizontal="end">
    <ion-fab-button aria-label="Add" (click)="rows()?.add()">
      <ion-icon name="add" aria-hidden="true" />
    </ion-fab-button>
  </ion-fab>
`;
const IMPORTS = [AssetRowsComponent, IonFab, IonFabButton, IonIcon, PageComponent];

/** The water's way through the town: plants, tanks, taps. */
@Component({
  selector: 'app-water-service',
  imports: [...IMPORTS, SegmentsComponent],
  template: `
    <app-page menu heading="Water Service Management" (entered)="entered.set(entered() + 1)">
      <app-segments
        [of]="{
          filtrationPlants: 'Filtration Plants',
          overheadTanks: 'OHTs',
          consumerTerminals: 'Terminals',
        }"
        [(value)]="selectedSegment"
      />
      @switch (selectedSegment()) {
        @case ('filtrationPlants') {
          <app-asset-rows [of]="plants" [entered]="entered()" />
        }
        @case ('overheadTanks') {
          <app-asset-rows [of]="tanks" [entered]="entered()" />
        }
        @default {
          <app-asset-rows [of]="terminals" [entered]="entered()" />
        }
      }
      ${FRAME}
    </app-page>
  `,
})
export class WaterServiceComponent {
  protected readonly entered = signal(0);
  protected readonly selectedSegment = chosenHere<'filtrationPlants' | 'overheadTanks' | 'consumerTerminals'>(
    () => 'filtrationPlants',
  );
  protected readonly plants = PLANTS;
  protected readonly tanks = TANKS;
  protected readonly terminals = TERMINALS;
  protected readonly rows = viewChild<{ add(): unknown }>(AssetRowsComponent);
}

const LIST = `
  <app-page back="/water-service" [heading]="its.title" (entered)="entered.set(entered() + 1)">
    <app-asset-rows [of]="its" [entered]="entered()" />
    ${FRAME}
  </app-page>
`;

@Component({ selector: 'app-filtration-plant', imports: IMPORTS, template: LIST })
export class FiltrationPlantComponent {
  protected readonly its = PLANTS;
  protected readonly entered = signal(0);
  protected readonly rows = viewChild<{ add(): unknown }>(AssetRowsComponent);
}

@Component({ selector: 'app-overhead-tank', imports: IMPORTS, template: LIST })
export class OverheadTankComponent {
  protected readonly its = TANKS;
  protected readonly entered = signal(0);
  protected readonly rows = viewChild<{ add(): unknown }>(AssetRowsComponent);
}

@Component({ selector: 'app-consumer-terminal', imports: IMPORTS, template: LIST })
export class ConsumerTerminalComponent {
  protected readonly its = TERMINALS;
  protected readonly entered = signal(0);
  protected readonly rows = viewChild<{ add(): unknown }>(AssetRowsComponent);
}
