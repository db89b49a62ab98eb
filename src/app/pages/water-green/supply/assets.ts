import type { Point } from '@app/providers/position/point';
import { sameId } from '@app/providers/same';
import { asNumber } from '@app/providers/legacy-values';
import type { OptionList, RecordForm } from '@app/town/record-form/record-form';
import type { Field, Option, Values } from '@app/ui/fields/fields';
import type { LabelRow } from '@app/ui/label-rows/label-rows.component';
import type { ConsumerTerminal, EntityType, FiltrationPlant, OverheadTank } from './water.records';

/**
 * Configuration of one kind of asset of the water supply. `PLANTS` feed `TANKS`, and these feed `TERMINALS`, the taps
 * of households.
 */
export interface WaterAsset<Row extends object = Record<string, unknown>> {
  type: EntityType;
  name: string;
  title: string;
  /** last part of the list's address in the app */
  path: string;
  /** server route that lists the assets */
  list: string;
  id: keyof Row & string;
  nameOf: (row: Row) => string;
  about: (row: Row) => LabelRow[];
  aboutAtHome: (row: Row) => LabelRow[];
  aboutInList: (row: Row) => LabelRow[];
  /** text on the first screen while there is no such asset */
  empty: string;
  /** the kind of asset that this one feeds: a plant feeds tanks */
  feeds?: { type: EntityType; count: (number: number) => string };
  /** returns a text with the distance to the plant or tank that feeds it */
  distance?: (km: string) => string;
  fields: readonly Field[];
  lists?: readonly OptionList[];
  /** returns the plant or tank that feeds the asset */
  hangsOn?: (row: Row) => Readonly<Record<string, Option>>;
  /** the kind of asset that must exist first: a tank needs a plant */
  after?: WaterAsset<never>;
  /** text to show if there is no such asset yet */
  before?: string;
  notFound: string;
  /** returns an error text, for example if the chosen tank already feeds three households */
  refused?: (record: Values, rows: readonly Row[]) => string | undefined;
  /** key of a field. Whenever it changes, the form calls `refused` */
  decides?: string;
  request: (record: Values) => readonly [rte: string, body: object];
}

const CAPACITY: Field = {
  key: 'cpcty_ct',
  label: 'Capacity (Enter in kiloliters)',
  placeholder: 'Enter capacity in KL',
  kind: 'number',
  min: Number.MIN_VALUE,
  outOfRange: 'Capacity must be greater than 0',
  required: 'Capacity is required',
};
const MAX_TERMINALS = 3;

type At = Partial<Point>;
const rounded = (degrees: number) => Number(degrees).toFixed(6);
export const placeInText = ({ lat, lng }: At) => (lat && lng ? `${rounded(lat)}, ${rounded(lng)}` : '');
const locationRow = (at: At): LabelRow => ['Location', placeInText(at)];
const latLng = ({ lat, lng }: At, written: (degrees: number) => string = String): LabelRow => [
  'Lat',
  lat && lng ? `${written(lat)}, Lng: ${written(lng)}` : '',
];
/** Adds the unit to a capacity. Some old records already contain it. */
const capacity = ({ cpcty_ct }: { cpcty_ct?: number | string | null }): LabelRow => [
  'Capacity',
  /\d$/.test(`${cpcty_ct}`) ? `${cpcty_ct} KL` : cpcty_ct,
];
/** Rounds a location to 6 decimals: no phone is more exact. */
export const degrees = ({ lat, lng }: Point) => ({ lat: Number(rounded(lat)), lng: Number(rounded(lng)) });
const idOf = (record: Values, key: string) => (record[key] ? String(record[key]) : undefined);
const photoOf = (record: Values, id: string, none: '' | null = '') =>
  record[id] ? record['imageUrl'] : (record['imageUrl'] ?? none);

