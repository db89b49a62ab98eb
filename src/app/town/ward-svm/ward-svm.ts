import { computed, effect, inject, signal, untracked } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { isAt } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { SvmItem } from '@app/providers/api-service/session.records';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { Cover } from '@app/providers/cover';
import { Held } from '@app/providers/forms/form-parts';
import { Form } from '@app/providers/records/unconfirmed';
import { Loaded } from '@app/providers/loaded';

export interface Ward {
  wrd_id: number;
  wrd_nm: string;
  /** number */
  wrd_nu?: number | string;
}

/** The secretariat is one of the ward. */
export interface Picked {
  /** null: there is none where the user stands, and only they put another in its place */
  ward?: Ward | null;
  /** null: the one that was chosen lies in another ward, and only the user puts another in its place */
  svm?: SvmItem | null;
}

/**
 * A ward and one of its secretariats, chosen with `<app-ward-svm [chosen]="wardSvm" />`: the user's own until others
 * are picked. To be made where `inject` works.
 */
export class WardSvm implements Held {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly session = inject(Session);
  private readonly svmInUse = inject(SvmInUse).svm;

  readonly wards = new Loaded<Ward[]>([]);
  /** Of the ward. Without one a district's user chooses among all of the district. */
  readonly svms = new Loaded<SvmItem[]>([]);
  /** What the user has chosen. */
  private readonly picked = signal<Picked>({});
  /** The place of a district's user holds the ids of its secretariats in place of one. */
  private readonly ids = computed((): unknown => {
    const ids: unknown = this.session.workplace()?.svm_id;
    return isAt('district', this.session.role()) && typeof ids !== 'number' ? ids || undefined : undefined;
  });
  /** Whether a ward is asked for: the secretariats of a district are offered without one. */
  readonly asksWard = computed(() => this.wards.value().length > 0 && !this.ids());

  readonly ward = computed((): Ward | undefined => {
    const { ward = this.near().ward } = this.picked();
    const wrd_id = this.session.workplace()?.wrd_id;
    if (ward) return ward;
    if (this.picked().ward === null) return undefined;
    if (this.wards.state() === 'ready') return this.wards.value().find((it) => sameId(it.wrd_id, wrd_id));
    // The user's own ward is known without its name.
    return wrd_id ? { wrd_id, wrd_nm: '' } : undefined;
  });
  private readonly wrd_id = computed(() => this.ward()?.wrd_id);

  readonly svm = computed((): SvmItem | undefined => {
    const { ward, svm } = this.picked();
    if (svm !== undefined) return svm ?? undefined;
    const own = this.session.workplace() as SvmItem | undefined;
    const used = this.svmInUse() ?? undefined;
    const offered = this.svms.value();
    if (offered.length) {
      const among = (it?: SvmItem) => offered.find(({ svm_id }) => sameId(svm_id, it?.svm_id));
      return among(this.near().svm ?? own) ?? among(used) ?? (offered.length === 1 ? offered[0] : undefined);
    }
    const known = this.wrd_id() ? own : used;
    return !ward && Number(known?.svm_id) ? known : undefined;
  });

  /** `near` tells what lies where the user stands: that counts until they choose. */
  constructor(private readonly near: () => Picked = () => ({})) {
    this.ask.load(this.wards, 'open/wards', { quiet: true });
    effect(() => {
      const wrd_id = this.wrd_id();
      untracked(() => this.loadSvms(wrd_id));
    });
  }

  pickWard(ward: Ward | null) {
    const { svm } = this.picked();
    // What was chosen without a ward, among all of a district, stands by itself.
    const stays = !this.wrd_id() || sameId(ward?.wrd_id, this.wrd_id());
    this.restore({ ward, svm: stays ? svm : svm && null });
  }

  pickSvm(svm: SvmItem | null) {
    this.restore({ ward: this.near().ward, ...this.picked(), svm });
  }

  /** Waits for the lists that may tell what isn't known yet. False when no reply came, and the user has been told. */
  settled(from: Form): Promise<boolean> {
    // Only the list has the name and number of the user's own ward, which goes out without them if need be.
    const ward = { name: 'The wards', list: this.wards, its: () => this.ward() || this.ids() };
    const svm = { name: 'The Sachivalayams', list: this.svms, its: this.svm };
    return this.cover.settled(from, ward, ...(this.svm() ? [] : [svm]));
  }

  held() {
    return this.picked();
  }

  restore(picked: unknown) {
    const before = this.wrd_id();
    this.picked.set(picked as Picked);
    // Nothing of another ward may be chosen, not even for a moment.
    if (this.wrd_id() !== before) this.svms.clear();
  }

  private loadSvms(wrd_id?: number) {
    this.svms.clear();
    if (wrd_id) {
      const rte = route`open/ward/sachivalayams/${wrd_id}`;
      return this.ask.load(this.svms, rte, { post: { wrd_id }, quiet: true });
    }
    const ids = this.ids();
    return ids ? this.ask.load(this.svms, 'open/svmLst', { post: ids, quiet: true }) : this.svms.take([]);
  }
}
