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
  wrd_nu?: number | string;
}

/** The user's choice of a ward and a secretariat. While a value is undefined, the default is selected. */
export interface Picked {
  /** null: no ward is selected, not even the default one. Example: the user's location is in no ward */
  ward?: Ward | null;
  /** null: no secretariat is selected, not even the default one. Example: the user has changed the ward */
  svm?: SvmItem | null;
}

/**
 * A ward and one of its secretariats, for a form that asks for them with `<app-ward-svm [chosen]="wardSvm" />`. At
 * first, the user's own are selected. Before sending, wait for `settled()`. Create it in an injection context.
 */
export class WardSvm implements Held {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly session = inject(Session);
  private readonly svmInUse = inject(SvmInUse).svm;

  readonly wards = new Loaded<Ward[]>([]);
  /** The secretariats of the chosen ward. If a user of a district has chosen no ward: all those of the district. */
  readonly svms = new Loaded<SvmItem[]>([]);
  private readonly picked = signal<Picked>({});
  /**
   * For users who work for a district: the ids of all its secretariats, which the server sends in place of a single id.
   * Undefined for all other users.
   */
  private readonly districtSvmIds = computed((): unknown => {
    const ids: unknown = this.session.workplace()?.svm_id;
    return isAt('district', this.session.role()) && typeof ids !== 'number' ? ids || undefined : undefined;
  });
  /** Whether the user has to choose a ward. Users of a district don't: they can choose among all its secretariats. */
  readonly asksWard = computed(() => this.wards.value().length > 0 && !this.districtSvmIds());

  readonly ward = computed((): Ward | undefined => {
    const { ward = this.defaults().ward } = this.picked();
    const wrd_id = this.session.workplace()?.wrd_id;
    if (ward) return ward;
    if (this.picked().ward === null) return undefined;
    if (this.wards.state() === 'ready') return this.wards.value().find((it) => sameId(it.wrd_id, wrd_id));
    // If the list of wards isn't loaded, returns the user's own ward without a name: only its id is known.
    return wrd_id ? { wrd_id, wrd_nm: '' } : undefined;
  });
  private readonly wrd_id = computed(() => this.ward()?.wrd_id);

  readonly svm = computed((): SvmItem | undefined => {
    const { ward, svm } = this.picked();
    if (svm !== undefined) return svm ?? undefined;
    const own = this.session.workplace() as SvmItem | undefined;
    const inUse = this.svmInUse() ?? undefined;
    const list = this.svms.value();
    if (list.length) {
      const inList = (it?: SvmItem) => list.find(({ svm_id }) => sameId(svm_id, it?.svm_id));
      return inList(this.defaults().svm ?? own) ?? inList(inUse) ?? (list.length === 1 ? list[0] : undefined);
    }
    const known = this.wrd_id() ? own : inUse;
    return !ward && Number(known?.svm_id) ? known : undefined;
  });

  /** `defaults` returns what is selected at first, such as the ward at the user's location. Default: the user's own. */
  constructor(private readonly defaults: () => Picked = () => ({})) {
    this.ask.load(this.wards, 'open/wards', { quiet: true });
    effect(() => {
      const wrd_id = this.wrd_id();
      untracked(() => this.loadSvms(wrd_id));
    });
  }

  pickWard(ward: Ward | null) {
    const { svm } = this.picked();
    // If the user changes from one ward to another, clear the secretariat: it belongs to the old ward.
    const keepsSvm = !this.wrd_id() || sameId(ward?.wrd_id, this.wrd_id());
    this.restore({ ward, svm: keepsSvm ? svm : svm && null });
  }

  pickSvm(svm: SvmItem | null) {
    this.restore({ ward: this.defaults().ward, ...this.picked(), svm });
  }

  /**
   * Waits until the lists are loaded, before the form `from` is sent. Returns false if a ward or secretariat is missing
   * because its list couldn't be loaded: the user has then been told.
   */
  settled(from: Form): Promise<boolean> {
    // Always wait for the list of wards: some forms also send the name of the ward, which only the list has.
    const ward = { name: 'The wards', list: this.wards, its: () => this.ward() || this.districtSvmIds() };
    const svm = { name: 'The Sachivalayams', list: this.svms, its: this.svm };
    return this.cover.settled(from, ward, ...(this.svm() ? [] : [svm]));
  }

  held() {
    return this.picked();
  }

  restore(picked: unknown) {
    const wardBefore = this.wrd_id();
    this.picked.set(picked as Picked);
    // Clear the old ward's secretariats at once: the effect that loads the new list only runs later.
    if (this.wrd_id() !== wardBefore) this.svms.clear();
  }

  private loadSvms(wrd_id?: number) {
    this.svms.clear();
    if (wrd_id) {
      const rte = route`open/ward/sachivalayams/${wrd_id}`;
      return this.ask.load(this.svms, rte, { post: { wrd_id }, quiet: true });
    }
    const ids = this.districtSvmIds();
    return ids ? this.ask.load(this.svms, 'open/svmLst', { post: ids, quiet: true }) : this.svms.take([]);
  }
}
