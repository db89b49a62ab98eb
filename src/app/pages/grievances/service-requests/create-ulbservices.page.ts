import {
  Component,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { ArrivalChecks } from '@app/providers/records/arrival-checks';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { sameId, sameValue } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { SvmItem } from '@app/providers/api-service/session.records';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { ArrivalCheck } from '@app/providers/records/sent-request';
import { FormLocation } from '@app/providers/position/form-location';
import { describeValues } from '@app/town/record-form/shared-form';
import {
  ALL_TICKETS_FILTER,
  REGISTERED_CARD_CODE,
  limitToListedSvm,
  recentTicketsFilter,
} from '@app/town/tickets/ticket-api';
import { TicketGroup } from '@app/town/tickets/tickets.records';
import { Ward, WardSvm } from '@app/town/ward-svm/ward-svm';
import { WardSvmComponent } from '@app/town/ward-svm/ward-svm.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field, MAX, Values, isBlank } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { Modals } from '@app/ui/page/modals';
import { formatNumber } from '@app/ui/sums';
import { Payment, Payments, isPaid, describePlace } from './payments';
import { isPaidByWeight, priceKeyOf, priceOf } from './price';
import {
  CONNECTION_LOST_MESSAGE,
  OrderReply,
  ServiceCategory,
  ServiceCharge,
  ServiceOrder,
  ServiceTicket,
} from './service-requests.records';

/** Form that orders a paid service for a citizen, such as the cleaning of a septic tank. */
@Component({
  selector: 'app-create-ulbservices',
  imports: [UI_COMPONENTS, WardSvmComponent],
  templateUrl: './create-ulbservices.page.html',
  styles: `
    p {
      margin: 0;
      font-size: 1rem;
      line-height: 1.4;
    }
    .customer {
      margin: 16px 16px 0;
    }
    .price {
      font-size: 1.25rem;
      font-weight: 700;
    }
  `,
})
export class CreateUlbServicesPage {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly payments = inject(Payments);
  private readonly records = inject(Records);
  private readonly session = inject(Session);
  /** The logged-in user. Citizens (with a `ctzn_id`) order for themselves. */
  protected readonly customer = this.session.account();

  protected readonly services = new Loadable<ServiceCategory[]>([]);
  protected readonly typedValues = signal<Values>({ trps: '1' });
  protected readonly wardSvm = new WardSvm();
  private readonly formLocation = new FormLocation('sending');
  protected readonly draftForm = new DraftForm(
    () => 'new service request',
    { typed: this.typedValues, wardSvm: this.wardSvm },
    {
      arrivalCheck: (checks) => this.createArrivalCheck(checks),
      describe: (changedKeys) =>
        describeValues(
          { fields: [...this.orderFields(), ...this.detailFields()] },
          {},
          changedKeys,
          this.typedValues(),
        ),
    },
  );

  protected readonly service = computed(() =>
    this.services
      .value()
      .find((it) => sameId(it.tckt_ctgry_id, this.typedValues()['tckt_ctgry_id'] as number)),
  );
  private readonly serviceName = computed(() => this.service()?.tckt_ctgry_nm);
  private readonly priceRoute = computed(
    () => `public/web/service/request/amounts/${priceKeyOf(this.serviceName())}`,
  );
  protected readonly charge = new Loadable<ServiceCharge | null>(null);
  protected readonly price = computed(() =>
    priceOf(this.serviceName(), this.charge.value(), this.typedValues()),
  );
  protected readonly formatNumber = formatNumber;
  protected readonly tripPriceText = computed(() => {
    const trip = this.charge.value()?.trpsAmnt;
    return trip && !isPaidByWeight(this.serviceName())
      ? `${this.serviceName()} charged amount Rs.${trip}/- per 1 trip.`
      : '';
  });

  protected readonly orderFields = computed((): Field[] => [
    {
      key: 'tckt_ctgry_id',
      label: 'Service',
      kind: 'choice',
      required: 'Select the service',
      options: this.services.value().map((it) => ({ id: it.tckt_ctgry_id, name: it.tckt_ctgry_nm })),
    },
    ...(this.customer?.ctzn_id
      ? []
      : ([
          { key: 'ctzn_nm', label: 'Customer', required: "Enter the customer's name" },
          {
            key: 'ctzn_ph',
            label: 'Phone No',
            kind: 'phone',
            required: "Enter the customer's phone number",
          },
        ] satisfies Field[])),
  ]);
  /** The field that decides the price. */
  protected readonly priceFieldKey = computed(() =>
    isPaidByWeight(this.serviceName()) ? 'grbge_wgt' : 'trps',
  );
  protected readonly detailFields = computed((): Field[] => [
    { key: 'Address', label: 'Enter Address', kind: 'lines', required: 'Enter the address' },
    {
      key: 'grbge_wgt',
      label: 'Select garbage weight',
      kind: 'choice',
      asRadioButtons: true,
      required: 'Select the garbage weight',
      options: (this.charge.value()?.amntLst ?? []).map(({ lbl }) => ({ id: lbl, name: lbl })),
      isVisible: () => isPaidByWeight(this.serviceName()),
    },
    {
      key: 'trps',
      label: 'No.of trps',
      kind: 'count',
      min: 1,
      max: MAX.trips,
      required: 'Enter the number of trips',
      isVisible: () => !isPaidByWeight(this.serviceName()),
    },
    { key: 'remarks', label: 'Describe your Request', kind: 'lines', required: 'Describe the request' },
  ]);
  private readonly fieldGroups = viewChildren(FieldsComponent);
  private readonly wardSvmField = viewChild.required(WardSvmComponent);

  constructor() {
    this.api.load(this.services, 'support/grievances/ticket/categories/3', {
      failed: CONNECTION_LOST_MESSAGE,
      messageMs: 2000,
    });
    effect(() => {
      const rte = this.priceRoute();
      if (this.serviceName()) untracked(() => this.api.load(this.charge, rte, { quiet: true }));
    });
    // Preselects the garbage weight that costs as much as one trip.
    effect(() => {
      const charge = this.charge.value();
      const defaultWeight = charge?.amntLst?.find(({ value }) => Number(value) === Number(charge.trpsAmnt));
      if (defaultWeight && !untracked(this.typedValues)['grbge_wgt'])
        untracked(() => this.draftForm.fill({ typed: { grbge_wgt: defaultWeight.lbl } }));
    });
  }

  /** Selects the ward and secretariat at the user's location. */
  protected async selectWardAtLocation() {
    const areas = await this.overlay.showDuring(async () => {
      const location = await this.formLocation.setToUserLocation();
      if (!location) return undefined;
      const rte = route`open/chatbot/${location.lat}/${location.lng}/sachivalayam`;
      return this.api.get<{ wrd?: Ward[]; svm?: SvmItem[] }>(rte, { failed: CONNECTION_LOST_MESSAGE });
    });
    if (areas === undefined) return;
    const ward = areas?.wrd?.at(0);
    // If this location has no ward, clear the selected one: it belongs to another location.
    this.wardSvm.restore(ward ? { ward, svm: areas?.svm?.at(0) } : { ward: null, svm: null });
    if (!ward) this.messages.toast('No ward was found here. Please select it.', 3000);
  }

  protected async submit() {
    // Send the price that the user sees now, not one that arrives during the waits below.
    const [charge, price] = [this.charge.value(), this.price()];
    const requiredList = {
      name: 'The service',
      list: this.services,
      findValue: () => this.service(),
      mustBeFound: !isBlank(this.typedValues()['tckt_ctgry_id']),
    };
    if (!(await this.overlay.ensureLoaded(this.draftForm, requiredList))) return;
    if (!(await this.wardSvm.prepareToSend(this.draftForm))) return;
    // Check from the bottom up, so that the topmost missing value gets the focus.
    const detailValues = this.fieldGroups().at(-1)!.complete();
    const hasWardSvm = this.wardSvmField().complete();
    const typedValues = this.fieldGroups()[0].complete() && detailValues;
    const service = this.service();
    if (!hasWardSvm || !typedValues || !service)
      return this.messages.toast('Please Enter Required Fields', 4000);

    const sent = await this.records.add<OrderReply>({
      sender: this.draftForm,
      parent: 'none',
      request: () => {
        if (charge && price)
          return ['public/web/e-request/tickets', this.createOrder(service, charge, price, typedValues)];
        this.messages.toast('The price is not known. Nothing was sent.', 4000);
        return undefined;
      },
      // If the form is closed before the reply, restore it: the next "Submit" tells the user the ticket's number.
      keepsFormOpen: true,
      requiredReplyData: (data) => Array.isArray(data) && data.length === 4,
      done: 'Ticket Created',
      failed: CONNECTION_LOST_MESSAGE,
      messageMs: 4000,
    });
    if (!sent) return;
    this.draftForm.close();
    const [, , tckt_id, gateway] = sent.data;
    const gatewayPayment = gateway?.data?.dravo_status === 'success' ? gateway.data.data : undefined;
    const place = describePlace({ ...this.wardSvm.ward(), ...this.wardSvm.svm() });
    const payment = gatewayPayment && {
      ...gatewayPayment,
      // In the reply to an order, "success" may only mean that the payment was set up. It isn't paid until a check says so.
      trns_sts: isPaid(gatewayPayment) ? 'initiated' : gatewayPayment.trns_sts,
      amount: gatewayPayment.amount || price,
      tcketId: tckt_id,
      service: service.tckt_ctgry_nm,
      place,
    };
    await this.savePaymentAndCloseForm(tckt_id, payment);
  }

  private createArrivalCheck(arrivalChecks: ArrivalChecks): ArrivalCheck {
    const arrivalCheck = arrivalChecks.forNewRecord<ServiceTicket, TicketGroup[]>(() => ({
      rte: 'admin/app/e-complaints/ticket',
      post: {
        ...ALL_TICKETS_FILTER,
        tckt_type_id: 3,
        sprt_usr_id: this.session.user()?.usr_id,
        griddata: REGISTERED_CARD_CODE,
        CARD: '',
        ...recentTicketsFilter(),
      },
      rowsIn: (groups) =>
        groups.flatMap(({ tckt_ctgry_nm, details }) =>
          (details ?? []).map((it) => ({ ...it, tckt_ctgry_nm: it.tckt_ctgry_nm || tckt_ctgry_nm || '' })),
        ),
      idOf: ({ tckt_id }) => tckt_id,
      nameOf: ({ tckt_id, tckt_ctgry_nm, ctzn_nm, tckt_dt }) =>
        [`Ticket ${tckt_id}`, tckt_ctgry_nm, ctzn_nm, tckt_dt].filter(Boolean).join(', '),
      // Don't compare the names of customer and service: the server may spell them differently.
      isSimilar: ({ tckt_ctgry_id: category, lng_dscn_tx }, { body }) =>
        (isBlank(category) || sameId(category, body.tckt_ctgry_id)) &&
        sameValue(lng_dscn_tx, body.lng_dscn_tx),
      toReplyData: ({ tckt_id }): OrderReply => [null, null, tckt_id, null],
    }));
    return limitToListedSvm(arrivalCheck, () => this.session.workplace()?.svm_id);
  }

  private createOrder(
    service: ServiceCategory,
    charge: ServiceCharge,
    amnt: number,
    typedValues: Values,
  ): ServiceOrder {
    const text = (key: string) => String(typedValues[key] ?? '');
    const { ctzn_id, ctzn_nm = '', ctzn_ph = '' } = this.customer ?? {};
    const { prdct_grp_id, prdct_grp_nm } = charge.prdctGrpDtls ?? {};
    return {
      lng_dscn_tx: text('remarks'),
      Address: text('Address'),
      wrd_id: this.wardSvm.ward()?.wrd_id,
      svm_id: Number(this.wardSvm.svm()?.svm_id),
      prty_id: 1,
      tckt_type_id: service.tckt_type_id,
      tckt_ctgry_id: service.tckt_ctgry_id,
      tkt_srce_id: 2,
      tckt_stts_id: 7,
      ctzn_nm: ctzn_id ? ctzn_nm : text('ctzn_nm'),
      ctzn_ph: ctzn_id ? ctzn_ph : text('ctzn_ph'),
      eRqustCnt: service.tckt_ctgry_nm,
      trpsAmnt: Number(charge.trpsAmnt ?? 0),
      prdctGrpDtls: { prdct_grp_id, prdct_grp_nm },
      clctn_type_id: charge.clctn_type_id,
      vrynce_type: 30,
      amnt,
      trpsCnt: isPaidByWeight(service.tckt_ctgry_nm) ? 1 : Number(typedValues['trps']),
    };
  }

  private async savePaymentAndCloseForm(tckt_id: number, payment: Payment | undefined) {
    if (payment) await this.payments.save(payment);
    else
      await this.messages.showAlert(
        'Ticket Created',
        `Ticket id : ${tckt_id}. Faild to get payment details.`,
      );
    await this.modals.close(payment && { tckt_id });
  }
}
