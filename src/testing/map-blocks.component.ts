import { Component, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { LabelComponent } from '@app/ui/map/label.component';
import { LineComponent } from '@app/ui/map/line.component';
import { PinComponent } from '@app/ui/map/pin.component';

const PIN_PICTURES = ['maploc', 'gps', 'tree', 'attended', 'pending', 'man'];

/** Examples of maps, and all pictures for pins. */
@Component({
  selector: 'app-map-blocks',
  imports: [AreaMapComponent, IonButton, LabelComponent, LineComponent, PinComponent],
  template: `
    <h2 class="app-heading">AreaMap from above, Label</h2>
    <p class="text">Drag the corners. The map comes as near as a door.</p>
    <div class="map">
      <app-area-map satellite [maxZoom]="20" [zoom]="20">
        <app-line closed colour="warning" [points]="plotCorners()" />
        <app-label text="18.20 m" [ends]="[plotCorners()[0], plotCorners()[1]]" />
        <app-label besideLine text="20.02 m" [ends]="[plotCorners()[1], plotCorners()[2]]" />
        @for (corner of plotCorners(); track $index) {
          <app-pin
            centredOnPoint
            movable
            picture="assets/img/corner.svg"
            [point]="corner"
            [size]="20"
            [text]="'Corner ' + ($index + 1)"
            (moving)="moveCorner($index, $event)"
          />
        }
      </app-area-map>
    </div>

    <h2 class="app-heading">AreaMap that follows somebody</h2>
    <div class="map">
      <app-area-map [centre]="walker()" [walker]="walker()" [(followsWalker)]="followsWalker">
        <app-line [points]="walkedPath()" />
        <app-pin picture="assets/img/man.png" text="You" [point]="walker()" [size]="40" />
      </app-area-map>
    </div>
    <ion-button (click)="walk()">Walk on</ion-button>
    @if (!followsWalker()) {
      <ion-button fill="outline" (click)="followsWalker.set(true)">Follow me</ion-button>
    }

    <h2 class="app-heading">Pictures for pins</h2>
    <p class="text">
      @for (kind of pinPictures; track kind) {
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
  protected readonly pinPictures = PIN_PICTURES;
  protected readonly plotCorners = signal<Point[]>([
    { lat: 16.50612, lng: 80.62801 },
    { lat: 16.50614, lng: 80.62818 },
    { lat: 16.50596, lng: 80.6282 },
    { lat: 16.50595, lng: 80.62803 },
  ]);
  protected readonly walkedPath = signal<Point[]>([{ lat: 16.5064, lng: 80.6291 }]);
  protected readonly walker = signal<Point>(this.walkedPath()[0]);
  protected readonly followsWalker = signal(true);

  protected moveCorner(index: number, point: Point) {
    this.plotCorners.update((corners) => corners.map((corner, i) => (i === index ? point : corner)));
  }

  protected walk() {
    this.walker.update(({ lat, lng }) => ({ lat: lat - 0.0002, lng: lng - 0.0003 }));
    this.walkedPath.update((path) => [...path, this.walker()]);
  }
}
