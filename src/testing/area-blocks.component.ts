import { Component } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Area } from '@app/town/area-figures/area.records';
import { AreaFigures, AreaQuery } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { sum } from '@app/ui/sums';

interface TreeRow extends Area {
  plantedCount: number;
  /** missing if not counted */
  livingCount?: number | string;
}

const TOWNS: TreeRow[] = [
  { ulb_id: 1, ulb_nm: 'Nandipura', plantedCount: 640, livingCount: '512' },
  { ulb_id: 2, ulb_nm: 'కొత్తపేట', plantedCount: 180 },
];
const SECRETARIATS: TreeRow[] = [
  { ulb_id: 1, svm_nm: 'Lake View', plantedCount: 400, livingCount: 350 },
  { ulb_id: 1, svm_nm: 'పాత బస్తీ-2', plantedCount: 240, livingCount: '162' },
  { ulb_id: 2, svm_nm: 'Station Road', plantedCount: 180 },
];
const FAKE_API: Pick<Api, 'load'> = {
  async load(loadable, _, { post, convert } = {}) {
    const { ulb_id } = (post as AreaQuery<TreeRow>).area;
    const rows = ulb_id ? SECRETARIATS.filter((row) => row.ulb_id === ulb_id) : TOWNS;
    loadable.setData(convert?.(rows as never));
  },
};

/** Example of `<app-area-figures>`, a screen with figures by area. */
@Component({
  selector: 'app-area-blocks',
  imports: [AreaFiguresComponent],
  template: `
    <h2 class="app-heading">AreaFigures</h2>
    <div class="phone"><app-area-figures [settings]="trees" /></div>
  `,
  styles: `
    .phone {
      position: relative;
      height: 640px;
      border-block: 1px solid var(--app-line);
    }
  `,
  providers: [{ provide: Api, useValue: FAKE_API }],
})
export class AreaBlocksComponent {
  protected readonly trees: AreaFigures<TreeRow> = {
    heading: 'Trees',
    startArea: () => ({}),
    day: { endsToday: true },
    request: (wanted) => ['trees', { post: wanted }],
    totals: {
      heading: 'All trees',
      figures: (rows) => [
        { label: 'Planted', value: rows && sum(rows.map(({ plantedCount }) => plantedCount)) },
        { label: 'Alive', value: rows && sum(rows.map(({ livingCount }) => livingCount)) },
      ],
    },
    table: ({ ulb_id, ulb_nm }) => ({
      parentName: ulb_nm,
      columns: [
        ulb_id ? ['Secretariat', 'svm_nm'] : ['Town', 'ulb_nm'],
        ['Planted', 'plantedCount'],
        ['Alive', 'livingCount'],
      ],
      areaOf: ulb_id ? undefined : ({ ulb_id, ulb_nm }) => ({ ulb_id, ulb_nm }),
    }),
  };
}
