import { AlertGroup } from './alerts.records';

/**
 * Filters the alerts, and leaves out groups without a match. An alert matches if its number contains any word of the
 * search, and if it belongs to any of the `tracks`. If the search or `tracks` is empty, it isn't applied.
 */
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
