import { Component } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { RecordForm } from '@app/town/record-form/record-form';
import { Register } from '@app/town/register/register';
import { RegisterListComponent } from '@app/town/register/register-list.component';
import { Field } from '@app/ui/fields/fields';
import { createYesNoField, toAttachment, toRequestNumber, photosOf } from '../places';
import type { WaterBodyRow } from './water-bodies.records';

const INCOMPLETE_MESSAGE = 'Please fill all the fields';
const createNumberField = (
  key: string,
  label: string,
  placeholder: string,
  kind: 'number' | 'count',
): Field => ({
  key,
  label,
  placeholder,
  kind,
  // The number of inlets or outlets can be 0, the area can't.
  min: kind === 'count' ? 0 : Number.MIN_VALUE,
  outOfRangeMessage: INCOMPLETE_MESSAGE,
  required: placeholder,
});

export const NEW_WATER_BODY_FORM: RecordForm = {
  name: 'new water body',
  heading: 'Add New Water Body',
  submitLabel: 'Save Water Body',
  fields: [
    {
      key: 'name',
      label: 'Water body name',
      placeholder: 'Enter water body name',
      required: 'Enter water body name',
    },
    createYesNoField('wtr_bdy_jvtn', 'Rejuvenation'),
    createNumberField('area', 'Area', 'Enter area in sq meters', 'number'),
    createYesNoField('encroachments', 'Encroachments'),
    createNumberField('inlets', 'Inlets', 'Enter number of inlets', 'count'),
    createNumberField('outlets', 'Outlets', 'Enter number of outlets', 'count'),
    {
      key: 'water_utility',
      label: 'Water Utility',
      placeholder: 'Enter water utility',
      required: 'Enter water utility',
    },
    {
      key: 'remarks',
      label: 'Remarks (Optional)',
      placeholder: 'Add any additional notes about the public well...',
      kind: 'lines',
      lines: 3,
    },
  ],
  photos: {
    label: 'Capture Images',
    key: 'attachments',
    limit: 5,
    required: 'Please upload attachments',
  },
  photosAboveFieldKey: 'remarks',
  convertPhoto: toAttachment,
  userLocation: { mode: 'following', needsArea: true, required: 'Please select location' },
  request: (body, { owner, namedLocation }) => [
    'rivo/water-body/addWaterBody',
    {
      water_body_nm: body['name'],
      ...owner,
      location: namedLocation,
      wtr_bdy_jvtn: body['wtr_bdy_jvtn'],
      area: toRequestNumber(body['area']),
      encroachments: body['encroachments'],
      inlets: toRequestNumber(body['inlets']),
      outlets: toRequestNumber(body['outlets']),
      water_utility: body['water_utility'],
      attachments: body['attachments'],
      remarks: body['remarks'] ?? '',
    },
  ],
  texts: { done: 'Water body added successfully', incomplete: INCOMPLETE_MESSAGE },
};

export const WATER_BODIES: Register<WaterBodyRow> = {
  title: 'Water Bodies',
  countText: 'Total Water Bodies',
  search: 'Search water bodies...',
  id: 'wtr_bdy_id',
  name: 'wtr_bdy_nm',
  list: ({ svm_id }) => [route`rivo/water-body/getWaterBodies/${svm_id}`],
  lines: (body) => [
    ['Area:', body.area],
    ['Encroachments:', body.encroachments],
    ['Inlets:', `${body.inlt ?? ''} , Outlets: ${body.outlt ?? ''}`],
    ['Water Utility:', body.wtr_utlty],
    ['rejuvenation :', body.wtr_bdy_jvtn],
    ['remarks:', body.rmrks],
  ],
  photos: photosOf,
  pinText: 'water body Location',
  empty: 'No water bodies yet',
  add: () => NEW_WATER_BODY_FORM,
};

@Component({
  selector: 'app-water-bodies',
  imports: [RegisterListComponent],
  template: '<app-register-list [register]="register" />',
})
export default class WaterBodiesComponent {
  protected readonly register = WATER_BODIES;
}
