import { Component, OnInit, computed, inject, input, signal, viewChild, viewChildren } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { toComparableText } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { FormLocation } from '@app/providers/position/form-location';
import { WardSvmSelection, WardSvm } from '@app/town/ward-svm/ward-svm';
import { WardSvmComponent } from '@app/town/ward-svm/ward-svm.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { OptionsByKey, Field, MAX, Values, isBlank, isTicked } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { Modals } from '@app/ui/page/modals';
import { RequestKind } from './request-kinds';
import { ErpAssessmentDetails, PropertyRequest } from './requests.records';

const ASSESSMENT_NUMBER_FIELDS: Field[] = [
  { key: 'asmnt_id', label: 'Assessment Number', required: 'Enter the assessment number' },
];
const OWNER_FIELDS: Field[] = [
  { key: 'ownr_nm', label: 'Owner Name', required: 'Enter the owner name' },
  { key: 'ownr_ph', label: 'Owner Phone', kind: 'phone', required: 'Enter the owner phone' },
];
const PROPERTY_FIELDS: Field[] = [
  { key: 'lcltry_nm', label: 'Locality', required: 'Enter the locality' },
  { key: 'adrs_tx', label: 'Address', kind: 'lines', required: 'Enter the address' },
  { key: 'aprt_in', label: 'Is Apartment ?', kind: 'box' },
  {
    key: 'flrs_ct',
    label: 'No.of Floors',
    kind: 'count',
    max: MAX.floors,
    required: 'Enter the number of floors',
  },
  { key: 'ctzn_intd_in', label: 'Is Initated by Owner ?', kind: 'box' },
  { key: 'opn_nte_tx', label: 'Remarks', kind: 'lines', required: 'Enter the remarks' },
];
const REASON_FIELD: Field = {
  key: 'undr_asmnt_rsn_id',
  label: 'Reason',
  kind: 'choice',
  required: 'Select the reason',
};

const DETAILS_NOT_FOUND_MESSAGE = 'Unable to fetch Assesment Number Details';

interface Reason {
  undr_asmnt_rsn_id: number;
  undr_asmnt_rsn_nm: string;
}

export interface RequestSelection extends WardSvmSelection {
  reason?: unknown;
}

