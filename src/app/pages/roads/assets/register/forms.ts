import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/api-service/same-id';
import type { RecordForm } from '@app/town/record-form/record-form';
import { Choices, Field, Values, isTicked, rowsOf } from '@app/ui/fields/fields';
import { Names, OpenRegister, AssetKind, ownerOf } from './register';
import { Asset, Road, Work } from './register.records';
import { DESCRIPTION } from './shapes';

const ADDED = 0;
const CHANGED = 1;
const REPAIRED = 2;

/** An asset's record under the names that the server has for it in that request. */
function sentAs(its: AssetKind, use: 0 | 1 | 2, asset: Values): Values {
  const ends = its.ends.flatMap((end): [string, Names][] => [
    [end.photo, end.sent.photo],
    [end.lat, end.sent.lat],
    [end.lng, end.sent.lng],
  ]);
  const boxes = its.fields.filter(({ kind }) => kind === 'box').map(({ key }) => key);
  const all = its.completed?.(asset) ?? asset;
  const valueOf = (key: string) => (boxes.includes(key) ? Number(isTicked(all[key])) : all[key]);
  return Object.fromEntries(
    [...ends, ...Object.entries(its.sent)].flatMap(([key, names]) =>
      names[use] ? [[names[use], valueOf(key)]] : [],
    ),
  );
}

/** The options of its fields; an asset brings its own ones, whatever has been loaded. */
export function choicesOf({ its: { list, named }, lists }: OpenRegister, asset: Asset): Choices {
  const names = { ...named, ...(list && { [list.key]: list.name }) };
  return Object.fromEntries(
    Object.entries(names).map(([key, name]) => {
      const own = { id: asset[key] as number, name: asset[name] as string };
      return [key, [...(lists.value()[key] ?? []), own]];
    }),
  );
}

const photoOf = (what: string, { name }: { name: string }) => [what, name, 'Image'].filter(Boolean).join(' ');

/** A new asset on a road, or on that of a work. Each photo brings its place. */
export function adding(register: OpenRegister, { rd_id, count }: Road | Work): RecordForm {
  const { its } = register;
  const { required = {} } = its;
  const known = { ...its.begins, rd_id, count, ...ownerOf(register) };
  return {
    name: `add ${its.rte} ${rd_id}`,
    heading: its.says.add,
    button: its.says.add,
    record: its.begins,
    fields: (its.newFields ?? its.fields).map((field) => ({ ...field, required: required[field.key] })),
    photos: its.ends.map((end) => ({
      ...end,
      caption: photoOf('Upload', end),
      required: required[end.photo],
    })),
    missing(asset) {
      const [key, text] = Object.entries(required).find(([key]) => !asset[key]) ?? [];
      return its.ends.some(({ photo }) => photo === key) ? text : undefined;
    },
    request: (asset) => [route`wrkMnt/add/${its.routes.add}`, sentAs(its, ADDED, { ...known, ...asset })],
    done: its.says.added,
    ms: 6000,
    // a second tap can't send an empty one
    repeats: !!its.required,
  };
}

/** The asset as it is, with places to be moved on the map. Photos that aren't taken anew stay. */
export function changing({ its }: OpenRegister, asset: Asset): RecordForm {
  return {
    name: `change ${its.rte} ${asset[its.id]}`,
    heading: 'Edit',
    button: 'Save',
    record: asset,
    fields: its.fields,
    places: its.ends,
    photos: its.ends.map((end) => ({ photo: end.photo, caption: photoOf('Update', end) })),
    request: (changed) => [
      route`wrkMnt/update/${its.routes.change}`,
      sentAs(its, CHANGED, { ...asset, ...changed }),
    ],
    done: its.says.changed,
  };
}

export function deletion({ its }: OpenRegister, asset: Asset): readonly [rte: string, body: object] {
  const name = its.sent[its.id][CHANGED]!;
  return [route`wrkMnt/delete/${its.routes.change}`, { [name]: asset[its.id] }];
}

/** A request for an asset's repair. */
export function repairing(register: OpenRegister, road: Road, asset: Asset): RecordForm {
  const { its } = register;
  const known = { ...asset, rd_id: road.rd_id, ...ownerOf(register) };
  return {
    name: `repair ${its.rte} ${asset[its.id]}`,
    heading: 'Riase work request',
    button: 'Save',
    about: () => [
      ['Road name', road.rd_nm],
      ...rowsOf(its.fields, asset, choicesOf(register, asset)).slice(0, 2),
    ],
    fields: [DESCRIPTION],
    photos: its.repairPhotos,
    request: (entered) => [
      route`wrkMnt/work/${its.routes.change}`,
      { ...sentAs(its, REPAIRED, known), ...entered },
    ],
    done: its.says.repaired,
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
  { its, svm }: Pick<OpenRegister, 'its' | 'svm'>,
  roads: () => readonly Road[],
): RecordForm {
  const { fields, photos, begins, houses, flags = {} } = its.work;
  const keys = fields.map(({ key, kind }) => [key, kind === 'box' ? 'false' : '']);
  const empty = Object.fromEntries([...keys, ...photos.map(({ photo }) => [photo, ''])]);
  const roadOf = ({ rd_id }: Values) => roads().find((road) => sameId(road.rd_id, rd_id));
  return {
    name: `plan ${its.rte} ${svm?.svm_id}`,
    heading: 'Create Capital Works',
    button: 'Save',
    about: (work) => {
      const road = houses && roadOf(work);
      return road ? [['Number of houses connected', road.count]] : [];
    },
    fields: [ROAD, ...fields],
    photos,
    missing: (work) => (work['rd_id'] && !roadOf(work) ? 'The roads are not loaded yet.' : undefined),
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
    done: 'Created Succefully',
  };
}
