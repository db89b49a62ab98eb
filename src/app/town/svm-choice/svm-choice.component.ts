import { Component, computed, effect, inject, model, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { Drafts } from '@app/providers/forms/drafts';
import { Loadable } from '@app/providers/loadable';
import { Area } from '@app/town/area-figures/area.records';
import { BLOCKS } from '@app/ui/blocks';

/** Asks users without a secretariat, such as state officers, to choose one. */
@Component({
  selector: 'app-svm-choice',
  imports: [BLOCKS],
  template: `
    @if (isOpen()) {
      @if (!place().svm_id) {
        <app-empty-state text="Each Sachivalayam has its own. Choose one first." />
      }
      <div class="app-form">
        @if (!own()) {
          <app-search-select
            idKey="ulb_id"
            nameKey="ulb_nm"
            [label]="'Select ULB' | translate"
            [options]="towns.value()"
            [loadable]="towns"
            [value]="place().ulb_id ? place() : null"
            (valueChange)="pickTown($event)"
          />
        }
        @if (town()) {
          <app-search-select
            idKey="svm_id"
            nameKey="svm_nm"
            [label]="'Select Sachivalayam' | translate"
            [options]="svms.value()"
            [loadable]="svms"
            [value]="place().svm_id ? place() : null"
            (valueChange)="pickSvm($event)"
          />
        }
      </div>
    }
  `,
  styles: `
    .app-form {
      padding: 16px;
    }
  `,
})
export class SvmChoiceComponent {
  private readonly api = inject(Api);
  private readonly session = inject(Session);
  private readonly inUse = inject(CurrentSecretariat);
  private readonly drafts = inject(Drafts);

  readonly place = model<Area>({});

  protected readonly isOpen = computed(() => !this.inUse.id());
  protected readonly towns = new Loadable<Area[]>([]);
  protected readonly svms = new Loadable<Area[]>([]);
  /** Id of the user's town. Undefined for users with several towns. */
  protected readonly own = computed(() => this.session.workplace()?.ulb_id);
  protected readonly town = computed(() => this.own() ?? this.place().ulb_id);

  constructor() {
    effect(() => {
      const [isOpen, town, ownSvms] = [this.isOpen(), this.town(), this.session.svmData()];
      if (!isOpen) return;
      untracked(() => {
        if (ownSvms?.length) this.svms.setData(ownSvms);
        else this.load(town ? this.svms : this.towns, town);
      });
    });
  }

  protected pickTown(town: Area | null) {
    this.place.set({ ulb_id: town?.ulb_id, ulb_nm: town?.ulb_nm });
  }

  protected pickSvm(svm: Area | null) {
    const ownSvm = this.session.svmData()?.find(({ svm_id }) => sameId(svm_id, svm?.svm_id));
    if (ownSvm) this.session.chooseSvm(ownSvm);
    this.drafts.nameSvm(svm);
    this.place.update((place) => ({ ...place, svm_id: svm?.svm_id, svm_nm: svm?.svm_nm }));
  }

  /** The route for road medians also lists the towns, and the secretariats of a town. */
  private load(into: Loadable<Area[]>, ulb_id?: number | string) {
    return this.api.load(into, 'wrkMnt/app/infra/list', { post: { ulb_id, rte: 'medians', sorting: false } });
  }
}
