import { Component, computed, effect, inject, model, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Drafts } from '@app/providers/forms/drafts';
import { Loadable } from '@app/providers/loadable';
import { Area } from '@app/town/area-figures/area.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** Asks users without a secretariat, such as state officers, to choose one. */
@Component({
  selector: 'app-svm-choice',
  imports: [UI_COMPONENTS],
  template: `
    @if (needsSelection()) {
      @if (!area().svm_id) {
        <app-empty-state text="Each Sachivalayam has its own. Choose one first." />
      }
      <div class="app-form">
        @if (!ownTownId()) {
          <app-search-select
            idKey="ulb_id"
            nameKey="ulb_nm"
            [label]="'Select ULB' | translate"
            [options]="towns.value()"
            [loadable]="towns"
            [value]="area().ulb_id ? area() : null"
            (valueChange)="selectTown($event)"
          />
        }
        @if (townId()) {
          <app-search-select
            idKey="svm_id"
            nameKey="svm_nm"
            [label]="'Select Sachivalayam' | translate"
            [options]="svms.value()"
            [loadable]="svms"
            [value]="area().svm_id ? area() : null"
            (valueChange)="selectSvm($event)"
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
  private readonly currentSecretariat = inject(CurrentSecretariat);
  private readonly drafts = inject(Drafts);

  readonly area = model<Area>({});

  protected readonly needsSelection = computed(() => !this.currentSecretariat.id());
  protected readonly towns = new Loadable<Area[]>([]);
  protected readonly svms = new Loadable<Area[]>([]);
  /** Id of the user's town. Undefined for users with several towns. */
  protected readonly ownTownId = computed(() => this.session.workplace()?.ulb_id);
  protected readonly townId = computed(() => this.ownTownId() ?? this.area().ulb_id);

  constructor() {
    effect(() => {
      const [needsSelection, townId, ownSvms] = [
        this.needsSelection(),
        this.townId(),
        this.session.svmData(),
      ];
      if (!needsSelection) return;
      untracked(() => {
        if (ownSvms?.length) this.svms.setData(ownSvms);
        else this.loadAreas(townId ? this.svms : this.towns, townId);
      });
    });
  }

  protected selectTown(town: Area | null) {
    this.area.set({ ulb_id: town?.ulb_id, ulb_nm: town?.ulb_nm });
  }

  protected selectSvm(svm: Area | null) {
    const ownSvm = this.session.svmData()?.find(({ svm_id }) => sameId(svm_id, svm?.svm_id));
    if (ownSvm) this.session.selectSvm(ownSvm);
    this.drafts.storeSvmName(svm);
    this.area.update((area) => ({ ...area, svm_id: svm?.svm_id, svm_nm: svm?.svm_nm }));
  }

  /** The route for road medians also lists the towns, and the secretariats of a town. */
  private loadAreas(areas: Loadable<Area[]>, ulb_id?: number | string) {
    return this.api.load(areas, 'wrkMnt/app/infra/list', {
      post: { ulb_id, rte: 'medians', sorting: false },
    });
  }
}
