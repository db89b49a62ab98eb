import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ConstructionRecord } from './tavrol.records';

/** Lists the state's construction records by status. */
@Component({
  selector: 'app-tavrol',
  imports: [UI_COMPONENTS],
  templateUrl: './tavrol.component.html',
  styles: `
    h2 {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: 8px;
      font-weight: 700;
    }
    span {
      flex: 1 1 min-content;
      overflow-wrap: break-word;
    }
    ion-badge {
      flex: none;
      align-self: center;
      font-size: 0.9375rem;
    }
    p {
      font-size: 1rem;
    }
  `,
})
export default class TavrolComponent {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);

  protected readonly records = new Loadable<ConstructionRecord[]>([]);
  protected readonly statusLabels = computed(() => {
    const { open, closed } = this.records.value().at(0) ?? {};
    const format = (count?: number) => (this.records.isKnown() ? count || 0 : '–');
    return { Open: `Open(${format(open)})`, Closed: `Closed(${format(closed)})` };
  });
  protected readonly segment = signal<'Open' | 'Closed'>('Open');
  protected readonly visibleRecords = computed(() =>
    this.records.value().filter(({ sts_nm }) => sts_nm === this.segment()),
  );

  protected load() {
    return this.api.load(this.records, 'auth2/admin/tavrolempdata', { quiet: true });
  }

  protected open(record: ConstructionRecord) {
    if (record.rcrd_id) this.screens.open('/app/tabs/tavrol/details', record);
  }
}
