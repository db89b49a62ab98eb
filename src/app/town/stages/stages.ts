/** One step of a piece of work. */
export interface Stage {
  name: string;
  /** Whether the server has it. */
  done: boolean;
  /** Whether what was saved stays as it is. */
  fixed?: boolean;
  /** Whether something is entered for it that isn't sent. */
  unsent?: boolean;
}
