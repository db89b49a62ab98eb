import { Component, inject, signal } from '@angular/core';
import { Messages } from '@app/providers/messages';
import { isFlagSet } from '@app/providers/compare';
import { localDay } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { Mark } from '@app/ui/month/marked-days.component';
import { MonthPopupComponent } from '@app/ui/month/month-popup.component';
import { CollectionGate, GateDayCoverage } from '../collection.records';
import { CoverageCardComponent } from '../coverage-card/coverage-card.component';
import { DUVKApiService } from '../duvkapi.service';

const COVERED_MARK: Mark = { label: 'Covered', symbol: '✓', tone: 'success' };
const NOT_COVERED_MARK: Mark = { label: 'Not covered', symbol: '✗', tone: 'danger' };

const NO_DATA_STATUS = 700;

/** Lists the gates where a secretariat's waste is collected, by street. */
@Component({
  selector: 'app-garbage-collection-dtls',
  imports: [UI_COMPONENTS, CoverageCardComponent],
  templateUrl: './garbage-collection-dtls.component.html',
  styleUrl: './garbage-collection-dtls.component.css',
})
export default class GarbageCollectionDtlsComponent {
  private readonly duvk = inject(DUVKApiService);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  protected readonly viewLabels = { households: 'Households', streets: 'Streets' };
  protected readonly view = signal<keyof typeof this.viewLabels>('households');

  /** Shows on which days of this month the waste collectors came to this gate. */
  protected async houseDetails(gate: CollectionGate) {
    const failed = 'The month of this gate could not be loaded.';
    const reply = await this.duvk.getMpMonthlyScan<GateDayCoverage[]>(
      { dt: localDay().slice(5, 7), gte_id: gate.gte_id },
      { overlay: true, failed },
    );
    if (!reply) return;
    if (reply.status === NO_DATA_STATUS || (reply.status === 200 && !reply.data)) {
      this.messages.toast('There are no scans of this gate.', 3000, { outcome: 'news' });
      return;
    }
    if (!Array.isArray(reply.data)) {
      this.messages.toast(reply.message || failed, 3000, { outcome: 'failure' });
      return;
    }
    await this.modals.open(MonthPopupComponent, {
      heading: `Gate No: ${gate.gte_hse_nu ?? '–'}`,
      rows: [
        ['Gate Type', gate.gte_ctgry_nm],
        ['RFID Tag No.', gate.rfid_tge_nu],
        ['HouseHolds', gate.hse_hlds_ct],
        ['Population', gate.ppltn_ct],
      ],
      title: 'Coverage overall Month',
      legend: [COVERED_MARK, NOT_COVERED_MARK],
      days: reply.data.map(({ day_dt, cvrd_sts_in }) => ({
        text: day_dt,
        mark: isFlagSet(cvrd_sts_in) ? COVERED_MARK : NOT_COVERED_MARK,
      })),
    });
  }
}
