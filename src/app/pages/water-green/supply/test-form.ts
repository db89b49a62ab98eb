import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { RecordList } from '@app/providers/records/arrival-checks';
import type { Change } from '@app/providers/records/records';
import { sameId, sameValue } from '@app/providers/compare';
import { toNumberIfPossible, fillFromOtherKeys } from '@app/providers/legacy-values';
import type { RecordForm } from '@app/town/record-form/record-form';
import { formatDate, localDay } from '@app/providers/days';
import type { EntityType, WaterTestRow } from './water.records';

interface TestedAsset {
  entityType: EntityType;
  entityId: string;
  name: () => string | undefined;
}

const ASSET_LABELS: Record<EntityType, string> = {
  plant: 'FILTRATION PLANT',
  tank: 'OVERHEAD TANK',
  terminal: 'CONSUMER TERMINAL',
};

const PHOTO_LABEL = 'Test Image';

const toIsoTime = (time?: string) => (time ? new Date(time) : new Date()).toISOString();

/** Route that lists all water tests, to find one by its id. */
export const WATER_TESTS_ROUTE = 'water-service/getWaterQualityTests';
/** Converts the rows of `WATER_TESTS_ROUTE`: the server has two names for each field. */
export const convertWaterTestRows = (rows: WaterTestRow[] | null) =>
  (rows ?? []).map((row) =>
    fillFromOtherKeys(row, {
      ws_qlty_rn_id: 'id',
      enty_id: 'entityId',
      enty_typ_txt: 'entityType',
      ph_vl_ct: 'phValue',
      chlrn_vl_ct: 'chlorineValue',
      nts_txt: 'notes',
      qlty_rn_ts: 'testDate',
      img_url_txt: 'imageUrl',
      crtd_ts: 'createdAt',
    }),
  );

/** Returns the request that lists the tests of a plant, tank or terminal. */
export const createWaterTestListRequest = (entityId: unknown, entityType: EntityType) =>
  ['water-service/getWaterQualityTestsByEntity', { entityId: String(entityId), entityType }] as const;

/** Reads a test again. Returns null if it was deleted, undefined if no reply comes. */
export const rereadWaterTest = async (reader: FreshReader, test: WaterTestRow) => {
  const { enty_id, enty_typ_txt } = test;
  const [rte, post] = createWaterTestListRequest(enty_id, enty_typ_txt);
  const isSameTest = ({ ws_qlty_rn_id }: WaterTestRow) => sameId(ws_qlty_rn_id, test.ws_qlty_rn_id);
  const latestTest = await reader.row(rte, isSameTest, { post, fallback: test });
  return latestTest && { ...latestTest, enty_id, enty_typ_txt };
};

/** Returns what `Records.change()` needs to delete a test. */
export const createWaterTestDeletion = (
  test: WaterTestRow,
  sender: object,
  question: string,
): Change<WaterTestRow, unknown> => ({
  sender,
  record: {
    seenVersion: () => test,
    reread: (reader) => rereadWaterTest(reader, test),
    values: ({ ph_vl_ct, chlrn_vl_ct, nts_txt, img_url_txt }) => ({
      pH: ph_vl_ct,
      Chlorine: chlrn_vl_ct,
      Notes: nts_txt,
      [PHOTO_LABEL]: img_url_txt,
    }),
    describe: (keys, values) =>
      keys.map((key) => (key === PHOTO_LABEL ? key : `${key}: ${(values[key] as string) ?? '–'}`)).join(', '),
  },
  newValues: null,
  action: { heading: 'Confirm Delete', question, confirmLabel: 'Delete' },
  request: () => ['water-service/delete/watertest', { id: String(test.ws_qlty_rn_id) }],
  done: 'Water quality test deleted successfully',
  doneMs: 2000,
  alertHeading: 'Error',
  failed: 'Failed to delete water quality test',
});

