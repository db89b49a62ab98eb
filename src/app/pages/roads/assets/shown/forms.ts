import { route } from '@app/providers/api-service/route';
import { pointOf } from '@app/providers/position/point';
import { isSet, sameId } from '@app/providers/same';
import type { Api } from '@app/providers/api-service/api';
import type { RecordList } from '@app/providers/records/arrival-checks';
import type { SavableForm, RecordForm } from '@app/town/record-form/record-form';
import { Choices, Field, Option, Values, isTicked, rowsOf, withCurrentOptions } from '@app/ui/fields/fields';
import { idAmongWorks } from '@app/pages/roads/roads.records';
import { RowOf, rowNow } from '@app/pages/roads/row-now';
import { AssetField, AssetKind, AssetScope, End, Names, Request, ownerOf } from './asset-kind';
import { Asset, Road, Work, WorkStep, kindOf } from './asset.records';
import { DESCRIPTION } from './shapes';

/** Returns an asset's values under the server's names for this request. */
function sentAs(config: AssetKind, use: Request, asset: Values): Values {
  const ends = config.ends.flatMap((end): [string, Names][] => [
    [end.photo, end.sent.photo],
    [end.lat, end.sent.lat],
    [end.lng, end.sent.lng],
  ]);
  const boxes = config.fields.filter(({ kind }) => kind === 'box').map(({ key }) => key);
  const all = config.completed?.(asset) ?? asset;
  const isMark = (key: string) => use !== 'repair' && boxes.includes(key);
  const valueOf = (key: string) => (isMark(key) ? Number(isTicked(all[key])) : all[key]);
  return Object.fromEntries(
    [...ends, ...Object.entries(config.sent)].flatMap(([key, names]) =>
      names[use] ? [[names[use], valueOf(key)]] : [],
    ),
  );
}

const namesOf = ({ list, named }: AssetKind) =>
  Object.entries({ ...named, ...(list && { [list.key]: list.name }) });

function ownOf(config: AssetKind, asset: Values): Record<string, Option> {
  return Object.fromEntries(
    namesOf(config).flatMap(([key, name]) =>
      asset[key] != null && asset[name]
        ? [[key, { id: asset[key] as number, name: asset[name] as string }]]
        : [],
    ),
  );
}

export const choicesOf = (
  { its: config, lists }: Pick<AssetScope, 'its' | 'lists'>,
  asset: Values,
): Choices => withCurrentOptions(lists.value(), ownOf(config, asset));

/** Returns the labels and values that display an asset, such as "Type" and "Led". */
export function toldOf(scope: Pick<AssetScope, 'its' | 'lists'>, fields: readonly Field[], asset: Values) {
  const named = namesOf(scope.its).flatMap(([key, name]) => (asset[name] ? [[key, asset[name]]] : []));
  return rowsOf(fields, { ...asset, ...Object.fromEntries(named) }, scope.lists.value());
}

export const placeOf = ({ its: config }: Pick<AssetScope, 'its'>, asset: Asset, { lat, lng }: End) => {
  const known = config.read?.(asset) ?? asset;
  return pointOf({ lat: known[lat], lng: known[lng] });
};

export function savedAs(config: AssetKind, asset: Asset, saved: Values): Asset {
  const outdated = namesOf(config).filter(([key]) => !sameId(asset[key], saved[key]));
  return { ...asset, ...saved, ...Object.fromEntries(outdated.map(([, name]) => [name, undefined])) };
}

/** Returns the request that lists the assets of a road or a work. */
export function assetsOf(scope: AssetScope, { rd_id, wrk_id, cptl_wrk_in }: Partial<Road | Work>) {
  const post = { ...ownerOf(scope), rd_id, wrk_id };
  const body = scope.its.hasCapitalWorks ? { ...post, cptl_wrk_in } : post;
  return ['wrkMnt/roads/streetlight/details', body] as const;
}

export const worksOf = (scope: Pick<AssetScope, 'its' | 'svm'>) =>
  ['wrkMnt/infra/work', ownerOf(scope)] as const;

/** Returns the request for a work's timeline. */
export const stepsOf = ({ wrk_id }: Partial<Work>) => ['wrkMnt/work/stage/history', { wrk_id }] as const;

async function timelineTexts(api: Api, work: Partial<Work>) {
  const [rte, post] = stepsOf(work);
  const steps = (await api.freshReader().list<WorkStep>(rte, { post })) ?? [];
  return [...new Set(steps.flatMap(({ lng_dscn_tx, fst_nm }) => [lng_dscn_tx, fst_nm]))];
}

