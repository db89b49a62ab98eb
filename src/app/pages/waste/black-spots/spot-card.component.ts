import { Component, computed, input, output } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { isSet, sameId } from '@app/providers/same';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Spot } from './black-spots.records';

addIcons({ chevronForward });

const AUDIT = { Approved: 'success', Rejected: 'danger' } as const;

/** A black spot in the list: how it stands today, and what can be done with it. */
@Component({
  selector: 'app-spot-card',
  imports: [BLOCKS],
  templateUrl: './spot-card.component.html',
  styleUrl: './spot-card.component.css',
  host: { '[class.rejected]': 'isRejected()' },
})
export class SpotCardComponent {
  readonly spot = input.required<Spot>();
  /** The spot's category or road, whichever doesn't stand above already. */
  readonly beside = input.required<string>();

  /** Whether today's inspection was begun and isn't sent. */
  readonly begun = input(false);

  readonly opened = output();
  readonly inspect = output();
  readonly locate = output();
  readonly edit = output();
  readonly delete = output();

  protected readonly isSet = isSet;
  protected readonly isRejected = computed(() => isSet(this.spot().rjct_in));
  protected readonly isInspected = computed(() => isSet(this.spot().sbmt_in));
  protected readonly isApproved = computed(() => this.spot().hndlr_tx === 'Aprvd');

  protected readonly rows = computed((): LabelRow[] => {
    const its = this.spot();
    const rows: (LabelRow | false)[] = [
      ['Land mark', its.lndmrk_tx],
      ['Qc Status', its.qc_nm],
      ['Days Monitored', its.count],
      sameId(its.blck_spt_qc_id, 3) && ['Reason', its.blck_rmks_nm],
      ...(this.isInspected() ? this.found(its) : []),
    ];
    return rows.filter((row) => !!row);
  });

  private found(its: Spot): (LabelRow | false)[] {
    const eligible = its.elgble_sts ? ` (${its.elgble_sts})` : '';
    const hygiene = its.blck_spt_sts_tx || '--';
    return [
      isSet(its.showradio_in) && ['Hygiene status', hygiene, isSet(its.cln_in) ? 'success' : 'danger'],
      !!its.trnsctn_sts_nm && ['Transaction status', its.trnsctn_sts_nm],
      ['Classification', its.clsfctn_nm, isSet(its.blck_spt_clsfctn_id) ? 'danger' : 'success'],
      !!its.rmrk_txt && ['Remarks', its.rmrk_txt],
      ['Submitted on', its.sbmt_ts],
      ['Audit status', its.aprv_sts, AUDIT[its.aprv_sts as keyof typeof AUDIT] ?? 'warning'],
      ['Master status', `${its.mstr_sts ?? ''}${eligible}`],
    ];
  }
}
