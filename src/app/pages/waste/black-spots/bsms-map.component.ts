import { Component, computed, inject, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { distance, pointOf } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { SpotOnMap } from './black-spots.records';
import { parseWardOutline, formatDistance } from './spots';

addIcons({ refresh });

const LOCATION_REFUSAL_TEXTS = {
  denied: 'This app is not allowed to use your location. Allow it in the settings.',
  off: 'GPS Alert! Please turn on your location',
};

/** A map that shows how far the user is from a black spot. */
@Component({
  selector: 'app-bsms-map',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Map View" closeLabel="CLOSE" back="/BlackSpotMonitoring">
      <ion-button end fill="clear" aria-label="Refresh" (click)="locationTracker.checkGPSPermission()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
      @if (!spot()) {
        <ion-button end (click)="screens.navigateBack('/BlackSpotMonitoring')">CLOSE</ion-button>
      }
      @if (spotPoint(); as point) {
        <section>
          <div class="away">
            <p role="status">{{ distanceText() }}</p>
            @if (radius(); as metres) {
              <p>The black spot reaches {{ metres }} m.</p>
            }
          </div>
          <app-area-map [subject]="spotOnMap()">
            <app-pin centredOnPoint text="Black spot" [size]="32" [point]="point" [picture]="markerIcon()" />
            @if (radius(); as metres) {
              <app-circle [point]="point" [radius]="metres" />
            }
            @if (wardOutline().length) {
              <app-line closed [points]="wardOutline()" />
            }
            @if (userLocation(); as location) {
              <app-pin text="You are here" picture="assets/img/man.png" [size]="45" [point]="location" />
              <app-line dashed colour="danger" [points]="[point, location]" />
            }
          </app-area-map>
        </section>
      } @else {
        <app-empty-state
          [text]="
            spotOnMap()
              ? 'The location of this black spot is not on record.'
              : 'Choose a black spot from the list.'
          "
        />
      }
    </app-page>
  `,
  styles: `
    section {
      display: flex;
      flex-direction: column;
      height: 100%;
    }
    .away {
      padding: 12px 16px;
    }
    p {
      margin: 0;
    }
    [role='status'] {
      font-size: 1.125rem;
      font-weight: 700;
    }
    app-area-map {
      flex: 1;
    }
  `,
})
export default class BsmsMapComponent {
  protected readonly locationTracker = inject(LocationFetchService);
  protected readonly screens = inject(Screens);
  private readonly openedSpot = openedRecord<'/BlackSpotMonitoring/bsms-map'>();

  readonly spot = input<SpotOnMap>();

  protected readonly spotOnMap = computed(() => this.spot() ?? this.openedSpot());
  protected readonly spotPoint = computed(() => {
    const { lat, lng } = this.spotOnMap() ?? {};
    return pointOf({ lat, lng });
  });
  protected readonly radius = computed(() => Number(this.spotOnMap()?.rds_ct) || 0);
  protected readonly wardOutline = computed(() => parseWardOutline(this.spotOnMap()?.poly_fnce_tx));
  protected readonly markerIcon = computed(() => this.spotOnMap()?.ctgry_icn || 'assets/img/pending.png');
  protected readonly userLocation = this.locationTracker.latestLocation;
  protected readonly distanceText = computed(() => {
    const [spotPoint, userLocation] = [this.spotPoint(), this.userLocation()];
    if (spotPoint && userLocation) return `Distance: ${formatDistance(distance(spotPoint, userLocation))}`;
    const refusal = this.locationTracker.refusal();
    return refusal ? LOCATION_REFUSAL_TEXTS[refusal] : 'Looking for your location…';
  });
}
