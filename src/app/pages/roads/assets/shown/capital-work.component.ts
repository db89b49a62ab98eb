import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { Choices } from '@app/ui/fields/fields';
import { planning } from './forms';
import { RoadsOf } from '@app/pages/roads/roads.records';
import { AssetKind, ownerOf } from './asset-kind';
import { Road } from './asset.records';

/** The form to plan a capital work on a road. */
@Component({
  selector: 'app-capital-work',
  imports: [RecordFormComponent],
  template: `<app-record-form [form]="form()" [back]="back" />`,
})
export default class CapitalWorkComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly inUse = inject(CurrentSecretariat);
  private readonly opened = openedRecord<RoadsOf>();
  private readonly svm = computed(() => this.opened()?.svm ?? this.inUse.svm() ?? undefined);
  /** Address of the screen with the roads, such as `/medians`. */
  protected readonly back = inject(Router).url.replace(/\/[^/]*$/, '');

  readonly assets = input.required<AssetKind>();

  protected readonly lists = new Loadable<Choices>({});
  private readonly roads = signal<readonly Road[]>([]);
  protected readonly form = computed(() =>
    planning({ its: this.assets(), svm: this.svm(), lists: this.lists, api: this.api }, this.roads),
  );

  ngOnInit() {
    const config = this.assets();
    this.api.load<Choices, Road[]>(this.lists, route`wrkMnt/roads/${config.routes.roads}`, {
      post: ownerOf({ its: config, svm: this.svm() }),
      ms: 4000,
      convert: (roads) => {
        this.roads.set(roads ?? []);
        return { rd_id: this.roads().map((road) => ({ id: road.rd_id, name: road.rd_nm })) };
      },
    });
  }
}
