import { Component } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { isBlank } from '@app/ui/fields/fields';
import { RecordForm } from '@app/town/record-form/record-form';
import { Register } from '@app/town/register/register';
import { RegisterListComponent } from '@app/town/register/register-list.component';
import { createYesNoField, toAttachment, photosOf } from '../places';
import type { ParkRow } from './parks.records';

const REQUIRED_KEYS = [
  'prk_nm',
  'rfrbshmnt_in',
  'gym_eqpmnt_in',
  'ply_eqpmnt_in',
  'developed_or_not',
  'attachments',
];

export const NEW_PARK_FORM: RecordForm = {
  name: 'new park',
  heading: 'Add New Park',
  submitLabel: 'Save Park',
  fields: [
    createYesNoField('developed_or_not', 'Developed'),
    {
      key: 'area',
      label: 'Area',
      kind: 'number',
      min: Number.MIN_VALUE,
      outOfRangeMessage: 'Please fill area',
      required: 'Please fill area',
      isVisible: ({ developed_or_not, area }) => developed_or_not === '1' || !isBlank(area),
    },
    { key: 'prk_nm', label: 'Park name', required: 'Enter the name of the park' },
    createYesNoField('rfrbshmnt_in', 'Refurbishment / Repairs'),
    createYesNoField('gym_eqpmnt_in', 'GYM Equipment'),
    createYesNoField('ply_eqpmnt_in', 'Play Equipment'),
    { key: 'rmrks', label: 'Remarks (Optional)', kind: 'lines' },
  ],
  photos: { label: 'Capture Images', key: 'attachments', limit: 5, required: 'Take a photo' },
  photosAboveFieldKey: 'rmrks',
  convertPhoto: toAttachment,
  findIncompleteReason(park) {
    if (REQUIRED_KEYS.some((key) => isBlank(park[key]))) return 'Please fill all Mandatory fields';
    return park['developed_or_not'] === '1' && !Number(park['area']) ? 'Please fill area' : undefined;
  },
  userLocation: { mode: 'following', needsArea: true, required: 'Please turn on location' },
  request: (park, { owner, namedLocation }) => [
    'rivo/park/addParks',
    {
      prk_nm: park['prk_nm'],
      ...owner,
      location: namedLocation,
      attachments: park['attachments'],
      rfrbshmnt_in: park['rfrbshmnt_in'],
      gym_eqpmnt_in: park['gym_eqpmnt_in'],
      ply_eqpmnt_in: park['ply_eqpmnt_in'],
      rmrks: park['rmrks'] ?? '',
      developed_or_not: park['developed_or_not'],
      area: park['area'],
    },
  ],
  texts: {
    done: 'Park added successfully!',
    doneMs: 2000,
    failed: 'Failed to add park. Please check your connection.',
    failedWithoutReason: 'Failed to add park. Please try again.',
  },
};

export const PARKS: Register<ParkRow> = {
  title: 'Parks',
  countText: 'Total Parks',
  search: 'Search parks...',
  id: 'prk_id',
  name: 'prk_nm',
  list: ({ svm_id }) => [route`rivo/park/getParks/${svm_id}`],
  lines: (park) => [
    ['Status:', park.prk_sts],
    ...(Number(park.area ?? 0) === 0 ? [] : [['Area:', park.area] as const]),
    ['Refurbishment / Repairs:', park.rfrbshmnt_in],
    ['GYM Equipment:', park.gym_eqpmnt_in],
    ['Play Equipment:', park.ply_eqpmnt_in],
    ['remarks:', park.rmrks],
  ],
  photos: photosOf,
  pinText: 'Park Location',
  empty: 'No parks yet',
  add: () => NEW_PARK_FORM,
};

@Component({
  selector: 'app-parks',
  imports: [RegisterListComponent],
  template: '<app-register-list [register]="register" />',
})
export default class ParksComponent {
  protected readonly register = PARKS;
}
