import type {
  GatewayPayment,
  OrderReply,
  PaymentApp,
  ServiceCategory,
  ServiceCharge,
  ServiceOrder,
} from '@app/pages/grievances/service-requests/service-requests.records';
import type { TicketCounts } from '@app/town/tickets/tickets.records';
import { ACCOUNTS, SANITATION_DEPARTMENT, SECRETARIATS, TOWN } from '../accounts.ts';
import type { RoleName } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import type { MenuEntry } from '../feature.ts';
import {
  ESCALATION_LEVELS,
  filterTickets,
  countByState,
  formatMoment,
  serviceTickets,
  setStatus,
  toStaff,
  addToHistory,
} from '../tickets.ts';
import type { Staff, StoredTicket } from '../tickets.ts';

const SERVICE_ROLES: RoleName[] = ['secretary', 'engineer', 'commissioner'];

export const menu: MenuEntry[] = [
  { name: 'Services', address: '/app/tabs/services', group: 'Services', visibleTo: SERVICE_ROLES },
  {
    name: 'Inspections',
    address: '/app/tabs/services/inspections',
    group: 'Services',
    visibleTo: SERVICE_ROLES,
  },
];

const service = (tckt_ctgry_id: number, tckt_ctgry_nm: string): ServiceCategory => ({
  tckt_ctgry_id,
  tckt_ctgry_nm,
  tckt_type_id: 3,
});
const SERVICES = [
  service(301, 'C AND D COLLECTION'),
  service(302, 'BULK GARBAGE COLLECTION'),
  service(303, 'SEPTIC TANK CLEANING'),
];

const createCharge = (trpsAmnt: number, prdct_grp_id: number, amntLst: ServiceCharge['amntLst'] = []) => ({
  trpsAmnt,
  amntLst,
  prdctGrpDtls: { prdct_grp_id, prdct_grp_nm: 'Paid services' },
  clctn_type_id: prdct_grp_id + 10,
});
const CHARGES: Record<string, ServiceCharge> = {
  C_AND_D: createCharge(800, 1),
  BULK_GARB: createCharge(500, 2, [
    { lbl: 'Up to 100 kg', value: 500 },
    { lbl: '100 to 500 kg', value: 1500 },
  ]),
  SEPTIC: createCharge(1200, 3),
};

const PAYMENT_APPS: PaymentApp[] = ['GPay', 'PhonePay', 'Paytm'].map((upi_app_nm) => ({
  upi_app_nm,
}));

type Order = Pick<
  ServiceOrder,
  'tckt_ctgry_id' | 'lng_dscn_tx' | 'Address' | 'svm_id' | 'ctzn_nm' | 'ctzn_ph'
>;

function addServiceTicket(order: Order, by: Staff, raisedAt = Date.now()): StoredTicket {
  const category = SERVICES.find((it) => it.tckt_ctgry_id === Number(order.tckt_ctgry_id));
  const svm = SECRETARIATS.find(({ svm_id }) => svm_id === Number(order.svm_id));
  if (!category || !svm) throw new Refusal('Select a service and a secretariat');
  const ticket = {
    ...TOWN,
    ...svm,
    tckt_id: 310001 + serviceTickets.length,
    tckt_ctgry_id: category.tckt_ctgry_id,
    tckt_ctgry_nm: category.tckt_ctgry_nm,
    tckt_sb_ctgry_id: 0,
    public_in: 1,
    ctzn_in: 1,
    dprt_id: SANITATION_DEPARTMENT,
    wrd_id: svm.svm_id - 490,
    wrd_nm: `Ward ${svm.svm_id - 500}`,
    lng_dscn_tx: order.lng_dscn_tx,
    addrs_tx: order.Address,
    ctzn_nm: order.ctzn_nm,
    ctzn_ph: order.ctzn_ph,
    support_user_id: ESCALATION_LEVELS[0].usr_id,
    support_user_nm: ESCALATION_LEVELS[0].name,
    tckt_dt: formatMoment(raisedAt),
    raisedAt,
    clse_in: 0,
    history: [],
  };
  addToHistory(ticket, by, [{ ky_nm: 'Ticket Created', cmnt_tx: order.lng_dscn_tx }], {
    changedAt: raisedAt,
  });
  setStatus(ticket, 'Assigned', by, raisedAt);
  serviceTickets.unshift(ticket);
  return ticket;
}

