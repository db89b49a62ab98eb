import { Component, computed, inject, input, signal, viewChildren } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { Values } from '@app/providers/records/changes';
import { DraftForm } from '@app/providers/forms/draft-form';
import type { SentRequest } from '@app/providers/records/sent-request';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { TextFieldComponent } from '@app/ui/text-field/text-field.component';
import { nameOf } from './assessments';
import { UnitToLink, apartmentRoute, isGroupHouse } from './apartments';
import { Apartment, Assessment, Id } from './assessments.records';

interface LinkRequest {
  apartment_id?: Id | null;
  elmnt_id?: Id | null;
  assessments: readonly { assessment_id: Id; flat_no: string; floor_no: number }[];
}

const FLOOR_OPTIONS = Array.from({ length: 10 }, (_, i) => ({ id: i + 1 }));

const searchRoute = (text: string) => route`assessments/search/${text}`;

/** Modal for linking properties to a building. Returns `{ success: true }` once they are linked. */
@Component({
  selector: 'app-add-assessment-modal',
  imports: [UI_COMPONENTS],
  template: `
    <app-page
      [heading]="isGroupHouse() ? 'Add Assessments to Group House' : 'Add Assessments to Apartment'"
      [draftForm]="draftForm"
    >
      <div class="search">
        <app-text-field
          type="search"
          label="Search Assessments"
          [value]="searchTerm()"
          (valueChange)="searchAssessments($event)"
        />
        <p>Search by assessment number or address</p>
        @if (searchTerm() && !canSearch()) {
          <p role="status">Please enter at least 3 characters to search</p>
        }
      </div>
      @if (canSearch()) {
        <h2 class="app-heading">Search Results</h2>
        <app-load-state [loadable]="assessments" empty="No assessments found. Try a different search term.">
          <ion-checkbox
            *appVirtualFor="let its of assessments.value(); track 'asmnt_id'; height: 96"
            labelPlacement="end"
            justify="start"
            [checked]="isSelected(its)"
            [disabled]="!!its.aprtmnt_id"
            (ionChange)="select(its, $event.detail.checked)"
          >
            <strong>{{ nameOf(its) }}</strong>
            <span>{{ its.adrs_txt }}</span>
            <span>Owner: {{ its.owners?.[0]?.ownr_nm }}</span>
            @if (its.aprtmnt_id) {
              <app-status-badge name="Already Linked" />
            }
          </ion-checkbox>
        </app-load-state>
      }
      @if (units().length) {
        <header class="selected">
          <h2 class="app-heading">Selected Assessments ({{ units().length }})</h2>
          @if (units().length > 1) {
            <ion-button fill="clear" (click)="units.set([])">Clear All</ion-button>
          }
        </header>
        @for (unit of units(); track unit.assessment.asmnt_id) {
          <section class="app-opened" [attr.aria-label]="nameOf(unit.assessment)">
            <header>
              <strong>{{ nameOf(unit.assessment) }}</strong>
              <ion-button fill="clear" color="danger" (click)="select(unit.assessment, false)"
                >Remove</ion-button
              >
            </header>
            <p>{{ unit.assessment.adrs_txt }}</p>
            @if (!isGroupHouse()) {
              <app-text-field
                #flat
                labelAbove
                label="Flat No."
                [value]="unit.flatNo"
                (valueChange)="updateUnit(unit, { flatNo: $event })"
              />
            }
            <app-search-select
              label="Floor No."
              idKey="id"
              nameKey="id"
              [options]="floorNumbers"
              [value]="{ id: unit.floorNo }"
              (valueChange)="updateUnit(unit, { floorNo: $event?.id ?? 1 })"
            />
          </section>
        }
      }
      <ion-footer>
        <ion-button class="app-next" expand="block" [disabled]="!units().length" (click)="addAssessments()">
          Link Assessments
        </ion-button>
      </ion-footer>
    </app-page>
  `,
  styles: `
    .search,
    section {
      display: grid;
      gap: 8px;
      padding: 12px 16px;
    }
    app-text-field {
      margin: 0;
    }
    p {
      margin: 0;
      color: var(--app-ink-soft);
    }
    ion-checkbox {
      width: 100%;
      padding: 12px 16px;
      border-top: 1px solid var(--app-line);
      background: var(--app-paper);
    }
    /* Linked properties are disabled, but must be readable. */
    ion-checkbox::part(label) {
      opacity: 1;
    }
    app-status-badge {
      margin-top: 4px;
    }
    ion-checkbox span,
    ion-checkbox strong {
      display: block;
    }
    .selected {
      padding-right: 16px;
    }
    header ion-button {
      flex: none;
    }
    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
  `,
})
export class AddAssessmentModalComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly apartment = input.required<Apartment>();
  protected readonly isGroupHouse = computed(() => isGroupHouse(this.apartment()));

  protected readonly searchTerm = signal('');
  protected readonly canSearch = computed(() => this.searchTerm().trim().length > 2);
  protected readonly assessments = new Loadable<Assessment[]>([]);
  protected readonly units = signal<readonly UnitToLink[]>([]);
  /** Maps the id of each selected property to the id of this building. */
  private readonly newLinks = computed((): Values => {
    const { aprtmnt_id } = this.apartment();
    return Object.fromEntries(this.units().map(({ assessment }) => [`${assessment.asmnt_id}`, aprtmnt_id]));
  });
  /** Lets `Records` notice if a colleague has put a property into another building. */
  private readonly sharedLinks: SharedRecord<{ building: Apartment; flats: readonly Assessment[] }> = {
    seenVersion: () => ({ building: this.apartment(), flats: [] }),
    reread: async (reader, sent) => {
      const { aprtmnt_id } = this.apartment();
      const units = this.findSelectedAndSentUnits(sent);
      const searchTexts = new Set(units.map(({ assessment, found }) => found ?? nameOf(assessment)));
      const [rows, ...results] = await Promise.all([
        reader.list<Apartment>(apartmentRoute(aprtmnt_id!), { fallback: [] }),
        ...[...searchTexts].map((text) => reader.list<Assessment>(searchRoute(text), { fallback: [] })),
      ]);
      if (!rows || results.includes(undefined)) return undefined;
      const isSelected = (flat: Assessment) =>
        units.some(({ assessment }) => sameId(assessment.asmnt_id, flat.asmnt_id));
      return {
        building: rows[0] ?? this.apartment(),
        flats: results.flatMap((it) => it!.filter(isSelected)),
      };
    },
    values: ({ flats }) => Object.fromEntries(flats.map((it) => [`${it.asmnt_id}`, it.aprtmnt_id ?? ''])),
    describe: (ids, links) =>
      ids.map((id) => `${this.findNameById(id)}: ${this.describeLink(links[id])}`).join(', '),
  };
  protected readonly draftForm: DraftForm = new DraftForm(
    () => `flats of ${this.apartment().aprtmnt_id}`,
    { units: this.units },
    {
      sharedRecord: () => this.sharedLinks,
      describe: () => this.sharedLinks.describe(Object.keys(this.newLinks()), this.newLinks()),
    },
  );
  protected readonly floorNumbers = FLOOR_OPTIONS;
  protected readonly nameOf = nameOf;
  private readonly flatNumberFields = viewChildren<TextFieldComponent>('flat');

  protected async searchAssessments(text: string) {
    this.searchTerm.set(text);
    if (!this.canSearch()) return;
    await this.api.load(this.assessments, searchRoute(text), {
      failed: 'Error searching assessments',
    });
  }

  protected isSelected({ asmnt_id }: Assessment) {
    return this.units().some((unit) => sameId(unit.assessment.asmnt_id, asmnt_id));
  }

  protected select(assessment: Assessment, isSelected: boolean) {
    const { asmnt_id, asmnt_nu, hs_nu, adrs_txt, owners } = assessment;
    const [first] = owners ?? [];
    // The draft on the phone must not contain Aadhaar numbers.
    const draftAssessment = {
      asmnt_id,
      asmnt_nu,
      hs_nu,
      adrs_txt,
      owners: first && [{ ownr_nm: first.ownr_nm }],
    };
    this.units.update((all) => [
      ...all.filter((unit) => !sameId(unit.assessment.asmnt_id, asmnt_id)),
      ...(isSelected
        ? [{ assessment: draftAssessment, found: this.searchTerm(), flatNo: '', floorNo: 1 }]
        : []),
    ]);
  }

  protected updateUnit(changed: UnitToLink, part: Partial<UnitToLink>) {
    this.units.update((all) => all.map((unit) => (unit === changed ? { ...unit, ...part } : unit)));
  }

  /** Returns the selected properties, and those of an earlier save that got no reply. */
  private findSelectedAndSentUnits(sent?: SentRequest) {
    return [...this.units(), ...((sent?.changedParts?.['units'] as UnitToLink[] | undefined) ?? [])];
  }

  private findNameById(id: string) {
    const unit = this.findSelectedAndSentUnits(this.draftForm.unconfirmedRequest()).find(({ assessment }) =>
      sameId(assessment.asmnt_id, id),
    );
    return unit ? nameOf(unit.assessment) : id;
  }

  private describeLink(aprtmnt_id: unknown) {
    if (!aprtmnt_id) return 'in no building';
    return sameId(aprtmnt_id, this.apartment().aprtmnt_id) ? 'in this building' : 'in another building';
  }

  protected async addAssessments() {
    const missingIndex = this.isGroupHouse() ? -1 : this.units().findIndex(({ flatNo }) => !flatNo.trim());
    if (missingIndex >= 0) {
      this.flatNumberFields()[missingIndex].focus();
      const name = nameOf(this.units()[missingIndex].assessment);
      return this.messages.toast(`Please enter flat number for assessment ${name}`, 3000);
    }
    const { aprtmnt_id } = this.apartment();
    const linked = await this.records.change({
      sender: this.draftForm,
      record: this.sharedLinks,
      newValues: this.newLinks(),
      request: ({ building }, links) => [
        'assessments/apartments/link/assessments',
        {
          apartment_id: aprtmnt_id,
          elmnt_id: building.elmnt_id,
          assessments: this.units()
            .filter(({ assessment }) => sameId(links[`${assessment.asmnt_id}`], aprtmnt_id))
            .map(({ assessment, flatNo, floorNo }) => ({
              assessment_id: assessment.asmnt_id!,
              flat_no: this.isGroupHouse() ? '' : flatNo,
              floor_no: floorNo,
            })),
        } satisfies LinkRequest,
      ],
      done: 'Assessments successfully linked to apartment',
      refusalText: 'Error linking assessments to apartment',
      failed: 'Error linking assessments to apartment',
      onKeepTheirs: () => this.modals.close(),
    });
    if (linked) await this.modals.close({ success: true });
  }
}
