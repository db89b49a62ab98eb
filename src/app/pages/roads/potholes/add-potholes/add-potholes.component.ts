import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonFooter } from '@ionic/angular/ion-footer';
import { TranslateService } from '@ngx-translate/core';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { isRole } from '@app/providers/api-service/roles';
import { isSet, sameId } from '@app/providers/api-service/same-id';
import { Session } from '@app/providers/api-service/session';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere, opened } from '@app/providers/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { writtenDay } from '@app/ui/written-day';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PagedDirective } from '@app/ui/paged-list/paged-list.component';
import { SegmentsComponent } from '@app/ui/segments/segments.component';
import { SheetComponent } from '@app/ui/sheet/sheet.component';
import { StatusBadgeComponent } from '@app/ui/status-badge/status-badge.component';
import { declaring } from '../pothole-forms';
import { PotholeRecord, SurveyRow } from '../potholes.records';
import { reviewsOf } from '../reviews';
import { PotholeComponent } from './pothole.component';

/**
 * The potholes of a road, or of a work. The ward's engineer declares them until all are there, and then
 * approves the road, so that works may begin.
 */
@Component({
  selector: 'app-add-potholes',
  imports: [
    EmptyStateComponent,
    IonButton,
    IonCheckbox,
    IonFooter,
    LoadStateComponent,
    PageComponent,
    PagedDirective,
    SegmentsComponent,
    SheetComponent,
    StatusBadgeComponent,
  ],
  templateUrl: './add-potholes.component.html',
  styleUrl: '../potholes.css',
})
export class AddPotholesComponent {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly translate = inject(TranslateService);

  protected readonly workplace = this.session.workplace;
  protected readonly road = opened<'/potholes/addpotholes'>();
  private readonly isApproved = computed(() => isSet(this.road()?.wrk_aprvd_in));
  protected readonly mayDeclare = computed(
    () => isRole('wardEngineer', this.session.role()) && !!this.road()?.rd_id && !this.isApproved(),
  );

  protected readonly potholes = new Loaded<PotholeRecord[]>([]);
  protected readonly search = chosenHere(() => '');
  protected readonly chosen = chosenHere(() => 'All');
  /** Only what is approved is reviewed. */
  private readonly reviews = computed(() =>
    this.isApproved() ? reviewsOf(this.potholes.value()) : { All: this.potholes.value() },
  );
  protected readonly review = computed(() => (this.chosen() in this.reviews() ? this.chosen() : 'All'));
  protected readonly segments = computed(() =>
    Object.fromEntries(
      Object.entries(this.reviews()).map(([name, { length }]) => [
        name,
        `${this.translate.instant(name)} [${this.potholes.isKnown() ? length : '–'}]`,
      ]),
    ),
  );
  private readonly listed = computed(() => this.reviews()[this.review()]);
  protected readonly shown = computed(() =>
    matching(this.listed(), this.search(), ({ pthle_id, pthle_sts_nm, fst_nm }) => [
      pthle_id,
      pthle_sts_nm,
      fst_nm,
    ]),
  );
  /** Only "Approved" stands there without any. */
  protected readonly none = computed(() =>
    this.listed().length ? 'Nothing found' : 'No Approved Road Repair Works',
  );

  protected readonly approving = signal(false);
  protected readonly agreed = chosenHere(() => false);

  protected readonly sameId = sameId;
  protected readonly written = (time?: string) => writtenDay(time, 'MMM d, y, h:mm:ss a');

  ionViewWillEnter() {
    if (this.road()) this.load();
  }

  protected async declare() {
    await this.modals.open(RecordFormComponent, { of: declaring(this.road()!) });
    this.load();
  }

  protected async open(pothole: PotholeRecord) {
    await this.modals.open(PotholeComponent, { pothole, list: this.potholes, rd_id: this.road()?.rd_id });
    this.load();
  }

  protected async approve() {
    const { rd_id } = this.road()!;
    const approved = await this.ask.send(
      'wrkMnt/approve/road',
      { rd_id },
      {
        from: this.agreed,
        failed: 'The road could not be approved.',
        ms: 4000,
        unsure: () => this.lookForApproval(),
      },
    );
    if (approved) await this.showApproved();
  }

  private async lookForApproval() {
    const { rd_id, svm_id } = this.road()!;
    const roads = await this.ask.list<SurveyRow>('admin/app/Allroads/list', { post: { svm_id } });
    const road = roads?.find((it) => sameId(it.rd_id, rd_id));
    if (!isSet(road?.wrk_aprvd_in)) return;
    this.messages.clear();
    await this.showApproved();
  }

  /** Opened with the road as it is now, the screen knows it also when the phone has closed the app meanwhile. */
  private async showApproved() {
    this.approving.set(false);
    const again = { onSameUrlNavigation: 'reload', replaceUrl: true } as const;
    await this.screens.open('/potholes/addpotholes', { ...this.road(), wrk_aprvd_in: 1 }, again);
    this.load();
  }

  private load() {
    const { rd_id, wrk_id, svm_id } = this.road()!;
    this.ask.load(this.potholes, 'wrkMnt/roads/potholes/list', { post: { rd_id, wrk_id, svm_id }, ms: 4000 });
  }
}
