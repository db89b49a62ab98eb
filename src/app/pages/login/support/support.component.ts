import { Component, OnInit, computed, inject, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { Loaded } from '../../../providers/loaded';
import { LoadStateComponent } from '../../../ui/load-state/load-state.component';
import { ModalFrameComponent } from '../../../ui/modal-frame/modal-frame.component';
import { DistrictSupportContact } from './support.records';

addIcons({ call });

/** Who helps in which district, one tap away from a call. A modal, open to everyone. */
@Component({
  selector: 'app-support',
  imports: [IonIcon, IonSearchbar, LoadStateComponent, ModalFrameComponent],
  templateUrl: './support.component.html',
  styleUrl: './support.component.css',
})
export class SupportComponent implements OnInit {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);

  protected readonly districts = new Loaded<DistrictSupportContact[]>([]);
  protected readonly search = signal('');
  protected readonly shown = computed(() => {
    const wanted = this.search().toLowerCase();
    return this.districts.value().filter(({ dstrt_nm }) => (dstrt_nm ?? '').toLowerCase().includes(wanted));
  });

  ngOnInit() {
    this.load();
  }

  protected load() {
    return this.ask.loadOld(this.districts, this.api.get('support/district/list'), { refused: '' });
  }
}
