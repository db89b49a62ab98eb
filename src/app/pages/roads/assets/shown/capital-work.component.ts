import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { OptionsByKey } from '@app/ui/fields/fields';
import { createCapitalWorkForm } from './forms';
import { RoadArea } from '@app/pages/roads/roads.records';
import { AssetKind, createAssetQuery } from './asset-kind';
import { Road } from './asset.records';

/** The form to plan a capital work on a road. */
@Component({
  selector: 'app-capital-work',
  imports: [RecordFormComponent],
  template: `<app-record-form [form]="form()" [back]="back" />`,
})
export default class CapitalWorkComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly currentSecretariat = inject(CurrentSecretariat);
  private readonly openedArea = openedRecord<RoadArea>();
  private readonly svm = computed(() => this.openedArea()?.svm ?? this.currentSecretariat.svm() ?? undefined);
  /** Address of the screen with the roads, such as `/medians`. */
  protected readonly back = inject(Router).url.replace(/\/[^/]*$/, '');

  readonly assetKind = input.required<AssetKind>();

  protected readonly optionLists = new Loadable<OptionsByKey>({});
  private readonly roads = signal<readonly Road[]>([]);
  protected readonly form = computed(() =>
    createCapitalWorkForm(
      { assetKind: this.assetKind(), svm: this.svm(), optionLists: this.optionLists, api: this.api },
      this.roads,
    ),
  );

  ngOnInit() {
    const assetKind = this.assetKind();
    this.api.load<OptionsByKey, Road[]>(this.optionLists, route`wrkMnt/roads/${assetKind.routes.roads}`, {
      post: createAssetQuery({ assetKind, svm: this.svm() }),
      messageMs: 4000,
      convert: (roads) => {
        this.roads.set(roads ?? []);
        return { rd_id: this.roads().map((road) => ({ id: road.rd_id, name: road.rd_nm })) };
      },
    });
  }
}