function inWorks(
  scope: Pick<AssetScope, 'its' | 'svm' | 'api'>,
  isLike: (work: Values, body: Values) => boolean,
): RecordList {
  const [rte, post] = worksOf(scope);
  return {
    rte,
    post,
    idOf: (work) => idAmongWorks(work.wrk_id, work),
    nameOf: async (work) =>
      [work.wrk_nm, work.pthle_sts_nm, work.date, ...(await timelineTexts(scope.api, work))]
        .filter(Boolean)
        .join(', '),
    isSimilar: (work, { body }) => isLike(work, body),
  };
}

/** Returns an asset's name for messages, such as "drain 1012 on Lake Road". */
export function calledIn({ its: config }: AssetScope, asset: Asset): string {
  const where = asset.rd_nm ? ` on ${asset.rd_nm}` : '';
  if (isSet(asset.cptl_wrk_in)) return `the capital work${where}`;
  const [[, name]] = rowsOf(config.card, asset);
  return `${config.one} ${name || asset[config.id]}${where}`;
}

const photoOf = (what: string, { name }: { name: string }) => [what, name, 'Image'].filter(Boolean).join(' ');

const titleOf = (of: Road | Work | Asset, word?: string) => ({
  heading: (of.rd_nm ?? of['wrk_nm']) as string,
  subheading: kindOf(of, word),
});

const formField = ({ inForm: formLabel, label, ...field }: AssetField): Field => ({
  ...field,
  label: formLabel ?? label,
});

/** The form to add an asset. The asset's location comes from its photos. */
export function adding(scope: AssetScope, roadOrWork: Road | Work): SavableForm {
  const { rd_id, count } = roadOrWork;
  const { its: config } = scope;
  const { required = {}, keeps = [] } = config;
  const begins = { ...config.begins, ...scope.left() };
  const known = { ...begins, rd_id, count, ...ownerOf(scope) };
  return {
    name: `add ${config.rte} ${rd_id}`,
    owner: scope.svm,
    ...titleOf(roadOrWork, config.road),
    submitLabel: config.texts.add,
    note: 'wrk_id' in roadOrWork ? 'You will find it in the list of its road.' : undefined,
    record: begins,
    onChange(asset) {
      const kept = keeps.filter((key) => asset[key]).map((key) => [key, asset[key]]);
      scope.left.update((left) => ({ ...left, ...Object.fromEntries(kept) }));
    },
    optionLists: scope.lists,
    fields: (config.newFields ?? config.fields).map((field) => ({
      ...formField(field),
      required: required[field.key],
    })),
    photos: config.ends.map((end) => ({
      ...end,
      caption: photoOf('Upload', end),
      required: required[end.photo],
      isToldGone: true,
    })),
    whyIncomplete(asset) {
      const [key, text] = Object.entries(required).find(([key]) => !asset[key]) ?? [];
      return config.ends.some(({ photo }) => photo === key) ? text : undefined;
    },
    request: (asset) => [
      route`wrkMnt/add/${config.routes.add}`,
      sentAs(config, 'add', { ...known, ...asset }),
    ],
    texts: { done: config.texts.added, doneMs: 6000, dismiss: true },
    // If no field is required, the form must close after a save: a second tap would add an empty asset.
    valuesKeptForNext: config.required && keeps,
    recordList() {
      const [rte, post] = assetsOf(scope, { rd_id });
      const nameOf = (asset: Asset) =>
        [
          ...rowsOf(config.card, asset).map((row) => row.slice(0, 2).join(' ')),
          asset.fst_nm,
          asset.i_ts,
        ].join(', ');
      return { rte, post, idOf: (asset) => idAmongWorks(asset[config.id], asset), nameOf };
    },
    parent: 'none',
  };
}

export function emptied({ newFields, fields, ends }: AssetKind): Values {
  const typed = (newFields ?? fields).filter(({ kind }) => kind !== 'choice' && kind !== 'box');
  const keys = [...typed.map(({ key }) => key), ...ends.map(({ photo }) => photo), 'atcht_url_tx'];
  return Object.fromEntries(keys.map((key) => [key, '']));
}

export function changing(scope: AssetScope, row: Asset, road?: Road): RecordForm {
  const { its: config, lists, svm } = scope;
  const asset = config.read?.(row) ?? row;
  return {
    name: `change ${config.rte} ${asset[config.id]}`,
    owner: svm,
    ...titleOf(road ?? asset),
    submitLabel: 'Save',
    record: asset,
    // Leave out fields that can be hidden (`when`): the app would treat hidden values as deleted.
    fields: config.fields.filter(({ isVisible }) => !isVisible).map(formField),
    optionLists: lists,
    currentOptions: ownOf(config, asset),
    movablePins: config.ends,
    photos: config.ends.map((end) => ({
      photo: end.photo,
      caption: photoOf('Update', end),
      ...(!placeOf(scope, asset, end) && { lat: end.lat, lng: end.lng }),
    })),
    request(changed) {
      // Fields that the form doesn't show keep their stored values.
      const entered = Object.entries(changed).filter(([, value]) => value !== undefined);
      const sent = sentAs(config, 'change', { ...asset, ...Object.fromEntries(entered) });
      return [route`wrkMnt/update/${config.routes.change}`, sent];
    },
    texts: { done: config.texts.changed, dismiss: true },
  };
}

