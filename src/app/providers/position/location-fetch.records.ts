/** One position on the way. Both times are local: "DD-MM-YYYY HH:mm:ss". */
export interface PositionSample {
  /** when following began */
  starttime: string;
  /** when the device was here */
  time: string;
  latitude: number;
  longitude: number;
  /** town and secretariat of the point, where the server knows them */
  ulb_nm?: string;
  svm_nm?: string;
  /** radius in metres */
  accuracy: number;
}

export interface LocationStatus {
  isLocationFetching: boolean;
  /** red: no position comes, orange: asked for, green: there */
  locationStatus: 'red' | 'orange' | 'green';
}
