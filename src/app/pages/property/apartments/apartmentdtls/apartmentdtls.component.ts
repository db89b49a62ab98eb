import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { opened } from '@app/providers/screens/screens';
import { GateItem, doorsOfApartment } from '@app/town/doors/doors';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PagedDirective } from '@app/ui/paged-list/paged-list.component';
import { ApartmentItem } from '../apartments.records';
import { DoorComponent } from './door.component';
import { SelectDoorsComponent } from './select-doors.component';

addIcons({ add });

/** An apartment building with the doors of its flats. */
@Component({
  selector: 'app-apartmentdtls',
  imports: [
    DoorComponent,
    EmptyStateComponent,
    IonButton,
    IonIcon,
    LoadStateComponent,
    PageComponent,
    PagedDirective,
  ],
  template: `
    @let it = apartment();
    <app-page [heading]="it?.aprtmnt_nm ?? 'Apartments'" back="/apartments/list" (entered)="load()">
      @if (it) {
        <ion-button end aria-label="Select Doors" (click)="selectDoors(it)">
          <ion-icon slot="icon-only" name="add" aria-hidden="true" />
        </ion-button>
      }
      @if (it) {
        <app-load-state tabindex="0" empty="No doors yet" [loaded]="flats">
          <ion-button ifEmpty (click)="selectDoors(it)">Add doors</ion-button>
          <app-door *appPaged="let door of flats.value(); track 'gte_id'; height: 101" [door]="door" />
        </app-load-state>
      } @else {
        <app-empty-state text="Choose an apartment from the list." />
      }
    </app-page>
  `,
  styles: `
    app-door {
      padding: 12px 16px;
      border-bottom: 1px solid var(--app-line);
      background: var(--app-paper);
    }
  `,
})
export class ApartmentdtlsComponent {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);

  protected readonly apartment = opened<'/apartments/details'>();
  protected readonly flats = new Loaded<GateItem[]>([]);

  protected load() {
    const id = this.apartment()?.aprtmnt_id;
    return id && this.ask.load(this.flats, doorsOfApartment(id));
  }

  protected async selectDoors(apartment: ApartmentItem) {
    await this.modals.open(SelectDoorsComponent, { apartment });
    await this.load();
  }
}
