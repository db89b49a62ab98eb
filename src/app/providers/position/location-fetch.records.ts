/** A location of the device, with the names of the town and secretariat. Times are local: "31-12-2025 09:30:00". */
export interface NamedLocation {
  /** when the app began to follow the device's location */
  starttime: string;
  time: string;
  latitude: number;
  longitude: number;
  /** name of the town */
  ulb_nm?: string;
  /** name of the secretariat */
  svm_nm?: string;
  /** the device is at most this many metres away from the point */
  accuracy: number;
}

export interface LocationStatus {
  isLocationFetching: boolean;
  /** green: the location is current; orange: it is missing or old; red: not allowed, or not used on this screen */
  locationStatus: 'red' | 'orange' | 'green';
}
