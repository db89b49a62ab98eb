import { Component } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { RecordForm } from '@app/town/record-form/record-form';
import { Register } from '@app/town/register/register';
import { RegisterListComponent } from '@app/town/register/register-list.component';
import { toAttachment, toRequestNumber, photosOf } from '../places';
import type { PublicWellRow } from './wells.records';

export const NEW_WELL_FORM: RecordForm = {
  name: 'new well',
  heading: 'Add New Public Well',
  submitLabel: 'Save Public Well',
  fields: [
    {
      key: 'name',
      label: 'Location name',
      placeholder: 'Enter location name',
      required: 'Enter location name',
    },
    { key: 'depth', label: 'Depth', placeholder: 'Enter depth in meters', kind: 'number' },
    { key: 'perimeter', label: 'Perimeter', placeholder: 'Enter perimeter', kind: 'number' },
    {
      key: 'src_wtr_usd_as',
      label: 'Utility of Source Water Used as?',
      kind: 'choice',
      options: [
        { id: '1', name: 'Irrigation' },
        { id: '2', name: 'Drinking' },
      ],
    },
    {
      key: 'remarks',
      label: 'Remarks (Optional)',
      placeholder: 'Add any additional notes about the public well...',
      kind: 'lines',
      lines: 3,
    },
  ],
  photos: { label: 'Capture Images', key: 'attachments', limit: 5, required: 'Take a photo' },
  photosAboveFieldKey: 'remarks',
  convertPhoto: toAttachment,
  userLocation: { mode: 'following', needsArea: true },
  request: (well, { owner, namedLocation }) => [
    'rivo/public-well/addPublicWell',
    {
      public_wl_nm: well['name'],
      location: namedLocation,
      depth: toRequestNumber(well['depth']),
      perimeter: toRequestNumber(well['perimeter']),
      src_wtr_usd_as: well['src_wtr_usd_as'] ?? '',
      attachments: well['attachments'],
      remarks: well['remarks'] ?? '',
      ...owner,
    },
  ],
  texts: { done: 'Public well added successfully' },
};

export const WELLS: Register<PublicWellRow> = {
  title: 'Public Wells',
  countText: 'Total Public Wells',
  search: 'Search public wells...',
  id: 'pblc_wl_id',
  name: 'pblc_wl_nm',
  list: ({ svm_id }) => [route`rivo/public-well/getPublicWells/${svm_id}`],
  lines: (well) => [
    ['Depth:', well.dpth],
    ['Perimeter:', well.prmtr],
    ['water used as:', well.src_wtr_usd_as],
    ['remarks:', well.rmrks],
  ],
  photos: photosOf,
  pinText: 'water body Location',
  empty: 'No public wells yet',
  add: () => NEW_WELL_FORM,
};

@Component({
  selector: 'app-public-wells',
  imports: [RegisterListComponent],
  template: '<app-register-list [register]="register" />',
})
export default class PublicWellsComponent {
  protected readonly register = WELLS;
}
