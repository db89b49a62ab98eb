import { route } from '@app/providers/api-service/route';
import { pointOf } from '@app/providers/position/point';
import { isFlagSet, sameId } from '@app/providers/compare';
import type { Api } from '@app/providers/api-service/api';
import type { RecordList } from '@app/providers/records/arrival-checks';
import type { SavableForm, RecordForm } from '@app/town/record-form/record-form';
import {
  OptionsByKey,
  Field,
  Option,
  Values,
  isTicked,
  toLabelRows,
  withCurrentOptions,
} from '@app/ui/fields/fields';
import { prefixCapitalWorkId } from '@app/pages/roads/roads.records';
import { OpenedRow, rereadRow } from '@app/pages/roads/opened-row';
import {
  AssetField,
  AssetKind,
  AssetContext,
  AssetLocation,
  RequestKeys,
  AssetAction,
  createAssetQuery,
} from './asset-kind';
import { Asset, Road, Work, WorkStep, describeRoadType } from './asset.records';
import { DESCRIPTION_FIELD } from './asset-settings';

/** Returns an asset's values under the server's names for this request. */
function toRequestValues(assetKind: AssetKind, action: AssetAction, asset: Values): Values {
  const locationEntries = assetKind.locations.flatMap((location): [string, RequestKeys][] => [
    [location.photo, location.requestKeys.photo],
    [location.lat, location.requestKeys.lat],
    [location.lng, location.requestKeys.lng],
  ]);
  const checkboxKeys = assetKind.fields.filter(({ kind }) => kind === 'box').map(({ key }) => key);
  const completeAsset = assetKind.addServerPlaceholders?.(asset) ?? asset;
  const isCheckbox = (key: string) => action !== 'repair' && checkboxKeys.includes(key);
  const valueOf = (key: string) =>
    isCheckbox(key) ? Number(isTicked(completeAsset[key])) : completeAsset[key];
  return Object.fromEntries(
    [...locationEntries, ...Object.entries(assetKind.requestKeys)].flatMap(([key, requestKeys]) =>
      requestKeys[action] ? [[requestKeys[action], valueOf(key)]] : [],
    ),
  );
}

const optionNameKeysOf = ({ optionList, optionNameKeys }: AssetKind) =>
  Object.entries({ ...optionNameKeys, ...(optionList && { [optionList.fieldKey]: optionList.nameKey }) });

function currentOptionsOf(assetKind: AssetKind, asset: Values): Record<string, Option> {
  return Object.fromEntries(
    optionNameKeysOf(assetKind).flatMap(([key, name]) =>
      asset[key] != null && asset[name]
        ? [[key, { id: asset[key] as number, name: asset[name] as string }]]
        : [],
    ),
  );
}

export const optionsByKeyOf = (
  { assetKind, optionLists }: Pick<AssetContext, 'assetKind' | 'optionLists'>,
  asset: Values,
): OptionsByKey => withCurrentOptions(optionLists.value(), currentOptionsOf(assetKind, asset));

/** Returns the labels and values that display an asset, such as "Type" and "Led". */
export function toAssetLabelRows(
  context: Pick<AssetContext, 'assetKind' | 'optionLists'>,
  fields: readonly Field[],
  asset: Values,
) {
  const optionNames = optionNameKeysOf(context.assetKind).flatMap(([key, name]) =>
    asset[name] ? [[key, asset[name]]] : [],
  );
  return toLabelRows(fields, { ...asset, ...Object.fromEntries(optionNames) }, context.optionLists.value());
}

export const assetPointOf = (
  { assetKind }: Pick<AssetContext, 'assetKind'>,
  asset: Asset,
  { lat, lng }: AssetLocation,
) => {
  const realAsset = assetKind.removeServerPlaceholders?.(asset) ?? asset;
  return pointOf({ lat: realAsset[lat], lng: realAsset[lng] });
};

export function withSavedValues(assetKind: AssetKind, asset: Asset, saved: Values): Asset {
  const outdated = optionNameKeysOf(assetKind).filter(([key]) => !sameId(asset[key], saved[key]));
  return { ...asset, ...saved, ...Object.fromEntries(outdated.map(([, name]) => [name, undefined])) };
}

