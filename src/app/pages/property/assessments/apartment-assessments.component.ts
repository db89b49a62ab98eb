import { Component, computed, inject, input, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import trash from '@icons/trash.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable, removeRows } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { apartmentRoute, linkedAssessmentsRoute, describeBuilding } from './apartments';
import { formatItemCount, assessmentNumberOf, statusOf, toneOf } from './assessments';
import { Apartment, Assessment, AssessmentRow } from './assessments.records';

addIcons({ refresh, trash });

/** Shows a building with its linked properties. */
@Component({
  selector: 'app-apartment-assessments',
  imports: [UI_COMPONENTS],
  template: `
    <app-page
      defaultBack="/assessments/apartments"
      heading="Apartment Assessments"
      [subheading]="apartment.value()?.aprtmnt_nm ?? ''"
      [(search)]="search"
      (entered)="load()"
    >
      <ion-button end aria-label="Refresh" (click)="loadAssessments()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
      <app-load-state [loadable]="apartment" empty="This apartment is not on record.">
        @if (apartment.value(); as its) {
          <header>
            <strong>{{ its.aprtmnt_nm || 'Unnamed Apartment' }}</strong>
            <span>{{ its.adrs_txt }}</span>
            <span>{{ describeBuilding(its) }}</span>
          </header>
        }
      </app-load-state>
      <h2 class="app-heading">Linked Assessments{{ formatItemCount(visibleAssessments()) }}</h2>
      <app-load-state
        [loadable]="assessments"
        [visibleRows]="visibleAssessments()"
        empty="No Assessments Linked"
        noMatchesText="No Results Found"
        errorHeading="Error Loading Data"
      >
        <p ifEmpty>This apartment has no linked assessments</p>
        <ion-button ifEmpty (click)="screens.leave()">Back to Apartments</ion-button>
        <p ifNone>Try adjusting your search criteria</p>
        <ion-button ifNone (click)="search.set('')">Clear Search</ion-button>
        <div
          *appVirtualFor="let row of visibleAssessments(); track 'asmnt_id'; height: 72"
          class="app-beside"
        >
          <button type="button" class="app-row" (click)="goToAssessmentDetails(row)">
            <span class="head">
              <strong>{{ row.asmnt_nu || 'N/A' }}</strong>
              <app-status-badge [name]="statusOf(row)" [tone]="toneOf(row)" />
            </span>
            <span>{{ row.asmnt_usg_nm }}</span>
          </button>
          <ion-button
            fill="clear"
            color="danger"
            [attr.aria-label]="'Remove ' + (row.asmnt_nu || 'N/A')"
            (click)="removeAssessment(row)"
          >
            <ion-icon slot="icon-only" name="trash" aria-hidden="true" />
          </ion-button>
        </div>
      </app-load-state>
    </app-page>
  `,
  styles: `
    header {
      display: grid;
      gap: 2px;
      padding: 12px 16px;
      overflow-wrap: anywhere;
    }
  `,
})
export default class ApartmentAssessmentsComponent {
  private readonly api = inject(Api);
  private readonly records = inject(Records);
  protected readonly screens = inject(Screens);

  readonly id = input.required<string>();

  protected readonly apartment = new Loadable<Apartment | null>(null);
  protected readonly assessments = new Loadable<AssessmentRow[]>([]);
  protected readonly search = signal<string | undefined>('');
  protected readonly visibleAssessments = computed(() =>
    searchRows(this.assessments.value(), this.search(), (it) => [it.asmnt_nu, it.hh_id, it.asmnt_usg_nm]),
  );
  protected readonly formatItemCount = formatItemCount;
  protected readonly describeBuilding = describeBuilding;
  protected readonly statusOf = statusOf;
  protected readonly toneOf = toneOf;

  protected load() {
    this.api.load<Apartment | null, Apartment[]>(this.apartment, apartmentRoute(this.id()), {
      convert: (rows) => rows?.[0] ?? null,
      failed: 'An error occurred while loading apartment details',
      failedWithoutReason: 'Failed to load apartment details',
    });
    return this.loadAssessments();
  }

  protected loadAssessments() {
    return this.api.load(this.assessments, linkedAssessmentsRoute(this.id()), {
      failed: 'An error occurred while loading assessments',
      failedWithoutReason: 'Failed to load assessments',
    });
  }

  protected goToAssessmentDetails({ asmnt_id }: AssessmentRow) {
    return asmnt_id && this.screens.open(route`/assessments/details/${asmnt_id}`);
  }

  protected async removeAssessment(row: AssessmentRow) {
    const { asmnt_id } = row;
    const number = assessmentNumberOf(row);
    const removed = await this.records.change({
      sender: row,
      record: {
        seenVersion: () => ({ aprtmnt_id: this.id() }),
        reread: async (reader) => {
          const linked = await reader.row<AssessmentRow>(linkedAssessmentsRoute(this.id()), (it) =>
            sameId(it.asmnt_id, asmnt_id),
          );
          return linked === undefined ? undefined : { aprtmnt_id: linked && this.id() };
        },
        whyReadOnly: (now) =>
          sameId(now.aprtmnt_id, this.id()) ? undefined : 'It was already taken out of this building.',
        values: ({ aprtmnt_id }) => ({ aprtmnt_id }),
        describe: () => '',
      } satisfies SharedRecord<Pick<Assessment, 'aprtmnt_id'>>,
      newValues: { aprtmnt_id: null },
      action: {
        heading: 'Confirm Removal',
        question: `Are you sure you want to remove assessment ${number} from this apartment?`,
        confirmLabel: 'Remove',
        isDestructive: true,
      },
      request: () => ['assessments/apartments/remove-assessment', { asmnt_id, aprtmnt_id: this.id() }],
      overlayText: 'Removing assessment...',
      done: 'Assessment removed successfully',
      failed: 'An error occurred while removing assessment',
      failedWithoutReason: 'Failed to remove assessment',
      messageHeading: number,
    });
    if (removed) removeRows(this.assessments, (it) => sameId(it.asmnt_id, asmnt_id));
    await this.loadAssessments();
  }
}
