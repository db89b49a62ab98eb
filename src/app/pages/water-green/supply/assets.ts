import type { Point } from '@app/providers/position/point';
import { sameId } from '@app/providers/compare';
import { toNumberIfPossible } from '@app/providers/legacy-values';
import type { OptionList, RecordForm } from '@app/town/record-form/record-form';
import type { Field, Option, Values } from '@app/ui/fields/fields';
import type { LabelRow } from '@app/ui/label-rows/label-rows.component';
import type { ConsumerTerminal, EntityType, FiltrationPlant, OverheadTank } from './water.records';

/**
 * Configuration of one kind of asset of the water supply. `PLANTS` feed `TANKS`, and these feed `TERMINALS`, the taps
 * of households.
 */
export interface WaterAssetKind<Row extends object = Record<string, unknown>> {
  type: EntityType;
  name: string;
  title: string;
  /** last part of the list's address in the app */
  path: string;
  /** server route that lists the assets */
  list: string;
  id: keyof Row & string;
  nameOf: (row: Row) => string;
  detailRows: (row: Row) => LabelRow[];
  startScreenRows: (row: Row) => LabelRow[];
  listRows: (row: Row) => LabelRow[];
  /** text on the first screen while there is no such asset */
  emptyText: string;
  /** the kind of asset that this one feeds: a plant feeds tanks */
  fedKind?: { type: EntityType; describeCount: (number: number) => string };
  /** returns a text with the distance to the plant or tank that feeds it */
  describeDistance?: (km: string) => string;
  fields: readonly Field[];
  optionLists?: readonly OptionList[];
  /** returns the plant or tank that feeds the asset */
  feederOption?: (row: Row) => Readonly<Record<string, Option>>;
  /** the kind of asset that must exist first: a tank needs a plant */
  feederKind?: WaterAssetKind<never>;
  /** text to show if there is no such asset yet */
  missingFeederText?: string;
  notFoundText: string;
  /** returns an error text, for example if the chosen tank already feeds three households */
  findRefusalReason?: (record: Values, rows: readonly Row[]) => string | undefined;
  /** key of a field. Whenever it changes, the form calls `findRefusalReason` */
  checkedFieldKey?: string;
  request: (record: Values) => readonly [rte: string, body: object];
}

const CAPACITY_FIELD: Field = {
  key: 'cpcty_ct',
  label: 'Capacity (Enter in kiloliters)',
  placeholder: 'Enter capacity in KL',
  kind: 'number',
  min: Number.MIN_VALUE,
  outOfRangeMessage: 'Capacity must be greater than 0',
  required: 'Capacity is required',
};
const MAX_TERMINALS = 3;

type OptionalPoint = Partial<Point>;
const formatDegrees = (degrees: number) => Number(degrees).toFixed(6);
export const formatPoint = ({ lat, lng }: OptionalPoint) =>
  lat && lng ? `${formatDegrees(lat)}, ${formatDegrees(lng)}` : '';
const toLocationRow = (at: OptionalPoint): LabelRow => ['Location', formatPoint(at)];
const toLatLngRow = ({ lat, lng }: OptionalPoint, format: (degrees: number) => string = String): LabelRow => [
  'Lat',
  lat && lng ? `${format(lat)}, Lng: ${format(lng)}` : '',
];
/** Adds the unit to a capacity. Some old records already contain it. */
const toCapacityRow = ({ cpcty_ct }: { cpcty_ct?: number | string | null }): LabelRow => [
  'Capacity',
  /\d$/.test(`${cpcty_ct}`) ? `${cpcty_ct} KL` : cpcty_ct,
];
/** Rounds a location to 6 decimals: no phone is more exact. */
export const roundPoint = ({ lat, lng }: Point) => ({
  lat: Number(formatDegrees(lat)),
  lng: Number(formatDegrees(lng)),
});
const idOf = (record: Values, key: string) => (record[key] ? String(record[key]) : undefined);
const photoOf = (record: Values, id: string, missingValue: '' | null = '') =>
  record[id] ? record['imageUrl'] : (record['imageUrl'] ?? missingValue);

