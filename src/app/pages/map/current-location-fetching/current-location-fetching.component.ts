import { Component, computed, inject, linkedSignal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { PositionSample } from '../../../providers/location-fetch.records';
import { LocationFetchService } from '../../../providers/location-fetch.service';
import { Point } from '../../../providers/point';
import { LabelRow, LabelRowsComponent } from '../../../ui/label-rows/label-rows.component';
import { AreaMapComponent } from '../../../ui/map/area-map.component';
import { PinComponent } from '../../../ui/map/pin.component';

interface Stop {
  at: Point;
  text: string;
}

/** Where the device is and has been since this screen opened. */
@Component({
  selector: 'app-current-location-fetching',
  imports: [
    AreaMapComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonMenuButton,
    IonSpinner,
    IonTitle,
    IonToolbar,
    LabelRowsComponent,
    PinComponent,
  ],
  templateUrl: './current-location-fetching.component.html',
  styles: `
    .screen {
      display: flex;
      flex-direction: column;
      height: 100%;
    }
    .map {
      position: relative;
      flex: 1;
      min-height: 240px;
    }
    .fetching {
      position: absolute;
      inset: 0;
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 12px;
      margin: 0;
    }
  `,
})
export class CurrentLocationFetchingComponent {
  private readonly location = inject(LocationFetchService);

  protected readonly isFetching = computed(() => this.location.locationStatus$().isLocationFetching);
  protected readonly trail = linkedSignal<PositionSample | undefined, Stop[]>({
    source: this.location.lctndtas$,
    computation: (sample, earlier) => [...(earlier?.value ?? []), ...(sample ? [stopOf(sample)] : [])],
  });
  protected readonly latest = computed((): LabelRow[] => {
    const sample = this.location.lctndtas$();
    if (!sample) return [];
    return [
      ['Time', sample.time],
      ['Latitude', sample.latitude],
      ['Longitude', sample.longitude],
      ['ULB Name', sample.ulb_nm],
      ['SVM Name', sample.svm_nm],
    ];
  });
}

function stopOf({ time, latitude: lat, longitude: lng }: PositionSample): Stop {
  return { at: { lat, lng }, text: `Time: ${time}\nLat: ${lat}\nLng: ${lng}` };
}
