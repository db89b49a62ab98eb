import { route } from '@app/providers/api-service/route';
import { pointOf } from '@app/providers/position/point';
import { isSet, sameId } from '@app/providers/same';
import type { Ask } from '@app/providers/api-service/ask';
import type { Listed } from '@app/providers/records/lost-replies';
import type { OpenForm, RecordForm } from '@app/town/record-form/record-form';
import { Choices, Field, Option, Values, isTicked, rowsOf, withOwn } from '@app/ui/fields/fields';
import { idAmongWorks } from '@app/pages/roads/roads.records';
import { RowOf, rowNow } from '@app/pages/roads/row-now';
import { AssetField, AssetKind, AssetScope, End, Names, Request, ownerOf } from './asset-kind';
import { Asset, Road, Work, WorkStep, kindOf } from './asset.records';
import { DESCRIPTION } from './shapes';

/** An asset's record under the names that the server has for it in that request. */
function sentAs(its: AssetKind, use: Request, asset: Values): Values {
  const ends = its.ends.flatMap((end): [string, Names][] => [
    [end.photo, end.sent.photo],
    [end.lat, end.sent.lat],
    [end.lng, end.sent.lng],
  ]);
  const boxes = its.fields.filter(({ kind }) => kind === 'box').map(({ key }) => key);
  const all = its.completed?.(asset) ?? asset;
  // A repair is asked for with what is on record, as it stands there.
  const isMark = (key: string) => use !== 'repair' && boxes.includes(key);
  const valueOf = (key: string) => (isMark(key) ? Number(isTicked(all[key])) : all[key]);
  return Object.fromEntries(
    [...ends, ...Object.entries(its.sent)].flatMap(([key, names]) =>
      names[use] ? [[names[use], valueOf(key)]] : [],
    ),
  );
}

/** Where its record names what was chosen for a field. */
const namesOf = ({ list, named }: AssetKind) =>
  Object.entries({ ...named, ...(list && { [list.key]: list.name }) });

/** What its record calls what was chosen for it. */
function ownOf(its: AssetKind, asset: Values): Record<string, Option> {
  return Object.fromEntries(
    namesOf(its).flatMap(([key, name]) =>
      asset[key] != null && asset[name]
        ? [[key, { id: asset[key] as number, name: asset[name] as string }]]
        : [],
    ),
  );
}

/** The options of its fields; an asset brings its own ones, whatever has been loaded. */
export const choicesOf = ({ its, lists }: Pick<AssetScope, 'its' | 'lists'>, asset: Values): Choices =>
  withOwn(lists.value(), ownOf(its, asset));

/** Values of an asset, by the names that its record has for them. */
export function toldOf(scope: Pick<AssetScope, 'its' | 'lists'>, fields: readonly Field[], asset: Values) {
  const named = namesOf(scope.its).flatMap(([key, name]) => (asset[name] ? [[key, asset[name]]] : []));
  return rowsOf(fields, { ...asset, ...Object.fromEntries(named) }, scope.lists.value());
}

/** Where an end of it lies, if that is known. */
export const placeOf = ({ its }: Pick<AssetScope, 'its'>, asset: Asset, { lat, lng }: End) => {
  const known = its.read?.(asset) ?? asset;
  return pointOf({ lat: known[lat], lng: known[lng] });
};

/** The asset as it was saved. What its record called a choice is no longer true of another one. */
export function savedAs(its: AssetKind, asset: Asset, saved: Values): Asset {
  const gone = namesOf(its).filter(([key]) => !sameId(asset[key], saved[key]));
  return { ...asset, ...saved, ...Object.fromEntries(gone.map(([, name]) => [name, undefined])) };
}

/** The route that lists the assets of a road, or of a work, and what it is asked. */
export function assetsOf(scope: AssetScope, { rd_id, wrk_id, cptl_wrk_in }: Partial<Road | Work>) {
  const post = { ...ownerOf(scope), rd_id, wrk_id };
  const asked = scope.its.hasCapitalWorks ? { ...post, cptl_wrk_in } : post;
  return ['wrkMnt/roads/streetlight/details', asked] as const;
}

/** The route that lists the works of the secretariat, and what it is asked. */
export const worksOf = (scope: Pick<AssetScope, 'its' | 'svm'>) =>
  ['wrkMnt/infra/work', ownerOf(scope)] as const;

/** The route that lists the steps of a work and what people say about it, and what it is asked. */
export const stepsOf = ({ wrk_id }: Partial<Work>) => ['wrkMnt/work/stage/history', { wrk_id }] as const;

/** What a work was asked for with, and by whom: its row doesn't repeat that. */
async function askedFor(ask: Ask, work: Partial<Work>) {
  const [rte, post] = stepsOf(work);
  const steps = (await ask.look().list<WorkStep>(rte, { post })) ?? [];
  return [...new Set(steps.flatMap(({ lng_dscn_tx, fst_nm }) => [lng_dscn_tx, fst_nm]))];
}