export const PLANTS: WaterAssetKind<FiltrationPlant> = {
  type: 'plant',
  name: 'Filtration Plant',
  title: 'Filtration Plants',
  path: 'filtration-plants',
  list: 'water-service/getFiltrationPlants',
  id: 'ws_fltr_plnt_id',
  nameOf: (plant) => plant.ws_fltr_plnt_nm || 'Filtration Plant',
  detailRows: (plant) => [toCapacityRow(plant), toLocationRow(plant)],
  startScreenRows: (plant) => [toCapacityRow(plant), toLocationRow(plant)],
  listRows: (plant) => [toCapacityRow(plant), toLatLngRow(plant, formatDegrees)],
  emptyText: 'Add your first filtration plant to get started with water management',
  notFoundText: 'Plant not found',
  fedKind: { type: 'tank', describeCount: (number) => `${number} OHTs` },
  fields: [{ key: 'ws_fltr_plnt_nm', label: 'Name', required: 'Name is required' }, CAPACITY_FIELD],
  request: (plant) => [
    'water-service/addFiltrationPlant',
    {
      ws_fltr_plnt_nm: plant['ws_fltr_plnt_nm'],
      ws_fltr_plnt_lat: toNumberIfPossible(plant['lat']),
      ws_fltr_plnt_lng: toNumberIfPossible(plant['lng']),
      ws_fltr_plnt_cap: toNumberIfPossible(plant['cpcty_ct']),
      ws_fltr_plnt_img: photoOf(plant, 'ws_fltr_plnt_id', null),
      capacity: toNumberIfPossible(plant['cpcty_ct']),
      plnt_id: idOf(plant, 'ws_fltr_plnt_id'),
    },
  ],
};

export const TANKS: WaterAssetKind<OverheadTank> = {
  type: 'tank',
  name: 'Overhead Tank',
  title: 'Overhead Tanks',
  path: 'overhead-tanks',
  list: 'water-service/getOverheadTanks',
  id: 'ws_oht_id',
  nameOf: (tank) => tank.ws_oht_nm || 'Overhead Tank',
  detailRows: (tank) => [['Connected to', tank.ws_fltr_plnt_nm], toCapacityRow(tank), toLocationRow(tank)],
  startScreenRows: (tank) => [['Connected to', tank.ws_fltr_plnt_nm]],
  listRows: (tank) => [['Connected to', tank.ws_fltr_plnt_nm], toCapacityRow(tank)],
  emptyText: 'Add your first overhead tank to distribute water from filtration plants',
  feederKind: PLANTS as WaterAssetKind<never>,
  missingFeederText: 'You need to create a filtration plant first',
  notFoundText: 'Tank not found',
  fedKind: { type: 'terminal', describeCount: (number) => `Terminals: ${number}/${MAX_TERMINALS}` },
  describeDistance: (km) => `Distance from plant: ${km} km`,
  fields: [
    { key: 'ws_oht_nm', label: 'Name', placeholder: 'Enter tank name', required: 'Name is required' },
    CAPACITY_FIELD,
    {
      key: 'ws_fltr_plnt_id',
      label: 'Filtration plant',
      placeholder: 'Select a plant',
      kind: 'choice',
      required: 'Filtration plant is required',
    },
  ],
  feederOption: ({ ws_fltr_plnt_id: id, ws_fltr_plnt_nm: name = '–' }) => ({ ws_fltr_plnt_id: { id, name } }),
  optionLists: [
    { field: 'ws_fltr_plnt_id', rte: PLANTS.list, id: 'ws_fltr_plnt_id', name: 'ws_fltr_plnt_nm' },
  ],
  request: (tank) => [
    'water-service/addOverheadTank',
    {
      name: tank['ws_oht_nm'],
      ws_fltr_plnt_id: tank['ws_fltr_plnt_id'],
      lat: toNumberIfPossible(tank['lat']),
      lng: toNumberIfPossible(tank['lng']),
      imageUrl: photoOf(tank, 'ws_oht_id'),
      capacity: toNumberIfPossible(tank['cpcty_ct']),
      tank_id: idOf(tank, 'ws_oht_id'),
    },
  ],
};

