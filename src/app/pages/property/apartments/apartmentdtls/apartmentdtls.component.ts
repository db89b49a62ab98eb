import { Component, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { GateItem, apartmentDoorsRoute } from '@app/town/doors/doors';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { ApartmentItem } from '../apartments.records';
import { DoorComponent } from './door.component';
import { SelectDoorsComponent } from './select-doors.component';

addIcons({ add });

/** Shows an apartment building with the doors of its flats. */
@Component({
  selector: 'app-apartmentdtls',
  imports: [UI_COMPONENTS, DoorComponent],
  template: `
    @let it = apartment();
    <app-page [heading]="it?.aprtmnt_nm ?? 'Apartments'" back="/apartments/list" (entered)="load()">
      @if (it) {
        <ion-button end aria-label="Select Doors" (click)="selectDoors(it)">
          <ion-icon slot="icon-only" name="add" aria-hidden="true" />
        </ion-button>
      }
      @if (it) {
        <app-load-state tabindex="0" empty="No doors yet" [loadable]="flats">
          <ion-button ifEmpty (click)="selectDoors(it)">Add doors</ion-button>
          <app-door *appVirtualFor="let door of flats.value(); track 'gte_id'; height: 101" [door]="door" />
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
export default class ApartmentdtlsComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);

  protected readonly apartment = openedRecord<'/apartments/details'>();
  protected readonly flats = new Loadable<GateItem[]>([]);

  protected load() {
    const id = this.apartment()?.aprtmnt_id;
    return id && this.api.load(this.flats, apartmentDoorsRoute(id));
  }

  protected async selectDoors(apartment: ApartmentItem) {
    await this.modals.open(SelectDoorsComponent, { apartment });
    await this.load();
  }
}
