import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { isSet, sameId } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { roadSearchTexts } from '@app/pages/roads/roads.records';
import { BLOCKS } from '@app/ui/blocks';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { SurveyRoad } from '../potholes.records';
import { createSecretariatNamer } from '../secretariat-namer';

@Component({
  selector: 'app-road-picker',
  imports: [BLOCKS],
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
          [class.approved]="isSet(road.wrk_aprvd_in)"
          (click)="modals.close(road)"
        >
          <span class="head">
            <span>
              {{ road.sno }}. {{ road.rd_nm || '–' }} {{ road.rd_typ_nm && '(' + road.rd_typ_nm + ' Road)' }}
              @if (secretariatNameOf(road); as name) {
                <br />{{ name }}
              }
            </span>
            @if (isSet(road.wrk_aprvd_in)) {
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
    return searchRows(others, this.search(), roadSearchTexts);
  });
  protected readonly secretariatNameOf = createSecretariatNamer(this.roads.value);
  protected readonly isSet = isSet;

  ngOnInit() {
    this.api.load(this.roads, 'admin/app/Allroads/list', {
      post: { svm_id: this.svm_id() },
      messageMs: 4000,
    });
  }
}
