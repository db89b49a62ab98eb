import { Component } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { RecordForm } from '@app/town/record-form/record-form';
import { Register, ReportSettings, ownerWithNulls } from '@app/town/register/register';
import { RegisterAddComponent } from '@app/town/register/register-add.component';
import { RegisterListComponent } from '@app/town/register/register-list.component';
import { RegisterReportComponent } from '@app/town/register/register-report.component';
import { Field, Values } from '@app/ui/fields/fields';
import type { SwdHistoryRow, SwdPoint } from './storm-drains.records';

const MESH_FIXED_FIELD: Field = {
  key: 'msh_nt_fx_in',
  label: 'Are mesh/nets fixed',
  kind: 'yes/no',
  required: 'Please select Are mesh/nets fixed.',
};
const hasDrain = ({ is_swd_exists }: Values) => is_swd_exists === 1;

export const NEW_DRAIN_FORM: RecordForm = {
  name: 'new swd',
  heading: 'Add New Storm Water Drain',
  submitLabel: 'ADD SWD',
  fields: [
    {
      key: 'is_swd_exists',
      label: 'Is SWD Exist in Ward Secretariat?',
      kind: 'yes/no',
      required: 'Please select Is SWD exist in Ward Secretariat.',
    },
    {
      key: 'lctn_nm',
      label: 'Name of the location',
      maxLength: 50,
      required: 'Please enter Name of location.',
      isVisible: hasDrain,
    },
    { ...MESH_FIXED_FIELD, isVisible: hasDrain },
  ],
  clearsHiddenValues: true,
  photos: [
    {
      caption: 'Capture Image',
      photo: 'sitePhoto',
      required: 'Please Capture Image.',
      isVisible: (point) => hasDrain(point) && !!point['msh_nt_fx_in'],
    },
  ],
  userLocation: { mode: 'following', needsArea: true, required: 'Location not available.' },
  request: (
    { is_swd_exists, lctn_nm = null, msh_nt_fx_in = null, sitePhoto = null },
    { owner, namedLocation },
  ) => [
    'rivo/add-strm-water-drns',
    {
      is_swd_exists,
      lctn_nm,
      msh_nt_fx_in,
      sitePhoto,
      currentLocation: namedLocation,
      ...ownerWithNulls(owner),
    },
  ],
  texts: {
    done: 'Storm Water Drain Added successfully',
    showsServerMessage: true,
    messageMs: 3000,
    missingMessageMs: 3000,
  },
};

const SITE_PHOTO_FIELD = { caption: 'Capture Image', photo: 'sitePhoto' };
const isMeshFixed = ({ msh_nt_fx_in }: Values) => msh_nt_fx_in === 1;

export const STORM_DRAINS: Register<SwdPoint> = {
  title: 'Storm Water Drains',
  heading: 'SWD',
  id: 'swd_id',
  name: 'lctn_nm',
  list: (owner) => ['rivo/get-strm-water-drns', owner],
  lines: ({ msh_nt_fx_in_txt: fixed, i_ts }) => [
    ['Mesh/Net Fixed:', fixed, fixed?.toLowerCase() === 'yes' ? undefined : 'danger'],
    ['created on:', i_ts],
  ],
  empty: 'No Storm Water Drain records found',
  add: '/strom-water-drains/add-strom-water',
  details: '/strom-water-drains/details',
  deleteRoute: ({ swd_id }) => route`rivo/inactive-strm-water-drn/${swd_id}`,
};

/** The screen of a drain. Asks for a report only if the server says that the drain has no mesh or net. */
export const DRAIN_REPORT: ReportSettings<SwdPoint & SwdHistoryRow, SwdHistoryRow> = {
  register: STORM_DRAINS,
  notOpenedText: 'Choose a drain from the list.',
  history: ({ swd_id }) => route`rivo/get-strom-water-hstry/${swd_id}`,
  updatedValues: (answers): Partial<SwdHistoryRow> =>
    isMeshFixed(answers)
      ? { msh_nt_fx_in: 1, msh_nt_fx_in_txt: 'Yes', aftr_nt_fx_url_tx: answers['sitePhoto'] as string }
      : {},
  describeReport: ({ lctn_nm, msh_nt_fx_in_txt }) => [
    lctn_nm ?? '',
    [['Are mesh/nets fixed', msh_nt_fx_in_txt]],
  ],
  form: (point) => {
    const { swd_id, lctn_nm, msh_nt_fx_in_txt } = point;
    const isFixed = sameId(point.msh_nt_fx_in, 1);
    const isUnfixed = sameId(point.msh_nt_fx_in, 2);
    return {
      name: `report swd ${swd_id}`,
      heading: 'SWD Summary',
      subheading: lctn_nm,
      submitLabel: isUnfixed ? 'UPDATE SWD' : undefined,
      record: isUnfixed ? { msh_nt_fx_in: 2 } : undefined,
      about: () => [
        ['SWD Exist', point.is_swd_exists_in_txt],
        ...(lctn_nm ? [['Location', lctn_nm] as const] : []),
        ...(isFixed ? [['Are mesh/nets fixed', msh_nt_fx_in_txt] as const] : []),
      ],
      existingPhotos: [
        { url: (isFixed && point.aftr_nt_fx_url_tx) || '', caption: 'Master Image' },
        { url: (isUnfixed && point.bfr_nt_fx_url_tx) || '', caption: 'Before Image' },
      ],
      fields: isUnfixed ? [{ ...MESH_FIXED_FIELD, required: 'Please select mesh/nets fixed' }] : [],
      photos: isUnfixed
        ? [
            { ...SITE_PHOTO_FIELD, required: 'Please Capture image', isVisible: isMeshFixed },
            { ...SITE_PHOTO_FIELD, isVisible: (answer) => !isMeshFixed(answer) },
          ]
        : [],
      request: ({ msh_nt_fx_in, sitePhoto = null }) => [
        route`rivo/update-strom-water/data/${swd_id}`,
        { msh_nt_fx_in, swd_id, sitePhoto },
      ],
      texts: {
        done: 'Data Added Successfully',
        failed: 'Failed to Added data',
        messageMs: 3000,
        missingMessageMs: 3000,
      },
    };
  },
};

@Component({
  selector: 'app-strom-water-home',
  imports: [RegisterListComponent],
  template: '<app-register-list [register]="register" />',
})
export class StromWaterHomeComponent {
  protected readonly register = STORM_DRAINS;
}

@Component({
  selector: 'app-add-strom-water',
  imports: [RegisterAddComponent],
  template: '<app-register-add back="/strom-water-drains" [form]="form" [register]="register" />',
})
export class AddStromWaterComponent {
  protected readonly form = NEW_DRAIN_FORM;
  protected readonly register = STORM_DRAINS;
}

@Component({
  selector: 'app-strom-water-details',
  imports: [RegisterReportComponent],
  template: '<app-register-report back="/strom-water-drains" [report]="report" />',
})
export class StromWaterDetailsComponent {
  protected readonly report = DRAIN_REPORT;
}
