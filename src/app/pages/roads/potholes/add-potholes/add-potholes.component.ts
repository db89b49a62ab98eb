import { Component, computed, inject, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { isRole } from '@app/providers/roles';
import { isFlagSet, sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { formatDate } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { createNewPotholeForm, createPotholeListRequest } from '../pothole-forms';
import { PotholeRecord, RoadOrWork } from '../potholes.records';
import { groupByReview } from '../reviews';
import { PotholeComponent } from './pothole.component';

/** Lists a road's potholes. The ward's engineer adds them, and then confirms that the list is complete. */
@Component({
  selector: 'app-add-potholes',
  imports: [UI_COMPONENTS],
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
  private readonly wasApprovedMeanwhile = rememberedChoice(() => false);
  private readonly isApproved = computed(
    () => isFlagSet(this.road()?.wrk_aprvd_in) || this.wasApprovedMeanwhile(),
  );
  protected readonly canAddPothole = computed(
    () => isRole('wardEngineer', this.session.role()) && !!this.road()?.rd_id && !this.isApproved(),
  );

  private readonly sharedRoad: SharedRecord<RoadOrWork> = {
    seenVersion: this.road,
    reread: async (reader) => {
      const { rd_id, svm_id } = this.road()!;
      const isSameRoad = (road: RoadOrWork) => sameId(road.rd_id, rd_id);
      const latestRoad = await reader.row('admin/app/Allroads/list', isSameRoad, { post: { svm_id } });
      // Roads are never deleted: treat a missing one as unchanged.
      return latestRoad === null ? this.road() : latestRoad;
    },
    whyReadOnly: ({ wrk_aprvd_in }) =>
      isFlagSet(wrk_aprvd_in) ? 'This road is already approved. Nothing was sent this time.' : undefined,
    values: ({ wrk_aprvd_in }) => ({ isApproved: isFlagSet(wrk_aprvd_in) }),
    describe: () => 'Approved',
  };

  protected readonly potholes = new Loadable<PotholeRecord[]>([]);
  protected readonly search = rememberedChoice(() => '');
  protected readonly selectedReview = rememberedChoice(() => 'All');
  private readonly potholesByReview = computed(() =>
    this.isApproved() ? groupByReview(this.potholes.value()) : { All: this.potholes.value() },
  );
  protected readonly currentReview = computed(() =>
    this.selectedReview() in this.potholesByReview() ? this.selectedReview() : 'All',
  );
  protected readonly reviewLabels = computed(() =>
    Object.fromEntries(
      Object.entries(this.potholesByReview()).map(([name, { length }]) => [
        name,
        `${this.translate.instant(name)} [${this.potholes.isKnown() ? length : '–'}]`,
      ]),
    ),
  );
  protected readonly potholesOfReview = computed(() => this.potholesByReview()[this.currentReview()]);
  protected readonly visiblePotholes = computed(() =>
    searchRows(this.potholesOfReview(), this.search(), ({ pthle_id, pthle_sts_nm, fst_nm }) => [
      pthle_id,
      pthle_sts_nm,
      fst_nm,
    ]),
  );
  protected readonly emptyText = computed(() =>
    this.currentReview() === 'Approved' ? 'No Approved Road Repair Works' : 'No Road Repair Works reported',
  );

  protected readonly isApprovalSheetOpen = signal(false);
  protected readonly hasAgreed = rememberedChoice(() => false);

  protected readonly sameId = sameId;
  protected readonly formatTime = (time?: string) => formatDate(time, 'pothole');

  protected async addPothole() {
    await this.modals.open(RecordFormComponent, { form: createNewPotholeForm(this.road()!) });
    this.load();
  }

  protected async openPothole(pothole: PotholeRecord) {
    const potholesBefore = this.potholes.value();
    const inputs = { pothole, list: this.potholes, road: this.road()! };
    const isChanged = await this.modals.open(PotholeComponent, inputs);
    // Reload even if no reply came: the change may have arrived.
    if (isChanged || this.potholes.value() !== potholesBefore) this.load();
  }

  protected async approve() {
    const approved = await this.records.change({
      sender: this.hasAgreed,
      record: this.sharedRoad,
      newValues: { isApproved: true },
      request: ({ rd_id }) => ['wrkMnt/approve/road', { rd_id }],
      failed: 'The road could not be approved.',
      messageMs: 4000,
    });
    if (approved) this.markAsApproved();
    this.load();
  }

  private markAsApproved() {
    this.wasApprovedMeanwhile.set(true);
    this.isApprovalSheetOpen.set(false);
  }

  private async rereadApproval() {
    if (!this.road()?.rd_id || this.isApproved()) return;
    const latestRoad = await this.sharedRoad.reread(this.api.createFreshReader());
    if (sameId(latestRoad?.rd_id, this.road()?.rd_id) && isFlagSet(latestRoad?.wrk_aprvd_in))
      this.markAsApproved();
  }

  protected load() {
    const [rte, post] = createPotholeListRequest(this.road()!);
    this.api.load(this.potholes, rte, { post, messageMs: 4000 });
    this.rereadApproval();
  }
}
