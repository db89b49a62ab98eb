export interface Stage {
  name: string;
  /** Whether the server has stored the stage. */
  done: boolean;
  /** Whether the stage can't be changed any more. */
  fixed?: boolean;
  /** Whether the stage has a draft that hasn't been sent. */
  unsent?: boolean;
}
