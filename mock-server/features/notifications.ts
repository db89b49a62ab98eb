import type { NotificationItem } from '@app/pages/start/notifications/notifications.records';
import type { Api, Call } from '../api.ts';
import { formatMoment, tickets } from '../tickets.ts';
import { spotsWithUncheckedPhotos } from './black-spots.ts';

/** Which notifications have been read, as `user id/notification id`. */
const keysOfReadNotifications = new Set<string>();

const HEADING_BY_STATUS: Record<string, string> = {
  Assigned: 'New ticket for you',
  'In-Progress': 'Work has begun',
  Escalated: 'Ticket escalated',
  'Re-opened': 'టికెట్ తిరిగి తెరవబడింది',
  Closed: 'Ticket closed',
};

/** Returns notifications about tickets and black spots in the user's secretariats. */
function notificationsFor({ me }: Call): NotificationItem[] {
  const { usr_id, lctn } = me.user;
  const mine = tickets.filter(({ svm_id }) => lctn?.svmData?.some((svm) => svm.svm_id === svm_id));
  const ofTickets = mine.slice(0, 14).map((ticket) => ({
    ntfy_id: ticket.tckt_id,
    ntfy_hdr: HEADING_BY_STATUS[ticket.tckt_sts_nm!],
    ntfctn_ts: ticket.history[0].chng_dt!,
    // Tickets about building works have no description.
    ntfy_bdy: [`${ticket.tckt_id}, ${ticket.tckt_sb_ctgry_nm}`, ticket.lng_dscn_tx ?? []].flat().join(': '),
    tckt_id: ticket.tckt_id,
    lnch_pg_url: '/grievance/details',
  }));
  const ofSpots = spotsWithUncheckedPhotos(lctn?.svmData ?? []).map(
    ({ blck_spt_id, blck_spt_cd, rd_nm }) => ({
      ntfy_id: blck_spt_id,
      ntfy_hdr: 'Black spot sent in',
      ntfctn_ts: formatMoment(Date.now() - 7_200_000),
      ntfy_bdy: `${blck_spt_cd} on ${rd_nm} waits for its quality check.`,
      blck_spt_id,
      lnch_pg_url: '/BlackSpotMonitoring/bsms-smry',
    }),
  );
  const at = (item: NotificationItem) => Date.parse(item.ntfctn_ts);
  return [...ofTickets, ...ofSpots]
    .map((item) => ({ ...item, rd_in: keysOfReadNotifications.has(`${usr_id}/${item.ntfy_id}`) ? 1 : 0 }))
    .sort((a, b) => at(b) - at(a));
}

export default (api: Api) =>
  api
    .get('alerts/push-notifications/all/0', notificationsFor)
    .post(
      'alerts/push-notifications/status',
      ({ me, body }) => void keysOfReadNotifications.add(`${me.user.usr_id}/${body.ntfy_id}`),
    );
