import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from '@app/providers/icons';
import addCircleOutline from '@icons/add-circle-outline.svg';
import calendarOutline from '@icons/calendar-outline.svg';
import refresh from '@icons/refresh.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { Session } from '@app/providers/api-service/session';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { LocationFetchService } from '@app/providers/location-fetch.service';
import { Whereabouts } from '@app/providers/whereabouts';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { ClockComponent } from '@app/ui/clock/clock.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { TextAreaComponent } from '@app/ui/text-area/text-area.component';
import { AbsenceComponent } from './absence/absence.component';
import { FieldVisit, NewVisit, VisitCategory } from './field-visits.records';
import { LivePositionComponent } from './live-position/live-position.component';
import { VisitHistoryComponent } from './visit-history/visit-history.component';
import { visitsByDay } from './visits-by-day';

addIcons({ addCircleOutline, calendarOutline, refresh });

/** What was sent last. */
interface Sent {
  entered: string;
  /** how many visits with its photos there were before */
  earlier: number;
}

/** A commissioner's round: each visit is recorded where it is made. Also days without any. */
@Component({
  selector: 'app-commisioner-fld-vst',
  imports: [
    AbsenceComponent,
    ClockComponent,
    IonButton,
    IonCheckbox,
    IonFooter,
    IonIcon,
    LivePositionComponent,
    LoadStateComponent,
    PageComponent,
    PhotoFieldComponent,
    TextAreaComponent,
    VisitHistoryComponent,
  ],
  templateUrl: './commisioner-fld-vst.component.html',
  styleUrl: './commisioner-fld-vst.component.css',
})
export class CommisionerFldVstComponent {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly location = inject(LocationFetchService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);

  protected readonly isUnavailable = signal(false);
  protected readonly absence = viewChild(AbsenceComponent);

  protected readonly categories = new Loaded<VisitCategory[]>([]);
  protected readonly visits = new Loaded<FieldVisit[]>([]);
  protected readonly days = computed(() => visitsByDay(this.visits.value()));

  protected readonly maxImages = 5;
  protected readonly photos = new Photos({ limit: this.maxImages });
  protected readonly comment = signal('');
  /** The ids of what was ticked. */
  protected readonly selectctgry = signal<readonly VisitCategory['ctgry_id'][]>([]);
  private readonly here = new Whereabouts('following');
  private readonly sent = signal<Sent | undefined>(undefined);
  protected readonly entry = new Entry(
    () => 'field visit',
    {
      photos: this.photos,
      comment: this.comment,
      selectctgry: this.selectctgry,
      here: this.here,
      sent: {
        goesAlong: true,
        held: this.sent,
        restore: (kept: unknown) => this.sent.set(kept as Sent | undefined),
      },
    },
    { of: 'user' },
  );

  ionViewWillEnter() {
    this.load();
  }

  protected refresh() {
    this.location.checkGPSPermission();
    this.absence()?.load();
    this.load();
  }

  protected tick(id: VisitCategory['ctgry_id'], isTicked: boolean) {
    this.selectctgry.update((all) => [...all.filter((it) => it !== id), ...(isTicked ? [id] : [])]);
  }

  /** Sends the visit with the place where the user is. Without one they can wait for it. */
  protected async submitVisit() {
    const tapped = this.location.stillAt();
    const photos = await this.photos.settled();
    if (!photos) return this.here.stay();
    const at = await this.here.required('Location not available.', tapped);
    const location = at && (await this.cover.before(() => this.location.sampleOf(at)));
    if (!location) return;
    const visit: NewVisit = {
      id: this.visits.value().length + 1,
      imageUrls: photos.map(({ url }) => url),
      comment: this.comment(),
      date: new Date().toISOString(),
      location,
      selectctgry: this.selectctgry(),
      pstn_id: this.session.user()?.pstn_id,
    };
    if (!(await this.send(visit))) return;
    this.messages.toast('Visit submitted successfully', 3000, { outcome: 'success' });
    this.entry.close();
    this.entry.begin();
    await this.getPrvsVisits();
  }

  /** True once the server has it, also when only its reply was lost. */
  private async send(visit: NewVisit): Promise<boolean> {
    const { imageUrls, comment, selectctgry } = visit;
    const entered = JSON.stringify([imageUrls, comment, selectctgry]);
    const recorded = this.entry.unsure() ? await this.recorded(visit) : [];
    const before = this.sent();
    if (recorded.length > (before?.earlier ?? 0)) {
      if (before?.entered === entered) return true;
      if (!(await this.sendAnother(recorded[0]))) return false;
      this.entry.answered();
    }
    this.sent.set({ entered, earlier: recorded.length });
    const failed = 'The visit could not be sent.';
    if (await this.ask.send('CmsnrVst/cmsnr-fld-vst/sbmt-fld-vst', visit, { from: this.entry, failed }))
      return true;
    return this.entry.unsure() && (await this.recorded(visit)).length > recorded.length;
  }

  /** The visits that the server has with these photos. */
  private async recorded({ imageUrls: [photo] }: NewVisit): Promise<FieldVisit[]> {
    await this.cover.over(() => this.getPrvsVisits());
    return this.visits.value().filter(({ attachments }) => attachments?.includes(photo));
  }

  /** What was corrected since isn't in the visit that was recorded, and a visit can't be changed. */
  private sendAnother({ comment }: FieldVisit) {
    const text = `It was recorded as it was first sent: "${comment}". A visit can't be changed.`;
    return this.messages.confirm('Send another visit?', text, 'Send another');
  }

  private load() {
    this.getPrvsVisits();
    this.ask.load(this.categories, 'CmsnrVst/get-cmsnr-ctgry');
  }

  private getPrvsVisits() {
    return this.ask.load(this.visits, 'CmsnrVst/cmsnr-fld-vst/get-fld-vst');
  }
}
