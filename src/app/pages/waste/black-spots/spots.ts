import { isSet } from '@app/providers/same';
import { Point } from '@app/providers/position/point';
import { Spot, SpotRow, SpotsCard } from './black-spots.records';

const isApproved = ({ hndlr_tx }: SpotRow) => hndlr_tx === 'Aprvd';

/** Which of all spots a card means, where the server may not know its key. */
export const MEANT: Partial<Record<SpotsCard, (spot: SpotRow) => boolean>> = {
  Active: isApproved,
  Green: ({ grn_ts }) => !!grn_ts,
  Attended: ({ sbmt_in }) => isSet(sbmt_in),
  Pending: (spot) => isApproved(spot) && !isSet(spot.sbmt_in),
};

export type Grouping = 'road' | 'category';

/** Spots of one road or one category. */
export interface SpotGroup {
  id: unknown;
  name: string;
  spots: Spot[];
  /** how many of them were inspected today */
  inspected: number;
}

const KEYS = {
  road: { id: 'rd_id', name: 'rd_nm' },
  category: { id: 'blck_spt_ctgry_id', name: 'blck_spt_ctgry_nm' },
} as const;

function gathered<T>(rows: readonly T[], keyOf: (row: T) => unknown): T[][] {
  const groups = new Map<unknown, T[]>();
  for (const row of rows) {
    const group = groups.get(keyOf(row));
    if (group) group.push(row);
    else groups.set(keyOf(row), [row]);
  }
  return [...groups.values()];
}

/** One row for each spot, with its photos; the latest first. */
export function spotsOf(rows: readonly SpotRow[]): Spot[] {
  return gathered(rows, ({ blck_spt_id }) => blck_spt_id)
    .map((its) => ({
      ...its[0],
      images: its.flatMap(({ imge_url_tx }) => (imge_url_tx ? [{ url: imge_url_tx }] : [])),
    }))
    .sort((a, b) => b.blck_spt_id - a.blck_spt_id);
}

/** The group with the latest spot comes first. */
export function groupsOf(spots: readonly Spot[], by: Grouping): SpotGroup[] {
  const { id, name } = KEYS[by];
  return gathered(spots, (spot) => spot[id]).map((its) => ({
    id: its[0][id],
    name: its[0][name],
    spots: its,
    inspected: its.filter(({ sbmt_in }) => isSet(sbmt_in)).length,
  }));
}

/**
 * The outline of a ward, `POLYGON((80.62 16.5, 80.63 16.51))`: longitudes come first. None when the text has
 * another form.
 */
export function parseWardOutline(text: string | null | undefined): Point[] {
  const [, inner] = /^POLYGON\(\((.*)\)\)$/.exec(text ?? '') ?? [];
  const points = (inner ?? '').split(', ').map((point) => {
    const [lng, lat] = point.split(' ').map((it) => (it ? Number(it) : NaN));
    return { lat, lng };
  });
  return points.every(({ lat, lng }) => Number.isFinite(lat) && Number.isFinite(lng)) ? points : [];
}

/** A way for reading: 245.30 m, 1.25 km. */
export function writtenDistance(metres: number): string {
  return metres < 1000 ? `${metres.toFixed(2)} m` : `${(metres / 1000).toFixed(2)} km`;
}
