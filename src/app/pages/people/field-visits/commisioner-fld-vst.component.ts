import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import addCircleOutline from '@icons/add-circle-outline.svg';
import calendarOutline from '@icons/calendar-outline.svg';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { RecordList } from '@app/providers/records/arrival-checks';
import { Records } from '@app/providers/records/records';
import { Session } from '@app/providers/api-service/session';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { FormLocation } from '@app/providers/position/form-location';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { formatDate } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AbsenceComponent } from './absence/absence.component';
import { FieldVisit, NewVisit, VisitCategory } from './field-visits.records';
import { LivePositionComponent } from './live-position/live-position.component';
import { VisitHistoryComponent } from './visit-history/visit-history.component';
import { groupVisitsByDay } from './visits-by-day';

addIcons({ addCircleOutline, calendarOutline, refresh });

/** The list in which the app looks for a visit if no reply came. */
const VISIT_LIST: RecordList<FieldVisit> = {
  rte: 'CmsnrVst/cmsnr-fld-vst/get-fld-vst',
  idOf: ({ date, attachments }) => [date, ...(attachments ?? [])].join(),
  nameOf: ({ date, comment }) => [formatDate(date, 'visit'), comment].filter(Boolean).join(', '),
};

/** The screen on which a commissioner records field visits, and days without any. */
@Component({
  selector: 'app-commisioner-fld-vst',
  imports: [
    UI_COMPONENTS,
    AbsenceComponent,
    LivePositionComponent,
    PhotoFieldComponent,
    VisitHistoryComponent,
  ],
  templateUrl: './commisioner-fld-vst.component.html',
  styleUrl: './commisioner-fld-vst.component.css',
})
export default class CommisionerFldVstComponent {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly locationTracker = inject(LocationFetchService);
  private readonly records = inject(Records);
  private readonly session = inject(Session);

  protected readonly isUnavailable = signal(false);
  protected readonly absence = viewChild(AbsenceComponent);

  protected readonly categories = new Loadable<VisitCategory[]>([]);
  protected readonly visits = new Loadable<FieldVisit[]>([]);
  protected readonly visitDays = computed(() => groupVisitsByDay(this.visits.value()));
  protected readonly expandedDays = signal<readonly string[]>([]);

  protected readonly maxImages = 5;
  protected readonly photos = new Photos({
    limit: this.maxImages,
    tooManyMessage: () => [`Maximum of ${this.maxImages} images allowed`, 3000],
  });
  protected readonly comment = signal('');
  protected readonly selectedCategories = signal<readonly VisitCategory['ctgry_id'][]>([]);
  private readonly formLocation = new FormLocation('following');
  protected readonly draftForm = new DraftForm(
    () => 'field visit',
    {
      photos: this.photos,
      comment: this.comment,
      selectctgry: this.selectedCategories,
      here: this.formLocation,
    },
    { draftOwner: 'user', arrivalCheck: (checks) => checks.forNewRecord(() => VISIT_LIST) },
  );

  protected refresh() {
    this.locationTracker.checkGPSPermission();
    this.absence()?.load();
    this.load();
  }

  protected selectCategory(id: VisitCategory['ctgry_id'], isSelected: boolean) {
    this.selectedCategories.update((all) => [...all.filter((it) => it !== id), ...(isSelected ? [id] : [])]);
  }

  /** Sends the visit with the location where the user tapped the button. */
  protected async submitVisit() {
    const tapLocation = this.locationTracker.recentLocation();
    const photos = await this.photos.prepareToSend();
    if (!photos) return this.formLocation.keepLocation();
    const visitLocation = await this.formLocation.getRequired('Location not available.', {
      tapLocation,
      ms: 3000,
    });
    const location =
      visitLocation &&
      (await this.overlay.waitBeforeSending(
        () => this.locationTracker.lookUpPlaceNames(visitLocation),
        this.draftForm,
      ));
    if (!location) return;
    const visit: NewVisit = {
      id: this.visits.value().length + 1,
      imageUrls: photos.map(({ url }) => url),
      comment: this.comment(),
      date: new Date().toISOString(),
      location,
      selectctgry: this.selectedCategories(),
      pstn_id: this.session.user()?.pstn_id,
    };
    const sent = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['CmsnrVst/cmsnr-fld-vst/sbmt-fld-vst', visit],
      done: 'Visit submitted successfully',
      failed: 'The visit could not be sent.',
    });
    if (!sent) return;
    this.draftForm.reset();
    await this.loadVisits();
  }

  protected load() {
    this.loadVisits();
    this.api.load(this.categories, 'CmsnrVst/get-cmsnr-ctgry');
  }

  private loadVisits() {
    return this.api.load(this.visits, VISIT_LIST.rte);
  }
}