export const createWaterTestRecordList = ({
  entityId,
  entityType,
}: Omit<TestedAsset, 'name'>): RecordList => ({
  rte: createWaterTestListRequest(entityId, entityType)[0],
  post: createWaterTestListRequest(entityId, entityType)[1],
  idOf: ({ ws_qlty_rn_id }) => ws_qlty_rn_id,
  nameOf: ({ qlty_rn_ts, ph_vl_ct, chlrn_vl_ct }) =>
    `${formatDate(qlty_rn_ts as string, 'waterTest')}, pH ${ph_vl_ct ?? '–'}, chlorine ${chlrn_vl_ct ?? '–'} ppm`,
  isSimilar: ({ ph_vl_ct, chlrn_vl_ct }, { body }) =>
    sameValue(ph_vl_ct, body.phValue) && sameValue(chlrn_vl_ct, body.chlorineValue),
});

/** Returns the form for a new water test, or to correct `test`. */
export function createWaterTestForm(
  testedAsset: TestedAsset,
  test?: WaterTestRow,
  day = localDay(),
): RecordForm {
  const { entityType, entityId, name } = testedAsset;
  const noon = day === localDay() ? undefined : `${day}T12:00`;
  // Don't convert a stored time: its time zone is unknown.
  const testDate = test?.qlty_rn_ts || toIsoTime(noon);
  return {
    name: `water test ${test?.ws_qlty_rn_id ?? `${entityType} ${entityId}`}`,
    heading: `${test ? 'Edit' : 'Add'} Water Quality Test`,
    submitLabel: `${test ? 'Update' : 'Save'} Water Quality Test`,
    about: () => [[ASSET_LABELS[entityType] ?? ASSET_LABELS.terminal, name()]],
    rowsBetweenFields: {
      belowFieldKey: 'chlorineValue',
      rows: () => [['Test Date', formatDate(testDate, 'dayOfReport')]],
    },
    record: test && {
      ws_dvc_id: test.ws_dvc_id,
      phValue: test.ph_vl_ct,
      chlorineValue: test.chlrn_vl_ct,
      notes: test.nts_txt ?? '',
      imageUrl: test.img_url_txt ?? '',
    },
    existingPhotos: test?.img_url_txt ? [{ url: test.img_url_txt }] : [],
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
        outOfRangeMessage: 'pH value is required and must be between 0 and 14',
        required: 'pH value is required and must be between 0 and 14',
      },
      {
        key: 'chlorineValue',
        label: 'Chlorine Value (ppm) (Normal: 0.2 - 4.0 ppm)',
        placeholder: 'Enter chlorine value (0-10 ppm)',
        kind: 'number',
        max: 10,
        outOfRangeMessage: 'Chlorine value is required and must be between 0 and 10',
        required: 'Chlorine value is required and must be between 0 and 10',
      },
      {
        key: 'notes',
        label: 'Notes',
        placeholder: 'Enter any additional observations or notes',
        kind: 'lines',
        lines: 3,
      },
    ],
    optionLists: [
      {
        field: 'ws_dvc_id',
        rte: 'water-service/getDevices',
        id: 'ws_dvc_id',
        name: 'ws_dvc_nm',
        selectsSingleOption: true,
      },
    ],
    photos: [{ caption: PHOTO_LABEL, photo: 'imageUrl' }],
    valueGroups: [['ws_dvc_id', 'phValue', 'chlorineValue', 'imageUrl']],
    photoTexts: {
      take: test?.img_url_txt ? 'Change Image' : 'Capture Test Image',
      change: 'Change Image',
    },
    request: ({ ws_dvc_id, phValue, chlorineValue, notes = '', imageUrl = '' }) => {
      const body = {
        entityId,
        entityType,
        phValue: toNumberIfPossible(phValue),
        chlorineValue: toNumberIfPossible(chlorineValue),
        notes,
        testDate,
        imageUrl,
        ws_dvc_id,
      };
      const stored = test && {
        id: String(test.ws_qlty_rn_id),
        createdAt: test.crtd_ts || toIsoTime(),
        updatedAt: toIsoTime(),
      };
      return [`water-service/${test ? 'update' : 'add'}/watertest`, { ...body, ...stored }];
    },
    formForDay: test ? undefined : (other) => createWaterTestForm(testedAsset, undefined, other),
    texts: {
      photoTaken: 'Image captured successfully',
      noPhoto: 'No image captured',
      done: `Water quality test ${test ? 'updated' : 'added'} successfully`,
      doneMs: 2000,
      alertHeading: 'Error',
      failed: 'Failed to save water quality test',
    },
  };
}
