import { Point, distance } from '@app/providers/position/point';

/** The corners of a plot, in their order. */
export type Outline = [lat: number, lng: number][];

/** A point on a plane: in pixels of the map, or in metres. */
interface PlanePoint {
  x: number;
  y: number;
}
type Side = readonly [PlanePoint, PlanePoint];

/** Distance in pixels at which a corner snaps to a neighbour's wall. */
const SNAP_PX = 15;
/** At this zoom level, a pixel is about half a metre. */
const MEASURING_ZOOM = 18;
/** Neighbours share walls: a plot may reach this many pixels into another one. */
const ALLOWED_OVERLAP_PX = 1;

export const toPoints = (outline: Outline): Point[] => outline.map(([lat, lng]) => ({ lat, lng }));
export const toOutline = (points: Point[]): Outline => points.map(({ lat, lng }) => [lat, lng]);

/** Reads the server's outline, which may be JSON text. Returns `[]` if it is invalid. */
export function parseOutline(stored: unknown): Point[] {
  try {
    const pairs: unknown = typeof stored === 'string' ? JSON.parse(stored) : stored;
    if (!Array.isArray(pairs)) return [];
    const isPair = (it: unknown) => Array.isArray(it) && it.length >= 2 && it.every(Number.isFinite);
    return pairs.length > 2 && pairs.every(isPair) ? toPoints(pairs as Outline) : [];
  } catch {
    return [];
  }
}

/** Rounds the coordinates: the server may store fewer decimals. */
export const roundCoordinates = (points: Point[]): Outline =>
  points.map(({ lat, lng }) => [Number(lat.toFixed(6)), Number(lng.toFixed(6))]);

function toPixel({ lat, lng }: Point, zoom: number): PlanePoint {
  const world = 256 * 2 ** zoom;
  const sine = Math.sin((lat * Math.PI) / 180);
  return {
    x: world * (lng / 360 + 0.5),
    y: world * (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)),
  };
}

function fromPixel({ x, y }: PlanePoint, zoom: number): Point {
  const world = 256 * 2 ** zoom;
  const up = Math.exp((0.5 - y / world) * 2 * Math.PI);
  return { lat: (Math.atan(up) * 360) / Math.PI - 90, lng: (x / world - 0.5) * 360 };
}

const midpoint = (a: PlanePoint, b: PlanePoint): PlanePoint => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
const distancePx = (a: PlanePoint, b: PlanePoint) => Math.hypot(a.x - b.x, a.y - b.y);

function sidesOf<T>(corners: T[]): (readonly [T, T])[] {
  return corners.map((corner, i) => [corner, corners[(i + 1) % corners.length]] as const);
}

function nearestPointOnSide([from, to]: Side, point: PlanePoint): PlanePoint {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const square = dx * dx + dy * dy;
  if (!square) return from;
  const t = Math.min(1, Math.max(0, ((point.x - from.x) * dx + (point.y - from.y) * dy) / square));
  return { x: from.x + t * dx, y: from.y + t * dy };
}

function nearestPointOnSides(
  sides: Side[],
  from: PlanePoint,
): { point: PlanePoint; gap: number } | undefined {
  let best: { point: PlanePoint; gap: number } | undefined;
  for (const side of sides) {
    const point = nearestPointOnSide(side, from);
    const gap = distancePx(point, from);
    if (!best || gap < best.gap) best = { point, gap };
  }
  return best;
}

function isWithin({ x, y }: PlanePoint, corners: PlanePoint[]): boolean {
  const crossed = sidesOf(corners).filter(
    ([a, b]) => a.y > y !== b.y > y && x < a.x + ((b.x - a.x) * (y - a.y)) / (b.y - a.y),
  );
  return crossed.length % 2 === 1;
}

const isClearlyWithin = (point: PlanePoint, corners: PlanePoint[]) =>
  isWithin(point, corners) && nearestPointOnSides(sidesOf(corners), point)!.gap > ALLOWED_OVERLAP_PX;

/** Whether a point is inside a plot, not just on its outline. */
export function isInside(point: Point, plot: Point[]): boolean {
  return isClearlyWithin(
    toPixel(point, MEASURING_ZOOM),
    plot.map((it) => toPixel(it, MEASURING_ZOOM)),
  );
}

/** Moves a corner that is close to a neighbour's plot, or inside it, onto the nearest wall. */
export function snapToWalls(point: Point, neighbours: Point[][], zoom: number): Point {
  const pixel = toPixel(point, zoom);
  const plots = neighbours.map((plot) => plot.map((it) => toPixel(it, zoom)));
  const nearest = nearestPointOnSides(plots.flatMap(sidesOf), pixel);
  if (!nearest || (nearest.gap > SNAP_PX && !plots.some((plot) => isWithin(pixel, plot)))) return point;
  return fromPixel(nearest.point, zoom);
}

