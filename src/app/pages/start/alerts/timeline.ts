import { AlertGroup } from './alerts.records';

/**
 * The groups with those of their alerts whose number holds any word of the search and that belong to a
 * chosen track. No word finds all, no track stands for all.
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
