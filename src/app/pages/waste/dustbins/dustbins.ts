import { Component } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { isLegacyFlagSet } from '@app/providers/legacy-values';
import { RecordForm } from '@app/town/record-form/record-form';
import { Register, ReportSettings, ownerWithNulls } from '@app/town/register/register';
import { RegisterAddComponent } from '@app/town/register/register-add.component';
import { RegisterListComponent } from '@app/town/register/register-list.component';
import { RegisterReportComponent } from '@app/town/register/register-report.component';
import { Values } from '@app/ui/fields/fields';
import type { DustbinLocation } from './dustbins.records';

export const NEW_BIN_FORM: RecordForm = {
  name: 'new bin',
  heading: 'Add New Bin',
  submitLabel: 'ADD BIN',
  fields: [
    { key: 'bn_lctn', label: 'Location of bin', maxLength: 50, required: 'Please enter Location of bin.' },
  ],
  photos: [
    {
      caption: 'Photo of the bin (Long view)',
      photo: 'lng_view',
      required: 'Please upload Long view photo.',
    },
    {
      caption: 'Photo of the bin (Short view)',
      photo: 'shrt_view',
      required: 'Please upload short view photo.',
    },
  ],
  userLocation: { mode: 'following', needsArea: true, required: 'Location not available.' },
  request: ({ lng_view, shrt_view, bn_lctn }, { owner, namedLocation }) => [
    'rivo/add-dustbin',
    { currentLocation: namedLocation, ...ownerWithNulls(owner), lng_view, shrt_view, bn_lctn },
  ],
  texts: {
    done: 'Dustbin Added successfully',
    showsServerMessage: true,
    messageMs: 3000,
    missingMessageMs: 3000,
  },
};

const hasRemovedStatus = ({ dst_bn_rmv_in_status: removed }: Pick<DustbinLocation, 'dst_bn_rmv_in_status'>) =>
  removed?.toLowerCase() === 'yes';
/** Whether a bin was removed. 2 means that the bin is still there. */
const isRemovedBin = (bin: DustbinLocation) =>
  hasRemovedStatus(bin) || (isLegacyFlagSet(bin.dst_bn_rmv_in) && !sameId(bin.dst_bn_rmv_in, 2));

export const DUSTBINS: Register<DustbinLocation> = {
  title: 'DUSTBIN',
  id: 'dstn_lctn_id',
  name: 'lctn_nm',
  list: (owner) => ['rivo/get-dustbin', owner],
  lines: ({ dst_bn_rmv_in_status: removed, formatted_date }) => [
    ['Removed :', removed, hasRemovedStatus({ dst_bn_rmv_in_status: removed }) ? undefined : 'danger'],
    ['Created on:', formatted_date],
  ],
  empty: 'No Dustbin records found',
  add: '/dustbin/add',
  details: '/dustbin/details',
  deleteRoute: ({ dstn_lctn_id }) => route`rivo/inactive-dstbn/${dstn_lctn_id}`,
};

const isReportedRemoved = ({ bn_rm_frm_lctn }: Values) => bn_rm_frm_lctn === 1;
const textWithDate = (day: string | null | undefined, text: string) => [text, day].filter(Boolean).join('\n');
const MISSING_PHOTOS_MESSAGE = 'Please upload both long and short view photos';

export const BIN_REPORT: ReportSettings<DustbinLocation> = {
  register: DUSTBINS,
  notOpenedText: 'Choose a dustbin from the list.',
  history: ({ dstn_lctn_id }) => route`rivo/get-dstbn-hstry/${dstn_lctn_id}`,
  listHasReportedValues: true,
  updatedValues: ({ bn_rm_frm_lctn, lng_img, shrt_img }): Partial<DustbinLocation> => ({
    dst_bn_rmv_in: bn_rm_frm_lctn as 1 | 2,
    dst_bn_rmv_in_status: bn_rm_frm_lctn === 1 ? 'Yes' : 'No',
    bn_rmve_ln_url_tx: lng_img as string | undefined,
    bn_rmv_shrt_url_tx: shrt_img as string | undefined,
  }),
  describeReport: ({ lctn_nm, updt_dt, dst_bn_rmv_in_status }) => [
    textWithDate(updt_dt, lctn_nm),
    [['Bin removed from location', dst_bn_rmv_in_status]],
  ],
  form: (bin) => {
    const { dstn_lctn_id, lctn_nm, formatted_date, updt_dt } = bin;
    const isRemoved = isRemovedBin(bin);
    return {
      name: `report bin ${dstn_lctn_id}`,
      heading: 'Dustbin Summary',
      submitLabel: isRemoved ? undefined : 'Submit',
      about: () => [
        ['Location Name', lctn_nm],
        ...(bin.lng_img_url_tx || bin.shrt_img_url_tx ? [] : [['Created on', formatted_date] as const]),
      ],
      existingPhotos: [
        { url: bin.lng_img_url_tx ?? '', caption: textWithDate(formatted_date, 'Long view') },
        { url: bin.shrt_img_url_tx ?? '', caption: textWithDate(formatted_date, 'Short view') },
      ],
      latestReport: isRemoved
        ? {
            rows: [['Bin removed from location', bin.dst_bn_rmv_in_status]],
            photos: [
              { url: bin.bn_rmve_ln_url_tx, caption: textWithDate(updt_dt, 'Long view') },
              { url: bin.bn_rmv_shrt_url_tx, caption: textWithDate(updt_dt, 'Short view') },
            ],
          }
        : undefined,
      fields: isRemoved
        ? []
        : [
            {
              key: 'bn_rm_frm_lctn',
              label: 'Bin Removed From Location',
              kind: 'yes/no',
              required: 'Please select bin remove from location',
            },
          ],
      clearsHiddenValues: true,
      photos: isRemoved
        ? []
        : [
            {
              caption: '(Long view)',
              photo: 'lng_img',
              required: MISSING_PHOTOS_MESSAGE,
              isVisible: isReportedRemoved,
            },
            {
              caption: '(Short view)',
              photo: 'shrt_img',
              required: MISSING_PHOTOS_MESSAGE,
              isVisible: isReportedRemoved,
            },
          ],
      request: ({ bn_rm_frm_lctn, lng_img = null, shrt_img = null }, { owner }) => [
        'rivo/update-dstbn-dta',
        { dstn_lctn_id, lctn_nm, bn_rm_frm_lctn, ...owner, lng_img, shrt_img },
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
  selector: 'app-dustbin-home',
  imports: [RegisterListComponent],
  template: '<app-register-list [register]="register" />',
})
export class DustbinHomeComponent {
  protected readonly register = DUSTBINS;
}

@Component({
  selector: 'app-add-new-bin',
  imports: [RegisterAddComponent],
  template: '<app-register-add back="/dustbin" [form]="form" [register]="register" />',
})
export class AddNewBinComponent {
  protected readonly form = NEW_BIN_FORM;
  protected readonly register = DUSTBINS;
}

@Component({
  selector: 'app-dustbin-dtls',
  imports: [RegisterReportComponent],
  template: '<app-register-report back="/dustbin" [report]="report" />',
})
export class DustbinDtlsComponent {
  protected readonly report = BIN_REPORT;
}
