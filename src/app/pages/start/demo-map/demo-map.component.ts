import { Component } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';

@Component({
  selector: 'app-demo-map',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Map">
      <app-area-map [centre]="{ lat: 16.506, lng: 80.628 }" [zoom]="16">
        @for (place of propertyList; track place.city) {
          <app-pin opensPopupAtOnce [point]="place" [text]="place.city" />
        }
      </app-area-map>
    </app-page>
  `,
  styles: `
    app-area-map {
      height: 50%;
    }
  `,
})
export default class DemoMapComponent {
  protected readonly propertyList = [
    { city: 'Nandipura', lat: 16.5068, lng: 80.6283 },
    { city: 'Lakshmipet', lat: 16.5074, lng: 80.6297 },
    { city: 'Konavaram', lat: 16.5085, lng: 80.6284 },
    { city: 'Old Market', lat: 16.5081, lng: 80.6301 },
  ];
}
