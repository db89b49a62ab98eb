import { Component, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { LabelComponent } from '@app/ui/map/label.component';
import { LineComponent } from '@app/ui/map/line.component';
import { PinComponent } from '@app/ui/map/pin.component';

const KINDS = ['maploc', 'gps', 'tree', 'attended', 'pending', 'man'];

/** Examples of maps, and all pictures for pins. */
@Component({
  selector: 'app-map-blocks',
  imports: [AreaMapComponent, IonButton, LabelComponent, LineComponent, PinComponent],
  template: `
    <h2 class="app-heading">AreaMap from above, Label</h2>
    <p class="text">Drag the corners. The map comes as near as a door.</p>
    <div class="map">
      <app-area-map satellite [nearest]="20" [zoom]="20">
        <app-line closed colour="warning" [through]="plot()" />
        <app-label text="18.20 m" [on]="[plot()[0], plot()[1]]" />
        <app-label beside text="20.02 m" [on]="[plot()[1], plot()[2]]" />
        @for (corner of plot(); track $index) {
          <app-pin
            centred
            movable
            picture="assets/img/corner.svg"
            [at]="corner"
            [size]="20"
            [text]="'Corner ' + ($index + 1)"
            (moving)="move($index, $event)"
          />
        }
      </app-area-map>
    </div>

    <h2 class="app-heading">AreaMap that follows somebody</h2>
    <div class="map">
      <app-area-map [centre]="walker()" [walker]="walker()" [(follows)]="follows">
        <app-line [through]="way()" />
        <app-pin picture="assets/img/man.png" text="You" [at]="walker()" [size]="40" />
      </app-area-map>
    </div>
    <ion-button (click)="walk()">Walk on</ion-button>
    @if (!follows()) {
      <ion-button fill="outline" (click)="follows.set(true)">Follow me</ion-button>
    }

    <h2 class="app-heading">Pictures for pins</h2>
    <p class="text">
      @for (kind of kinds; track kind) {
        <img width="40" [alt]="kind" [src]="'assets/img/' + kind + '.png'" />
      }
    </p>
  `,
  styles: `
    .map {
      height: 280px;
    }
    .text {
      padding: 0 16px;
    }
  `,
})
export class MapBlocksComponent {
  protected readonly kinds = KINDS;
  protected readonly plot = signal<Point[]>([
    { lat: 16.50612, lng: 80.62801 },
    { lat: 16.50614, lng: 80.62818 },
    { lat: 16.50596, lng: 80.6282 },
    { lat: 16.50595, lng: 80.62803 },
  ]);
  protected readonly way = signal<Point[]>([{ lat: 16.5064, lng: 80.6291 }]);
  protected readonly walker = signal<Point>(this.way()[0]);
  protected readonly follows = signal(true);

  protected move(index: number, to: Point) {
    this.plot.update((plot) => plot.map((corner, i) => (i === index ? to : corner)));
  }

  protected walk() {
    this.walker.update(({ lat, lng }) => ({ lat: lat - 0.0002, lng: lng - 0.0003 }));
    this.way.update((way) => [...way, this.walker()]);
  }
}
