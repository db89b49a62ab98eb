import { Component } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Area } from '@app/town/area-figures/area.records';
import { AreaFigures, AreaQuery } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { sum } from '@app/ui/sums';

interface TreeRow extends Area {
  planted: number;
  /** number of living trees; missing if not counted */
  alive?: number | string;
}

const TOWNS: TreeRow[] = [
  { ulb_id: 1, ulb_nm: 'Nandipura', planted: 640, alive: '512' },
  { ulb_id: 2, ulb_nm: 'కొత్తపేట', planted: 180 },
];
const SECRETARIATS: TreeRow[] = [
  { ulb_id: 1, svm_nm: 'Lake View', planted: 400, alive: 350 },
  { ulb_id: 1, svm_nm: 'పాత బస్తీ-2', planted: 240, alive: '162' },
  { ulb_id: 2, svm_nm: 'Station Road', planted: 180 },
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
        { label: 'Planted', value: rows && sum(rows.map(({ planted }) => planted)) },
        { label: 'Alive', value: rows && sum(rows.map(({ alive }) => alive)) },
      ],
    },
    table: ({ ulb_id, ulb_nm }) => ({
      parentName: ulb_nm,
      columns: [
        ulb_id ? ['Secretariat', 'svm_nm'] : ['Town', 'ulb_nm'],
        ['Planted', 'planted'],
        ['Alive', 'alive'],
      ],
      areaOf: ulb_id ? undefined : ({ ulb_id, ulb_nm }) => ({ ulb_id, ulb_nm }),
    }),
  };
}
