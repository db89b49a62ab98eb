import { Component, computed, inject, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, chevronForward, chevronUp } from 'ionicons/icons';
import { Loaded } from '../../../providers/loaded';
import { SvmInUse } from '../../../providers/api-service/svm-in-use';
import { ChartBoxComponent, ChartSeries } from '../../../ui/chart-box/chart-box.component';
import { Figure, FigureCardsComponent } from '../../../ui/figure-cards/figure-cards.component';
import { NotLoadedComponent } from '../not-loaded/not-loaded.component';
import { OptionScreens } from '../option-screens';
import type { GrievanceTile } from '../work-dashboard.records';

addIcons({ chevronDown, chevronForward, chevronUp });

type CountField = Exclude<keyof GrievanceTile, 'tckt_srce_id' | 'tckt_srce_nm'>;

/** The grievances of the last 30 days: what burns at a glance, and by the source they came from. */
@Component({
  selector: 'app-grievance-summary',
  imports: [ChartBoxComponent, FigureCardsComponent, IonButton, IonCard, IonIcon, NotLoadedComponent],
  templateUrl: './grievance-summary.component.html',
  styleUrl: './grievance-summary.component.css',
})
export class GrievanceSummaryComponent {
  protected readonly screens = inject(OptionScreens);
  protected readonly svm = inject(SvmInUse);

  readonly grvnc_crd = input.required<Loaded<GrievanceTile[]>>();
  readonly again = output();

  protected readonly showSourceList = signal(false);
  /** None picked: all count. */
  protected readonly selectedSourceIds = signal<number[]>([]);

  private readonly counted = computed(() => {
    const picked = this.selectedSourceIds();
    const tiles = this.grvnc_crd().value();
    return picked.length ? tiles.filter(({ tckt_srce_id }) => picked.includes(tckt_srce_id)) : tiles;
  });

  protected readonly totals = computed(() => {
    const sum = (field: CountField) =>
      this.counted().reduce((total, tile) => total + Number(tile[field] ?? 0), 0);
    const open = sum('inprgrs');
    const closed = sum('clsd');
    const openBreached = sum('opn_sla_tkt_ct');
    const breached = openBreached + sum('cls_sla_tkt_ct');
    return { all: sum('rcvd'), open, closed, openBreached, breached, within: open + closed - breached };
  });

  protected readonly rings = computed((): ChartSeries[] => {
    const { open, closed, within, breached } = this.totals();
    return [
      {
        label: 'SLA Status',
        names: ['Within SLA', 'SLA Breached'],
        values: [within, breached],
        colour: ['secondary', 'danger'],
        weight: 1.5,
      },
      { label: 'Status', names: ['Open', 'Closed'], values: [open, closed], colour: ['warning', 'success'] },
    ];
  });

  protected toggleSourceSelection(id: number) {
    this.selectedSourceIds.update((picked) =>
      picked.includes(id) ? picked.filter((one) => one !== id) : [...picked, id],
    );
  }

  protected figures(tile: GrievanceTile): Figure[] {
    return [
      { label: 'Total', value: tile.rcvd },
      { label: 'Open', value: tile.inprgrs },
      { label: 'Closed', value: tile.clsd },
      { label: 'SLA Breached', value: tile.sla_tkt_ct || 0, tone: tile.sla_tkt_ct ? 'danger' : undefined },
    ];
  }
}
