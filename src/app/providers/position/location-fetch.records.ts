/** A location of the device, with the names of the town and secretariat. Times are local: "31-12-2025 09:30:00". */
export interface PositionSample {
  /** when the app began to follow the device's location */
  starttime: string;
  /** when the device was at this location */
  time: string;
  latitude: number;
  longitude: number;
  /** name of the town, if the server knows it */
  ulb_nm?: string;
  /** name of the secretariat, if the server knows it */
  svm_nm?: string;
  /** radius in metres around the point: the device is somewhere within */
  accuracy: number;
}

export interface LocationStatus {
  /** whether the first location is still being requested */
  isLocationFetching: boolean;
  /**
   * green: the latest sample is current; orange: there is none, or it is old; red: no permission, or the screen doesn't
   * use the location
   */
  locationStatus: 'red' | 'orange' | 'green';
}