export function deletion({ its: config }: AssetScope, asset: Asset): readonly [rte: string, body: object] {
  const name = config.sent[config.id].change!;
  return [route`wrkMnt/delete/${config.routes.change}`, { [name]: asset[config.id] }];
}

export const WORK_STATUS: Field = { key: 'pthle_sts_nm', label: 'Work Status' };

/** The form to order an asset's repair. If a colleague was quicker, sends nothing. */
export function repairing(scope: AssetScope, road: Road, asset: Asset, row: RowOf<Asset>): SavableForm {
  const { its: config } = scope;
  const status = asset.pthle_sts_nm;
  // A colleague may have corrected the asset since the form was opened.
  const latest = () => row.list.value().find(row.isIt) ?? asset;
  return {
    name: `repair ${config.rte} ${asset[config.id]}`,
    owner: scope.svm,
    heading: 'Riase work request',
    submitLabel: 'Save',
    hasColons: true,
    about: () => [
      ['Road name', road.rd_nm],
      ...toldOf(scope, config.repairRows ?? config.fields.slice(0, 2), asset),
      ...rowsOf(status ? [WORK_STATUS] : [], asset),
    ],
    fields: [DESCRIPTION],
    photosAboveField: DESCRIPTION.key,
    photos: config.repairPhotos.map((it) => ({ ...it, isToldGone: true })),
    request: (entered) => [
      route`wrkMnt/work/${config.routes.change}`,
      {
        ...sentAs(config, 'repair', { ...latest(), rd_id: road.rd_id, ...ownerOf(scope) }),
        ...config.repairBegins,
        ...entered,
      },
    ],
    texts: { done: config.texts.repaired, dismiss: true },
    recordList: () => inWorks(scope, (work, { rd_id }) => sameId(work['rd_id'], rd_id)),
    parent: {
      seenVersion: () => asset,
      read: (reader) => rowNow(row, reader),
      whyReadOnly: ({ pthle_sts_nm: now }: Asset) =>
        now && now !== status ? `The work status is now: ${now}. Nothing was sent this time.` : undefined,
    },
  };
}

/** The road is required: without one, the work would appear in no list. */
const ROAD: Field = {
  key: 'rd_id',
  label: 'Road',
  placeholder: 'Select road',
  kind: 'choice',
  required: 'Select road',
};

export function planning(
  { its: config, svm, lists, api }: Pick<AssetScope, 'its' | 'svm' | 'lists' | 'api'>,
  roads: () => readonly Road[],
): SavableForm {
  const { fields, photos, begins, houses, flags = {} } = config.work;
  const keys = fields.map(({ key, kind }) => [key, kind === 'box' ? 'false' : '']);
  const empty = Object.fromEntries([...keys, ...photos.map(({ photo }) => [photo, ''])]);
  const roadOf = ({ rd_id }: Values) => roads().find((road) => sameId(road.rd_id, rd_id));
  const above = houses && ((work: Values) => `Number of houses connected-${roadOf(work)?.count ?? ''}`);
  const [first, ...others] = fields;
  return {
    name: `plan ${config.rte}`,
    owner: svm,
    heading: 'Create Capital Works',
    submitLabel: 'Save',
    fields: [ROAD, { ...first, textAbove: above }, ...others],
    optionLists: lists,
    photos,
    photosAboveField: DESCRIPTION.key,
    requiredList: (work) => ({ name: 'The road', list: lists, its: () => roadOf(work), isChosen: true }),
    request: (entered) => {
      const work = {
        ...empty,
        ...begins,
        ...(houses && { hs_ct: '' }),
        ...entered,
        rd_id: roadOf(entered),
        infra_ctgry_id: config.infra_ctgry_id,
      };
      const marks = Object.entries(flags).map(([name, key]) => [name, Number(isTicked(entered[key]))]);
      return ['wrkMnt/streetlight/addCapitalwork', { details: [work], ...Object.fromEntries(marks) }];
    },
    texts: { done: 'Created Succefully', dismiss: true },
    recordList: () =>
      inWorks({ its: config, svm, api }, ({ rd_id, cptl_wrk_in }, { details }) => {
        const [work] = details as [{ rd_id?: Road }];
        return isSet(cptl_wrk_in) && sameId(rd_id, work.rd_id?.rd_id);
      }),
    parent: 'none',
  };
}
