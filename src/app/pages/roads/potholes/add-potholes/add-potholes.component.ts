import { Component, computed, inject, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { isRole } from '@app/providers/roles';
import { isSet, sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { formatDate } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { declaring, potholesOf } from '../pothole-forms';
import { PotholeRecord, SurveyRow } from '../potholes.records';
import { reviewsOf } from '../reviews';
import { PotholeComponent } from './pothole.component';

/** Lists a road's potholes. The ward's engineer adds them, and then confirms that the list is complete. */
@Component({
  selector: 'app-add-potholes',
  imports: [BLOCKS],
  templateUrl: './add-potholes.component.html',
  styleUrl: '../potholes.css',
})
export default class AddPotholesComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly session = inject(Session);
  private readonly translate = inject(TranslateService);

  protected readonly workplace = this.session.workplace;
  protected readonly road = openedRecord<'/potholes/addpotholes'>();
  private readonly approved = rememberedChoice(() => false);
  private readonly isApproved = computed(() => isSet(this.road()?.wrk_aprvd_in) || this.approved());
  protected readonly mayDeclare = computed(
    () => isRole('wardEngineer', this.session.role()) && !!this.road()?.rd_id && !this.isApproved(),
  );

  private readonly survey: SharedRecord<SurveyRow> = {
    seenVersion: this.road,
    read: async (reader) => {
      const { rd_id, svm_id } = this.road()!;
      const isIt = (road: SurveyRow) => sameId(road.rd_id, rd_id);
      const now = await reader.row('admin/app/Allroads/list', isIt, { post: { svm_id } });
      // Roads are never deleted: treat a missing one as unchanged.
      return now === null ? this.road() : now;
    },
    whyReadOnly: ({ wrk_aprvd_in }) =>
      isSet(wrk_aprvd_in) ? 'This road is already approved. Nothing was sent this time.' : undefined,
    values: ({ wrk_aprvd_in }) => ({ isApproved: isSet(wrk_aprvd_in) }),
    describe: () => 'Approved',
  };

  protected readonly potholes = new Loadable<PotholeRecord[]>([]);
  protected readonly search = rememberedChoice(() => '');
  protected readonly chosen = rememberedChoice(() => 'All');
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
  protected readonly listed = computed(() => this.reviews()[this.review()]);
  protected readonly shown = computed(() =>
    matching(this.listed(), this.search(), ({ pthle_id, pthle_sts_nm, fst_nm }) => [
      pthle_id,
      pthle_sts_nm,
      fst_nm,
    ]),
  );
  protected readonly empty = computed(() =>
    this.review() === 'Approved' ? 'No Approved Road Repair Works' : 'No Road Repair Works reported',
  );

  protected readonly approving = signal(false);
  protected readonly agreed = rememberedChoice(() => false);

  protected readonly sameId = sameId;
  protected readonly written = (time?: string) => formatDate(time, 'pothole');

  protected async declare() {
    await this.modals.open(RecordFormComponent, { form: declaring(this.road()!) });
    this.load();
  }

  protected async open(pothole: PotholeRecord) {
    const seen = this.potholes.value();
    const inputs = { pothole, list: this.potholes, road: this.road()! };
    const isChanged = await this.modals.open(PotholeComponent, inputs);
    // Reload even if no reply came: the change may have arrived.
    if (isChanged || this.potholes.value() !== seen) this.load();
  }

  protected async approve() {
    const approved = await this.records.change({
      sender: this.agreed,
      record: this.survey,
      newValues: { isApproved: true },
      request: ({ rd_id }) => ['wrkMnt/approve/road', { rd_id }],
      failed: 'The road could not be approved.',
      ms: 4000,
    });
    if (approved) this.showApproved();
    this.load();
  }

  private showApproved() {
    this.approved.set(true);
    this.approving.set(false);
  }

  private async lookForApproval() {
    if (!this.road()?.rd_id || this.isApproved()) return;
    const now = await this.survey.read(this.api.freshReader());
    if (sameId(now?.rd_id, this.road()?.rd_id) && isSet(now?.wrk_aprvd_in)) this.showApproved();
  }

  protected load() {
    const [rte, post] = potholesOf(this.road()!);
    this.api.load(this.potholes, rte, { post, ms: 4000 });
    this.lookForApproval();
  }
}
