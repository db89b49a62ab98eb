export interface Point {
  lat: number;
  lng: number;
}

/** The server sends null or 0 for unknown coordinates. */
export function pointOf(record: { lat?: unknown; lng?: unknown } | null | undefined): Point | undefined {
  const lat = Number(record?.lat);
  const lng = Number(record?.lng);
  return lat && lng && Math.abs(lat) <= 90 && Math.abs(lng) <= 180 ? { lat, lng } : undefined;
}

/** Returns the distance in metres. */
export function distance(a: Point, b: Point): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180;
  const haversine = (from: number, to: number) => Math.sin(radians(to - from) / 2) ** 2;
  const sine =
    haversine(a.lat, b.lat) + Math.cos(radians(a.lat)) * Math.cos(radians(b.lat)) * haversine(a.lng, b.lng);
  return 2 * 6_371_000 * Math.asin(Math.sqrt(Math.min(1, sine)));
}