const SAMPLE_ORDERS: [tckt_ctgry_id: number, lng_dscn_tx: string, days: number, status?: string][] = [
  [301, 'Broken tiles and plaster, two cart loads behind the gate.', 12, 'Closed'],
  [303, 'సెప్టిక్ ట్యాంక్ నిండింది, ఈ వారం శుభ్రం చేయాలి.', 6, 'Re-opened'],
  [302, 'Leftovers of a wedding for 300 guests, in bags at the hall.', 3, 'In-Progress'],
  [303, 'Tank behind the clinic, the lid is under the neem tree.', 1],
  [301, 'Old bathroom taken out, debris in the side lane.', 0.2],
];
for (const [i, [tckt_ctgry_id, lng_dscn_tx, days, status]] of SAMPLE_ORDERS.entries()) {
  const createdAt = Date.now() - days * 86_400_000;
  const by = toStaff(ACCOUNTS[0].record);
  const customer = {
    Address: `${i + 3}-12, Weavers Street`,
    ctzn_nm: 'Padma R.',
    ctzn_ph: '9000000110',
  };
  const ticket = addServiceTicket(
    { tckt_ctgry_id, lng_dscn_tx, svm_id: SECRETARIATS[0].svm_id, ...customer },
    by,
    createdAt,
  );
  if (status) setStatus(ticket, status, by, createdAt + 40_000_000 * Math.min(days, 1));
}

/** Payments by reference number. The first check finds each unpaid, the second finds it paid. */
const payments = new Map<string, GatewayPayment>();
const checked = new Set<GatewayPayment>();

function orderService({ body, me }: Call<ServiceOrder>): OrderReply {
  const { tckt_id } = addServiceTicket(body, toStaff(me));
  const payment: GatewayPayment = {
    mrcht_trnsn_ref_nu: `M${tckt_id}`,
    dravo_trnsn_ref_nu: `D${tckt_id}`,
    amount: body.amnt,
    trnsn_intlz_ts: formatMoment(),
    trns_sts: 'initiated',
  };
  payments.set(payment.dravo_trnsn_ref_nu, payment);
  // The payment is only set up. The app must not take this status for "paid".
  const data = { ...payment, trns_sts: 'success' };
  return [
    null,
    [{ fst_nm: ESCALATION_LEVELS[0].name }],
    tckt_id,
    { data: { dravo_status: 'success', data } },
  ];
}

function verify({ body }: Call) {
  const payment = payments.get(body.dravo_trnsn_ref_nu);
  if (!payment) return new Refusal('This payment is not known');
  if (!checked.has(payment)) {
    checked.add(payment);
    return { data: { finalResults: { trns_sts: payment.trns_sts } } };
  }
  payment.trns_sts = 'success';
  return {
    data: {
      finalResults: {
        trns_sts: 'success',
        invce_id: `R${body.tcketId}`,
        rcpt_url: '/uploads/garbage.svg',
      },
    },
  };
}

const counts = ({ params, me }: Call): TicketCounts[] => {
  const { all, open, closed, reopened } = countByState(filterTickets({ tckt_type_id: params['type'] }, me));
  return [{ inprogress: open, closed, reopned: reopened, total: all }];
};

export default (api: Api) =>
  api
    .post('admin/app/e-complaints/ticket/count/:type', counts)
    .get('open/services/ticket/categories/sub-categories', () => SERVICES)
    .get('support/grievances/ticket/categories/3', () => SERVICES)
    .get('public/web/service/request/amounts/:key', ({ params }) => CHARGES[params['key']])
    .get('public/web/upi/app/list', () => PAYMENT_APPS)
    .get('open/chatbot/:lat/:lng/sachivalayam', () => ({
      wrd: [{ wrd_id: 12, wrd_nu: 2, wrd_nm: 'Ward 2' }],
      svm: [SECRETARIATS[1]],
    }))
    .change('public/web/e-request/tickets', orderService)
    .post('public/web/verify/payment', verify);
