import { Component, inject, input } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { pointOf } from '@app/providers/position/point';
import { Screens } from '@app/providers/screens/screens';
import { RecordView } from '@app/town/record/record';
import { RecordComponent } from '@app/town/record/record.component';
import { BLOCKS } from '@app/ui/blocks';
import { Modals } from '@app/ui/page/modals';
import { Assessment } from './assessments.records';
import { Details, detailsOf, recordIn, statusOf, toneOf } from './assessments';
import { BoundaryDrawingComponent } from './boundary/boundary-drawing.component';
import { Outline, readOutline } from './boundary/outline';

const orNone = (value: unknown, unit = '') => `${value && value !== '0' ? value : 'N/A'}${unit}`;

/** One property: what is known of it, where it lies, whose it is, how it looks. */
@Component({
  selector: 'app-assessment-details',
  imports: [BLOCKS, RecordComponent],
  template: `
    <app-record [view]="record" [id]="id()">
      <ng-template let-its>
        <h2 class="app-heading">Property Owners</h2>
        <ul>
          @for (owner of its.owners; track $index) {
            <li class="app-row">
              <strong>{{ owner.ownr_nm || 'N/A' }}</strong>
              @if (owner.ph_nu) {
                <a [href]="'tel:' + owner.ph_nu">{{ owner.ph_nu }}</a>
              }
              @if ($first) {
                <app-status-badge name="Primary" as="info" />
              }
            </li>
          } @empty {
            <li>
              <app-empty-state text="No owner information available">
                <strong>No Owners Found</strong>
                <p>No property owners are associated with this assessment.</p>
              </app-empty-state>
            </li>
          }
        </ul>
      </ng-template>
    </app-record>
  `,
  styles: `
    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }
    .app-row {
      align-items: flex-start;
    }
  `,
})
export class AssessmentDetailsComponent {
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  /** From the address. */
  readonly id = input.required<string>();

  protected readonly record: RecordView<Assessment, Details> = {
    heading: 'Assessment Details',
    back: '/assessments',
    from: detailsOf,
    find: (data) => recordIn(data) ?? undefined,
    none: 'This property is not on record.',
    trouble: 'Error Loading Details',
    failed: 'An error occurred while loading assessment details',
    unexplained: 'Failed to load assessment details',
    name: (its) => `${its.asmnt_nu || 'N/A'}`,
    below: (its) => `Assessment ID: ${its.asmnt_id || ''}`,
    status: (its) => [statusOf(its), toneOf(its)],
    tabs: {
      details: {
        name: 'Details',
        heading: 'Assessment Information',
        rows: (its) => [
          ['Address', orNone(its.adrs_txt)],
          ['Usage', orNone(its.asmnt_usg_nm)],
          ['Floor Count', orNone(its.flr_ct)],
          ['Site Extent', orNone(its.site_extnt_ct, ' sq.m')],
          ['Plinth Area', orNone(its.plnth_ara_ct, ' sq.m')],
        ],
      },
      location: {
        name: 'Location',
        mapHeading: 'Location Map',
        map: (its) => ({ at: pointOf(its), ground: readOutline(its.boundary_coordinates) }),
        heading: 'Location Details',
        rows: (its) => [
          ['Latitude', orNone(its.lat)],
          ['Longitude', orNone(its.lng)],
          ['Address', its.adrs_txt || 'No address available'],
          ['Locality', orNone(its.lclty_nm)],
          ['Ward Name', orNone(its.asmnt_wrd_nm)],
          ['Block Name', orNone(its.blck_nm)],
          ['Locality Name', orNone(its.lclty_nm)],
          ['Admin Ward Number', orNone(its.asmnt_admn_wrd_nu)],
        ],
      },
      owners: { name: 'Owners' },
      images: {
        name: 'Images',
        heading: 'Property Images',
        photos: (its) => (its.attachments ?? []).map((it) => ({ url: it.atcht_url_tx || it.file_url })),
        noPhotos: 'No Images Available. No property images have been uploaded for this assessment.',
      },
    },
    steps: ({ aprtmnt_id }) =>
      aprtmnt_id ? [] : [{ name: 'Draw Boundaries', go: (its) => this.drawBoundary(its) }],
    stepsFirst: true,
    edit: {
      name: 'Edit Assessment',
      go: async () => void this.screens.open(route`/assessments/edit/${this.id()}`),
    },
  };

  private async drawBoundary(its: Assessment) {
    const outline = await this.modals.open<BoundaryDrawingComponent, Outline>(BoundaryDrawingComponent, {
      assessmentId: this.id(),
      existingBoundary: its.boundary_coordinates,
      ...pointOf(its),
    });
    return outline && { boundary_coordinates: outline };
  }
}
