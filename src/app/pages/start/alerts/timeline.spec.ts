import { AlertGroup } from './alerts.records';
import { getTimeline } from './timeline';

const alert = (id: string, name: string, track: string) => ({
  id,
  name,
  tkt_sts_nm: 'Closed',
  location: 'Garbage',
  tracks: [track],
});

const GROUPS: AlertGroup[] = [
  { time: 'Garbage', sessions: [alert('1', '#GRV1', 'Bulk'), alert('2', '#GRV2', 'Doors')] },
  { time: 'Lights', sessions: [alert('3', '#SL3', 'Doors')] },
];

describe('getTimeline()', () => {
  it.each([
    ['', [], ['1', '2', '3']],
    [' ,.-', [], ['1', '2', '3']],
    ['grv', [], ['1', '2']],
    ['grv1-sl', [], ['1', '3']],
    ['garbage', [], []],
    ['', ['Doors'], ['2', '3']],
    ['grv', ['Doors'], ['2']],
  ])(
    'returns the alerts with the ids $2 when the search is "$0" and the selected tracks are $1',
    (search, tracks, ids) => {
      const groups = getTimeline(GROUPS, search, tracks);
      expect(groups.flatMap(({ sessions }) => sessions.map(({ id }) => id))).toEqual(ids);
      expect(groups.every(({ sessions }) => sessions.length)).toBe(true);
    },
  );
});
