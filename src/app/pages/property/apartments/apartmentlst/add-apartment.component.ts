import { Component, computed, inject, input, signal } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { sameValue } from '@app/providers/compare';
import { FormLocation } from '@app/providers/position/form-location';
import { ClusterItem, apartmentsRoute } from '@app/town/doors/doors';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { OptionsByKey, Field, MAX, Values } from '@app/ui/fields/fields';
import { Modals } from '@app/ui/page/modals';
import { ApartmentItem } from '../apartments.records';

const AT_LEAST_ONE = { kind: 'count', min: 1 } as const;
const APARTMENT_FIELDS: Field[] = [
  { key: 'clstrid', label: 'Select Cluster', kind: 'choice', required: 'Select a cluster' },
  { key: 'aprtmnt_nm', label: 'Apartment Name', required: 'Enter the name' },
  {
    key: 'flrs_ct',
    label: 'No.of Floors',
    ...AT_LEAST_ONE,
    max: MAX.floors,
    required: 'Enter the number of floors',
  },
  {
    key: 'flts_ct',
    label: 'No.of Flats',
    ...AT_LEAST_ONE,
    max: MAX.flats,
    required: 'Enter the number of flats',
  },
  { key: 'zelt_tag_nu', label: 'ZELT tag ID', required: 'Enter the tag' },
];

@Component({
  selector: 'app-add-apartment',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Add Apartment" [draftForm]="draftForm">
      <app-load-state [loadable]="clusters()" empty="Your secretariat has no clusters.">
        <app-fields
          #fields
          [fields]="apartmentFields"
          [optionsByKey]="optionsByKey()"
          [(values)]="typedValues"
        />
        <ion-button class="app-next" expand="block" (click)="addNewApartment(fields.complete())"
          >Submit</ion-button
        >
      </app-load-state>
    </app-page>
  `,
})
export class AddApartmentComponent {
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly formLocation = new FormLocation('once');

  readonly svm_id = input.required<number>();
  readonly clusters = input.required<Loadable<ClusterItem[]>>();

  protected readonly apartmentFields = APARTMENT_FIELDS;
  protected readonly optionsByKey = computed((): OptionsByKey => ({
    clstrid: this.clusters()
      .value()
      .map(({ tu_id, tu_nm }) => ({ id: tu_id, name: tu_nm })),
  }));
  protected readonly typedValues = signal<Values>({});
  protected readonly draftForm = new DraftForm(
    () => `new apartment in ${this.svm_id()}`,
    { typed: this.typedValues, here: this.formLocation },
    {
      draftOwner: this.svm_id,
      arrivalCheck: (checks) =>
        checks.forNewRecord<ApartmentItem>(() => ({
          rte: apartmentsRoute(this.svm_id()),
          idOf: ({ aprtmnt_id }) => aprtmnt_id,
          nameOf: ({ aprtmnt_nm }) => aprtmnt_nm,
          isSimilar: ({ aprtmnt_nm }, { body }) => sameValue(aprtmnt_nm, body.aprtmnt_nm),
        })),
    },
  );

  protected async addNewApartment(completeValues: Values | undefined) {
    if (!completeValues) return;
    const { aprtmnt_nm, flrs_ct, flts_ct, zelt_tag_nu, clstrid } = completeValues;
    const location = await this.formLocation.prepareToSend();
    if (!location) return;
    const { lat = 0, lng = 0 } = location;
    const body = {
      aprtmnt_nm,
      flrs_ct: Number(flrs_ct),
      flts_ct: Number(flts_ct),
      zelt_tag_nu,
      lat,
      lng,
      clstrid,
      svm_id: this.svm_id(),
    };
    const added = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['sachivalayams/aprtmnt/addAprtmnt', body],
      done: 'Apartment Added Successfully',
      failed: 'The apartment could not be added.',
      messageMs: 5000,
    });
    if (added) await this.modals.close();
  }
}
