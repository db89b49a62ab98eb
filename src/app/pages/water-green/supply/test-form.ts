import type { RecordForm } from '@app/town/record-form/record-form';
import { writtenDay } from '@app/ui/written-day';
import type { EntityType, WaterTestRow } from './water.records';

/** Whose water is tested. */
interface Tested {
  entityType: EntityType;
  entityId: string;
  /** name, once it is known */
  name?: string;
}

const KINDS: Record<EntityType, string> = {
  plant: 'FILTRATION PLANT',
  tank: 'OVERHEAD TANK',
  terminal: 'CONSUMER TERMINAL',
};

const iso = (time: string | undefined) => {
  const date = new Date(time?.replace(' ', 'T') ?? '');
  return (Number.isNaN(+date) ? new Date() : date).toISOString();
};

/** What deletes a test: for `ask.send`. */
export const deletionOf = ({ ws_qlty_rn_id }: WaterTestRow, from: object) =>
  [
    'water-service/delete/watertest',
    { id: String(ws_qlty_rn_id) },
    {
      from,
      done: 'Water quality test deleted successfully',
      failed: 'Failed to delete water quality test',
    },
  ] as const;

/** Records a test, or corrects one: the day of its measurement stays. */
export function testForm({ entityType, entityId, name }: Tested, test?: WaterTestRow): RecordForm {
  const testDate = iso(test?.qlty_rn_ts);
  return {
    name: `water test ${test?.ws_qlty_rn_id ?? `${entityType} ${entityId}`}`,
    heading: `${test ? 'Edit' : 'Add'} Water Quality Test`,
    button: `${test ? 'Update' : 'Save'} Water Quality Test`,
    about: () => [
      [KINDS[entityType] ?? KINDS.terminal, name],
      ['Test Date', writtenDay(testDate, 'dd/MM/yyyy')],
    ],
    record: test && {
      ws_dvc_id: test.ws_dvc_id,
      phValue: test.ph_vl_ct,
      chlorineValue: test.chlrn_vl_ct,
      notes: test.nts_txt ?? '',
    },
    shown: test?.img_url_txt ? [{ url: test.img_url_txt }] : [],
    fields: [
      {
        key: 'ws_dvc_id',
        label: 'Select Device',
        placeholder: 'Select a device',
        kind: 'choice',
        required: 'Device is required',
      },
      {
        key: 'phValue',
        label: 'pH Value (Normal: 6.5 - 8.5)',
        placeholder: 'Enter pH value (0-14)',
        kind: 'number',
        max: 14,
        outside: 'pH value is required and must be between 0 and 14',
        required: 'pH value is required and must be between 0 and 14',
      },
      {
        key: 'chlorineValue',
        label: 'Chlorine Value (ppm) (Normal: 0.2 - 4.0 ppm)',
        placeholder: 'Enter chlorine value (0-10 ppm)',
        kind: 'number',
        max: 10,
        outside: 'Chlorine value is required and must be between 0 and 10',
        required: 'Chlorine value is required and must be between 0 and 10',
      },
      {
        key: 'notes',
        label: 'Notes',
        placeholder: 'Enter any additional observations or notes',
        kind: 'lines',
      },
    ],
    lists: [
      {
        field: 'ws_dvc_id',
        rte: 'water-service/getDevices',
        id: 'ws_dvc_id',
        name: 'ws_dvc_nm',
        choosesOnly: true,
      },
    ],
    photos: [{ caption: test?.img_url_txt ? 'Change Image' : 'Capture Test Image', photo: 'imageUrl' }],
    request: ({ ws_dvc_id, phValue, chlorineValue, notes = '', imageUrl }) => {
      const body = {
        entityId,
        entityType,
        phValue: Number(phValue),
        chlorineValue: Number(chlorineValue),
        notes,
        testDate,
        imageUrl: imageUrl ?? test?.img_url_txt ?? '',
        ws_dvc_id,
      };
      const known = test && {
        id: String(test.ws_qlty_rn_id),
        createdAt: iso(test.crtd_ts),
        updatedAt: iso(undefined),
      };
      return [`water-service/${test ? 'update' : 'add'}/watertest`, { ...body, ...known }];
    },
    on: test ? undefined : () => testForm({ entityType, entityId, name }),
    done: `Water quality test ${test ? 'updated' : 'added'} successfully`,
    failed: 'Failed to save water quality test',
  };
}