/** Cuts a side where it crosses the sides of another plot (`others`). */
function splitSide([from, to]: Side, others: Side[]): Side[] {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const cuts = others.flatMap(([a, b]) => {
    const across = dx * (b.y - a.y) - dy * (b.x - a.x);
    const t = ((a.x - from.x) * (b.y - a.y) - (a.y - from.y) * (b.x - a.x)) / across;
    return t > 0 && t < 1 ? [t] : [];
  });
  const ends = [0, ...cuts.sort((a, b) => a - b), 1].map((t) => ({ x: from.x + t * dx, y: from.y + t * dy }));
  return ends.slice(1).map((end, i) => [ends[i], end]);
}

/** Returns a point inside a shape: the middle of its widest part, at half its height. */
function findInnerPoint(corners: PlanePoint[]): PlanePoint {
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

const hasSideInside = (plot: PlanePoint[], other: PlanePoint[]) =>
  sidesOf(plot).some((side) =>
    splitSide(side, sidesOf(other)).some((piece) => isClearlyWithin(midpoint(...piece), other)),
  );

/** Whether two plots overlap. Sharing a wall or a corner doesn't count. */
export function plotsOverlap(plot: Point[], other: Point[]): boolean {
  if (plot.length < 3 || other.length < 3) return false;
  const [a, b] = [plot, other].map((it) => it.map((point) => toPixel(point, MEASURING_ZOOM)));
  return hasSideInside(a, b) || hasSideInside(b, a) || isClearlyWithin(findInnerPoint(a), b);
}

/** Returns a plot's corners in metres from `origin`. */
function toMetres(plot: Point[], origin: Point): PlanePoint[] {
  const metres = (degrees: number) => (degrees * Math.PI * 6_378_137) / 180;
  return plot.map(({ lat, lng }) => ({
    x: metres(lng - origin.lng) * Math.cos((origin.lat * Math.PI) / 180),
    y: metres(lat - origin.lat),
  }));
}

/** Returns a shape's area: negative if the corners are in clockwise order. */
const signedArea = (corners: PlanePoint[]) =>
  sidesOf(corners).reduce((sum, [a, b]) => sum + a.x * b.y - b.x * a.y, 0) / 2;

/** Returns a positive number if the point is left of the line, a negative one if it is right. */
const crossProduct = ([from, to]: Side, { x, y }: PlanePoint) =>
  (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x);

/** Whether an outline is unusable: its sides cross, or it has no area. */
export function hasCrossingSides(plot: Point[]): boolean {
  const sides = sidesOf(toMetres(plot, plot[0]));
  const splits = (line: Side, [a, b]: Side) => crossProduct(line, a) * crossProduct(line, b) < 0;
  return !areaOf(plot) || sides.some((a, i) => sides.slice(i + 2).some((b) => splits(a, b) && splits(b, a)));
}

/** Returns the part of a shape on the left of a line. */
function clipShape(shape: PlanePoint[], line: Side): PlanePoint[] {
  return sidesOf(shape).flatMap(([a, b]) => {
    const [from, to] = [crossProduct(line, a), crossProduct(line, b)];
    const t = from / (from - to);
    const crossing = from * to < 0 ? [{ x: a.x + t * (b.x - a.x), y: a.y + t * (b.y - a.y) }] : [];
    return from >= 0 ? [a, ...crossing] : crossing;
  });
}

/** Returns the area that two plots share, in square metres. */
function overlapAreaOf(plot: Point[], other: Point[]): number {
  const trianglesOf = (shape: Point[]) => {
    const [first, ...corners] = toMetres(shape, other[0]);
    return corners.slice(1).map((corner, i) => [first, corners[i], corner]);
  };
  const shared = trianglesOf(plot).flatMap((a) =>
    trianglesOf(other).map((b) => {
      const turn = Math.sign(signedArea(b));
      return turn * signedArea(sidesOf(turn < 0 ? b.toReversed() : b).reduce(clipShape, a));
    }),
  );
  return roundToHundredths(Math.abs(shared.reduce((sum, area) => sum + area, 0)));
}

/** Whether the drawn outline covers more of a neighbour's plot than the stored outline (`storedPlot`) does. */
export const takesMoreLand = (plot: Point[], other: Point[], storedPlot: Point[] = []) =>
  plotsOverlap(plot, other) && overlapAreaOf(plot, other) > overlapAreaOf(storedPlot, other);

const roundToHundredths = (value: number) => Math.round(value * 100) / 100;

export function centreOf(plot: Point[]): Point {
  const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
  return { lat: mean(plot.map(({ lat }) => lat)), lng: mean(plot.map(({ lng }) => lng)) };
}

/** Returns each wall with its length in metres. */
export function wallsOf(plot: Point[]) {
  return sidesOf(plot).map((corners) => ({ corners, length: roundToHundredths(distance(...corners)) }));
}

/** Returns the length of all walls together, in metres. */
export function perimeterOf(plot: Point[]): number {
  return roundToHundredths(sidesOf(plot).reduce((sum, [a, b]) => sum + distance(a, b), 0));
}

/** Returns the highest zoom level at which a small phone shows the whole outline. */
export const zoomFor = (perimeter: number) =>
  perimeter ? Math.min(20, 20 - Math.ceil(Math.log2(perimeter / 100))) : 18;

/** In square metres. */
export function areaOf(plot: Point[]): number {
  return plot.length < 3 ? 0 : roundToHundredths(Math.abs(signedArea(toMetres(plot, plot[0]))));
}
