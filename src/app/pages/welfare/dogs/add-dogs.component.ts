import { Component } from '@angular/core';
import { RecordForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { localDay, writtenDay } from '@app/providers/days';

const newDog = (ctched_dt: string): RecordForm => ({
  name: 'new dog',
  heading: 'Add New Dog',
  button: 'Submit',
  about: () => [['Date', writtenDay(ctched_dt)]],
  fields: [
    { key: 'serial_no', label: 'Enter Tag Number', longest: 20 },
    { key: 'gender_id', label: 'Select Gender', kind: 'choice', few: true, required: 'Please Select Gender' },
  ],
  lists: [{ field: 'gender_id', rte: 'strtVndor/gender', id: 'gndr_id', name: 'gndr_nm' }],
  album: { label: 'Capture Image', photos: 'attachments', limit: 1, required: 'Please Upload image' },
  photoAs: ({ url }) => ({ imge_url_tx: url }),
  listed: () => ({
    rte: 'anmlbrth/dgdtls/pndng',
    idOf: (dog) => dog['dg_id'],
    nameOf: ({ dg_cd, dg_no, gndr_nm }) => [dg_cd, dg_no, gndr_nm].filter(Boolean).join(', '),
  }),
  here: 'following',
  map: 'Map View',
  request: ({ serial_no, gender_id, attachments }, { at: { lat, lng }, owner: { pstn_id } }) => [
    'anmlbrth/add-anml',
    { description: '', serial_no, gender_id, attachments, ctched_dt, lat, lng, pstn_id },
  ],
  done: 'Dog Added Successfully',
  says: true,
  on: newDog,
});

/** Records a dog where it was caught. */
@Component({
  selector: 'app-add-dogs',
  imports: [RecordFormComponent],
  template: '<app-record-form back="/dog-birth-control" [form]="its" />',
})
export class AddDogsComponent {
  protected readonly its = newDog(localDay());
}
