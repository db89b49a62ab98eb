import { Component } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Register } from '@app/town/register/register';
import { RegisterListComponent } from '@app/town/register/register-list.component';

interface BenchRow {
  bnch_id: number;
  bnch_nm: string;
  seats: number;
  isBroken?: boolean;
}

let benches: BenchRow[] = [
  { bnch_id: 1, bnch_nm: 'Lake side', seats: 4 },
  { bnch_id: 2, bnch_nm: 'పాత బస్తీ', seats: 2, isBroken: true },
];

const FAKE_API: Pick<Api, 'load'> = {
  async load(loadable, _, { convert } = {}) {
    loadable.setData(convert ? convert(benches as never) : (benches as never));
  },
};

const FAKE_RECORDS: Pick<Records, 'change'> = {
  async change({ request, record }) {
    const [rte] = (await request(record.seenVersion()!, {})) ?? [];
    benches = benches.filter(({ bnch_id }) => !rte?.endsWith(`/${bnch_id}`));
    return { data: undefined as never };
  },
};

const FAKE_SECRETARIAT = { id: () => 1, recordOwner: () => ({ svm_id: 1 }) };

/** Example of `<app-register-list>`: a register of benches. */
@Component({
  selector: 'app-register-blocks',
  imports: [RegisterListComponent],
  template: `
    <h2 class="app-heading">Register</h2>
    <div class="phone"><app-register-list [register]="benches" /></div>
  `,
  styles: `
    .phone {
      position: relative;
      height: 480px;
      border-block: 1px solid var(--app-line);
    }
  `,
  providers: [
    { provide: Api, useValue: FAKE_API },
    { provide: Records, useValue: FAKE_RECORDS },
    { provide: CurrentSecretariat, useValue: FAKE_SECRETARIAT },
  ],
})
export class RegisterBlocksComponent {
  protected readonly benches: Register<BenchRow> = {
    title: 'Benches',
    countText: 'Total Benches',
    id: 'bnch_id',
    name: 'bnch_nm',
    list: ({ svm_id }) => [`benches/${svm_id}`],
    lines: ({ seats, isBroken }) => [
      ['Seats:', seats],
      ['Broken:', isBroken ? 'Yes' : 'No', isBroken ? 'danger' : undefined],
    ],
    empty: 'No benches yet',
    add: () => ({
      name: 'new bench',
      heading: 'Add New Bench',
      submitLabel: 'Save Bench',
      fields: [
        { key: 'bnch_nm', label: 'Place', required: 'Enter the place of the bench' },
        { key: 'seats', label: 'Seats', kind: 'number', min: 1 },
      ],
      request: (bench, { owner }) => ['benches', { ...bench, ...owner }],
      texts: { done: 'Bench added', failed: 'The bench could not be saved.' },
    }),
    deleteRoute: ({ bnch_id }) => `benches/${bnch_id}`,
  };
}
