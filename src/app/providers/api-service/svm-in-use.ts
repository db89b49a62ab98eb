import { Injectable, computed, inject } from '@angular/core';
import { Session } from './session';
import { Place, SvmItem } from './session.records';

/** The secretariat chosen on the dashboard when it has an id above 0, else the user's own, if any. */
export function svmInUse(place: Place | undefined, chosen: SvmItem | null): SvmItem | null {
  if (Number(chosen?.svm_id) > 0) return chosen;
  const { svm_id, svm_nm = '', svm_qdrn_cd } = place ?? {};
  return svm_id ? { svm_id, svm_nm, svm_qdrn_cd } : null;
}

/** The secretariat that screens show and filter by. */
@Injectable({ providedIn: 'root' })
export class SvmInUse {
  private readonly session = inject(Session);

  readonly svm = computed(() => svmInUse(this.session.place(), this.session.svm()));
  readonly id = computed(() => this.svm()?.svm_id);
  readonly name = computed(() => this.svm()?.svm_nm);
  readonly code = computed(() => this.svm()?.svm_qdrn_cd);
}
