import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import location from '@icons/location.svg';
import refresh from '@icons/refresh.svg';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { UI_COMPONENTS } from '@app/ui/ui-components';

addIcons({ location, refresh });

const STATUS_TEXTS = {
  red: 'Location not available',
  orange: 'Attempting to get location',
  green: 'Location available',
};

@Component({
  selector: 'app-live-position',
  imports: [UI_COMPONENTS],
  template: `
    <div>
      <ion-icon name="location" aria-hidden="true" [class]="status().locationStatus" />
      <strong role="status" [class]="status().locationStatus">{{ statusText() }}</strong>
      <ion-button fill="clear" aria-label="Refresh location" (click)="locationTracker.checkGPSPermission()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
    </div>
    @if (status().isLocationFetching) {
      <p><ion-spinner aria-hidden="true" /> Fetching Location Please wait</p>
    }
    <p><strong>latitude:</strong> {{ userLocation()?.latitude }}</p>
    <p><strong>longitude:</strong> {{ userLocation()?.longitude }}</p>
    @if (userLocation()?.ulb_nm || userLocation()?.svm_nm) {
      <p>
        ULB : <strong>{{ userLocation()?.ulb_nm || 'Not Available' }}</strong><br />
        Sachivalayam : <strong>{{ userLocation()?.svm_nm || 'Not Available' }}</strong>.
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    div strong {
      flex: 1;
    }
    p {
      margin: 0 0 4px;
    }
    ion-spinner {
      width: 20px;
      height: 20px;
      vertical-align: middle;
    }
    .red {
      color: var(--ion-color-danger);
    }
    .orange {
      color: var(--ion-color-warning);
    }
    .green {
      color: var(--ion-color-success);
    }
  `,
})
export class LivePositionComponent {
  protected readonly locationTracker = inject(LocationFetchService);

  protected readonly userLocation = this.locationTracker.lctndtas$;
  protected readonly status = this.locationTracker.locationStatus$;
  protected readonly statusText = computed(() => STATUS_TEXTS[this.status().locationStatus]);
}
