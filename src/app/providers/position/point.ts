/** A point on the map, in degrees. */
export interface Point {
  lat: number;
  lng: number;
}

/** Where a record lies. The server sends numbers or their texts, and nothing or 0 where it doesn't know. */
export function pointOf(record: { lat?: unknown; lng?: unknown } | null | undefined): Point | undefined {
  const lat = Number(record?.lat);
  const lng = Number(record?.lng);
  return lat && lng && Math.abs(lat) <= 90 && Math.abs(lng) <= 180 ? { lat, lng } : undefined;
}

/** As the crow flies, in metres. */
export function distance(a: Point, b: Point): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180;
  const half = (from: number, to: number) => Math.sin(radians(to - from) / 2) ** 2;
  const sine = half(a.lat, b.lat) + Math.cos(radians(a.lat)) * Math.cos(radians(b.lat)) * half(a.lng, b.lng);
  return 2 * 6_371_000 * Math.asin(Math.sqrt(Math.min(1, sine)));
}
