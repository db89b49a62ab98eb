import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Session } from '@app/providers/api-service/session';
import { Loaded } from '@app/providers/loaded';
import { Screens } from '@app/providers/screens';
import { apartmentsOf } from '@app/town/doors/doors';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PagedDirective } from '@app/ui/paged-list/paged-list.component';
import { ApartmentItem } from '../apartments.records';
import { AddApartmentComponent } from './add-apartment.component';

addIcons({ add });

/** The apartment buildings of the user's secretariat. */
@Component({
  selector: 'app-apartmentlst',
  imports: [IonButton, IonIcon, LoadStateComponent, PageComponent, PagedDirective],
  templateUrl: './apartmentlst.component.html',
  styleUrl: './apartmentlst.component.css',
})
export class ApartmentlstComponent {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  protected readonly search = signal('');
  protected readonly apartments = new Loaded<ApartmentItem[]>([]);
  protected readonly shown = computed(() =>
    matching(this.apartments.value(), this.search(), (it) => [it.aprtmnt_nm]),
  );

  protected load() {
    return this.ask.load(this.apartments, apartmentsOf(this.session.workplace()?.svm_id));
  }

  protected open(apartment: ApartmentItem) {
    return this.screens.open('/apartments/details', apartment);
  }

  protected async add() {
    await this.modals.open(AddApartmentComponent);
    await this.load();
  }
}
