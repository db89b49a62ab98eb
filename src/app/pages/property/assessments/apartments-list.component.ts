import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { pointOf } from '@app/providers/position/point';
import { Screens } from '@app/providers/screens/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { OptionsByKey } from '@app/ui/fields/fields';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { AddAssessmentModalComponent } from './add-assessment-modal.component';
import { APARTMENTS_ROUTE, createNewApartmentForm, toRoadOptions, describeBuilding } from './apartments';
import { formatItemCount } from './assessments';
import { Apartment, Road } from './assessments.records';

addIcons({ refresh });

/** Lists apartment buildings and group houses. A tap on one shows its actions. */
@Component({
  selector: 'app-apartments-list',
  imports: [UI_COMPONENTS],
  template: `
    <app-page
      defaultBack="/assessments"
      heading="Apartments"
      subheading="Manage apartments data"
      [(search)]="search"
      (entered)="load()"
    >
      <ion-button end aria-label="Refresh" (click)="load()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
      <app-load-state
        [loadable]="apartments"
        [visibleRows]="visibleApartments()"
        empty="No Apartments Available"
        noMatchesText="No Results Found"
        errorHeading="Error Loading Data"
      >
        <p ifEmpty>There are no apartments in the system</p>
        <p ifNone>Try adjusting your search criteria</p>
        <ion-button ifNone (click)="search.set('')">Reset Filters</ion-button>
        <h2 class="app-heading">Apartments List{{ formatItemCount(visibleApartments()) }}</h2>
        <button
          *appVirtualFor="let its of visibleApartments(); track 'aprtmnt_id'; height: 96"
          type="button"
          class="app-row"
          (click)="selectedApartment.set(its); isMenuOpen.set(true)"
        >
          @if (its.image) {
            <img appPhoto loading="lazy" alt="" [src]="its.image" />
          }
          <span>
            <strong>{{ its.aprtmnt_nm || 'Unnamed Apartment' }}</strong>
            <small>{{ its.adrs_txt }}</small>
            <small>{{ describeBuilding(its) }}</small>
          </span>
        </button>
      </app-load-state>
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="addApartment()">Add New Apartment</ion-button>
      </ion-footer>
    </app-page>
    <app-sheet [heading]="selectedApartment()?.aprtmnt_nm || 'Unnamed Apartment'" [(open)]="isMenuOpen">
      <ion-button expand="block" fill="outline" (click)="viewAssessments()">View Assessments</ion-button>
      <ion-button expand="block" fill="outline" (click)="showAddAssessmentModal()">
        Link Existing Assessments
      </ion-button>
      <ion-button expand="block" fill="outline" (click)="goToBoundaryDrawing()">
        Draw Property Boundary
      </ion-button>
    </app-sheet>
  `,
  styles: `
    .app-row {
      flex-direction: row;
      align-items: center;
      gap: 12px;
    }
    span {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    small {
      display: block;
      font-size: 0.9375rem;
      color: var(--app-ink-soft);
    }
    img {
      width: 64px;
      height: 64px;
      border-radius: var(--app-radius);
      object-fit: cover;
    }
  `,
})
export default class ApartmentsListComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  protected readonly apartments = new Loadable<Apartment[]>([]);
  private readonly roads = new Loadable<OptionsByKey>({});
  protected readonly search = signal<string | undefined>('');
  protected readonly visibleApartments = computed(() =>
    searchRows(this.apartments.value(), this.search(), (it) => [it.aprtmnt_nm, it.adrs_txt, it.dscrptn_txt]),
  );
  protected readonly formatItemCount = formatItemCount;
  protected readonly describeBuilding = describeBuilding;

  protected readonly selectedApartment = signal<Apartment | undefined>(undefined);
  protected readonly isMenuOpen = signal(false);

  protected load() {
    return this.api.load(this.apartments, APARTMENTS_ROUTE, {
      failed: 'An error occurred while loading apartments',
      failedWithoutReason: 'Failed to load apartments',
    });
  }

  protected async addApartment() {
    this.api.load<OptionsByKey, Road[]>(this.roads, 'assessments/roads/list', {
      convert: toRoadOptions,
      failed: 'An error occurred while loading roads',
      failedWithoutReason: 'Failed to load roads',
    });
    await this.modals.open(RecordFormComponent, { form: createNewApartmentForm(this.roads) });
    await this.load();
  }

  protected viewAssessments() {
    this.isMenuOpen.set(false);
    const { aprtmnt_id } = this.selectedApartment()!;
    if (!aprtmnt_id) return this.messages.toast('Apartment ID is missing', 3000);
    return this.screens.open(route`/assessments/apartments/${aprtmnt_id}/assessments`);
  }

  protected async showAddAssessmentModal() {
    this.isMenuOpen.set(false);
    const apartment = this.selectedApartment()!;
    if (await this.modals.open(AddAssessmentModalComponent, { apartment })) await this.load();
  }

  protected goToBoundaryDrawing() {
    this.isMenuOpen.set(false);
    const { aprtmnt_id, coordinates } = this.selectedApartment()!;
    const { lat = 0, lng = 0 } = pointOf(coordinates) ?? {};
    return this.screens.open(
      route`/assessments/boundary-drawing?apartmentId=${aprtmnt_id}&lat=${lat}&lng=${lng}`,
    );
  }
}
