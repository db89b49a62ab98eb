import { computed, effect, inject, signal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { hasLevel } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { SvmItem } from '@app/providers/api-service/session.records';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftPart } from '@app/providers/forms/form-parts';
import { Form } from '@app/providers/records/request-tracker';
import { Loadable } from '@app/providers/loadable';

export interface Ward {
  wrd_id: number;
  wrd_nm: string;
  wrd_nu?: number | string;
}

/** What the user has chosen. Null: the field is empty. Undefined: it shows the default. */
export interface WardSvmSelection {
  ward?: Ward | null;
  svm?: SvmItem | null;
}

/**
 * The ward and secretariat that a form asks for with `<app-ward-svm [selection]="wardSvm" />`. Create it in an injection
 * context, and wait for `prepareToSend()` before sending the form.
 */
export class WardSvm implements DraftPart {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly session = inject(Session);
  private readonly currentSvm = inject(CurrentSecretariat).svm;

  readonly wards = new Loadable<Ward[]>([]);
  /** The secretariats of the chosen ward. Without a ward: those of the user's district. */
  readonly svms = new Loadable<SvmItem[]>([]);
  private readonly selection = signal<WardSvmSelection>({});
  /** For users who work for a whole district: ids of its secretariats. */
  private readonly districtSvmIds = computed((): unknown => {
    const ids: unknown = this.session.workplace()?.svm_id;
    return hasLevel('district', this.session.role()) && typeof ids !== 'number'
      ? ids || undefined
      : undefined;
  });
  /** Whether the user has to choose a ward. District users don't. */
  readonly needsWard = computed(() => this.wards.value().length > 0 && !this.districtSvmIds());

  readonly ward = computed((): Ward | undefined => {
    const { ward = this.defaults().ward } = this.selection();
    const wrd_id = this.session.workplace()?.wrd_id;
    if (ward) return ward;
    if (this.selection().ward === null) return undefined;
    if (this.wards.state() === 'ready') return this.wards.value().find((it) => sameId(it.wrd_id, wrd_id));
    return wrd_id ? { wrd_id, wrd_nm: '' } : undefined;
  });
  private readonly wrd_id = computed(() => this.ward()?.wrd_id);

  readonly svm = computed((): SvmItem | undefined => {
    const { ward, svm } = this.selection();
    if (svm !== undefined) return svm ?? undefined;
    const own = this.session.workplace() as SvmItem | undefined;
    const inUse = this.currentSvm() ?? undefined;
    const list = this.svms.value();
    if (list.length) {
      const inList = (it?: SvmItem) => list.find(({ svm_id }) => sameId(svm_id, it?.svm_id));
      return inList(this.defaults().svm ?? own) ?? inList(inUse) ?? (list.length === 1 ? list[0] : undefined);
    }
    const known = this.wrd_id() ? own : inUse;
    return !ward && Number(known?.svm_id) ? known : undefined;
  });

  /** `defaults` returns what is selected at first. Default: the user's own ward and secretariat. */
  constructor(private readonly defaults: () => WardSvmSelection = () => ({})) {
    this.api.load(this.wards, 'open/wards', { quiet: true });
    effect(() => {
      const wrd_id = this.wrd_id();
      untracked(() => this.loadSvms(wrd_id));
    });
  }

  selectWard(ward: Ward | null) {
    const { svm } = this.selection();
    const keepsSvm = !this.wrd_id() || sameId(ward?.wrd_id, this.wrd_id());
    this.restore({ ward, svm: keepsSvm ? svm : svm && null });
  }

  selectSvm(svm: SvmItem | null) {
    this.restore({ ward: this.defaults().ward, ...this.selection(), svm });
  }

  /** Call this before you send the form. If it returns false, send nothing: a message has told the user why. */
  prepareToSend(form: Form): Promise<boolean> {
    // Always wait for the wards: some forms also send the ward's name.
    const ward = {
      name: 'The wards',
      list: this.wards,
      findValue: () => this.ward() || this.districtSvmIds(),
    };
    const svm = { name: 'The Sachivalayams', list: this.svms, findValue: this.svm };
    return this.overlay.ensureLoaded(form, ward, ...(this.svm() ? [] : [svm]));
  }

  toDraft() {
    return this.selection();
  }

  restore(selection: unknown) {
    const wardBefore = this.wrd_id();
    this.selection.set(selection as WardSvmSelection);
    // Don't offer the old ward's secretariats while the new ones are loading.
    if (this.wrd_id() !== wardBefore) this.svms.clear();
  }

  private loadSvms(wrd_id?: number) {
    this.svms.clear();
    if (wrd_id) {
      const rte = route`open/ward/sachivalayams/${wrd_id}`;
      return this.api.load(this.svms, rte, { post: { wrd_id }, quiet: true });
    }
    const ids = this.districtSvmIds();
    return ids ? this.api.load(this.svms, 'open/svmLst', { post: ids, quiet: true }) : this.svms.setData([]);
  }
}