/** Where a new work on a road turns up. */
function inWorks(
  scope: Pick<AssetScope, 'its' | 'svm' | 'ask'>,
  isLike: (work: Values, body: Values) => boolean,
): Listed {
  const [rte, post] = worksOf(scope);
  return {
    rte,
    post,
    idOf: (work) => idAmongWorks(work.wrk_id, work),
    nameOf: async (work) =>
      [work.wrk_nm, work.pthle_sts_nm, work.date, ...(await askedFor(scope.ask, work))]
        .filter(Boolean)
        .join(', '),
    isLike: (work, { body }) => isLike(work, body),
  };
}

/** What an asset is called: "drain 1012 on Lake Road". */
export function calledIn({ its }: AssetScope, asset: Asset): string {
  const where = asset.rd_nm ? ` on ${asset.rd_nm}` : '';
  if (isSet(asset.cptl_wrk_in)) return `the capital work${where}`;
  const [[, name]] = rowsOf(its.card, asset);
  return `${its.one} ${name || asset[its.id]}${where}`;
}

const photoOf = (what: string, { name }: { name: string }) => [what, name, 'Image'].filter(Boolean).join(' ');

/** What a form is for, in its header. */
const titleOf = (of: Road | Work | Asset, word?: string) => ({
  heading: (of.rd_nm ?? of['wrk_nm']) as string,
  subheading: kindOf(of, word),
});

const askedAs = ({ inForm: asked, label, ...field }: AssetField): Field => ({
  ...field,
  label: asked ?? label,
});

/** A new asset on a road, or on that of a work. Each photo brings its place. */
export function adding(scope: AssetScope, of: Road | Work): OpenForm {
  const { rd_id, count } = of;
  const { its } = scope;
  const { required = {}, keeps = [] } = its;
  const begins = { ...its.begins, ...scope.left() };
  const known = { ...begins, rd_id, count, ...ownerOf(scope) };
  return {
    name: `add ${its.rte} ${rd_id}`,
    owner: scope.svm,
    ...titleOf(of, its.road),
    button: its.texts.add,
    note: 'wrk_id' in of ? 'You will find it in the list of its road.' : undefined,
    record: begins,
    follow(asset) {
      const kept = keeps.filter((key) => asset[key]).map((key) => [key, asset[key]]);
      scope.left.update((left) => ({ ...left, ...Object.fromEntries(kept) }));
    },
    lists: scope.lists,
    fields: (its.newFields ?? its.fields).map((field) => ({
      ...askedAs(field),
      required: required[field.key],
    })),
    photos: its.ends.map((end) => ({
      ...end,
      caption: photoOf('Upload', end),
      required: required[end.photo],
      isToldGone: true,
    })),
    missing(asset) {
      const [key, text] = Object.entries(required).find(([key]) => !asset[key]) ?? [];
      return its.ends.some(({ photo }) => photo === key) ? text : undefined;
    },
    request: (asset) => [route`wrkMnt/add/${its.routes.add}`, sentAs(its, 'add', { ...known, ...asset })],
    texts: { done: its.texts.added, doneMs: 6000, dismiss: true },
    // a second tap can't send an empty one
    repeats: its.required && keeps,
    listed() {
      const [rte, post] = assetsOf(scope, { rd_id });
      const nameOf = (asset: Asset) =>
        [...rowsOf(its.card, asset).map((row) => row.slice(0, 2).join(' ')), asset.fst_nm, asset.i_ts].join(
          ', ',
        );
      return { rte, post, idOf: (asset) => idAmongWorks(asset[its.id], asset), nameOf };
    },
    under: 'nothing',
  };
}

/** Once one was saved, what isn't entered for the next goes out as an empty text; so does the photo of a comment. */
export function emptied({ newFields, fields, ends }: AssetKind): Values {
  const typed = (newFields ?? fields).filter(({ kind }) => kind !== 'choice' && kind !== 'box');
  const keys = [...typed.map(({ key }) => key), ...ends.map(({ photo }) => photo), 'atcht_url_tx'];
  return Object.fromEntries(keys.map((key) => [key, '']));
}

/**
 * The asset as it is, with places to be moved on the map. Photos that aren't taken anew stay. A new one brings its place
 * where none is known.
 */
