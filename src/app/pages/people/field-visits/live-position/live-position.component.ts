import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import location from '@icons/location.svg';
import refresh from '@icons/refresh.svg';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { BLOCKS } from '@app/ui/blocks';

addIcons({ location, refresh });

const STATES = {
  red: 'Location not available',
  orange: 'Attempting to get location',
  green: 'Location available',
};

@Component({
  selector: 'app-live-position',
  imports: [BLOCKS],
  template: `
    <div>
      <ion-icon name="location" aria-hidden="true" [class]="status().locationStatus" />
      <strong role="status" [class]="status().locationStatus">{{ state() }}</strong>
      <ion-button fill="clear" aria-label="Refresh location" (click)="service.checkGPSPermission()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
    </div>
    @if (status().isLocationFetching) {
      <p><ion-spinner aria-hidden="true" /> Fetching Location Please wait</p>
    }
    <p><strong>latitude:</strong> {{ here()?.latitude }}</p>
    <p><strong>longitude:</strong> {{ here()?.longitude }}</p>
    @if (here()?.ulb_nm || here()?.svm_nm) {
      <p>
        ULB : <strong>{{ here()?.ulb_nm || 'Not Available' }}</strong><br />
        Sachivalayam : <strong>{{ here()?.svm_nm || 'Not Available' }}</strong>.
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
  protected readonly service = inject(LocationFetchService);

  protected readonly here = this.service.lctndtas$;
  protected readonly status = this.service.locationStatus$;
  protected readonly state = computed(() => STATES[this.status().locationStatus]);
}
