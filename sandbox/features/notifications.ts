import type { BlackSpotNotice, NotificationItem } from '@app/pages/start/notifications/notifications.records';
import { SECRETARIATS } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { moment, tickets } from '../tickets.ts';

/** Read notices, by user and notice. */
const read = new Set<string>();

const HEADERS: Record<string, string> = {
  Assigned: 'New ticket for you',
  'In-Progress': 'Work has begun',
  Escalated: 'Ticket escalated',
  'Re-opened': 'టికెట్ తిరిగి తెరవబడింది',
  Closed: 'Ticket closed',
};

const BLACK_SPOT = {
  blck_spt_id: 3301,
  blck_spt_cd: 'BS-3301',
  blck_spt_ctgry_nm: 'Garbage Point',
  rd_nm: 'Old Mill Lane',
  lndmrk_tx: 'Behind the vegetable market',
  sbmt_ts: moment(Date.now() - 7_200_000),
  crte_ts: moment(Date.now() - 7_200_000),
  lat: 16.504,
  lng: 80.622,
  crte_by: 'Lakshmi Devi',
  mble_ph: '9000000011',
  svm_id: SECRETARIATS[0].svm_id,
  blck_spt_edt_in: 1,
  blck_spt_dlte_in: 0,
  qc_sts: 'Pending',
} satisfies BlackSpotNotice;

/** What happened to the tickets of the user's secretariats, and one black spot. */
function noticesFor({ me }: Call): NotificationItem[] {
  const { usr_id, lctn } = me.user;
  const mine = tickets.filter(({ svm_id }) => lctn?.svmData?.some((svm) => svm.svm_id === svm_id));
  const notices = mine.slice(0, 14).map((ticket) => ({
    ntfy_id: ticket.tckt_id,
    ntfy_hdr: HEADERS[ticket.tckt_sts_nm!],
    ntfctn_ts: ticket.history[0].chng_dt!,
    ntfy_bdy: `${ticket.tckt_id}, ${ticket.tckt_sb_ctgry_nm}: ${ticket.lng_dscn_tx}`,
    tckt_id: ticket.tckt_id,
    lnch_pg_url: '/grievance/details',
  }));
  const spot = {
    ntfy_id: 3301,
    ntfy_hdr: 'Black spot sent in',
    ntfctn_ts: BLACK_SPOT.sbmt_ts,
    ntfy_bdy: `${BLACK_SPOT.blck_spt_cd} on ${BLACK_SPOT.rd_nm} waits for its quality check.`,
    blck_spt_id: BLACK_SPOT.blck_spt_id,
    lnch_pg_url: '/BlackSpotMonitoring/bsms-smry',
  };
  const at = (notice: NotificationItem) => Date.parse(notice.ntfctn_ts);
  return [...notices, spot]
    .map((notice) => ({ ...notice, rd_in: read.has(`${usr_id}/${notice.ntfy_id}`) ? 1 : 0 }))
    .sort((a, b) => at(b) - at(a));
}

export default (api: Api) =>
  api
    .get('alerts/push-notifications/all/0', noticesFor)
    .post(
      'alerts/push-notifications/status',
      ({ me, body }) => void read.add(`${me.user.usr_id}/${body.ntfy_id}`),
    )
    .get('blckspt/blackspot/notifications/:id', ({ params }) => {
      if (Number(params['id']) !== BLACK_SPOT.blck_spt_id) throw new Refusal('Black spot not found');
      return [BLACK_SPOT];
    });
