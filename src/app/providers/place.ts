/** A point on the map, in degrees. */
export interface Place {
  lat: number;
  lng: number;
}

/** Where a record lies. The server sends numbers or their texts, and nothing or 0 where it doesn't know. */
export function placeOf(record: { lat?: unknown; lng?: unknown } | null | undefined): Place | undefined {
  const lat = Number(record?.lat);
  const lng = Number(record?.lng);
  return lat && lng && Math.abs(lat) <= 90 && Math.abs(lng) <= 180 ? { lat, lng } : undefined;
}