export const PLANTS: WaterAsset<FiltrationPlant> = {
  type: 'plant',
  name: 'Filtration Plant',
  title: 'Filtration Plants',
  path: 'filtration-plants',
  list: 'water-service/getFiltrationPlants',
  id: 'ws_fltr_plnt_id',
  nameOf: (plant) => plant.ws_fltr_plnt_nm || 'Filtration Plant',
  about: (plant) => [capacity(plant), locationRow(plant)],
  aboutAtHome: (plant) => [capacity(plant), locationRow(plant)],
  aboutInList: (plant) => [capacity(plant), latLng(plant, rounded)],
  empty: 'Add your first filtration plant to get started with water management',
  notFound: 'Plant not found',
  feeds: { type: 'tank', count: (number) => `${number} OHTs` },
  fields: [{ key: 'ws_fltr_plnt_nm', label: 'Name', required: 'Name is required' }, CAPACITY],
  request: (plant) => [
    'water-service/addFiltrationPlant',
    {
      ws_fltr_plnt_nm: plant['ws_fltr_plnt_nm'],
      ws_fltr_plnt_lat: asNumber(plant['lat']),
      ws_fltr_plnt_lng: asNumber(plant['lng']),
      ws_fltr_plnt_cap: asNumber(plant['cpcty_ct']),
      ws_fltr_plnt_img: photoOf(plant, 'ws_fltr_plnt_id', null),
      capacity: asNumber(plant['cpcty_ct']),
      plnt_id: idOf(plant, 'ws_fltr_plnt_id'),
    },
  ],
};

export const TANKS: WaterAsset<OverheadTank> = {
  type: 'tank',
  name: 'Overhead Tank',
  title: 'Overhead Tanks',
  path: 'overhead-tanks',
  list: 'water-service/getOverheadTanks',
  id: 'ws_oht_id',
  nameOf: (tank) => tank.ws_oht_nm || 'Overhead Tank',
  about: (tank) => [['Connected to', tank.ws_fltr_plnt_nm], capacity(tank), locationRow(tank)],
  aboutAtHome: (tank) => [['Connected to', tank.ws_fltr_plnt_nm]],
  aboutInList: (tank) => [['Connected to', tank.ws_fltr_plnt_nm], capacity(tank)],
  empty: 'Add your first overhead tank to distribute water from filtration plants',
  after: PLANTS as WaterAsset<never>,
  before: 'You need to create a filtration plant first',
  notFound: 'Tank not found',
  feeds: { type: 'terminal', count: (number) => `Terminals: ${number}/${MAX_TERMINALS}` },
  distance: (km) => `Distance from plant: ${km} km`,
  fields: [
    { key: 'ws_oht_nm', label: 'Name', placeholder: 'Enter tank name', required: 'Name is required' },
    CAPACITY,
    {
      key: 'ws_fltr_plnt_id',
      label: 'Filtration plant',
      placeholder: 'Select a plant',
      kind: 'choice',
      required: 'Filtration plant is required',
    },
  ],
  hangsOn: ({ ws_fltr_plnt_id: id, ws_fltr_plnt_nm: name = '–' }) => ({ ws_fltr_plnt_id: { id, name } }),
  lists: [{ field: 'ws_fltr_plnt_id', rte: PLANTS.list, id: 'ws_fltr_plnt_id', name: 'ws_fltr_plnt_nm' }],
  request: (tank) => [
    'water-service/addOverheadTank',
    {
      name: tank['ws_oht_nm'],
      ws_fltr_plnt_id: tank['ws_fltr_plnt_id'],
      lat: asNumber(tank['lat']),
      lng: asNumber(tank['lng']),
      imageUrl: photoOf(tank, 'ws_oht_id'),
      capacity: asNumber(tank['cpcty_ct']),
      tank_id: idOf(tank, 'ws_oht_id'),
    },
  ],
};

const tankIn = ({ ws_oht_nm, ws_fltr_plnt_nm }: Pick<ConsumerTerminal, 'ws_oht_nm' | 'ws_fltr_plnt_nm'>) =>
  `${ws_oht_nm || '–'} (${ws_fltr_plnt_nm ?? ''})`;

