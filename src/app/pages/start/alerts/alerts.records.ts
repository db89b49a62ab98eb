import data from '@assets/data/data.json';

/** One alert. */
export interface AlertRecord {
  id: string;
  /** its number, as people call it */
  name: string;
  /** status */
  tkt_sts_nm: string;
  /** what is complained about */
  location: string;
  /** the kinds of work it belongs to */
  tracks: readonly string[];
}

/** Alerts of one kind of complaint. */
export interface AlertGroup {
  /** heading */
  time: string;
  sessions: readonly AlertRecord[];
}

/** The alerts of the day: samples that the app carries with it. */
export const ALERTS: AlertGroup[] = data.schedule[0].groups;