/** Returns the request that lists the assets of a road or a work. */
export function createAssetListRequest(
  context: AssetContext,
  { rd_id, wrk_id, cptl_wrk_in }: Partial<Road | Work>,
) {
  const post = { ...createAssetQuery(context), rd_id, wrk_id };
  const body = context.assetKind.hasCapitalWorks ? { ...post, cptl_wrk_in } : post;
  return ['wrkMnt/roads/streetlight/details', body] as const;
}

export const createWorkListRequest = (context: Pick<AssetContext, 'assetKind' | 'svm'>) =>
  ['wrkMnt/infra/work', createAssetQuery(context)] as const;

/** Returns the request for a work's timeline. */
export const createTimelineRequest = ({ wrk_id }: Partial<Work>) =>
  ['wrkMnt/work/stage/history', { wrk_id }] as const;

async function readTimelineTexts(api: Api, work: Partial<Work>) {
  const [rte, post] = createTimelineRequest(work);
  const steps = (await api.createFreshReader().list<WorkStep>(rte, { post })) ?? [];
  return [...new Set(steps.flatMap(({ lng_dscn_tx, fst_nm }) => [lng_dscn_tx, fst_nm]))];
}

function createWorkRecordList(
  context: Pick<AssetContext, 'assetKind' | 'svm' | 'api'>,
  isSimilar: (work: Values, body: Values) => boolean,
): RecordList {
  const [rte, post] = createWorkListRequest(context);
  return {
    rte,
    post,
    idOf: (work) => prefixCapitalWorkId(work.wrk_id, work),
    nameOf: async (work) =>
      [work.wrk_nm, work.pthle_sts_nm, work.date, ...(await readTimelineTexts(context.api, work))]
        .filter(Boolean)
        .join(', '),
    isSimilar: (work, { body }) => isSimilar(work, body),
  };
}

/** Returns an asset's name for messages, such as "drain 1012 on Lake Road". */
export function describeAsset({ assetKind }: AssetContext, asset: Asset): string {
  const onRoad = asset.rd_nm ? ` on ${asset.rd_nm}` : '';
  if (isFlagSet(asset.cptl_wrk_in)) return `the capital work${onRoad}`;
  const [[, name]] = toLabelRows(assetKind.listFields, asset);
  return `${assetKind.singularName} ${name || asset[assetKind.idKey]}${onRoad}`;
}

const createPhotoCaption = (verb: string, { name }: { name: string }) =>
  [verb, name, 'Image'].filter(Boolean).join(' ');

const headingsOf = (record: Road | Work | Asset, roadTypeSuffix?: string) => ({
  heading: (record.rd_nm ?? record['wrk_nm']) as string,
  subheading: describeRoadType(record, roadTypeSuffix),
});

const toFormField = ({ formLabel, label, ...field }: AssetField): Field => ({
  ...field,
  label: formLabel ?? label,
});