export const TERMINALS: WaterAsset<ConsumerTerminal> = {
  type: 'terminal',
  name: 'Consumer Terminal',
  title: 'Consumer Terminals',
  path: 'consumer-terminals',
  list: 'water-service/getConsumerTerminals',
  id: 'ws_ct_id',
  nameOf: ({ hshld_nu }) => (hshld_nu ? `House #${hshld_nu}` : '–'),
  about: (terminal) => [
    ['Connected to OHT', terminal.ws_oht_nm],
    ['Filtration Plant', terminal.ws_fltr_plnt_nm],
    locationRow(terminal),
  ],
  aboutAtHome: (terminal) => [['Connected to OHT', terminal.ws_oht_nm]],
  aboutInList: (terminal) => [
    ['Connected to', terminal.ws_oht_nm],
    ['Filtration Plant', terminal.ws_fltr_plnt_nm],
    latLng(terminal),
  ],
  empty: 'Add your first consumer terminal to connect end users to the water network',
  after: TANKS as WaterAsset<never>,
  before: 'You need to create an overhead tank first',
  notFound: 'Terminal not found',
  fields: [
    { key: 'hshld_nu', label: 'House number', required: 'House number is required' },
    {
      key: 'ws_oht_id',
      label: 'Overhead tank',
      placeholder: 'Select a tank',
      kind: 'choice',
      required: 'Overhead tank is required',
    },
  ],
  hangsOn: (terminal) => ({ ws_oht_id: { id: terminal.ws_oht_id, name: tankIn(terminal) } }),
  lists: [
    {
      field: 'ws_oht_id',
      rte: TANKS.list,
      id: 'ws_oht_id',
      name: tankIn,
    },
  ],
  decides: 'ws_oht_id',
  refused: ({ ws_oht_id, ws_ct_id }, terminals) => {
    const others = terminals.filter(
      (it) => sameId(it.ws_oht_id, ws_oht_id) && !sameId(it.ws_ct_id, ws_ct_id),
    );
    return others.length < MAX_TERMINALS
      ? undefined
      : 'This overhead tank already has 3 terminals. Please select another tank.';
  },
  request: (terminal) => [
    'water-service/addConsumerTerminal',
    {
      houseNumber: terminal['hshld_nu'],
      ws_oht_id: terminal['ws_oht_id'],
      lat: asNumber(terminal['lat']),
      lng: asNumber(terminal['lng']),
      imageUrl: photoOf(terminal, 'ws_ct_id'),
      terminalId: idOf(terminal, 'ws_ct_id'),
    },
  ],
};

/** Returns the form to add or change an asset. `known`: the plants or tanks that can feed it. */
export function formOf<Row extends object>(
  asset: WaterAsset<Row>,
  record: Values,
  known?: readonly Values[],
): RecordForm {
  const id = record[asset.id];
  const photo = record['imageUrl'] as string | undefined;
  const name = asset.name.toLowerCase();
  return {
    // On each plant's screen, a new tank has its own draft.
    name: `${asset.type} ${id ?? `new ${asset.after && !known ? record[asset.after.id] : ''}`}`,
    heading: `${id ? 'Edit' : 'Add'} ${asset.name}`,
    submitLabel: `${id ? 'Update' : 'Create'} ${asset.name}`,
    record,
    existingPhotos: photo ? [{ url: photo }] : [],
    fields: asset.fields,
    optionLists: asset.lists?.map((list) => ({ ...list, options: known })),
    currentOptions: id ? asset.hangsOn?.(record as Row) : undefined,
    photos: [{ caption: `${asset.name} Image`, photo: 'imageUrl' }],
    photoTexts: { take: photo ? 'Change Image' : 'Capture Image', change: 'Change Image' },
    request: asset.request,
    texts: {
      photoTaken: 'Image captured successfully',
      noPhoto: 'No image selected',
      overlayText: `${id ? 'Updating' : 'Creating'} ${asset.type}...`,
      done: `${asset.name[0]}${name.slice(1)} ${id ? 'updated' : 'created'} successfully`,
      doneMs: 7000,
      dismiss: true,
      ms: 3000,
      failed: `Failed to ${id ? 'update' : 'add'} ${name}. Please contact the administrator.`,
    },
  };
}

export const addressOf = ({ path }: { path: string }) => `/water-service/${path}`;
