import type { RecordList } from '@app/providers/records/arrival-checks';
import type { SentRequest } from '@app/providers/records/sent-request';
import { route } from '@app/providers/api-service/route';
import { sameValue } from '@app/providers/compare';
import { TimelineEntry } from '@app/ui/timeline/timeline.component';
import { TicketHistoryGroup, TicketHistoryItem } from './tickets.records';

interface HistoryEntry extends TimelineEntry {
  group: TicketHistoryGroup;
}

const MOOD_EMOJIS: Record<number, string> = { 1: '🤩', 3: '😐' };

export function createHistoryEntry(group: TicketHistoryGroup, isService = false): HistoryEntry {
  const { atchmnts = [], lat, fst_nm, assgn_user, mble_ph, chng_dt } = group;
  const pstn_nm = isService ? undefined : group.pstn_nm;
  const hasContent = group.ky_nm || group.prvsname || group.crntname || group.cmnt_tx;
  return {
    group,
    hasLocation: !!Number(lat),
    position: pstn_nm,
    person: pstn_nm ? assgn_user : fst_nm || assgn_user,
    phone: mble_ph,
    date: chng_dt,
    items: [...(hasContent ? [group] : []), ...(atchmnts ?? [])].map((item: TicketHistoryItem) => ({
      title: item.ky_nm,
      oldValue: item.prvsname,
      newValue: item.crntname,
      emoji: Number(item.sntmnt_id) ? (MOOD_EMOJIS[Number(item.sntmnt_id)] ?? '😡') : undefined,
      text: item.cmnt_tx,
      file: item.atcht_url_tx,
      type: item.fl_type,
    })),
  };
}

export const countReopenings = (history: readonly TicketHistoryGroup[]) =>
  history
    .flatMap((group) => [group, ...(group.atchmnts ?? [])])
    .filter(({ crntname }) => /^re.?opened$/i.test(crntname ?? '')).length;

const commentsOf = ({ cmnt_tx, atchmnts }: TicketHistoryGroup) =>
  [cmnt_tx, ...(atchmnts ?? []).map((item) => item.cmnt_tx)].filter(Boolean);

const hasSameComment = (group: TicketHistoryGroup, { body }: SentRequest) =>
  commentsOf(group).some((text) => sameValue(text, body.cmnt_tx));

/** Tells a form how to find its comment in the ticket's history if no reply comes. */
export const historyListOf = (
  tckt_id: number | string,
  userName?: string,
): RecordList<TicketHistoryGroup> => ({
  rte: route`open/grievances/ticket/${tckt_id}/history/grouped`,
  idOf: (group) => [group.chng_dt, group.fst_nm, ...commentsOf(group)].join(),
  nameOf: (group) =>
    [...commentsOf(group), group.assgn_user ?? group.fst_nm, group.chng_dt].filter(Boolean).join(', '),
  isSimilar: hasSameComment,
  isOwn: (group, sent) => !!userName && sameValue(group.fst_nm, userName) && hasSameComment(group, sent),
});
