import { isFlagSet } from '@app/providers/compare';
import { Point } from '@app/providers/position/point';
import { Spot, SpotRow, StatusCard } from './black-spots.records';

const isApproved = ({ hndlr_tx }: SpotRow) => hndlr_tx === 'Aprvd';

/** Filters for the cards above the list. The server itself only knows "Total" and "Rejected". */
export const CARD_FILTERS: Partial<Record<StatusCard, (spot: SpotRow) => boolean>> = {
  Active: isApproved,
  Green: ({ grn_ts }) => !!grn_ts,
  Attended: ({ sbmt_in }) => isFlagSet(sbmt_in),
  Pending: (spot) => isApproved(spot) && !isFlagSet(spot.sbmt_in),
};

export type Grouping = 'road' | 'category';

export interface SpotGroup {
  id: unknown;
  name: string;
  spots: Spot[];
  /** number of spots inspected today */
  inspectedCount: number;
}

const GROUP_KEYS = {
  road: { id: 'rd_id', name: 'rd_nm' },
  category: { id: 'blck_spt_ctgry_id', name: 'blck_spt_ctgry_nm' },
} as const;

function groupBy<T>(rows: readonly T[], keyOf: (row: T) => unknown): T[][] {
  const groups = new Map<unknown, T[]>();
  for (const row of rows) {
    const group = groups.get(keyOf(row));
    if (group) group.push(row);
    else groups.set(keyOf(row), [row]);
  }
  return [...groups.values()];
}

/** Combines each spot's rows, which have one photo each. The latest spots come first. */
export function combineRows(rows: readonly SpotRow[]): Spot[] {
  return groupBy(rows, ({ blck_spt_id }) => blck_spt_id)
    .map((spotRows) => ({
      ...spotRows[0],
      images: spotRows.flatMap(({ imge_url_tx }) => (imge_url_tx ? [{ url: imge_url_tx }] : [])),
    }))
    .sort((a, b) => b.blck_spt_id - a.blck_spt_id);
}

export function groupSpots(spots: readonly Spot[], by: Grouping): SpotGroup[] {
  const { id, name } = GROUP_KEYS[by];
  return groupBy(spots, (spot) => spot[id]).map((group) => ({
    id: group[0][id],
    name: group[0][name],
    spots: group,
    inspectedCount: group.filter(({ sbmt_in }) => isFlagSet(sbmt_in)).length,
  }));
}

/** Parses a ward's outline, such as `POLYGON((80.62 16.5, 80.63 16.51))`. Longitudes come first. */
export function parseWardOutline(text: string | null | undefined): Point[] {
  const [, inner] = /^POLYGON\(\((.*)\)\)$/.exec(text ?? '') ?? [];
  const points = (inner ?? '').split(', ').map((point) => {
    const [lng, lat] = point.split(' ').map((it) => (it ? Number(it) : NaN));
    return { lat, lng };
  });
  return points.every(({ lat, lng }) => Number.isFinite(lat) && Number.isFinite(lng)) ? points : [];
}

export function formatDistance(metres: number): string {
  return metres < 1000 ? `${metres.toFixed(2)} m` : `${(metres / 1000).toFixed(2)} km`;
}
