import { TicketHistoryGroup, TicketHistoryItem } from './tickets.records';
import { TimelineEntry } from '@app/ui/timeline/timeline.component';

interface HistoryEntry extends TimelineEntry {
  group: TicketHistoryGroup;
}

const MOODS: Record<number, string> = { 1: '🤩', 3: '😐' };

/** A ticket's history as its timeline shows it. */
export function historyEntry(group: TicketHistoryGroup): HistoryEntry {
  const { atchmnts = [], lat, fst_nm, pstn_nm, assgn_user, mble_ph, chng_dt } = group;
  const tells = group.ky_nm || group.prvsname || group.crntname || group.cmnt_tx;
  return {
    group,
    hasPlace: !!Number(lat),
    position: pstn_nm,
    person: pstn_nm ? assgn_user : fst_nm || assgn_user,
    phone: mble_ph,
    date: chng_dt,
    items: [...(tells ? [group] : []), ...(atchmnts ?? [])].map((item: TicketHistoryItem) => ({
      title: item.ky_nm,
      from: item.prvsname,
      to: item.crntname,
      mood: Number(item.sntmnt_id) ? (MOODS[Number(item.sntmnt_id)] ?? '😡') : undefined,
      text: item.cmnt_tx,
      file: item.atcht_url_tx,
      type: item.fl_type,
    })),
  };
}
