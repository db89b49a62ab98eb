import data from '@assets/data/data.json';

export interface AlertRecord {
  id: string;
  /** number, such as "#GRV1204531" */
  name: string;
  tkt_sts_nm: string;
  /** text of the complaint, not a location */
  location: string;
  /** kinds of work that the alert belongs to */
  tracks: readonly string[];
}

export interface AlertGroup {
  /** despite its name, the kind of complaint, such as "Street Lights" */
  time: string;
  sessions: readonly AlertRecord[];
}

/** Sample alerts, bundled with the app. */
export const ALERTS: AlertGroup[] = data.schedule[0].groups;