export function changing(scope: AssetScope, row: Asset, road?: Road): RecordForm {
  const { its, lists, svm } = scope;
  const asset = its.read?.(row) ?? row;
  return {
    name: `change ${its.rte} ${asset[its.id]}`,
    owner: svm,
    ...titleOf(road ?? asset),
    button: 'Save',
    record: asset,
    // What is never asked for isn't taken back either.
    fields: its.fields.filter(({ when }) => !when).map(askedAs),
    lists,
    own: ownOf(its, asset),
    places: its.ends,
    photos: its.ends.map((end) => ({
      photo: end.photo,
      caption: photoOf('Update', end),
      ...(!placeOf(scope, asset, end) && { lat: end.lat, lng: end.lng }),
    })),
    request(changed) {
      // What isn't asked for stays.
      const entered = Object.entries(changed).filter(([, value]) => value !== undefined);
      const sent = sentAs(its, 'change', { ...asset, ...Object.fromEntries(entered) });
      return [route`wrkMnt/update/${its.routes.change}`, sent];
    },
    texts: { done: its.texts.changed, dismiss: true },
  };
}

export function deletion({ its }: AssetScope, asset: Asset): readonly [rte: string, body: object] {
  const name = its.sent[its.id].change!;
  return [route`wrkMnt/delete/${its.routes.change}`, { [name]: asset[its.id] }];
}

/** What is told of its repair. */
export const WORK_STATUS: Field = { key: 'pthle_sts_nm', label: 'Work Status' };

/** A request for an asset's repair, unless a colleague has made one meanwhile. */
export function repairing(scope: AssetScope, road: Road, asset: Asset, row: RowOf<Asset>): OpenForm {
  const { its } = scope;
  const status = asset.pthle_sts_nm;
  // A colleague may have corrected it since the form was opened.
  const now = () => row.list.value().find(row.isIt) ?? asset;
  return {
    name: `repair ${its.rte} ${asset[its.id]}`,
    owner: scope.svm,
    heading: 'Riase work request',
    button: 'Save',
    colon: true,
    about: () => [
      ['Road name', road.rd_nm],
      ...toldOf(scope, its.repairRows ?? its.fields.slice(0, 2), asset),
      ...rowsOf(status ? [WORK_STATUS] : [], asset),
    ],
    fields: [DESCRIPTION],
    photosAbove: DESCRIPTION.key,
    photos: its.repairPhotos.map((it) => ({ ...it, isToldGone: true })),
    request: (entered) => [
      route`wrkMnt/work/${its.routes.change}`,
      {
        ...sentAs(its, 'repair', { ...now(), rd_id: road.rd_id, ...ownerOf(scope) }),
        ...its.repairBegins,
        ...entered,
      },
    ],
    texts: { done: its.texts.repaired, dismiss: true },
    listed: () => inWorks(scope, (work, { rd_id }) => sameId(work['rd_id'], rd_id)),
    under: {
      seen: () => asset,
      read: (look) => rowNow(row, look),
      whyNot: ({ pthle_sts_nm: now }: Asset) =>
        now && now !== status ? `The work status is now: ${now}. Nothing was sent this time.` : undefined,
    },
  };
}

/** Without its road a work would belong to no secretariat. */
const ROAD: Field = {
  key: 'rd_id',
  label: 'Road',
  placeholder: 'Select road',
  kind: 'choice',
  required: 'Select road',
};

/** A larger work on one of the roads, which goes along as it was listed. */
export function planning(
  { its, svm, lists, ask }: Pick<AssetScope, 'its' | 'svm' | 'lists' | 'ask'>,
  roads: () => readonly Road[],
): OpenForm {
  const { fields, photos, begins, houses, flags = {} } = its.work;
  const keys = fields.map(({ key, kind }) => [key, kind === 'box' ? 'false' : '']);
  const empty = Object.fromEntries([...keys, ...photos.map(({ photo }) => [photo, ''])]);
  const roadOf = ({ rd_id }: Values) => roads().find((road) => sameId(road.rd_id, rd_id));
  const above = houses && ((work: Values) => `Number of houses connected-${roadOf(work)?.count ?? ''}`);
  const [first, ...others] = fields;
  return {
    name: `plan ${its.rte}`,
    owner: svm,
    heading: 'Create Capital Works',
    button: 'Save',
    fields: [ROAD, { ...first, above }, ...others],
    lists,
    photos,
    photosAbove: DESCRIPTION.key,
    needs: (work) => ({ name: 'The road', list: lists, its: () => roadOf(work), isChosen: true }),
    request: (entered) => {
      const work = {
        ...empty,
        ...begins,
        ...(houses && { hs_ct: '' }),
        ...entered,
        rd_id: roadOf(entered),
        infra_ctgry_id: its.infra_ctgry_id,
      };
      const marks = Object.entries(flags).map(([name, key]) => [name, Number(isTicked(entered[key]))]);
      return ['wrkMnt/streetlight/addCapitalwork', { details: [work], ...Object.fromEntries(marks) }];
    },
    texts: { done: 'Created Succefully', dismiss: true },
    listed: () =>
      inWorks({ its, svm, ask }, ({ rd_id, cptl_wrk_in }, { details }) => {
        const [work] = details as [{ rd_id?: Road }];
        return isSet(cptl_wrk_in) && sameId(rd_id, work.rd_id?.rd_id);
      }),
    under: 'nothing',
  };
}
