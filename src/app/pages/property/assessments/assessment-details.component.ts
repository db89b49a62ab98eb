import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { refresh } from 'ionicons/icons';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { Loaded } from '@app/providers/loaded';
import { pointOf } from '@app/providers/point';
import { Screens } from '@app/providers/screens';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { LineComponent } from '@app/ui/map/line.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { SegmentsComponent } from '@app/ui/segments/segments.component';
import { StatusBadgeComponent } from '@app/ui/status-badge/status-badge.component';
import { Assessment } from './assessments.records';
import { statusOf, toneOf } from './assessments';
import { BoundaryDrawingComponent } from './boundary/boundary-drawing.component';
import { Outline, pointsOf } from './boundary/outline';

addIcons({ refresh });

const TABS = { details: 'Details', location: 'Location', owners: 'Owners', images: 'Images' };

const orNone = (value: unknown, unit = '') => `${value && value !== '0' ? value : 'N/A'}${unit}`;

/** One property: what is known of it, where it lies, whose it is, how it looks. */
@Component({
  selector: 'app-assessment-details',
  imports: [
    AreaMapComponent,
    EmptyStateComponent,
    IonButton,
    IonFooter,
    IonIcon,
    LabelRowsComponent,
    LineComponent,
    LoadStateComponent,
    PageComponent,
    PhotoStripComponent,
    PinComponent,
    SegmentsComponent,
    StatusBadgeComponent,
  ],
  templateUrl: './assessment-details.component.html',
  styles: `
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
      padding: 12px 16px;
    }
    header h2 {
      margin: 0;
      font-size: 1.25rem;
      overflow-wrap: anywhere;
    }
    header p {
      margin: 0;
      color: var(--app-ink-soft);
    }
    app-area-map {
      display: block;
      height: 40vh;
    }
    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }
  `,
})
export class AssessmentDetailsComponent {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  /** From the address. */
  readonly id = input.required<string>();

  protected readonly assessment = new Loaded<Assessment | null>(null);
  protected readonly activeTab = signal<keyof typeof TABS>('details');
  protected readonly tabs = TABS;
  protected readonly statusOf = statusOf;
  protected readonly toneOf = toneOf;

  protected readonly place = computed(() => pointOf(this.assessment.value()));
  protected readonly plot = computed(() => {
    const outline = this.assessment.value()?.boundary_coordinates ?? [];
    return outline.length > 2 ? pointsOf(outline) : [];
  });
  protected readonly photos = computed(() =>
    (this.assessment.value()?.attachments ?? []).map((it) => ({ url: it.atcht_url_tx || it.file_url })),
  );
  protected readonly about = computed((): LabelRow[] => {
    const its = this.assessment.value()!;
    return [
      ['Address', orNone(its.adrs_txt)],
      ['Usage', orNone(its.asmnt_usg_nm)],
      ['Floor Count', orNone(its.flr_ct)],
      ['Site Extent', orNone(its.site_extnt_ct, ' sq.m')],
      ['Plinth Area', orNone(its.plnth_ara_ct, ' sq.m')],
    ];
  });
  protected readonly location = computed((): LabelRow[] => {
    const its = this.assessment.value()!;
    return [
      ['Latitude', orNone(its.lat)],
      ['Longitude', orNone(its.lng)],
      ['Address', its.adrs_txt || 'No address available'],
      ['Locality', orNone(its.lclty_nm)],
      ['Ward Name', orNone(its.asmnt_wrd_nm)],
      ['Block Name', orNone(its.blck_nm)],
      ['Admin Ward Number', orNone(its.asmnt_admn_wrd_nu)],
    ];
  });

  protected load() {
    return this.ask.load<Assessment | null, Assessment | Assessment[]>(
      this.assessment,
      route`assessments/details/${this.id()}`,
      { as: (data) => [data].flat()[0] ?? null },
    );
  }

  protected edit() {
    return this.screens.open(route`/assessments/edit/${this.id()}`);
  }

  protected async openBoundaryDrawing() {
    const outline = await this.modals.open<BoundaryDrawingComponent, Outline>(BoundaryDrawingComponent, {
      assessmentId: this.id(),
      ...this.place(),
    });
    if (outline) this.assessment.value.update((its) => its && { ...its, boundary_coordinates: outline });
  }
}
