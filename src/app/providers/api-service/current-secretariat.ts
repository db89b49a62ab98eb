import { Injectable, computed, inject } from '@angular/core';
import { sameId } from '../compare';
import { Session } from './session';
import { SvmItem } from './session.records';

/** The secretariat and town that a request is about. */
export interface RecordOwner {
  svm_id?: number;
  ulb_id?: number;
  pstn_id?: number;
}

/** The secretariat that screens show: the one selected on the dashboard, or else the user's own. */
@Injectable({ providedIn: 'root' })
export class CurrentSecretariat {
  private readonly session = inject(Session);

  /** The user's own secretariat, even if another one is selected on the dashboard. */
  readonly ownSvm = computed((): SvmItem | null => {
    const { svm_id, svm_nm = '', svm_qdrn_cd } = this.session.workplace() ?? {};
    // District officers have several ids in `svm_id`: don't convert it to a number.
    return svm_id && !sameId(svm_id, 0) ? { svm_id, svm_nm, svm_qdrn_cd } : null;
  });
  readonly svm = computed(() => {
    const selectedSvm = this.session.selectedSvm();
    return Number(selectedSvm?.svm_id) > 0 ? selectedSvm : this.ownSvm();
  });
  /** Without a secretariat, null or 0, whichever the user's record has: the server expects the same value. */
  readonly id = computed(() => this.svm()?.svm_id ?? (this.session.workplace()?.svm_id && 0));
  readonly name = computed(() => this.svm()?.svm_nm);
  readonly code = computed(() => this.svm()?.svm_qdrn_cd);
  readonly recordOwner = computed((): RecordOwner => ({
    svm_id: this.id(),
    ulb_id: this.session.workplace()?.ulb_id,
    pstn_id: this.session.user()?.pstn_id,
  }));
}
