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
import { sameId, sameValue } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { SvmItem } from '@app/providers/api-service/session.records';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { ArrivalCheck } from '@app/providers/records/sent-request';
import { FormLocation } from '@app/providers/position/form-location';
import { describeValues } from '@app/town/record-form/shared-form';
import { EVERY_TICKET, REGISTERED, amongOwn, newTickets } from '@app/town/tickets/ticket-api';
import { TicketGroup } from '@app/town/tickets/tickets.records';
import { Ward, WardSvm } from '@app/town/ward-svm/ward-svm';
import { WardSvmComponent } from '@app/town/ward-svm/ward-svm.component';
import { BLOCKS } from '@app/ui/blocks';
import { Field, MAX, Values, isNothing } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { Modals } from '@app/ui/page/modals';
import { formatNumber } from '@app/ui/sums';
import { Payment, Payments, isPaid, placeOf } from './payments';
import { isWeighed, priceKey, priceOf } from './price';
import {
  LOST,
  OrderReply,
  ServiceCategory,
  ServiceCharge,
  ServiceOrder,
  ServiceTicket,
} from './service-requests.records';

/** Form that orders a paid service for a citizen, such as the cleaning of a septic tank. */
@Component({
  selector: 'app-create-ulbservices',
  imports: [BLOCKS, WardSvmComponent],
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
  protected readonly customer = this.session.record();

  protected readonly services = new Loadable<ServiceCategory[]>([]);
  protected readonly typed = signal<Values>({ trps: '1' });
  protected readonly wardSvm = new WardSvm();
  private readonly here = new FormLocation('sending');
  protected readonly draftForm = new DraftForm(
    () => 'new service request',
    { typed: this.typed, wardSvm: this.wardSvm },
    {
      arrivalCheck: (checks) => this.arrivalCheck(checks),
      describe: (touched) =>
        describeValues({ fields: [...this.order(), ...this.details()] }, {}, touched, this.typed()),
    },
  );

  protected readonly service = computed(() =>
    this.services.value().find((it) => sameId(it.tckt_ctgry_id, this.typed()['tckt_ctgry_id'] as number)),
  );
  private readonly name = computed(() => this.service()?.tckt_ctgry_nm);
  private readonly priceRoute = computed(() => `public/web/service/request/amounts/${priceKey(this.name())}`);
  protected readonly charge = new Loadable<ServiceCharge | null>(null);
  protected readonly price = computed(() => priceOf(this.name(), this.charge.value(), this.typed()));
  protected readonly formatNumber = formatNumber;
  protected readonly perTrip = computed(() => {
    const trip = this.charge.value()?.trpsAmnt;
    return trip && !isWeighed(this.name()) ? `${this.name()} charged amount Rs.${trip}/- per 1 trip.` : '';
  });

  protected readonly order = computed((): Field[] => [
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
  protected readonly priced = computed(() => (isWeighed(this.name()) ? 'grbge_wgt' : 'trps'));
  protected readonly details = computed((): Field[] => [
    { key: 'Address', label: 'Enter Address', kind: 'lines', required: 'Enter the address' },
    {
      key: 'grbge_wgt',
      label: 'Select garbage weight',
      kind: 'choice',
      asRadioButtons: true,
      required: 'Select the garbage weight',
      options: (this.charge.value()?.amntLst ?? []).map(({ lbl }) => ({ id: lbl, name: lbl })),
      isVisible: () => isWeighed(this.name()),
    },
    {
      key: 'trps',
      label: 'No.of trps',
      kind: 'count',
      min: 1,
      max: MAX.trips,
      required: 'Enter the number of trips',
      isVisible: () => !isWeighed(this.name()),
    },
    { key: 'remarks', label: 'Describe your Request', kind: 'lines', required: 'Describe the request' },
  ]);
  private readonly fields = viewChildren(FieldsComponent);
  private readonly wardSvmField = viewChild.required(WardSvmComponent);

  constructor() {
    this.api.load(this.services, 'support/grievances/ticket/categories/3', { failed: LOST, ms: 2000 });
    effect(() => {
      const rte = this.priceRoute();
      if (this.name()) untracked(() => this.api.load(this.charge, rte, { quiet: true }));
    });
    // Preselects the garbage weight that costs as much as one trip.
    effect(() => {
      const charge = this.charge.value();
      const usual = charge?.amntLst?.find(({ value }) => Number(value) === Number(charge.trpsAmnt));
      if (usual && !untracked(this.typed)['grbge_wgt'])
        untracked(() => this.draftForm.fill({ typed: { grbge_wgt: usual.lbl } }));
    });
  }

  /** Selects the ward and secretariat at the user's location. */
  protected async locate() {
    const found = await this.overlay.showDuring(async () => {
      const at = await this.here.takeAnew();
      if (!at) return undefined;
      const rte = route`open/chatbot/${at.lat}/${at.lng}/sachivalayam`;
      return this.api.get<{ wrd?: Ward[]; svm?: SvmItem[] }>(rte, { failed: LOST });
    });
    if (found === undefined) return;
    const ward = found?.wrd?.at(0);
    // If this location has no ward, clear the selected one: it belongs to another location.
    this.wardSvm.restore(ward ? { ward, svm: found?.svm?.at(0) } : { ward: null, svm: null });
    if (!ward) this.messages.toast('No ward was found here. Please select it.', 3000);
  }

  protected async submit() {
    // Send the price that the user sees now, not one that arrives during the waits below.
    const [charge, price] = [this.charge.value(), this.price()];
    const needed = {
      name: 'The service',
      list: this.services,
      its: () => this.service(),
      isChosen: !isNothing(this.typed()['tckt_ctgry_id']),
    };
    if (!(await this.overlay.ensureLoaded(this.draftForm, needed))) return;
    if (!(await this.wardSvm.readyToSend(this.draftForm))) return;
    // Check from the bottom up, so that the topmost missing value gets the focus.
    const rest = this.fields().at(-1)!.complete();
    const hasWardSvm = this.wardSvmField().complete();
    const typed = this.fields()[0].complete() && rest;
    const service = this.service();
    if (!hasWardSvm || !typed || !service) return this.messages.toast('Please Enter Required Fields', 4000);

    const sent = await this.records.add<OrderReply>({
      sender: this.draftForm,
      parent: 'none',
      request: () => {
        if (charge && price)
          return ['public/web/e-request/tickets', this.bodyOf(service, charge, price, typed)];
        this.messages.toast('The price is not known. Nothing was sent.', 4000);
        return undefined;
      },
      // If the form is closed before the reply, restore it: the next "Submit" tells the user the ticket's number.
      keepsFormOpen: true,
      expectedReply: (data) => Array.isArray(data) && data.length === 4,
      done: 'Ticket Created',
      failed: LOST,
      ms: 4000,
    });
    if (!sent) return;
    this.draftForm.close();
    const [, , tckt_id, gateway] = sent.data;
    const details = gateway?.data?.dravo_status === 'success' ? gateway.data.data : undefined;
    const place = placeOf({ ...this.wardSvm.ward(), ...this.wardSvm.svm() });
    const payment = details && {
      ...details,
      // In the reply to an order, "success" may only mean that the payment was set up. It isn't paid until a check says so.
      trns_sts: isPaid(details) ? 'initiated' : details.trns_sts,
      amount: details.amount || price,
      tcketId: tckt_id,
      service: service.tckt_ctgry_nm,
      place,
    };
    await this.finish(tckt_id, payment);
  }

  private arrivalCheck(arrivalChecks: ArrivalChecks): ArrivalCheck {
    const arrivalCheck = arrivalChecks.forNew<ServiceTicket, TicketGroup[]>(() => ({
      rte: 'admin/app/e-complaints/ticket',
      post: {
        ...EVERY_TICKET,
        tckt_type_id: 3,
        sprt_usr_id: this.session.user()?.usr_id,
        griddata: REGISTERED,
        CARD: '',
        ...newTickets(),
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
        (isNothing(category) || sameId(category, body.tckt_ctgry_id)) &&
        sameValue(lng_dscn_tx, body.lng_dscn_tx),
      replyFor: ({ tckt_id }): OrderReply => [null, null, tckt_id, null],
    }));
    return amongOwn(arrivalCheck, () => this.session.workplace()?.svm_id);
  }

  private bodyOf(service: ServiceCategory, charge: ServiceCharge, amnt: number, typed: Values): ServiceOrder {
    const text = (key: string) => String(typed[key] ?? '');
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
      trpsCnt: isWeighed(service.tckt_ctgry_nm) ? 1 : Number(typed['trps']),
    };
  }

  private async finish(tckt_id: number, payment: Payment | undefined) {
    if (payment) await this.payments.keep(payment);
    else await this.messages.tell('Ticket Created', `Ticket id : ${tckt_id}. Faild to get payment details.`);
    await this.modals.close(payment && { tckt_id });
  }
}
