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
import { BLOCKS } from '@app/ui/blocks';
import { Choices } from '@app/ui/fields/fields';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { AddAssessmentModalComponent } from './add-assessment-modal.component';
import { APARTMENTS, newProperty, roadChoices, summaryOf } from './apartments';
import { itemsOf } from './assessments';
import { Apartment, Road } from './assessments.records';

addIcons({ refresh });

/** Lists apartment buildings and group houses. A tap on one shows its actions. */
@Component({
  selector: 'app-apartments-list',
  imports: [BLOCKS],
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
        [visibleRows]="shown()"
        empty="No Apartments Available"
        noneHeading="No Results Found"
        errorText="Error Loading Data"
      >
        <p ifEmpty>There are no apartments in the system</p>
        <p ifNone>Try adjusting your search criteria</p>
        <ion-button ifNone (click)="search.set('')">Reset Filters</ion-button>
        <h2 class="app-heading">Apartments List{{ itemsOf(shown()) }}</h2>
        <button
          *appVirtualFor="let its of shown(); track 'aprtmnt_id'; height: 96"
          type="button"
          class="app-row"
          (click)="chosen.set(its); acts.set(true)"
        >
          @if (its.image) {
            <img appPhoto loading="lazy" alt="" [src]="its.image" />
          }
          <span>
            <strong>{{ its.aprtmnt_nm || 'Unnamed Apartment' }}</strong>
            <small>{{ its.adrs_txt }}</small>
            <small>{{ summaryOf(its) }}</small>
          </span>
        </button>
      </app-load-state>
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="addApartment()">Add New Apartment</ion-button>
      </ion-footer>
    </app-page>
    <app-sheet [heading]="chosen()?.aprtmnt_nm || 'Unnamed Apartment'" [(open)]="acts">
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
  private readonly roads = new Loadable<Choices>({});
  protected readonly search = signal<string | undefined>('');
  protected readonly shown = computed(() =>
    matching(this.apartments.value(), this.search(), (it) => [it.aprtmnt_nm, it.adrs_txt, it.dscrptn_txt]),
  );
  protected readonly itemsOf = itemsOf;
  protected readonly summaryOf = summaryOf;

  protected readonly chosen = signal<Apartment | undefined>(undefined);
  protected readonly acts = signal(false);

  protected load() {
    return this.api.load(this.apartments, APARTMENTS, {
      failed: 'An error occurred while loading apartments',
      failedWithoutReason: 'Failed to load apartments',
    });
  }

  protected async addApartment() {
    this.api.load<Choices, Road[]>(this.roads, 'assessments/roads/list', {
      convert: roadChoices,
      failed: 'An error occurred while loading roads',
      failedWithoutReason: 'Failed to load roads',
    });
    await this.modals.open(RecordFormComponent, { form: newProperty(this.roads) });
    await this.load();
  }

  protected viewAssessments() {
    this.acts.set(false);
    const { aprtmnt_id } = this.chosen()!;
    if (!aprtmnt_id) return this.messages.toast('Apartment ID is missing', 3000);
    return this.screens.open(route`/assessments/apartments/${aprtmnt_id}/assessments`);
  }

  protected async showAddAssessmentModal() {
    this.acts.set(false);
    const apartment = this.chosen()!;
    if (await this.modals.open(AddAssessmentModalComponent, { apartment })) await this.load();
  }

  protected goToBoundaryDrawing() {
    this.acts.set(false);
    const { aprtmnt_id, coordinates } = this.chosen()!;
    const { lat = 0, lng = 0 } = pointOf(coordinates) ?? {};
    return this.screens.open(
      route`/assessments/boundary-drawing?apartmentId=${aprtmnt_id}&lat=${lat}&lng=${lng}`,
    );
  }
}
