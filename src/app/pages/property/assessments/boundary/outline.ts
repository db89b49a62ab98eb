import { Point, distance } from '@app/providers/position/point';

/** The corners of a plot in their order, as latitude and longitude. The last side leads back to the first. */
export type Outline = [lat: number, lng: number][];

/** A place on a map's picture, in pixels. */
interface Spot {
  x: number;
  y: number;
}
type Side = readonly [Spot, Spot];

/** How near to a neighbour's wall a corner is drawn onto it, in pixels of the map in sight. */
const SNAP = 15;
/** The zoom at whose pixels overlaps are measured, whatever the map shows just then: half a metre each. */
const MEASURED_AT = 18;
/** Neighbours share walls: so deep, in pixels, is still contact. */
const CONTACT = 1;

export const pointsOf = (outline: Outline): Point[] => outline.map(([lat, lng]) => ({ lat, lng }));
export const outlineOf = (points: Point[]): Outline => points.map(({ lat, lng }) => [lat, lng]);

/** As the server keeps it, also as a text; empty when that isn't one. */
export function readOutline(kept: unknown): Point[] {
  try {
    const pairs: unknown = typeof kept === 'string' ? JSON.parse(kept) : kept;
    if (!Array.isArray(pairs)) return [];
    const isPair = (it: unknown) => Array.isArray(it) && it.length >= 2 && it.every(Number.isFinite);
    return pairs.length > 2 && pairs.every(isPair) ? pointsOf(pairs as Outline) : [];
  } catch {
    return [];
  }
}

/** As far as places count: the server may keep less of them than a phone knows. */
export const rounded = (points: Point[]): Outline =>
  points.map(({ lat, lng }) => [Number(lat.toFixed(6)), Number(lng.toFixed(6))]);

function spotOf({ lat, lng }: Point, zoom: number): Spot {
  const world = 256 * 2 ** zoom;
  const sine = Math.sin((lat * Math.PI) / 180);
  return {
    x: world * (lng / 360 + 0.5),
    y: world * (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)),
  };
}

function placeOf({ x, y }: Spot, zoom: number): Point {
  const world = 256 * 2 ** zoom;
  const up = Math.exp((0.5 - y / world) * 2 * Math.PI);
  return { lat: (Math.atan(up) * 360) / Math.PI - 90, lng: (x / world - 0.5) * 360 };
}

const middle = (a: Spot, b: Spot): Spot => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
const apart = (a: Spot, b: Spot) => Math.hypot(a.x - b.x, a.y - b.y);

function sidesOf<T>(corners: T[]): (readonly [T, T])[] {
  return corners.map((corner, i) => [corner, corners[(i + 1) % corners.length]] as const);
}

function nearestOn([from, to]: Side, spot: Spot): Spot {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const square = dx * dx + dy * dy;
  if (!square) return from;
  const t = Math.min(1, Math.max(0, ((spot.x - from.x) * dx + (spot.y - from.y) * dy) / square));
  return { x: from.x + t * dx, y: from.y + t * dy };
}

/** The nearest place on any of the sides. */
function nearestOf(sides: Side[], spot: Spot): { at: Spot; away: number } | undefined {
  let best: { at: Spot; away: number } | undefined;
  for (const side of sides) {
    const at = nearestOn(side, spot);
    const away = apart(at, spot);
    if (!best || away < best.away) best = { at, away };
  }
  return best;
}

function isIn({ x, y }: Spot, corners: Spot[]): boolean {
  const crossed = sidesOf(corners).filter(
    ([a, b]) => a.y > y !== b.y > y && x < a.x + ((b.x - a.x) * (y - a.y)) / (b.y - a.y),
  );
  return crossed.length % 2 === 1;
}

const isDeepIn = (spot: Spot, corners: Spot[]) =>
  isIn(spot, corners) && nearestOf(sidesOf(corners), spot)!.away > CONTACT;

/** Whether a point lies within a plot, further than its wall is thick. */
export function isInside(point: Point, plot: Point[]): boolean {
  return isDeepIn(
    spotOf(point, MEASURED_AT),
    plot.map((it) => spotOf(it, MEASURED_AT)),
  );
}

/** Where a corner comes to lie: on a neighbour's wall when it is near one or behind it, else where it is. */
export function snapped(point: Point, neighbours: Point[][], zoom: number): Point {
  const spot = spotOf(point, zoom);
  const plots = neighbours.map((plot) => plot.map((it) => spotOf(it, zoom)));
  const nearest = nearestOf(plots.flatMap(sidesOf), spot);
  if (!nearest || (nearest.away > SNAP && !plots.some((plot) => isIn(spot, plot)))) return point;
  return placeOf(nearest.at, zoom);
}

/** A side, cut wherever the line of a neighbour's side meets it: each piece is inside or outside as a whole. */
function piecesOf([from, to]: Side, others: Side[]): Side[] {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const cuts = others.flatMap(([a, b]) => {
    const across = dx * (b.y - a.y) - dy * (b.x - a.x);
    const t = ((a.x - from.x) * (b.y - a.y) - (a.y - from.y) * (b.x - a.x)) / across;
    return t > 0 && t < 1 ? [t] : [];
  });
  const ends = [0, ...cuts.sort((a, b) => a - b), 1].map((t) => ({ x: from.x + t * dx, y: from.y + t * dy }));
  return ends.slice(1).map((end, i) => [ends[i], end]);
}

