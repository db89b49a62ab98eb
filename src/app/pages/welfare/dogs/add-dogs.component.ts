import { Component, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { formatDate, localDay } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';

addIcons({ refresh });

const createDogForm = (ctched_dt: string): SavableForm => ({
  name: 'new dog',
  heading: 'Add New Dog',
  submitLabel: 'Submit',
  about: () => [['Date', formatDate(ctched_dt)]],
  fields: [
    { key: 'serial_no', label: 'Enter Tag Number', placeholder: 'Enter Tag Number', maxLength: 20 },
    {
      key: 'gender_id',
      label: 'Select Gender',
      kind: 'choice',
      asRadioButtons: true,
      required: 'Please Select Gender',
    },
  ],
  optionLists: [{ field: 'gender_id', rte: 'strtVndor/gender', id: 'gndr_id', name: 'gndr_nm' }],
  photos: { label: 'Capture Image', key: 'attachments', limit: 1, required: 'Please Upload image' },
  photosAboveFieldKey: 'serial_no',
  convertPhoto: ({ url }) => ({ imge_url_tx: url }),
  parent: 'none',
  listWithNewRecord: () => ({
    rte: 'anmlbrth/dgdtls/pndng',
    idOf: (dog) => dog['dg_id'],
    nameOf: ({ dg_cd, dg_no, gndr_nm }) => [dg_cd, dg_no, gndr_nm].filter(Boolean).join(', '),
  }),
  userLocation: { mode: 'following' },
  request: ({ serial_no, gender_id, attachments }, { location: { lat, lng }, owner: { pstn_id } }) => [
    'anmlbrth/add-anml',
    { description: '', serial_no, gender_id, attachments, ctched_dt, lat, lng, pstn_id },
  ],
  texts: { done: 'Dog Added Successfully', showsServerMessage: true, incomplete: 'Please Select Gender' },
  formForDay: createDogForm,
});

/** Form for a new dog, caught at the user's location. */
@Component({
  selector: 'app-add-dogs',
  imports: [UI_COMPONENTS, RecordFormComponent],
  template: `
    <app-record-form #form back="/dog-birth-control" [form]="dogForm">
      <header>
        <h2 class="app-heading">Map View</h2>
        <ion-button fill="clear" aria-label="Refresh" (click)="showUserLocation()">
          <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
        </ion-button>
      </header>
      @if (form.formLocation.location(); as userLocation) {
        <app-area-map
          [subject]="dogForm"
          [centre]="userLocation"
          [walker]="userLocation"
          [(followsWalker)]="followsUser"
        >
          <app-pin text="your location" [point]="userLocation" />
        </app-area-map>
      } @else {
        <p>
          {{ form.formLocation.isMissing() ? 'Your location is not known yet.' : 'Fetching location...' }}
        </p>
      }
    </app-record-form>
  `,
  styles: `
    header {
      display: flex;
      align-items: flex-end;
      justify-content: space-between;
    }
    app-area-map {
      height: 35vh;
      margin-bottom: 8px;
    }
    p {
      margin: 8px 16px;
      color: var(--app-ink-soft);
    }
  `,
})
export default class AddDogsComponent {
  private readonly locationTracker = inject(LocationFetchService);
  protected readonly dogForm = createDogForm(localDay());
  protected readonly followsUser = signal(true);

  protected showUserLocation() {
    this.locationTracker.checkGPSPermission();
    this.followsUser.set(true);
  }
}