/** Modal for reporting a property that pays no tax, or too little. */
@Component({
  selector: 'app-add-request',
  imports: [UI_COMPONENTS, WardSvmComponent],
  template: `
    <app-page [heading]="kind().addHeading" [draftForm]="draftForm">
      <div class="app-form">
        @if (kind().isAssessed) {
          <app-fields
            [fields]="assessmentNumberFields"
            [values]="record()"
            (valuesChange)="updateAssessmentNumber($event)"
          />
          <ion-button fill="outline" expand="block" (click)="fetchOwnerDetails()"
            >Fetch owner details</ion-button
          >
        }
        <app-fields [fields]="ownerFields" [storedValues]="taxOfficeValues()" [(values)]="record" />
        <app-ward-svm [selection]="wardSvm" />
        <app-fields
          [fields]="propertyFields()"
          [optionsByKey]="reasons.value()"
          [loadableOf]="loadableOf"
          [(values)]="record"
        />
      </div>
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="submit()">Submit</ion-button>
      </ion-footer>
    </app-page>
  `,
})
export class AddRequestComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly workplace = inject(Session).workplace;

  readonly kind = input.required<RequestKind>();
  readonly lastSelection = input<RequestSelection>({});

  protected readonly assessmentNumberFields = ASSESSMENT_NUMBER_FIELDS;
  protected readonly ownerFields = OWNER_FIELDS;
  protected readonly propertyFields = computed(() => {
    if (!this.kind().isAssessed) return PROPERTY_FIELDS;
    const hasNoReasons = this.reasons.isRefused() || this.reasons.value()['undr_asmnt_rsn_id']?.length === 0;
    return [hasNoReasons ? { ...REASON_FIELD, required: undefined } : REASON_FIELD, ...PROPERTY_FIELDS];
  });
  protected readonly record = signal<Values>({});
  /** Owner and address from the tax office. */
  protected readonly taxOfficeValues = signal<Values>({});
  protected readonly wardSvm = new WardSvm(() => this.lastSelection());
  private readonly formLocation = new FormLocation('once');
  protected readonly reasons = new Loadable<OptionsByKey>({});
  protected readonly loadableOf = () => this.reasons;
  protected readonly draftForm = new DraftForm(
    () => `new ${this.kind().title}`,
    // `record` comes last: the user's corrections replace the values from the tax office.
    {
      lookedUp: this.taxOfficeValues,
      record: this.record,
      wardSvm: this.wardSvm,
      position: this.formLocation,
    },
    {
      arrivalCheck: (checks) =>
        checks.forNewRecord<PropertyRequest>(() => ({
          rte: this.kind().listRoute,
          idOf: ({ asmnt_chnge_ky }) => asmnt_chnge_ky,
          nameOf: ({ ownr_nm, adrs_tx }) => [ownr_nm, adrs_tx].filter(Boolean).join(', '),
        })),
    },
  );
  private readonly fieldsComponents = viewChildren(FieldsComponent);
  private readonly wardSvmField = viewChild.required(WardSvmComponent);

  ngOnInit() {
    if (!this.kind().isAssessed) return;
    this.draftForm.fill({ record: { undr_asmnt_rsn_id: this.lastSelection().reason } });
    this.api.load<OptionsByKey, Reason[]>(this.reasons, '/ulberp//under-assesed/reaons', {
      refusalText: DETAILS_NOT_FOUND_MESSAGE,
      messageMs: 5000,
      convert: (rows) => ({
        undr_asmnt_rsn_id: (rows ?? []).map((it) => ({
          id: it.undr_asmnt_rsn_id,
          name: it.undr_asmnt_rsn_nm,
        })),
      }),
    });
  }

  /** If the number changes, removes the owner and address of the old property, but keeps the user's corrections. */
  protected updateAssessmentNumber(values: Values) {
    const isChanged = values['asmnt_id'] !== this.record()['asmnt_id'];
    const outdated = isChanged
      ? Object.entries(this.taxOfficeValues()).filter(([key, value]) => values[key] === value)
      : [];
    if (isChanged) this.taxOfficeValues.set({});
    this.record.set({ ...values, ...Object.fromEntries(outdated.map(([key]) => [key, ''])) });
  }

  protected async fetchOwnerDetails() {
    const number = String(this.record()['asmnt_id'] ?? '').trim();
    if (!number) {
      this.messages.toast('Enter the assessment number', 3000);
      return;
    }
    this.messages.closeToast();
    const found = await this.api.list<ErpAssessmentDetails>(
      route`/ulberp/assesment/${number}/poperty-tax/details`,
      {
        overlay: true,
        failed: 'The tax office could not be reached. Try again.',
        refusalText: DETAILS_NOT_FOUND_MESSAGE,
        messageMs: 5000,
      },
    );
    const details = found?.at(0);
    if (found && !details) this.messages.toast(DETAILS_NOT_FOUND_MESSAGE, 5000);
    if (!details) return;
    const { ownr_nm, ownr_ph, lcltry_nm, adrs_tx } = details;
    const values = Object.entries({ ownr_nm, ownr_ph, lcltry_nm, adrs_tx });
    const foundValues = Object.fromEntries(values.filter(([, value]) => !isBlank(value)));
    this.taxOfficeValues.update((stored) => ({ ...stored, ...foundValues }));
    this.record.update((record) => ({ ...record, ...foundValues }));
  }

  protected async submit() {
    if (!(await this.wardSvm.prepareToSend(this.draftForm))) return;
    const [propertyPart, ...partsAbove] = this.fieldsComponents().toReversed();
    // Check from the bottom up, so that the topmost missing value gets the focus.
    const missing = [propertyPart, this.wardSvmField(), ...partsAbove].filter((part) => !part.complete());
    if (missing.length) return;
    const location = await this.formLocation.prepareToSend();
    if (!location) return;
    const { addRoute, isAssessed, texts } = this.kind();
    const [ward, svm] = [this.wardSvm.ward(), this.wardSvm.svm()];
    const { asmnt_id, undr_asmnt_rsn_id, ...values } = this.record();
    const body = {
      ...(isAssessed && { asmnt_id: toComparableText(asmnt_id), undr_asmnt_rsn_id }),
      lat: location.lat ?? 0,
      lng: location.lng ?? 0,
      ownr_nm: values['ownr_nm'],
      ownr_ph:
        values['ownr_ph'] === this.taxOfficeValues()['ownr_ph']
          ? values['ownr_ph']
          : Number(values['ownr_ph']),
      lcltry_nm: values['lcltry_nm'],
      adrs_tx: values['adrs_tx'],
      bldng_flr_ct: Number(values['flrs_ct']),
      ctzn_intd_in: Number(isTicked(values['ctzn_intd_in'])),
      aprt_in: Number(isTicked(values['aprt_in'])),
      ulb_id: this.workplace()?.ulb_id,
      svm_id: svm?.svm_id,
      opn_nte_tx: values['opn_nte_tx'],
    };
    const sent = await this.records.add<{ insertId: number }>({
      sender: this.draftForm,
      parent: 'none',
      request: () => [addRoute, body],
      failed: texts.notCreatedMessage,
      requiredReplyData: 'insertId',
    });
    if (!sent) return;
    await this.messages.showAlert(texts.createdMessage, `Ticket Id : ${sent.data.insertId}`, 'ok');
    await this.modals.close({ ward, svm, reason: undr_asmnt_rsn_id } satisfies RequestSelection);
  }
}