/** Some place well within: the middle of the widest part at half height. */
function innerSpot(corners: Spot[]): Spot {
  const heights = corners.map((it) => it.y);
  const y = (Math.min(...heights) + Math.max(...heights)) / 2;
  const edges = sidesOf(corners)
    .filter(([a, b]) => a.y > y !== b.y > y)
    .map(([a, b]) => a.x + ((b.x - a.x) * (y - a.y)) / (b.y - a.y))
    .sort((a, b) => a - b);
  const spans = edges.flatMap((x, i) => (i % 2 ? [[edges[i - 1], x]] : []));
  const [left, right] = spans.sort((a, b) => b[1] - b[0] - (a[1] - a[0]))[0] ?? [corners[0].x, corners[0].x];
  return { x: (left + right) / 2, y };
}

const reachesInto = (plot: Spot[], other: Spot[]) =>
  sidesOf(plot).some((side) =>
    piecesOf(side, sidesOf(other)).some((piece) => isDeepIn(middle(...piece), other)),
  );

/** Whether two plots have ground in common. A shared wall or corner is none; a copy is. */
export function overlap(plot: Point[], other: Point[]): boolean {
  if (plot.length < 3 || other.length < 3) return false;
  const [a, b] = [plot, other].map((it) => it.map((point) => spotOf(point, MEASURED_AT)));
  return reachesInto(a, b) || reachesInto(b, a) || isDeepIn(innerSpot(a), b);
}

/** On a plane that touches the earth at a place, in metres from there. */
function flat(plot: Point[], at: Point): Spot[] {
  const metres = (degrees: number) => (degrees * Math.PI * 6_378_137) / 180;
  return plot.map(({ lat, lng }) => ({
    x: metres(lng - at.lng) * Math.cos((at.lat * Math.PI) / 180),
    y: metres(lat - at.lat),
  }));
}

/** Below 0 when the corners go round with the clock. */
const signedArea = (corners: Spot[]) =>
  sidesOf(corners).reduce((sum, [a, b]) => sum + a.x * b.y - b.x * a.y, 0) / 2;

/** How far to the left of a line: its sign tells the side. */
const leftOf = ([from, to]: Side, { x, y }: Spot) =>
  (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x);

/** Whether two sides cross, so that the outline goes round nothing. */
export function isCrossed(plot: Point[]): boolean {
  const sides = sidesOf(flat(plot, plot[0]));
  const parts = (line: Side, [a, b]: Side) => leftOf(line, a) * leftOf(line, b) < 0;
  return !areaOf(plot) || sides.some((a, i) => sides.slice(i + 2).some((b) => parts(a, b) && parts(b, a)));
}

/** What a line leaves of a shape on its left. */
function cut(shape: Spot[], line: Side): Spot[] {
  return sidesOf(shape).flatMap(([a, b]) => {
    const [from, to] = [leftOf(line, a), leftOf(line, b)];
    const t = from / (from - to);
    const crossing = from * to < 0 ? [{ x: a.x + t * (b.x - a.x), y: a.y + t * (b.y - a.y) }] : [];
    return from >= 0 ? [a, ...crossing] : crossing;
  });
}

/** The ground that two plots have in common, in square metres: that of the triangles that they are made up of. */
function sharedGround(plot: Point[], other: Point[]): number {
  const trianglesOf = (its: Point[]) => {
    const [first, ...corners] = flat(its, other[0]);
    return corners.slice(1).map((corner, i) => [first, corners[i], corner]);
  };
  const shared = trianglesOf(plot).flatMap((a) =>
    trianglesOf(other).map((b) => {
      const turn = Math.sign(signedArea(b));
      return turn * signedArea(sidesOf(turn < 0 ? b.toReversed() : b).reduce(cut, a));
    }),
  );
  return hundredths(Math.abs(shared.reduce((sum, area) => sum + area, 0)));
}

/** Whether a plot takes ground of another one. What the outline on record has taken already may stay. */
export const intrudes = (plot: Point[], other: Point[], onRecord: Point[] = []) =>
  overlap(plot, other) && sharedGround(plot, other) > sharedGround(onRecord, other);

const hundredths = (value: number) => Math.round(value * 100) / 100;

export function middleOf(plot: Point[]): Point {
  const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
  return { lat: mean(plot.map(({ lat }) => lat)), lng: mean(plot.map(({ lng }) => lng)) };
}

/** The walls, in metres, each with its corners. */
export function wallsOf(plot: Point[]) {
  return sidesOf(plot).map((corners) => ({ corners, length: hundredths(distance(...corners)) }));
}

/** All the way round, in metres. */
export function perimeterOf(plot: Point[]): number {
  return hundredths(sidesOf(plot).reduce((sum, [a, b]) => sum + distance(a, b), 0));
}

/** How near a map can be, 20 at most, to show an outline of this length whole on a small phone; 18 for a new one. */
export const zoomFor = (perimeter: number) =>
  perimeter ? Math.min(20, 20 - Math.ceil(Math.log2(perimeter / 100))) : 18;

/** In square metres. */
export function areaOf(plot: Point[]): number {
  return plot.length < 3 ? 0 : hundredths(Math.abs(signedArea(flat(plot, plot[0]))));
}
