import type { Values } from '@app/providers/records/changes';
import { isFlagSet, sameId } from '@app/providers/compare';
import type { RecordForm } from '@app/town/record-form/record-form';
import type { PhotoData } from '@app/town/photos/photo';
import { Field, visibleFields, isBlank } from '@app/ui/fields/fields';
import { formatDate, localDay } from '@app/providers/days';
import type { Spot } from './black-spots.records';

/** The four photos of an inspection: the server's name for each, and its caption. */
const CAPTIONS_BY_DIRECTION = {
  East: 'Long-view Dir-1',
  West: 'Short-view Dir-1',
  North: 'Long-view Dir-2',
  South: 'Short-view Dir-2',
} as const;

const NOT_CLEANED = '0';

const draftNameOf = (blck_spt_id: number, day: string) => `black spot ${blck_spt_id} on ${day}`;

function parseInspectionDrafts(draftNames: readonly string[]) {
  return draftNames.flatMap((name) => {
    const [, id, day] = /\/black spot (\d+) on ([\d-]+)\//.exec(name) ?? [];
    return id ? [{ name, id, isToday: day === localDay() }] : [];
  });
}

/** Returns the ids of the spots with an unsent draft of today's inspection. */
export const findSpotIdsWithDraft = (draftNames: readonly string[]): ReadonlySet<string> =>
  new Set(parseInspectionDrafts(draftNames).flatMap(({ id, isToday }) => (isToday ? [id] : [])));

/** Whether a draft is an inspection of an earlier day, which can't be sent any more. */
export const isExpiredInspection = (draftName: string) =>
  parseInspectionDrafts([draftName]).some(({ isToday }) => !isToday);

/** Returns the spot with the user's entries so far. */
export const addDraftValues = (spot: Spot, { cln_sts, rmrk_txt }: Values, photos: readonly PhotoData[]) => ({
  ...spot,
  cln_sts,
  rmrk_txt: rmrk_txt ?? spot.rmrk_txt,
  images: Object.entries(CAPTIONS_BY_DIRECTION).flatMap(([direction, caption]) => {
    const { url: imgurl, at } = photos.find(({ slot }) => slot === caption) ?? {};
    return imgurl ? [{ imgurl, lat: at?.lat, lng: at?.lng, direction }] : [];
  }),
});

export function createInspectionForm(spot: Spot, day = localDay()): RecordForm {
  const { blck_spt_id, blck_spt_cd, blck_spt_rng, svm_id } = spot;
  const asksIfClean = isFlagSet(spot.showradio_in);
  const fields: Field[] = [
    {
      key: 'cln_sts',
      label: 'Status',
      kind: 'choice',
      options: [
        { id: '1', name: 'Cleaned' },
        { id: NOT_CLEANED, name: 'Not Cleaned' },
      ],
      required: 'Please select status',
      isVisible: () => asksIfClean,
    },
    {
      key: 'rmrk_txt',
      label: 'Remarks',
      kind: 'lines',
      required: 'Please enter remarks',
      isVisible: ({ cln_sts }) => sameId(cln_sts, NOT_CLEANED),
    },
  ];
  return {
    name: draftNameOf(blck_spt_id, day),
    owner: { svm_id },
    heading: blck_spt_cd,
    submitLabel: 'Submit',
    hasColons: true,
    about: () => [
      ['Land mark', spot.lndmrk_tx],
      ['Date', formatDate(day)],
    ],
    fields,
    photosAboveFieldKey: asksIfClean ? 'cln_sts' : undefined,
    photos: Object.entries(CAPTIONS_BY_DIRECTION).map(([direction, caption]) => ({
      caption,
      photo: direction,
      lat: `${direction} lat`,
      lng: `${direction} lng`,
    })),
    findIncompleteReason: (record) => {
      // The server would store yesterday's inspection under today's date.
      if (day !== localDay())
        return `This was begun on ${formatDate(day)}. Close it, and inspect the spot today.`;
      const missingField = visibleFields(fields, record).find(({ key }) => isBlank(record[key]));
      if (missingField) return missingField.required;
      const photoCount = Object.keys(CAPTIONS_BY_DIRECTION).filter((direction) => record[direction]).length;
      if (!photoCount) return 'Please select images';
      return photoCount < 4
        ? 'Four images from four directions are mandatory for submitting the inspection.'
        : undefined;
    },
    userLocation: { mode: 'following' },
    request: (record, { location }) => {
      const { lat, lng } = location;
      const attachments = Object.keys(CAPTIONS_BY_DIRECTION).map((direction) => ({
        imgurl: record[direction],
        lat: record[`${direction} lat`],
        lng: record[`${direction} lng`],
        direction,
      }));
      const { cln_sts, rmrk_txt } = record;
      return [
        'blckspt/blackspot/run/submit',
        {
          ...{ blck_spt_id, cln_sts, attachments, imge_ct: 4 },
          rmrk_txt: rmrk_txt ?? (spot.rmrk_txt || undefined),
          ...{ lat, lng, blck_spt_rng },
        },
      ];
    },
    texts: { done: 'Submitted successfully', alertHeading: 'Alert !' },
    formForDay: (other) => createInspectionForm(spot, other),
  };
}
