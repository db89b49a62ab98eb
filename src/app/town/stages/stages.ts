/** One step of a piece of work. */
export interface Stage {
  name: string;
  /** Whether the server has it. */
  done: boolean;
  /** Whether those after it have to wait for it. */
  required?: boolean;
  /** Whether what was saved stays as it is. */
  fixed?: boolean;
  /** Whether something is entered for it that isn't sent. */
  unsent?: boolean;
}

type StageState = 'done' | 'open' | 'waiting';

/** How far each stage is: one is open as soon as every required one before it is done. */
export function statesOf(stages: readonly Stage[]): StageState[] {
  const gate = stages.findIndex(({ done, required }) => required && !done);
  return stages.map(({ done }, i) => {
    if (done) return 'done';
    return gate < 0 || i <= gate ? 'open' : 'waiting';
  });
}
