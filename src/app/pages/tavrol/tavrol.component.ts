import { Component, computed, inject, signal } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask, Loaded } from '../../providers/api-service/ask';
import { BackButtonComponent } from '../../ui/back-button/back-button.component';
import { LoadStateComponent } from '../../ui/load-state/load-state.component';
import { PagedDirective } from '../../ui/paged-list/paged-list.component';
import { ConstructionRecord } from './tavrol.records';

/** The state's construction records, the open and the closed ones. */
@Component({
  selector: 'app-tavrol',
  imports: [
    BackButtonComponent,
    IonBadge,
    IonButtons,
    IonContent,
    IonHeader,
    IonItem,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    IonTitle,
    IonToolbar,
    LoadStateComponent,
    PagedDirective,
  ],
  templateUrl: './tavrol.component.html',
  styles: `
    h2 {
      display: flex;
      justify-content: space-between;
      gap: 8px;
      font-weight: 700;
    }
    ion-badge {
      align-self: center;
      font-size: 0.875rem;
    }
    p {
      font-size: 1rem;
    }
  `,
})
export class TavrolComponent {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly nav = inject(NavController);

  protected readonly records = new Loaded<ConstructionRecord[]>([]);
  protected readonly counts = computed(() => this.records.value().at(0));
  protected readonly segment = signal('open');
  protected readonly shown = computed(() => {
    const status = this.segment() === 'open' ? 'Open' : 'Closed';
    return this.records.value().filter(({ sts_nm }) => sts_nm === status);
  });

  constructor() {
    this.load();
  }

  protected load() {
    const request = this.api.get<ConstructionRecord[]>('auth2/admin/tavrolempdata');
    return this.ask.load(this.records, request, { refused: '' });
  }

  protected open(record: ConstructionRecord) {
    if (!record.rcrd_id) return;
    this.nav.navigateForward('/app/tabs/tavrol/details', { state: { data: record } });
  }
}
