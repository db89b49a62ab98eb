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
