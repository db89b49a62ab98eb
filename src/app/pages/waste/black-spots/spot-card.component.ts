import { Component, computed, input, output } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { isFlagSet, sameId } from '@app/providers/compare';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Spot } from './black-spots.records';

addIcons({ chevronForward });

const AUDIT_TONES = { Approved: 'success', Rejected: 'danger' } as const;

/** A black spot in the list, with today's inspection. */
@Component({
  selector: 'app-spot-card',
  imports: [UI_COMPONENTS],
  templateUrl: './spot-card.component.html',
  styleUrl: './spot-card.component.css',
  host: { '[class.rejected]': 'isRejected()' },
})
export class SpotCardComponent {
  readonly spot = input.required<Spot>();
  /** The name beside the spot's code: its road or its category. */
  readonly roadOrCategory = input.required<string>();

  /** Whether there is an unsent draft of today's inspection. */
  readonly hasDraft = input(false);

  readonly opened = output();
  readonly inspect = output();
  readonly showOnMap = output();
  readonly edit = output();
  readonly delete = output();

  protected readonly isFlagSet = isFlagSet;
  protected readonly isRejected = computed(() => isFlagSet(this.spot().rjct_in));
  protected readonly isInspected = computed(() => isFlagSet(this.spot().sbmt_in));
  protected readonly isApproved = computed(() => this.spot().hndlr_tx === 'Aprvd');

  protected readonly rows = computed((): LabelRow[] => {
    const spot = this.spot();
    const rows: (LabelRow | false)[] = [
      ['Land mark', spot.lndmrk_tx],
      ['Qc Status', spot.qc_nm],
      ['Days Monitored', spot.count],
      sameId(spot.blck_spt_qc_id, 3) && ['Reason', spot.blck_rmks_nm],
      ...(this.isInspected() ? this.createInspectionRows(spot) : []),
    ];
    return rows.filter((row) => !!row);
  });

  private createInspectionRows(spot: Spot): (LabelRow | false)[] {
    const eligible = spot.elgble_sts ? ` (${spot.elgble_sts})` : '';
    const hygiene = spot.blck_spt_sts_tx || '--';
    return [
      isFlagSet(spot.showradio_in) && [
        'Hygiene status',
        hygiene,
        isFlagSet(spot.cln_in) ? 'success' : 'danger',
      ],
      !!spot.trnsctn_sts_nm && ['Transaction status', spot.trnsctn_sts_nm],
      ['Classification', spot.clsfctn_nm, isFlagSet(spot.blck_spt_clsfctn_id) ? 'danger' : 'success'],
      !!spot.rmrk_txt && ['Remarks', spot.rmrk_txt],
      ['Submitted on', spot.sbmt_ts],
      ['Audit status', spot.aprv_sts, AUDIT_TONES[spot.aprv_sts as keyof typeof AUDIT_TONES] ?? 'warning'],
      ['Master status', `${spot.mstr_sts ?? ''}${eligible}`],
    ];
  }
}
