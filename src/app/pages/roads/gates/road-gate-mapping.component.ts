import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { GatesComponent } from './gates.component';
import { RoadGateSummary } from './road-gates.records';

/** The roads of a secretariat. A tap on a road shows its gates. */
@Component({
  selector: 'app-road-gate-mapping',
  imports: [UI_COMPONENTS],
  template: `
    <app-page menu heading="Roadwise Gates List Dashboard" [(search)]="search" (entered)="load()">
      <app-load-state [loadable]="roads" [visibleRows]="visibleRoads()" empty="No roads">
        <button
          *appVirtualFor="let road of visibleRoads(); track 'rd_id'; height: 116"
          type="button"
          class="app-row"
          (click)="open(road)"
        >
          <strong>{{ road.sno }}- {{ road.rd_nm }}</strong>
          <span>Road ID:{{ road.rd_id || 'N/A' }}</span>
          <span>Total Gates:{{ road.countgates }}</span>
          <span>Total Assesments:{{ road.countasmnts }}</span>
        </button>
      </app-load-state>
    </app-page>
  `,
  styleUrl: './road-gates.css',
})
export default class RoadGateMappingComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly svm_id = inject(CurrentSecretariat).id;

  protected readonly search = signal('');
  protected readonly roads = new Loadable<RoadGateSummary[]>([]);
  protected readonly visibleRoads = computed(() =>
    searchRows(this.roads.value(), this.search(), (road) => [road.rd_nm, road.rd_id]),
  );

  protected load() {
    return this.api.load(this.roads, 'wrkMnt/dashboard/roadwsegtedta', { post: { svm_id: this.svm_id() } });
  }

  protected async open(road: RoadGateSummary) {
    await this.modals.open(GatesComponent, { road });
    await this.load();
  }
}
