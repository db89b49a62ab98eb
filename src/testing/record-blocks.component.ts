import { Component } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { RecordView } from '@app/town/record/record';
import { RecordComponent } from '@app/town/record/record.component';

interface Well {
  wll_nm: string;
  dpth: number;
  lat: number;
  lng: number;
  image: string;
}

const WELL: Well = {
  wll_nm: 'Temple Road బావి',
  dpth: 24,
  lat: 16.506,
  lng: 80.628,
  image: '/uploads/water.svg',
};

const WELLS: RecordView<Well> = {
  heading: 'Record',
  back: '/blocks',
  from: () => 'wells',
  find: (well) => well ?? undefined,
  none: 'Well not found',
  name: ({ wll_nm }) => wll_nm,
  below: () => 'Gandhi Nagar',
  status: () => ['In use', 'success'],
  tabs: {
    details: { name: 'Details', rows: ({ dpth }) => [['Depth', `${dpth} m`]] },
    place: {
      name: 'Map',
      map: ({ lat, lng }) => ({
        at: { lat, lng },
        ground: [
          { lat, lng: lng - 0.0002 },
          { lat: lat + 0.0002, lng },
          { lat, lng: lng + 0.0002 },
        ],
      }),
    },
    photos: { name: 'Photos', photos: ({ image }) => [{ url: image }] },
    more: { name: 'More' },
  },
  edit: { name: 'Edit', go: async ({ dpth }) => ({ dpth: dpth + 1 }) },
};

/** Knows one well. */
const SERVER: Pick<Ask, 'load'> = {
  async load<T>(into: Loaded<T>) {
    into.take(WELL as T);
  },
};

/** A record with tabs, all from settings. */
@Component({
  selector: 'app-record-blocks',
  imports: [RecordComponent],
  providers: [{ provide: Ask, useValue: SERVER }],
  template: `
    <h2 class="app-heading">Record</h2>
    <div>
      <app-record id="1" [view]="wells">
        <ng-template let-well>
          <p class="app-heading">What only this screen tells of {{ well.wll_nm }}.</p>
        </ng-template>
      </app-record>
    </div>
  `,
  styles: `
    div {
      display: flex;
      flex-direction: column;
      height: 600px;
      border: 1px solid var(--app-line);
    }
  `,
})
export class RecordBlocksComponent {
  protected readonly wells = WELLS;
}
