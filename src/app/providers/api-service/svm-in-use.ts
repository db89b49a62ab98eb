import { Injectable, computed, inject } from '@angular/core';
import { sameId } from '../same';
import { Session } from './session';
import { SvmItem } from './session.records';

/** Whose records these are, as the server takes it. */
export interface Owner {
  svm_id?: number;
  ulb_id?: number;
  /** the position that enters them */
  pstn_id?: number;
}

/** The secretariat that screens show and filter by: the one chosen on the dashboard, else the user's own. */
@Injectable({ providedIn: 'root' })
export class SvmInUse {
  private readonly session = inject(Session);

  /** The user's own, if they work for one. */
  readonly own = computed((): SvmItem | null => {
    const { svm_id, svm_nm = '', svm_qdrn_cd } = this.session.workplace() ?? {};
    // A district's holds the ids of all of its secretariats.
    return svm_id && !sameId(svm_id, 0) ? { svm_id, svm_nm, svm_qdrn_cd } : null;
  });
  readonly svm = computed(() => {
    const chosen = this.session.svm();
    return Number(chosen?.svm_id) > 0 ? chosen : this.own();
  });
  /** Without one it is null or 0, as the user's record has it: so the server takes it. */
  readonly id = computed(() => this.svm()?.svm_id ?? (this.session.workplace()?.svm_id && 0));
  readonly name = computed(() => this.svm()?.svm_nm);
  readonly code = computed(() => this.svm()?.svm_qdrn_cd);
  /** With its town and the user's position. */
  readonly owner = computed((): Owner => ({
    svm_id: this.id(),
    ulb_id: this.session.workplace()?.ulb_id,
    pstn_id: this.session.user()?.pstn_id,
  }));
}
