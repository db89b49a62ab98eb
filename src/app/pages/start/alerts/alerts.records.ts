import data from '@assets/data/data.json';

export interface AlertRecord {
  id: string;
  /** number, such as "#GRV1204531" */
  name: string;
  tkt_sts_nm: string;
  /** text of the complaint */
  location: string;
  /** kinds of work that the alert belongs to */
  tracks: readonly string[];
}

/** The alerts about one kind of complaint. */
export interface AlertGroup {
  /** the kind of complaint, such as "Street Lights" (not a time) */
  time: string;
  sessions: readonly AlertRecord[];
}

/** Sample alerts, which are bundled with the app instead of loaded from the server. */
export const ALERTS: AlertGroup[] = data.schedule[0].groups;
