import { Component } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { RecordForm } from '@app/town/record-form/record-form';
import { Register, ReportSettings, ownerWithNulls } from '@app/town/register/register';
import { RegisterAddComponent } from '@app/town/register/register-add.component';
import { RegisterListComponent } from '@app/town/register/register-list.component';
import { RegisterReportComponent } from '@app/town/register/register-report.component';
import { Field, Values } from '@app/ui/fields/fields';
import type { BwgHistoryEntry, BwgRecord } from './bulk-generators.records';

const COMPOSTING_FIELD: Field = {
  key: 'is_on_site_composting',
  label: 'Is BWG practicing onsite composting',
  kind: 'yes/no',
  required: 'Please select Is BWG practicing onsite composting.',
};
const isComposting = ({ is_on_site_composting }: Values) => is_on_site_composting === 1;

export const NEW_GENERATOR_FORM: RecordForm = {
  name: 'new bwg',
  heading: 'Add New Bulk Waste Generator',
  submitLabel: 'ADD BWG',
  fields: [
    { key: 'bwg_nm', label: 'Name of BWG', maxLength: 50, required: 'Please enter Name of BWG.' },
    { key: 'bwg_typ', label: 'Type of BWG', kind: 'choice', required: 'Please select Type of BWG.' },
    {
      key: 'bwg_qty',
      label: 'Approximate quantity of waste (Kgs/day)',
      placeholder: 'Enter Waste Quantity',
      kind: 'count',
      maxLength: 7,
      required: 'Please enter Approximate quantity of waste.',
    },
    COMPOSTING_FIELD,
    {
      key: 'tech_typ',
      label: 'Type of technology',
      kind: 'choice',
      required: 'Please select Type of technology.',
      isVisible: isComposting,
    },
  ],
  clearsHiddenValues: true,
  optionLists: [
    { field: 'bwg_typ', rte: 'rivo/get-bwg-type', id: 'bwg_ctgry_id', name: 'bwg_ctgry_nm' },
    { field: 'tech_typ', rte: 'rivo/get-tech-type', id: 'tech_ctgry_id', name: 'tech_ctgry_nm' },
  ],
  photos: [
    {
      caption: 'Photo of site',
      photo: 'sitePhoto',
      required: 'Please upload site photo.',
      isVisible: isComposting,
    },
    {
      caption: 'Photo of unit',
      photo: 'unitPhoto',
      required: 'Please upload unit photo.',
      isVisible: isComposting,
    },
  ],
  convertPhoto: ({ image, url }) => ({ base64: image, url }),
  userLocation: { mode: 'following', needsArea: true, required: 'Location not available.' },
  request: (bwg, { owner, namedLocation }) => [
    'rivo/add-bwg',
    {
      bwg_nm: bwg['bwg_nm'],
      bwg_typ: bwg['bwg_typ'],
      is_on_site_composting: bwg['is_on_site_composting'],
      bwg_qty: bwg['bwg_qty'],
      sitePhoto: bwg['sitePhoto'] ?? null,
      unitPhoto: bwg['unitPhoto'] ?? null,
      tech_typ: bwg['tech_typ'] ?? null,
      currentLocation: namedLocation,
      ...ownerWithNulls(owner),
    },
  ],
  texts: {
    done: 'BWG Added successfully',
    showsServerMessage: true,
    messageMs: 3000,
    missingMessageMs: 3000,
  },
};

export const GENERATORS: Register<BwgRecord> = {
  title: 'BWG',
  heading: 'Bulk Waste Generators',
  id: 'bwg_id',
  name: 'bwg_nm',
  list: (owner) => ['rivo/get-bwg', owner],
  lines: ({ bwg_ctgry_nm, aprx_wght, formatted_date }) => [
    ['', bwg_ctgry_nm],
    ['Waste Quantity:', `${aprx_wght ?? '–'} Kgs/day`],
    ['created on:', formatted_date],
  ],
  empty: 'No BWG records found',
  add: '/bulkwaste/add-bwg',
  details: '/bulkwaste/details',
  deleteRoute: ({ bwg_id }) => route`rivo/inactive-bwg/${bwg_id}`,
};

export const GENERATOR_REPORT: ReportSettings<BwgRecord, BwgHistoryEntry> = {
  register: GENERATORS,
  notOpenedText: 'Choose a generator from the list.',
  history: ({ bwg_id }) => route`rivo/get-hstry/${bwg_id}`,
  collapsedDetails: ({ bwg_nm, bwg_ctgry_nm, aprx_wght, formatted_date, ste_ur_tx, unt_url_tx }) => ({
    name: bwg_nm,
    rows: [
      ['Type', bwg_ctgry_nm],
      ['Approximate Weight', `${aprx_wght ?? '–'} kgs`],
      ['Created on', formatted_date],
    ],
    photos: [
      { url: ste_ur_tx ?? '', caption: 'Photo of site' },
      { url: unt_url_tx ?? '', caption: 'Photo of unit' },
    ],
  }),
  form: ({ bwg_id, bwg_nm }) => ({
    name: `report bwg ${bwg_id}`,
    heading: 'BWG',
    submitLabel: 'Submit',
    fields: [
      { ...COMPOSTING_FIELD, required: 'Please select Is BWG practicing onsite composting' },
      {
        key: 'bwg_qty',
        label: "Qty of waste processed (kg's)",
        kind: 'count',
        maxLength: 7,
        required: 'Please enter Qty of waste processed',
        isVisible: isComposting,
      },
    ],
    clearsHiddenValues: true,
    request: ({ is_on_site_composting, bwg_qty = null }, { owner: { pstn_id, svm_id, ulb_id } }) => [
      'rivo/update-bwg',
      { bwg_id, bwg_nm, is_on_site_composting, bwg_qty, pstn_id, svm_id, ulb_id },
    ],
    texts: { done: 'Data Added Successfully', failed: 'Failed to Added data', messageMs: 3000 },
  }),
  describeReport: ({ formatted_date, bwg_prctse_onlne_cmpst, wst_prcsd }) => [
    formatted_date,
    [
      ['On site Composting', bwg_prctse_onlne_cmpst],
      ...(Number(wst_prcsd ?? 0) === 0 ? [] : [['Waste processed', `${wst_prcsd} kg's`] as const]),
    ],
  ],
};

@Component({
  selector: 'app-bwg-home',
  imports: [RegisterListComponent],
  template: '<app-register-list [register]="register" />',
})
export class BwgHomeComponent {
  protected readonly register = GENERATORS;
}

@Component({
  selector: 'app-add-bwg',
  imports: [RegisterAddComponent],
  template: '<app-register-add back="/bulkwaste/home" [form]="form" [register]="register" />',
})
export class AddBwgComponent {
  protected readonly form = NEW_GENERATOR_FORM;
  protected readonly register = GENERATORS;
}

@Component({
  selector: 'app-bwg-dtls',
  imports: [RegisterReportComponent],
  template: '<app-register-report back="/bulkwaste/home" [report]="report" />',
})
export class BwgDtlsComponent {
  protected readonly report = GENERATOR_REPORT;
}
