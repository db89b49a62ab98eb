import type { SentRequest } from '@app/providers/records/sent-request';
import { isFlagSet, mentionsAnyFile } from '@app/providers/compare';
import type { RereadForm } from '@app/town/record-form/record-form';
import type { Mark } from '@app/ui/month/marked-days.component';
import { localDay, formatDate } from '@app/providers/days';
import type { MonitoredDay, RunHistoryDay } from './black-spots.records';

export const COMPLETED_MARK: Mark = { label: 'Completed', symbol: '✓', tone: 'success' };
export const PENDING_MARK: Mark = { label: 'Pending', symbol: '✗', tone: 'danger' };

/** Returns the first day of the monitoring, in local time: the server may send 24 December as `2026-12-23T18:30Z`. */
export const firstDayOf = ([first]: readonly MonitoredDay[]) => formatDate(first?.strt_dt, 'server');

/** Marks each day as completed or pending. Keys: dates such as `2026-12-24`. */
export function createDayMarks(monitored: readonly MonitoredDay[], today: string): Record<string, Mark> {
  const completedDays = new Set(monitored.map(({ dt }) => dt));
  const marks: Record<string, Mark> = {};
  for (let day = firstDayOf(monitored); day && day <= today; day = localDay(-1, day))
    marks[day] = completedDays.has(day) ? COMPLETED_MARK : PENDING_MARK;
  return marks;
}

export const canReplacePhotos = ({ edt_in, aprv_in }: RunHistoryDay) =>
  isFlagSet(edt_in) && !isFlagSet(aprv_in);

/** The form to replace an inspection's photos. */
export function createPhotosForm(day: RunHistoryDay, spotCode?: string, sent?: SentRequest): RereadForm {
  const { dt, blck_spt_id, blck_spt_rn_id, attachments: sets } = day;
  const allPhotos = (sets ?? []).flatMap(({ images }) => images ?? []);
  const sentPhotos = allPhotos.filter((it) => mentionsAnyFile(it, sent?.photos ?? []));
  const storedPhotos = sentPhotos.length ? sentPhotos : allPhotos;
  return {
    name: `photos of black spot run ${blck_spt_rn_id}`,
    heading: dt,
    subheading: spotCode,
    submitLabel: 'save',
    whyReadOnly: canReplacePhotos(day) ? undefined : "The photos of this day can't be replaced any more.",
    record: { attachments: storedPhotos.map(({ imge_url_tx }) => ({ imge_url_tx })) },
    photos: {
      label: 'New photos',
      key: 'attachments',
      limit: 4,
      tooManyMessage: ['You can upload maximum 4 images', 2000],
      required: 'Take at least one photo.',
    },
    convertPhoto: ({ url }) => ({ imge_url_tx: url }),
    request: ({ attachments }) => [
      'blckspt/blackspot/update/run/images',
      { blck_spt_id, blck_spt_rn_id, attachments },
    ],
    texts: {
      done: 'Images Updated Successfully',
      failed: 'Failed to update images. Please contact the administrator.',
      messageMs: 2000,
    },
  };
}