/** The form to add an asset. The asset's location comes from its photos. */
export function createNewAssetForm(context: AssetContext, roadOrWork: Road | Work): SavableForm {
  const { rd_id, count } = roadOrWork;
  const { assetKind } = context;
  const { requiredTexts = {}, keysKeptForNextAsset = [] } = assetKind;
  const defaultValues = { ...assetKind.defaultValues, ...context.valuesForNextForm() };
  const knownValues = { ...defaultValues, rd_id, count, ...createAssetQuery(context) };
  return {
    name: `add ${assetKind.rte} ${rd_id}`,
    owner: context.svm,
    ...headingsOf(roadOrWork, assetKind.roadTypeSuffix),
    submitLabel: assetKind.texts.addLabel,
    note: 'wrk_id' in roadOrWork ? 'You will find it in the list of its road.' : undefined,
    record: defaultValues,
    onChange(asset) {
      const kept = keysKeptForNextAsset.filter((key) => asset[key]).map((key) => [key, asset[key]]);
      context.valuesForNextForm.update((values) => ({ ...values, ...Object.fromEntries(kept) }));
    },
    optionLists: context.optionLists,
    fields: (assetKind.newAssetFields ?? assetKind.fields).map((field) => ({
      ...toFormField(field),
      required: requiredTexts[field.key],
    })),
    photos: assetKind.locations.map((location) => ({
      ...location,
      caption: createPhotoCaption('Upload', location),
      required: requiredTexts[location.photo],
      sendsRemoval: true,
    })),
    findIncompleteReason(asset) {
      const [key, text] = Object.entries(requiredTexts).find(([key]) => !asset[key]) ?? [];
      return assetKind.locations.some(({ photo }) => photo === key) ? text : undefined;
    },
    request: (asset) => [
      route`wrkMnt/add/${assetKind.routes.add}`,
      toRequestValues(assetKind, 'add', { ...knownValues, ...asset }),
    ],
    texts: { done: assetKind.texts.addedMessage, doneMs: 6000, hasDismissButton: true },
    // If no field is required, the form must close after a save: a second tap would add an empty asset.
    keysKeptForNextRecord: assetKind.requiredTexts && keysKeptForNextAsset,
    listWithNewRecord() {
      const [rte, post] = createAssetListRequest(context, { rd_id });
      const nameOf = (asset: Asset) =>
        [
          ...toLabelRows(assetKind.listFields, asset).map((row) => row.slice(0, 2).join(' ')),
          asset.fst_nm,
          asset.i_ts,
        ].join(', ');
      return { rte, post, idOf: (asset) => prefixCapitalWorkId(asset[assetKind.idKey], asset), nameOf };
    },
    parent: 'none',
  };
}

export function createEmptyValues({ newAssetFields, fields, locations }: AssetKind): Values {
  const typedFields = (newAssetFields ?? fields).filter(({ kind }) => kind !== 'choice' && kind !== 'box');
  const keys = [...typedFields.map(({ key }) => key), ...locations.map(({ photo }) => photo), 'atcht_url_tx'];
  return Object.fromEntries(keys.map((key) => [key, '']));
}

export function createEditAssetForm(context: AssetContext, row: Asset, road?: Road): RecordForm {
  const { assetKind, optionLists, svm } = context;
  const asset = assetKind.removeServerPlaceholders?.(row) ?? row;
  return {
    name: `change ${assetKind.rte} ${asset[assetKind.idKey]}`,
    owner: svm,
    ...headingsOf(road ?? asset),
    submitLabel: 'Save',
    record: asset,
    // Leave out fields that can be hidden (`isVisible`): the app would treat hidden values as deleted.
    fields: assetKind.fields.filter(({ isVisible }) => !isVisible).map(toFormField),
    optionLists,
    currentOptions: currentOptionsOf(assetKind, asset),
    movablePins: assetKind.locations,
    photos: assetKind.locations.map((location) => ({
      photo: location.photo,
      caption: createPhotoCaption('Update', location),
      ...(!assetPointOf(context, asset, location) && { lat: location.lat, lng: location.lng }),
    })),
    request(changed) {
      // Fields that the form doesn't show keep their stored values.
      const entered = Object.entries(changed).filter(([, value]) => value !== undefined);
      const sent = toRequestValues(assetKind, 'change', { ...asset, ...Object.fromEntries(entered) });
      return [route`wrkMnt/update/${assetKind.routes.change}`, sent];
    },
    texts: { done: assetKind.texts.changedMessage, hasDismissButton: true },
  };
}

export function createDeleteRequest(
  { assetKind }: AssetContext,
  asset: Asset,
): readonly [rte: string, body: object] {
  const idKey = assetKind.requestKeys[assetKind.idKey].change!;
  return [route`wrkMnt/delete/${assetKind.routes.change}`, { [idKey]: asset[assetKind.idKey] }];
}

export const WORK_STATUS_FIELD: Field = { key: 'pthle_sts_nm', label: 'Work Status' };

