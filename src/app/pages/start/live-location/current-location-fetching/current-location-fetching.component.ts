import { Component, computed, inject, linkedSignal } from '@angular/core';
import { NamedLocation } from '@app/providers/position/location-fetch.records';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { Point } from '@app/providers/position/point';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';

interface TrailPoint {
  point: Point;
  text: string;
}

/** A map of where the phone is and where it has been. */
@Component({
  selector: 'app-current-location-fetching',
  imports: [UI_COMPONENTS],
  templateUrl: './current-location-fetching.component.html',
  styles: `
    .screen {
      display: flex;
      flex-direction: column;
      height: 100%;
    }
    .map {
      flex: 1;
      min-height: 240px;
    }
    .fetching {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 12px;
      margin: 12px;
    }
  `,
})
export default class CurrentLocationFetchingComponent {
  private readonly locationTracker = inject(LocationFetchService);

  protected readonly isFetching = computed(() => this.locationTracker.locationStatus$().isLocationFetching);
  protected readonly trail = linkedSignal<NamedLocation | undefined, TrailPoint[]>({
    source: this.locationTracker.lctndtas$,
    computation: (sample, previous) => [
      ...(previous?.value ?? []),
      ...(sample ? [toTrailPoint(sample)] : []),
    ],
  });
  protected readonly latestLocationRows = computed((): LabelRow[] => {
    const sample = this.locationTracker.lctndtas$();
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

function toTrailPoint({ time, latitude: lat, longitude: lng }: NamedLocation): TrailPoint {
  return { point: { lat, lng }, text: `Time: ${time}\nLat: ${lat}\nLng: ${lng}` };
}
