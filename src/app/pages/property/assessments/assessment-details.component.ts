import { Component, computed, inject, input, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { DeviceApp } from '@app/providers/device/app';
import { Loadable } from '@app/providers/loadable';
import { Point, pointOf } from '@app/providers/position/point';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { Assessment } from './assessments.records';
import { AssessmentReply, assessmentRoute, unwrapAssessment, statusOf, toneOf } from './assessments';
import BoundaryDrawingComponent from './boundary/boundary-drawing.component';
import { Outline, parseOutline } from './boundary/outline';

addIcons({ refresh });

const TAB_LABELS = { details: 'Details', location: 'Location', owners: 'Owners', images: 'Images' };

const formatValue = (value: unknown, unit = '') => `${value && value !== '0' ? value : 'N/A'}${unit}`;

@Component({
  selector: 'app-assessment-details',
  imports: [UI_COMPONENTS],
  templateUrl: './assessment-details.component.html',
  styles: `
    header p {
      margin: 0;
      color: var(--app-ink-soft);
    }
    app-area-map {
      height: 35vh;
    }
    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }
    .app-row {
      align-items: flex-start;
    }
    /* Computers have no maps app that could open the link. */
    @media (hover: hover) and (pointer: fine) {
      .directions {
        display: none;
      }
    }
  `,
})
export default class AssessmentDetailsComponent {
  private readonly api = inject(Api);
  private readonly deviceApp = inject(DeviceApp);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  readonly id = input.required<string>();

  protected readonly assessment = new Loadable<Assessment | null>(null);
  protected readonly tabLabels = TAB_LABELS;
  protected readonly selectedTab = signal<keyof typeof TAB_LABELS>('details');
  protected readonly point = computed(() => pointOf(this.assessment.value() ?? {}));
  protected readonly plot = computed(() => parseOutline(this.assessment.value()?.boundary_coordinates));
  protected readonly photos = computed(() =>
    (this.assessment.value()?.attachments ?? [])
      .map((it) => ({ url: it.atcht_url_tx || it.file_url }))
      .filter(({ url }) => url),
  );

  protected readonly statusOf = statusOf;
  protected readonly toneOf = toneOf;

  protected summaryRows(property: Assessment): LabelRow[] {
    return [
      ['Address', formatValue(property.adrs_txt)],
      ['Usage', formatValue(property.asmnt_usg_nm)],
      ['Floor Count', formatValue(property.flr_ct)],
      ['Site Extent', formatValue(property.site_extnt_ct, ' sq.m')],
      ['Plinth Area', formatValue(property.plnth_ara_ct, ' sq.m')],
    ];
  }

  protected locationRows(property: Assessment): LabelRow[] {
    return [
      ['Latitude', formatValue(property.lat)],
      ['Longitude', formatValue(property.lng)],
      ['Address', property.adrs_txt || 'No address available'],
      ['Locality', formatValue(property.lclty_nm)],
      ['Ward Name', formatValue(property.asmnt_wrd_nm)],
      ['Block Name', formatValue(property.blck_nm)],
      ['Locality Name', formatValue(property.lclty_nm)],
      ['Admin Ward Number', formatValue(property.asmnt_admn_wrd_nu)],
    ];
  }

  /** Returns a link to directions in the phone's own maps app. */
  protected directionsUrl({ lat, lng }: Point) {
    return this.deviceApp.os === 'ios' ? `maps:?daddr=${lat},${lng}` : `geo:${lat},${lng}?q=${lat},${lng}`;
  }

  protected load() {
    return this.api.load<Assessment | null, AssessmentReply>(this.assessment, assessmentRoute(this.id()), {
      convert: unwrapAssessment,
      failedWithoutReason: 'Failed to load assessment details',
    });
  }

  protected edit() {
    return this.screens.open(route`/assessments/edit/${this.id()}`);
  }

  protected async drawBoundary(property: Assessment) {
    const outline = await this.modals.open<BoundaryDrawingComponent, Outline>(BoundaryDrawingComponent, {
      assessmentId: this.id(),
      existingBoundary: property.boundary_coordinates,
      ...pointOf(property),
    });
    if (!outline) return;
    // Show the new boundary at once: the reload might be slow or fail.
    this.assessment.value.update((now) => now && { ...now, boundary_coordinates: outline });
    await this.load();
  }
}