const describeTank = ({
  ws_oht_nm,
  ws_fltr_plnt_nm,
}: Pick<ConsumerTerminal, 'ws_oht_nm' | 'ws_fltr_plnt_nm'>) =>
  `${ws_oht_nm || '–'} (${ws_fltr_plnt_nm ?? ''})`;

export const TERMINALS: WaterAssetKind<ConsumerTerminal> = {
  type: 'terminal',
  name: 'Consumer Terminal',
  title: 'Consumer Terminals',
  path: 'consumer-terminals',
  list: 'water-service/getConsumerTerminals',
  id: 'ws_ct_id',
  nameOf: ({ hshld_nu }) => (hshld_nu ? `House #${hshld_nu}` : '–'),
  detailRows: (terminal) => [
    ['Connected to OHT', terminal.ws_oht_nm],
    ['Filtration Plant', terminal.ws_fltr_plnt_nm],
    toLocationRow(terminal),
  ],
  startScreenRows: (terminal) => [['Connected to OHT', terminal.ws_oht_nm]],
  listRows: (terminal) => [
    ['Connected to', terminal.ws_oht_nm],
    ['Filtration Plant', terminal.ws_fltr_plnt_nm],
    toLatLngRow(terminal),
  ],
  emptyText: 'Add your first consumer terminal to connect end users to the water network',
  feederKind: TANKS as WaterAssetKind<never>,
  missingFeederText: 'You need to create an overhead tank first',
  notFoundText: 'Terminal not found',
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
  feederOption: (terminal) => ({ ws_oht_id: { id: terminal.ws_oht_id, name: describeTank(terminal) } }),
  optionLists: [
    {
      field: 'ws_oht_id',
      rte: TANKS.list,
      id: 'ws_oht_id',
      name: describeTank,
    },
  ],
  checkedFieldKey: 'ws_oht_id',
  findRefusalReason: ({ ws_oht_id, ws_ct_id }, terminals) => {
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
      lat: toNumberIfPossible(terminal['lat']),
      lng: toNumberIfPossible(terminal['lng']),
      imageUrl: photoOf(terminal, 'ws_ct_id'),
      terminalId: idOf(terminal, 'ws_ct_id'),
    },
  ],
};

/** Returns the form to add or change an asset. `feeders`: the plants or tanks that can feed it. */
export function createAssetForm<Row extends object>(
  kind: WaterAssetKind<Row>,
  record: Values,
  feeders?: readonly Values[],
): RecordForm {
  const id = record[kind.id];
  const photo = record['imageUrl'] as string | undefined;
  const name = kind.name.toLowerCase();
  return {
    // On each plant's screen, a new tank has its own draft.
    name: `${kind.type} ${id ?? `new ${kind.feederKind && !feeders ? record[kind.feederKind.id] : ''}`}`,
    heading: `${id ? 'Edit' : 'Add'} ${kind.name}`,
    submitLabel: `${id ? 'Update' : 'Create'} ${kind.name}`,
    record,
    existingPhotos: photo ? [{ url: photo }] : [],
    fields: kind.fields,
    optionLists: kind.optionLists?.map((list) => ({ ...list, options: feeders })),
    currentOptions: id ? kind.feederOption?.(record as Row) : undefined,
    photos: [{ caption: `${kind.name} Image`, photo: 'imageUrl' }],
    photoTexts: { take: photo ? 'Change Image' : 'Capture Image', change: 'Change Image' },
    request: kind.request,
    texts: {
      photoTaken: 'Image captured successfully',
      noPhoto: 'No image selected',
      overlayText: `${id ? 'Updating' : 'Creating'} ${kind.type}...`,
      done: `${kind.name[0]}${name.slice(1)} ${id ? 'updated' : 'created'} successfully`,
      doneMs: 7000,
      hasDismissButton: true,
      messageMs: 3000,
      failed: `Failed to ${id ? 'update' : 'add'} ${name}. Please contact the administrator.`,
    },
  };
}

export const addressOf = ({ path }: { path: string }) => `/water-service/${path}`;
