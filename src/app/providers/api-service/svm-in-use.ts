import { Injectable, computed, inject } from '@angular/core';
import { Session } from './session';
import { Place, SvmItem } from './session.records';

/** The secretariat chosen on the dashboard when it has an id above 0, else the user's own. */
export function svmInUse(place: Place | undefined, chosen: SvmItem | null): Partial<SvmItem> {
  return Number(chosen?.svm_id) > 0 ? chosen! : (place ?? {});
}

/** The secretariat that screens show and filter by. */
@Injectable({ providedIn: 'root' })
export class SvmInUse {
  private readonly session = inject(Session);

  private readonly svm = computed(() => svmInUse(this.session.place(), this.session.svm()));
  readonly id = computed(() => this.svm().svm_id);
  readonly name = computed(() => this.svm().svm_nm);
  readonly code = computed(() => this.svm().svm_qdrn_cd);
}
