import { AlertGroup } from './alerts.records';

/** Finds alerts by parts of their number, and by kinds of work (`tracks`). Empty filters match all alerts. */
export function getTimeline(groups: AlertGroup[], queryText: string, tracks: string[]): AlertGroup[] {
  const words = queryText
    .toLowerCase()
    .split(/[ ,.-]/)
    .filter((word) => word.trim());
  return groups
    .map((group) => ({
      ...group,
      sessions: group.sessions.filter(
        (alert) =>
          (!words.length || words.some((word) => alert.name.toLowerCase().includes(word))) &&
          (!tracks.length || alert.tracks.some((track) => tracks.includes(track))),
      ),
    }))
    .filter(({ sessions }) => sessions.length);
}
