declare const SERVER_ORIGIN: string;
declare const TILE_URL: string;
declare const TILE_CREDIT: string;
declare const SATELLITE_URL: string;
declare const COLLECTION_ORIGIN: string;
declare const SCREENS: Record<string, string>;
declare const PUSH_NOTICES: boolean;
declare const APP_STORE_ID: string;

/** Scheme and host of the municipal server. Default: the host that serves the app. */
const origin = SERVER_ORIGIN || location.origin;

/** The app's settings. Those in capitals are set at build time: see `define` in angular.json. */
export const settings = {
  origin,
  /** The id by which the server knows this app. */
  app_id: 1000005,
  /** URL of the street map's tiles: `{z}` is the zoom, `{x}` the column, `{y}` the row, `{s}` a server from 0 to 3. */
  tiles: TILE_URL || `${origin}/tiles/{z}/{x}/{y}.svg`,
  /** Attribution shown on street maps. May contain links. */
  tileCredit: TILE_CREDIT,
  /** URL of the satellite map's tiles. */
  satellite: SATELLITE_URL || `${origin}/tiles/satellite/{z}/{x}/{y}.svg`,
  /** Scheme, host and port of the server that stores the scans of the waste collection. */
  collection: COLLECTION_ORIGIN || origin,
  /** Screens that the server's menu and cards know by another address. Key: that address; value: the app's own. */
  screens: SCREENS,
  /** Whether the native projects have their keys for push notifications. Without them, registering crashes the app. */
  pushNotices: PUSH_NOTICES,
  /** The app's id in the iPhone store. */
  appStoreId: APP_STORE_ID,
};
