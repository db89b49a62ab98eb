import { Component, computed, inject, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { distance, pointOf } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { SpotPosition } from './black-spots.records';
import { parseWardOutline, writtenDistance } from './spots';

addIcons({ refresh });

const REFUSALS = {
  denied: 'This app is not allowed to use your location. Allow it in the settings.',
  off: 'GPS Alert! Please turn on your location',
};

/** A map that shows how far the user is from a black spot. */
@Component({
  selector: 'app-bsms-map',
  imports: [BLOCKS],
  template: `
    <app-page heading="Map View" close="CLOSE" back="/BlackSpotMonitoring">
      <ion-button end fill="clear" aria-label="Refresh" (click)="followed.checkGPSPermission()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
      @if (!spot()) {
        <ion-button end (click)="screens.navigateBack('/BlackSpotMonitoring')">CLOSE</ion-button>
      }
      @if (place(); as place) {
        <section>
          <div class="away">
            <p role="status">{{ away() }}</p>
            @if (radius(); as metres) {
              <p>The black spot reaches {{ metres }} m.</p>
            }
          </div>
          <app-area-map [subject]="its()">
            <app-pin centred text="Black spot" [size]="32" [at]="place" [picture]="picture()" />
            @if (radius(); as metres) {
              <app-circle [at]="place" [radius]="metres" />
            }
            @if (ward().length) {
              <app-line closed [through]="ward()" />
            }
            @if (here(); as here) {
              <app-pin text="You are here" picture="assets/img/man.png" [size]="45" [at]="here" />
              <app-line dashed colour="danger" [through]="[place, here]" />
            }
          </app-area-map>
        </section>
      } @else {
        <app-empty-state
          [text]="
            its() ? 'The location of this black spot is not on record.' : 'Choose a black spot from the list.'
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
  protected readonly followed = inject(LocationFetchService);
  protected readonly screens = inject(Screens);
  private readonly openedWith = openedRecord<'/BlackSpotMonitoring/bsms-map'>();

  readonly spot = input<SpotPosition>();

  protected readonly its = computed(() => this.spot() ?? this.openedWith());
  protected readonly place = computed(() => {
    const { lat, lng } = this.its() ?? {};
    return pointOf({ lat, lng });
  });
  protected readonly radius = computed(() => Number(this.its()?.rds_ct) || 0);
  protected readonly ward = computed(() => parseWardOutline(this.its()?.poly_fnce_tx));
  protected readonly picture = computed(() => this.its()?.ctgry_icn || 'assets/img/pending.png');
  protected readonly here = this.followed.at;
  protected readonly away = computed(() => {
    const [place, here] = [this.place(), this.here()];
    if (place && here) return `Distance: ${writtenDistance(distance(place, here))}`;
    const refusal = this.followed.refusal();
    return refusal ? REFUSALS[refusal] : 'Looking for your location…';
  });
}
