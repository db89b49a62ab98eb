declare const SERVER_ORIGIN: string;
declare const TILE_URL: string;
declare const TILE_CREDIT: string;
declare const SATELLITE_URL: string;
declare const COLLECTION_ORIGIN: string;
declare const PHOTOS_ORIGIN: string;
declare const SCREENS: Record<string, string>;
declare const PUSH_NOTICES: boolean;
declare const APP_STORE_ID: string;

/** Scheme and host of the municipal server. A build without the setting talks to the host that serves it. */
const origin = SERVER_ORIGIN || location.origin;

/** What a build can be told, see `define` in angular.json. */
export const settings = {
  origin,
  /** The app's id at the server. */
  app_id: 1000005,
  /** Scheme and host of photos whose addresses don't lead to the server itself. */
  photos: PHOTOS_ORIGIN,
  /** Where map pictures come from, by zoom, column and row; `{s}` goes from 0 to 3. */
  tiles: TILE_URL || `${origin}/tiles/{z}/{x}/{y}.svg`,
  /** What stands on a street map for those who made it; may hold links. */
  tileCredit: TILE_CREDIT,
  /** The same from above. */
  satellite: SATELLITE_URL || `${origin}/tiles/satellite/{z}/{x}/{y}.svg`,
  /** Scheme, host and port of the server that keeps the scans of the collection. */
  collection: COLLECTION_ORIGIN || origin,
  /** The app's own addresses of screens that the server names otherwise. */
  screens: SCREENS,
  /** Whether the phones' projects are set up for push notices: without their key files an app ends there. */
  pushNotices: PUSH_NOTICES,
  /** The app's number in the iPhones' store. */
  appStoreId: APP_STORE_ID,
};
