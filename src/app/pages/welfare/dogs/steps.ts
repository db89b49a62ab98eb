import type { RecordForm } from '@app/town/record-form/record-form';
import { isTicked } from '@app/ui/fields/fields';
import type { DogStageRow } from './dogs.records';

/** A dog's next step: a photo in the kennel (`isKennelPhoto`), or the next stage. */
export interface DogStep {
  stage: 1 | 2 | 3;
  isKennelPhoto: boolean;
}

const isDone = (status: string | null | undefined) => status === 'completed';

/** Returns a dog's next step; undefined after the release, or if the previous step isn't saved. */
export function findNextStep(rows: readonly DogStageRow[]): DogStep | undefined {
  const [first, second, third] = [1, 2, 3].map((id) => rows.findLast((row) => Number(row.dg_stg_id) === id));
  if (!isDone(first?.dg_sts)) return undefined;
  if (first?.knl_sts === 'pending') return { stage: 1, isKennelPhoto: true };
  if (!isDone(first?.knl_sts)) return undefined;
  if (!isDone(second?.dg_sts)) return { stage: 2, isKennelPhoto: false };
  if (second?.knl_sts === 'pending' && !second.kennel_completed) return { stage: 2, isKennelPhoto: true };
  if (!isDone(second?.knl_sts)) return undefined;
  return isDone(third?.dg_sts) ? undefined : { stage: 3, isKennelPhoto: false };
}

export const isStepSaved = ({ isKennelPhoto }: DogStep, row: DogStageRow | undefined) =>
  isDone(isKennelPhoto ? row?.knl_sts : row?.dg_sts);

/** Adds a row that marks the step as saved. */
export function addSavedStep(
  rows: readonly DogStageRow[],
  { stage, isKennelPhoto }: DogStep,
  saved: object,
): DogStageRow[] {
  const row = rows.findLast(({ dg_stg_id }) => Number(dg_stg_id) === stage);
  const done = isKennelPhoto ? { knl_sts: 'completed' } : { dg_sts: 'completed' };
  return [...rows, { dg_sts: '', ...row, ...saved, dg_stg_id: stage, ...done }];
}

/** Returns the treatment for the server, such as "1,2" for sterilised and vaccinated. */
const toTreatmentCodes = (sterilized: unknown, vaccinated: unknown) =>
  [isTicked(sterilized) && '1', isTicked(vaccinated) && '2'].filter(Boolean).join();

const NO_LOCATION_MESSAGE = 'Please turn on GPS to get location';

export function createStepForm(
  dg_id: unknown,
  { stage, isKennelPhoto }: DogStep,
  row: DogStageRow | undefined,
): RecordForm {
  const name = `dog ${dg_id} ${isKennelPhoto ? 'kennel' : 'stage'} ${stage}`;
  const heading = `${row?.stg_nm ?? ''} (Stage-${stage})`.trim();
  if (isKennelPhoto) {
    return {
      name,
      heading,
      submitLabel: 'Submit Kennel Image',
      photos: [
        {
          caption: 'Upload kennel Image',
          photo: 'knl_img_url_tx',
          required: 'Please upload a kennel photo first',
        },
      ],
      userLocation: { mode: 'following', required: NO_LOCATION_MESSAGE },
      request: ({ knl_img_url_tx }, { location: { lat, lng }, owner: { pstn_id } }) => [
        'anmlbrth/updtknlimg',
        { dg_id, dg_stg_id: stage, knl_img_url_tx, lat, lng, pstn_id, dg_stg_rel_id: row?.dg_stg_rel_id },
      ],
      texts: {
        messageMs: 3000,
        missingMessageMs: 3000,
        done: 'Kennel image updated successfully',
        failed: 'Error updating kennel image',
        refusalText: 'Failed to update kennel image',
      },
    };
  }
  return {
    name,
    heading,
    submitLabel: 'Submit',
    fields:
      stage === 2
        ? [
            { key: 'sterilized', label: 'Sterilized', heading: 'Treatment Status', kind: 'box' },
            { key: 'vaccinated', label: 'Vaccinated', kind: 'box' },
          ]
        : [],
    photosAboveFieldKey: stage === 2 ? 'sterilized' : undefined,
    record:
      stage === 2 ? { sterilized: isTicked(row?.sterilized), vaccinated: isTicked(row?.vaccinated) } : {},
    photos: [{ caption: 'Upload Image', photo: 'imge_url_tx', required: 'Please upload a photo first' }],
    userLocation: { mode: 'following', required: NO_LOCATION_MESSAGE },
    request: ({ imge_url_tx, sterilized, vaccinated }, { location: { lat, lng }, owner: { pstn_id } }) => [
      'anmlbrth/updtdgsts',
      {
        dg_id,
        dg_stg_id: stage,
        imge_url_tx,
        description: row?.rmrk_tx ?? '',
        lat,
        lng,
        trtmnt_sts: stage === 2 ? toTreatmentCodes(sterilized, vaccinated) : (row?.trtmnt_sts ?? ''),
        pstn_id,
      },
    ],
    texts: {
      messageMs: 3000,
      missingMessageMs: 3000,
      done: 'Stage updated successfully',
      failed: 'Error updating stage',
      refusalText: 'Failed to update stage',
    },
  };
}
