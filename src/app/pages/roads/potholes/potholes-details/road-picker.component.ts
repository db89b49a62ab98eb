import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { isFlagSet, sameId } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { getRoadSearchTexts } from '@app/pages/roads/roads.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { SurveyRoad } from '../potholes.records';
import { createSecretariatNameLookup } from '../secretariat-name-lookup';

@Component({
  selector: 'app-road-picker',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Select Road" closeLabel="Cancel">
      <ion-toolbar>
        <app-text-field type="search" label="Search" [(value)]="search" />
      </ion-toolbar>
      <app-load-state [loadable]="roads" [visibleRows]="visibleRoads()" empty="No other roads">
        <button
          *appVirtualFor="let road of visibleRoads(); track 'rd_id'; height: 60"
          type="button"
          class="app-row"
          [class.approved]="isFlagSet(road.wrk_aprvd_in)"
          (click)="modals.close(road)"
        >
          <span class="head">
            <span>
              {{ road.sno }}. {{ road.rd_nm || '–' }} {{ road.rd_typ_nm && '(' + road.rd_typ_nm + ' Road)' }}
              @if (secretariatNameOf(road); as name) {
                <br />{{ name }}
              }
            </span>
            @if (isFlagSet(road.wrk_aprvd_in)) {
              <app-status-badge name="Approved" />
            }
          </span>
        </button>
      </app-load-state>
    </app-page>
  `,
  styleUrl: '../potholes.css',
})
export class RoadPickerComponent implements OnInit {
  private readonly api = inject(Api);
  protected readonly modals = inject(Modals);

  readonly svm_id = input<number>();
  /** Roads on the previous screen, which are left out here. */
  readonly excludedRoads = input<readonly SurveyRoad[]>([]);

  protected readonly search = signal('');
  protected readonly roads = new Loadable<(SurveyRoad & { sno?: number })[]>([]);
  protected readonly visibleRoads = computed(() => {
    const others = this.roads
      .value()
      .filter(({ rd_id }) => !this.excludedRoads().some((it) => sameId(it.rd_id, rd_id)));
    return searchRows(others, this.search(), getRoadSearchTexts);
  });
  protected readonly secretariatNameOf = createSecretariatNameLookup(this.roads.value);
  protected readonly isFlagSet = isFlagSet;

  ngOnInit() {
    this.api.load(this.roads, 'admin/app/Allroads/list', {
      post: { svm_id: this.svm_id() },
      messageMs: 4000,
    });
  }
}
