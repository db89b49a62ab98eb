import { Stage, statesOf } from './stages';

const stage = (letters: string): Stage => ({
  name: letters,
  done: letters.includes('d'),
  required: letters.includes('r'),
});

describe('stages', () => {
  it.each([
    ['r r r', 'open waiting waiting'],
    ['dr r r', 'done open waiting'],
    ['- - r - r', 'open open open waiting waiting'],
    ['- dr - r -', 'open done open open waiting'],
    ['- - d', 'open open done'],
    ['dr d', 'done done'],
  ])('%s: %s', (stages, states) => {
    expect(statesOf(stages.split(' ').map(stage)).join(' ')).toBe(states);
  });
});
