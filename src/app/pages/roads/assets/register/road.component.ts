import { Component, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { PageComponent } from '@app/ui/page/page.component';
import { PlaceLineComponent } from '@app/pages/roads/place-line.component';
import { AssetsComponent } from './assets.component';
import { OpenRegister } from './register';
import { Road, kindOf } from './register.records';

/** A road with its assets, and a way to add one. */
@Component({
  selector: 'app-road',
  imports: [AssetsComponent, IonButton, IonFooter, PageComponent, PlaceLineComponent],
  template: `
    <app-page [heading]="road().rd_nm" [subheading]="kindOf(road(), register().its.road)" [(search)]="search">
      <app-place-line [place]="register()" />
      <app-assets #assets [register]="register()" [road]="road()" [search]="search()" />
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="assets.add()">{{
          register().its.says.add
        }}</ion-button>
      </ion-footer>
    </app-page>
  `,
})
export class RoadComponent {
  readonly register = input.required<OpenRegister>();
  readonly road = input.required<Road>();

  protected readonly kindOf = kindOf;
  protected readonly search = signal('');
}