/** The form to order an asset's repair. If a colleague was quicker, sends nothing. */
export function createRepairForm(
  context: AssetContext,
  road: Road,
  asset: Asset,
  openedRow: OpenedRow<Asset>,
): SavableForm {
  const { assetKind } = context;
  const status = asset.pthle_sts_nm;
  // A colleague may have corrected the asset since the form was opened.
  const latestAsset = () => openedRow.list.value().find(openedRow.isSameRow) ?? asset;
  return {
    name: `repair ${assetKind.rte} ${asset[assetKind.idKey]}`,
    owner: context.svm,
    heading: 'Riase work request',
    submitLabel: 'Save',
    hasColons: true,
    about: () => [
      ['Road name', road.rd_nm],
      ...toAssetLabelRows(context, assetKind.repairDetailFields ?? assetKind.fields.slice(0, 2), asset),
      ...toLabelRows(status ? [WORK_STATUS_FIELD] : [], asset),
    ],
    fields: [DESCRIPTION_FIELD],
    photosAboveFieldKey: DESCRIPTION_FIELD.key,
    photos: assetKind.repairPhotos.map((it) => ({ ...it, sendsRemoval: true })),
    request: (entered) => [
      route`wrkMnt/work/${assetKind.routes.change}`,
      {
        ...toRequestValues(assetKind, 'repair', {
          ...latestAsset(),
          rd_id: road.rd_id,
          ...createAssetQuery(context),
        }),
        ...assetKind.repairDefaults,
        ...entered,
      },
    ],
    texts: { done: assetKind.texts.repairOrderedMessage, hasDismissButton: true },
    listWithNewRecord: () => createWorkRecordList(context, (work, { rd_id }) => sameId(work['rd_id'], rd_id)),
    parent: {
      seenVersion: () => asset,
      reread: (reader) => rereadRow(openedRow, reader),
      whyReadOnly: ({ pthle_sts_nm: now }: Asset) =>
        now && now !== status ? `The work status is now: ${now}. Nothing was sent this time.` : undefined,
    },
  };
}

/** The road is required: without one, the work would appear in no list. */
const ROAD_FIELD: Field = {
  key: 'rd_id',
  label: 'Road',
  placeholder: 'Select road',
  kind: 'choice',
  required: 'Select road',
};

export function createCapitalWorkForm(
  { assetKind, svm, optionLists, api }: Pick<AssetContext, 'assetKind' | 'svm' | 'optionLists' | 'api'>,
  roads: () => readonly Road[],
): SavableForm {
  const { fields, photos, extraValues, showsHouseCount, checkboxAliases = {} } = assetKind.capitalWorkForm;
  const keys = fields.map(({ key, kind }) => [key, kind === 'box' ? 'false' : '']);
  const emptyValues = Object.fromEntries([...keys, ...photos.map(({ photo }) => [photo, ''])]);
  const roadOf = ({ rd_id }: Values) => roads().find((road) => sameId(road.rd_id, rd_id));
  const houseCountText =
    showsHouseCount && ((work: Values) => `Number of houses connected-${roadOf(work)?.count ?? ''}`);
  const [first, ...others] = fields;
  return {
    name: `plan ${assetKind.rte}`,
    owner: svm,
    heading: 'Create Capital Works',
    submitLabel: 'Save',
    fields: [ROAD_FIELD, { ...first, textAbove: houseCountText }, ...others],
    optionLists,
    photos,
    photosAboveFieldKey: DESCRIPTION_FIELD.key,
    requiredList: (work) => ({
      name: 'The road',
      list: optionLists,
      findValue: () => roadOf(work),
      mustBeFound: true,
    }),
    request: (entered) => {
      const work = {
        ...emptyValues,
        ...extraValues,
        ...(showsHouseCount && { hs_ct: '' }),
        ...entered,
        rd_id: roadOf(entered),
        infra_ctgry_id: assetKind.infra_ctgry_id,
      };
      const aliasValues = Object.entries(checkboxAliases).map(([name, key]) => [
        name,
        Number(isTicked(entered[key])),
      ]);
      return ['wrkMnt/streetlight/addCapitalwork', { details: [work], ...Object.fromEntries(aliasValues) }];
    },
    texts: { done: 'Created Succefully', hasDismissButton: true },
    listWithNewRecord: () =>
      createWorkRecordList({ assetKind, svm, api }, ({ rd_id, cptl_wrk_in }, { details }) => {
        const [work] = details as [{ rd_id?: Road }];
        return isFlagSet(cptl_wrk_in) && sameId(rd_id, work.rd_id?.rd_id);
      }),
    parent: 'none',
  };
}
